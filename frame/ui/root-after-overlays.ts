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
 * Overlays hide the page from screen readers, and the last one to close shows it again. If two close at the same time,
 * neither does (Ionic 9.0), so this does it for them.
 */
export function giveBackRootAfterOverlays(document: Document): void {
  const open = OVERLAYS.map(name => `${name}:not(.overlay-hidden)`).join();
  const giveBack = () => {
    if (document.querySelector(open)) return;
    document.querySelector(PAGE)?.removeAttribute('aria-hidden');
    document.body.classList.remove('backdrop-no-scroll');
  };
  // The overlay is removed from the document right after its event.
  for (const name of DISMISSED) document.addEventListener(name, () => setTimeout(giveBack));
}
