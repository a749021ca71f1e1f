// Some functions have several names, for elements and pages outside this repository.
export type { Animation } from './animation';
export {
  dialogController,
  modalController,
  openedFrom,
  type OverlayController,
  popoverController,
  snackbarController,
} from './controllers';
export { DeclaredPlace } from './declared-place';
export {
  attachComponent,
  detachComponent,
  type FrameworkDelegate,
  getOverlayHost,
  type HostedComponent,
  sendViewEvent,
  type ViewEvent,
  whenReady,
} from './hosted-view';
export {
  closeLayer,
  findTabbable,
  type FocusOptions,
  isTopLayer,
  moveFocusInto,
  openLayer,
  returnFocus,
} from './layers';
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
