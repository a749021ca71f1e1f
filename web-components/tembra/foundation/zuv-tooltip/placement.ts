interface Placement {
  /** The side that was asked for, or "bottom" when neither the left nor the right side has room. */
  side: string;
  /** In px, relative to the viewport. */
  top: number;
  left: number;
  /** How far the hover area reaches beyond the box towards the target, as a CSS inset. */
  bridge: string;
}

/** Where the box goes beside its target. `move` shifts the box, as narrow room can change its size. */
export function placeBeside(
  box: Element,
  target: Element,
  side: string,
  gap: number,
  move: (left: number) => void,
): Placement {
  const at = target.getBoundingClientRect();
  const size = box.getBoundingClientRect();
  if (side === 'top' || side === 'bottom') return { side, ...placeAboveOrBelow(size, at, side, gap) };
  if (side !== 'left' && side !== 'right') {
    throw new Error(`A tooltip cannot stand at "${side}": use "top", "bottom", "left" or "right".`);
  }

  const toTheRight = at.right + gap;
  const toTheLeft = () => at.left - box.getBoundingClientRect().width - gap;
  let isOnTheLeft = side === 'left' && toTheLeft() >= 0;
  if (side === 'right' && toTheRight + size.width > window.innerWidth) {
    move(toTheLeft());
    if (toTheLeft() < 0) return placeBeside(box, target, 'bottom', gap, move);
    isOnTheLeft = true;
  }
  return {
    side,
    top: centreVertically(box.getBoundingClientRect(), at),
    left: isOnTheLeft ? toTheLeft() : toTheRight,
    bridge: isOnTheLeft ? `0 -${gap}px 0 0` : `0 0 0 -${gap}px`,
  };
}

/** Uses the opposite side if only that one has room, and aligns with an edge of the target near the window's edge. */
function placeAboveOrBelow({ width, height }: DOMRect, at: DOMRect, side: 'top' | 'bottom', gap: number) {
  const [above, below] = [at.top - height - gap, at.bottom + gap];
  const end = below + height;
  const isAbove = side === 'top' ? above >= 0 || end >= window.innerHeight : end > window.innerHeight && above > 0;
  const centred = at.left + at.width / 2 - width / 2;
  const fitting = centred + width > window.innerWidth ? at.right - width : centred;
  return {
    top: isAbove ? above : below,
    left: Math.max(0, Math.min(centred < 0 ? at.left : fitting, window.innerWidth - width)),
    bridge: isAbove ? `0 0 -${gap}px 0` : `-${gap}px 0 0 0`,
  };
}

function centreVertically({ height }: DOMRect, at: DOMRect): number {
  const centred = at.top + at.height / 2 - height / 2;
  if (centred < 0) return at.top;
  return centred + height > window.innerHeight ? at.bottom - height : centred;
}
