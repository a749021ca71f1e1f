export {
  closeTopOverlay,
  dismissAllOverlays,
  formClosed,
  formUsed,
  isAnythingOpen,
  isFormInUse,
  mayLeavePage,
  openOverlays,
} from '../tembra/overlays/manager/open-overlays';
