// Some functions have several names or no caller. These are for elements and pages outside this repository.
export {
  clearBackgroundColorCache,
  Color,
  colorNameToToken,
  getBackgroundColor,
  getBlendedBackgroundColor,
  getSurfaceBehind,
  isColorDark,
  isColorDark as isDarkColor,
  isColorLight,
  setButtonIconColor,
} from '../foundation/tokens/color-utilities';
export { getPlainAttributes, inheritAttributes } from './attributes';
export { type ComponentTextOptions, translateComponentText } from '../foundation/texts/component-texts';
export { ScreenBreakpoint, ScreenBreakpoint as ComponentBreakpoints } from './breakpoints';
export { getNoOptionsText } from './common-texts';
export { type ByteUnit, toByteUnit } from './byte-units';
export { type TembraSettings, type TembraTheme, tembraConfig } from './config';
export { daysInMonth, formatIsoDate, isValidDate, isValidIsoDate, parseIsoDate } from './dates';
export * from './dom-guards';
export {
  focusElement,
  getTabbableBounds,
  moveFocusTo,
  redirectShadowFocus,
  redirectSyntheticClick,
  trapTabFocus,
} from './focus';
export { applyFocusVisible } from './focus-visible';
export { formatNumber } from './numbers';
export {
  type ButtonType,
  createHiddenButton,
  createHiddenInput,
  fileMatchesAccept,
  findFieldLabel,
  findOwningForm,
  syncFormHiddenInput,
} from './forms';
export { keepReachable, makeInert, makeOthersInert } from './inert';
export { KeyCode } from './key-code';
export { isPressedElsewhere, keepKeyPress } from './key-press';
export {
  debounceByKey,
  renderAnnouncementSpan,
  renderAnnouncementSpan as renderVisuallyHidden,
  renderDescribedBySpan,
  renderLiveRegion,
} from './live-region';
export { createKzrLogger, KzrLogger } from './logger';
export {
  chunkArray,
  chunkArray as splitIntoRows,
  findTarget,
  findTarget as findInRootOrDocument,
  getChildElements,
  isSelectedPath,
  makeUniqueId,
  makeUniqueId as createUniqueId,
  makeUniqueId as generateElementId,
  makeUniqueId as makeElementId,
  makeUniqueId as uniqueElementId,
  queryInRoot,
} from './lookups';
export {
  animateCollapse,
  animateExpand,
  prefersReducedMotion,
  setScrollShadow,
  transitionDurationForDistance,
  transitionEndEventName,
  transitionEndEventName as getTransitionEndEventName,
} from './motion';
export { handleHostMutations } from './mutations';
export {
  hasMethod,
  hasProperty,
  hasProperty as hasMember,
  hasSetFocus,
  isElementNode,
  isInsideTag,
  isTag,
} from './predicates';
export { toSafeMarkup } from './safe-markup';
export { createScrollBlocker } from './scroll-blocker';
export { SLIDER_NEXT_CLASS, SLIDER_PREVIOUS_CLASS } from './slider';
export { isDarkBackground, isLightBackground } from './surfaces';
export {
  BASE_FONT_SIZE,
  createColorClasses,
  getBrandOnLight,
  getClassMap,
  getClassMap as toClassMap,
  getThemeBrand,
  hostContext,
} from './theming';
export {
  callAsyncWithCount,
  type Debounced,
  debounce,
  debounce as debounceCall,
  debounce as debounceFunction,
  type DebouncedEmitter,
  debounceEmitter,
} from './timing';
export { isTouchDevice } from './touch-device';
export { trackComponentUsage } from './usage';
export { designSystemVersion } from './version';
