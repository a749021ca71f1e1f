const OPEN_OVERLAY = ':is(ion-alert, ion-loading, ion-modal, ion-popover, ion-action-sheet):not(.overlay-hidden)';
/** Ionic's own selector for the page. */
const PAGE = 'ion-app :is(ion-router-outlet, #ion-view-container-root)';

/**
 * Overlays hide the page from screen readers with `aria-hidden`, and the last one to close shows it again. If two close
 * at the same time, neither does (Ionic 9.0), so this does it for them.
 *
 * It also makes the hidden page inert: if something in it got the focus, Chrome would ignore `aria-hidden` until the app
 * is reloaded.
 */
export function giveBackRootAfterOverlays(document: Document): void {
  // Ionic keeps the Tab key in a modal by catching the focus outside of it, so there must be something to focus.
  const ends = [1, 2].map(() => Object.assign(document.createElement('div'), { tabIndex: 0, ariaHidden: 'true' }));
  const observer = new MutationObserver(() => {
    const root = document.querySelector(PAGE);
    const overlay = document.querySelector(OPEN_OVERLAY);
    // Some are removed while they open or close.
    if (overlay) observer.observe(overlay.parentElement!, { childList: true });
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
  });
  observer.observe(document, { attributeFilter: ['aria-hidden'], subtree: true });
}
