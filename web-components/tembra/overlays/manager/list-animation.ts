import type { AnimationBuilder, OverlayAnimationOptions } from './overlay-manager';

/** The smallest distance between the list and the window's edges, in px. */
const EDGE = 8;
const BOTTOM = 16;
/** The box of a button without fill or border extends this many px below its visible part. */
const BUTTON_EDGE = 4;
const PLAIN_BUTTON = 'zuv-button:not(.zuv-button-high-emphasis, .zuv-button-mid-emphasis), .zuv-row-button';

interface AnchoredOverlay extends HTMLElement {
  targetSource?: EventTarget | null;
  event?: Event;
  hasBackdrop?: boolean;
}

/** Shows a list below the element it belongs to: the options of a select, the entries of a menu, ranges of dates. */
export const listEnterAnimation: AnimationBuilder = async (AnimationClass, overlay, options) => {
  placeList(overlay, (options as OverlayAnimationOptions | undefined)?.targetSource);
  return new AnimationClass()
    .addElement(overlay)
    .easing('cubic-bezier(0.36,0.66,0.04,1)')
    .duration(300)
    .afterAddClass('zuv-overlay-presented')
    .add(new AnimationClass().addElement(overlay.querySelector('zuv-backdrop')).fromTo('opacity', 0.01, 0.32))
    .add(new AnimationClass().addElement(overlay.querySelector('.popover-wrapper')).fromTo('opacity', 1, 1))
    .add(new AnimationClass().addElement(overlay.querySelector('.popover-viewport')).fromTo('opacity', 0.01, 1));
};

/** Sizes and places an open list again after its content has changed. */
export function fitSelectPopover(popover: HTMLElement, container?: Element | null): void {
  const { targetSource, event } = popover as AnchoredOverlay;
  placeList(popover, container ?? targetSource ?? event?.target);
}

/**
 * Places the list below the anchor, at least as wide. Without enough room it moves up over the anchor, and as a last
 * resort it takes the height of the window.
 */
function placeList(overlay: HTMLElement, anchor: EventTarget | null | undefined): void {
  const box = overlay.querySelector<HTMLElement>('.popover-content');
  if (!box || !(anchor instanceof Element)) return;
  const field = anchor.getBoundingClientRect();
  const below = field.bottom - (anchor.matches(PLAIN_BUTTON) ? BUTTON_EDGE : 0);
  const { style } = box;
  Object.assign(style, {
    position: 'fixed',
    top: `${below}px`,
    right: '',
    bottom: '',
    left: `${field.left}px`,
    height: '',
    minWidth: `${field.width}px`,
    overflowY: 'hidden',
    transformOrigin: 'top left',
  });

  if (field.left > EDGE && field.left + box.offsetWidth + EDGE + 1 > window.innerWidth) {
    Object.assign(style, { left: '', right: '1rem', transformOrigin: 'top right' });
  }

  const height = box.offsetHeight;
  const room = window.innerHeight - field.bottom - height - BOTTOM;
  if (room > 0) return;
  // Without a backdrop the user continues to type in the field, so the list must not cover it.
  const fitsAbove = (overlay as AnchoredOverlay).hasBackdrop === false && height + EDGE <= field.top;
  if (fitsAbove) style.top = `${field.top - height}px`;
  else if (field.bottom + room > field.top) style.top = `${field.top}px`;
  else if (window.innerHeight - height < BOTTOM) Object.assign(style, { top: '1rem', height: 'calc(100% - 2rem)' });
  else style.top = `${field.bottom + room}px`;
}
