export {
  closeAllOverlays,
  closeTopOverlay,
  dismissAllOverlays,
  openOverlays,
} from '../tembra/overlays/manager/open-overlays';
