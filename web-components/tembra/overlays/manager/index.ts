// Some functions have several names or no caller. These are for elements and pages outside this repository.
export { dialogController, modalController, openedFrom, popoverController, snackbarController } from './controllers';
export {
  attachComponent,
  detachComponent,
  type FrameworkDelegate,
  getOverlayHost,
  sendViewEvent,
  whenReady,
} from './hosted-view';
export { closeLayer, isTopLayer, moveFocusInto, openLayer, returnFocus } from './layers';
export {
  fitSelectPopover,
  listEnterAnimation,
  listEnterAnimation as rangeMenuEnterAnimation,
  listEnterAnimation as selectPopoverEnterAnimation,
} from './list-animation';
export {
  type AnimationBuilder,
  BACKDROP,
  type DismissDetail,
  dismissOverlay,
  eventToPromise,
  getOverlay,
  getPresentedOverlays,
  isEscapeForPage,
  type OverlayAnimationOptions,
  type OverlayComponent,
  presentOverlay,
  runOverlayAnimation,
} from './overlay-manager';
export { hasFocusTrap, PagePanel } from './page-panel';
export { getStackingLevel, getZIndex, PRESENTED } from './stacking';
export { closeWithSurroundings, followHiddenScrolling } from './surroundings';
export { OverlayTurns } from './turns';
