const OVERLAYS = ['ion-alert', 'ion-loading', 'ion-modal', 'ion-popover', 'ion-action-sheet'];
/** As Ionic looks for it. */
const PAGE = 'ion-app :is(ion-router-outlet, #ion-view-container-root)';
const DISMISSED = [
  'ionAlertDidDismiss',
  'ionLoadingDidDismiss',
  'ionModalDidDismiss',
  'ionPopoverDidDismiss',
  'ionActionSheetDidDismiss',
];

/**
 * An overlay hides the page behind it from screen readers, and the last one to close gives it back. Two that close at
 * the same time each take the other for the last one, and the page would stay hidden for good.
 */
export function giveBackRootAfterOverlays(document: Document): void {
  const open = OVERLAYS.map(name => `${name}:not(.overlay-hidden)`).join();
  const giveBack = () => {
    if (document.querySelector(open)) return;
    document.querySelector(PAGE)?.removeAttribute('aria-hidden');
    document.body.classList.remove('backdrop-no-scroll');
  };
  // The overlay itself leaves the page right after its event.
  for (const name of DISMISSED) document.addEventListener(name, () => setTimeout(giveBack));
}
