export {
  closeTopOverlay,
  dismissAllOverlays,
  formClosed,
  formUsed,
  isAnythingOpen,
  isFormInUse,
  mayLeavePage,
  openOverlays,
  overlayOpened,
} from '../tembra/overlays/manager/open-overlays';
