/**
 * Calculates where a popover and its caret go, using only rectangles and the size of the window.
 * The caller settles the side with `determinePlacement` first and passes the result to
 * `positionContent` and `positionCaret`, which don't flip by themselves. The side fixes one
 * coordinate and the alignment the other. Content and caret both rely on `align`, so they agree on
 * how far the content had to be moved.
 */
export type PopoverPlacement = 'right' | 'left' | 'top' | 'bottom';
export type PopoverAlignment = 'top' | 'bottom' | 'left' | 'right' | 'center';

/** In pixels, relative to the window. */
type Rectangle = Pick<DOMRect, 'top' | 'left' | 'width' | 'height'>;
type Position = Pick<Rectangle, 'top' | 'left'>;

/**
 * The same size in pixels as the caret has in the styles of `CaretPopoverComponent`. At -7 it just
 * touches the content from outside; with different sizes, there would be a gap or an overlap.
 */
const CARET = 7;
const OPPOSITE = { right: 'left', left: 'right', top: 'bottom', bottom: 'top' } as const;

/** The property names for each direction, so that the calculations below work for both. */
const VERTICAL = { start: 'top', end: 'bottom', size: 'height', window: 'innerHeight' } as const;
const HORIZONTAL = { start: 'left', end: 'right', size: 'width', window: 'innerWidth' } as const;
type Axis = typeof VERTICAL | typeof HORIZONTAL;

/** The content's position when aligned with the target, and by how much it then exceeds the window. */
function align(axis: Axis, target: Rectangle, content: Rectangle, alignment: PopoverAlignment) {
  // An alignment that belongs to the other axis counts as centred, such as 'left' on the vertical
  // one.
  const share = alignment === axis.start ? 0 : alignment === axis.end ? 1 : 0.5;
  // For a target at 100 with size 20 and content of size 60, the start is 100 with share 0, 60
  // with share 1, and 80 when centred.
  const start = target[axis.start] + (target[axis.size] - content[axis.size]) * share;
  // Zero if the content ends within the window. In a window of 800, content of size 100 that
  // starts at 740 exceeds it by 40.
  return { start, excess: Math.max(0, start + content[axis.size] - window[axis.window]) };
}

function contentStart(axis: Axis, target: Rectangle, content: Rectangle, alignment: PopoverAlignment): number {
  const { start, excess } = align(axis, target, content, alignment);
  // Moves the content back until it ends at the window's edge: 740 - 40 = 700 in a window of 800.
  return start - excess;
}

function caretStart(axis: Axis, target: Rectangle, content: Rectangle, caret: Rectangle, alignment: PopoverAlignment) {
  const fromEdge = target[axis.size] / 2 + CARET;
  const size = content[axis.size];
  const middle = alignment === axis.start ? fromEdge : alignment === axis.end ? size - fromEdge : size / 2;
  // `middle` is where the caret's centre belongs, so half its size is taken off to get its start.
  // As the content was moved back by the excess, the caret has to move forward by the same amount
  // within it.
  return middle - caret[axis.size] / 2 + align(axis, target, content, alignment).excess;
}

/** Calculates the position of a popover with a caret next to its target. */
export const PopoverPositioning = {
  calculateVerticalAlignment: contentStart.bind(null, VERTICAL),
  calculateHorizontalAlignment: contentStart.bind(null, HORIZONTAL),
  calculateVerticalCaret: caretStart.bind(null, VERTICAL),
  calculateHorizontalCaret: caretStart.bind(null, HORIZONTAL),

  /** Whether the popover would exceed the window on that side. */
  shouldFlip(target: Rectangle, content: Rectangle, placement: PopoverPlacement, offset: number): boolean {
    // An exact fit doesn't count as exceeding: a target at 210, content 200 wide and an offset of
    // 10 leave 0 on the left, which isn't below 0.
    return {
      right: target.left + target.width + content.width + offset > window.innerWidth,
      left: target.left - content.width - offset < 0,
      top: target.top - content.height - offset < 0,
      bottom: target.top + target.height + content.height + offset > window.innerHeight,
    }[placement];
  },

  determinePlacement(placement: PopoverPlacement, content: Rectangle, target: Rectangle, offset: number) {
    // The opposite side isn't measured, so a popover that fits on neither side goes to the
    // opposite one.
    return this.shouldFlip(target, content, placement, offset) ? OPPOSITE[placement] : placement;
  },

  positionContent(
    placement: PopoverPlacement,
    content: Rectangle,
    target: Rectangle,
    offset: number,
    alignment: PopoverAlignment,
  ): Position {
    // Placements to the right or left use this value, and those above or below use the next one.
    const top = contentStart(VERTICAL, target, content, alignment);
    const left = contentStart(HORIZONTAL, target, content, alignment);
    const positions = {
      right: { top, left: target.left + target.width + offset },
      left: { top, left: target.left - content.width - offset },
      top: { top: target.top - content.height - offset, left },
      bottom: { top: target.top + target.height + offset, left },
    };
    // The fallback is for a placement outside the type, which can only get here past the type
    // check.
    return positions[placement] ?? { top: 0, left: 0 };
  },

  /** Relative to the content. */
  positionCaret(
    placement: PopoverPlacement,
    content: Rectangle,
    target: Rectangle,
    caret: Rectangle,
    alignment: PopoverAlignment,
  ): Position {
    const top = caretStart(VERTICAL, target, content, caret, alignment);
    const left = caretStart(HORIZONTAL, target, content, caret, alignment);
    // The caret sits on the side of the content that faces the target: for a popover on the left,
    // it starts where the content's width ends.
    return {
      right: { top, left: -CARET },
      left: { top, left: content.width },
      top: { top: content.height, left },
      bottom: { top: -CARET, left },
    }[placement];
  },
};
