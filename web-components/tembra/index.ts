import './utils/dom-guards';

export { dialogController, modalController, snackbarController } from './overlays/manager/controllers';
export type * from './components';
export type { FrameworkDelegate } from './overlays/manager/hosted-view';
export type { AnimationBuilder, DismissDetail } from './overlays/manager/overlay-manager';
