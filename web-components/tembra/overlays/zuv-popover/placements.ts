/*
 * Turns a position such as "left-end" into the list of placements a popover may take, and throws
 * on an unknown side or alignment.
 */
import type { Placement, Side } from '@floating-ui/dom';

const OPPOSITE_SIDES: Record<Side, Side> = { top: 'bottom', right: 'left', bottom: 'top', left: 'right' };
const OPPOSITE_ALIGNMENTS = { start: 'end', end: 'start' } as const;

/** The placements to try, in this order: the position itself, its neighbours, and the opposite side. */
export function getFallbackPlacements(position: string): Placement[] {
  const [side, alignment] = position.split('-');
  if (!Object.hasOwn(OPPOSITE_SIDES, side!)) throw new Error('Invalid side');
  // An empty alignment, as in "bottom-", counts as none.
  if (alignment && !Object.hasOwn(OPPOSITE_ALIGNMENTS, alignment)) throw new Error('Invalid alignment');
  const group = (at: Side): Placement[] => {
    if (!alignment) return [at, `${at}-start`, `${at}-end`];
    const own = alignment as keyof typeof OPPOSITE_ALIGNMENTS;
    // For "left-end" this gives left-end, left, left-start, then the same on the right.
    return [`${at}-${own}`, at, `${at}-${OPPOSITE_ALIGNMENTS[own]}`];
  };
  return [...group(side as Side), ...group(OPPOSITE_SIDES[side as Side])];
}
