import { type AnimationBuilder, listEnterAnimation, type OverlayAnimationOptions } from '../../overlays/manager';

/** The smallest distance between the menu and the window's edges, in px. */
const EDGE = 8;

/** Shows a menu beside the entry that opens it, and below the entry where a phone has no room beside it. */
export const subMenuEnterAnimation: AnimationBuilder = async (AnimationClass, overlay, options) => {
  const animation = await listEnterAnimation(AnimationClass, overlay, options);
  const box = overlay.querySelector<HTMLElement>('.popover-content');
  const entry = (options as OverlayAnimationOptions | undefined)?.targetSource;
  if (!box || !(entry instanceof Element)) return animation;
  const { left, right, top } = entry.getBoundingClientRect();
  const { minWidth } = box.style;
  box.style.minWidth = '';
  const width = box.offsetWidth;
  const isRoomAfter = right + width + EDGE <= window.innerWidth;
  if (!isRoomAfter && left - width < EDGE) {
    box.style.minWidth = minWidth;
    return animation;
  }
  const lowest = window.innerHeight - box.offsetHeight - EDGE;
  Object.assign(box.style, {
    left: `${isRoomAfter ? right : left - width}px`,
    right: '',
    top: `${Math.max(EDGE, Math.min(top - EDGE, lowest))}px`,
  });
  return animation;
};
