const OVERLAYS = ['ion-alert', 'ion-loading', 'ion-modal', 'ion-popover', 'ion-action-sheet'];
/** Ionic's own selector for the page. */
const PAGE = 'ion-app :is(ion-router-outlet, #ion-view-container-root)';
const DISMISSED = [
  'ionAlertDidDismiss',
  'ionLoadingDidDismiss',
  'ionModalDidDismiss',
  'ionPopoverDidDismiss',
  'ionActionSheetDidDismiss',
];

/**
 * Overlays hide the page from screen readers with `aria-hidden`, and the last one to close shows it again. If two close
 * at the same time, neither does (Ionic 9.0), so this does it for them.
 *
 * It also makes the hidden page inert: if something in it got the focus, Chrome would ignore `aria-hidden` until the app
 * is reloaded.
 */
export function giveBackRootAfterOverlays(document: Document): void {
  const open = OVERLAYS.map(name => `${name}:not(.overlay-hidden)`).join();
  const giveBack = () => {
    if (document.querySelector(open)) return;
    const root = document.querySelector(PAGE);
    root?.removeAttribute('aria-hidden');
    root?.removeAttribute('inert');
    document.body.classList.remove('backdrop-no-scroll');
  };
  // Ionic keeps the Tab key in a modal by catching the focus outside of it, so there must be something to focus.
  const ends = [1, 2].map(() => Object.assign(document.createElement('div'), { tabIndex: 0, ariaHidden: 'true' }));
  const followHidden = () => {
    const root = document.querySelector(PAGE);
    // An overlay that was removed while it was opening still hides the page, which must not stay out of reach then.
    const isHidden = root?.ariaHidden === 'true' && !!document.querySelector(OVERLAYS.join());
    root?.toggleAttribute('inert', isHidden);
    ends.forEach(end => end.remove());
    if (isHidden) document.body.prepend(ends[0]);
    if (isHidden) document.body.append(ends[1]);
  };
  new MutationObserver(followHidden).observe(document, { attributeFilter: ['aria-hidden'], subtree: true });
  // The overlay is removed from the document right after its event. Then Ionic returns the focus to the page.
  for (const name of DISMISSED) document.addEventListener(name, () => queueMicrotask(giveBack), { capture: true });
}
