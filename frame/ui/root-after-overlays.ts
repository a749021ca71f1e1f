/** Only an overlay that is closing has `pointer-events` in its style. */
const OPEN_OVERLAYS =
  ':is(ion-alert, ion-loading, ion-modal, ion-popover, ion-action-sheet):not(.overlay-hidden, [style*="pointer-events"])';
/** Ionic's own selector for the page. */
const PAGE = 'ion-app :is(ion-router-outlet, #ion-view-container-root)';
const CONTROLS = 'a[href], button, input, select, textarea, ion-button, zuv-button, [tabindex="0"]';

/**
 * Only the top overlay can be used and read, and without one the page.
 *
 * Ionic hides the page from screen readers with `aria-hidden`, and the last overlay to close shows it again. If two close
 * at the same time, neither does (Ionic 9.0), so this does it for them. Ionic doesn't hide an overlay below another one.
 *
 * What is hidden is also made inert: if something in it got the focus, Chrome would ignore `aria-hidden` until the app is
 * reloaded.
 */
export function giveBackRootAfterOverlays(document: Document): void {
  let top: Element | undefined;
  // Ionic keeps the Tab key in a modal by catching the focus outside of it, so there must be something to focus.
  const ends = [1, 2].map(() => Object.assign(document.createElement('div'), { tabIndex: 0, ariaHidden: 'true' }));
  for (const end of ends)
    end.addEventListener('focus', () => {
      const controls = [...(top?.querySelectorAll<HTMLElement>(CONTROLS) ?? [])];
      if (end === ends[0]) controls.reverse();
      // Ionic has moved the focus, unless something in the modal covers the control that it has chosen.
      for (const control of controls)
        if (document.activeElement === end) (control.shadowRoot?.querySelector('button') ?? control).focus();
    });

  const update = () => {
    const root = document.querySelector(PAGE);
    const overlays = document.querySelectorAll(OPEN_OVERLAYS);
    top = [...overlays].at(-1);
    for (const overlay of overlays) overlay.toggleAttribute('inert', overlay !== top);
    // Some are removed while they open or close.
    if (top) observer.observe(top.parentElement!, { childList: true });
    else {
      root?.removeAttribute('aria-hidden');
      document.body.classList.remove('backdrop-no-scroll');
    }
    const isHidden = root?.ariaHidden === 'true';
    if (!root || root.hasAttribute('inert') === isHidden) return;
    root.toggleAttribute('inert', isHidden);
    ends.forEach(end => end.remove());
    if (isHidden) document.body.prepend(ends[0]);
    if (isHidden) document.body.append(ends[1]);
  };
  const observer = new MutationObserver(update);
  observer.observe(document, { attributeFilter: ['aria-hidden'], subtree: true });
  // First of all listeners, because the focus returns to what is below as soon as the overlay begins to close.
  document.addEventListener('willDismiss', update, true);
}
