export interface Placement {
  /** The side that was asked for, or "bottom" when neither the left nor the right side has room. */
  side: string;
  /** In px, relative to the viewport. */
  top: number;
  left: number;
  /** How far the hover area reaches beyond the box towards the target, as a CSS inset. */
  bridge: string;
}

type Rule = () => number;

/** Where the box goes beside its target. `move` shifts the box, as narrow room can change its size. */
export function placeBeside(
  box: Element,
  target: Element,
  side: string,
  gap: number,
  move: (left: number) => void,
): Placement {
  const { innerHeight, innerWidth } = window;
  const at = target.getBoundingClientRect();
  let size = box.getBoundingClientRect();
  let bridge = '0';

  const above: Rule = () => {
    bridge = `0 0 -${gap}px 0`;
    return at.top - size.height - gap;
  };
  const below: Rule = () => {
    bridge = `-${gap}px 0 0 0`;
    return at.bottom + gap;
  };
  const besideVertically: Rule = () => {
    const centred = at.top + at.height / 2 - size.height / 2;
    if (centred < 0) return at.top;
    return centred + size.height > innerHeight ? at.bottom - size.height : centred;
  };
  const vertical: Record<string, Rule> = {
    top: () => (at.top - size.height - gap < 0 && at.bottom + size.height + gap < innerHeight ? below() : above()),
    bottom: () => (at.bottom + size.height + gap > innerHeight && at.top - size.height - gap > 0 ? above() : below()),
    left: besideVertically,
    right: besideVertically,
  };

  const centredHorizontally: Rule = () => at.left + at.width / 2 - size.width / 2;
  const toTheLeft: Rule = () => {
    bridge = `0 -${gap}px 0 0`;
    return at.left - size.width - gap;
  };
  const toTheRight: Rule = () => {
    bridge = `0 0 0 -${gap}px`;
    return at.right + gap;
  };
  const horizontal: Record<string, Rule> = {
    top: centredHorizontally,
    bottom: centredHorizontally,
    left: toTheLeft,
    right: toTheRight,
  };

  if (!Object.hasOwn(vertical, side)) {
    throw new Error(`A tooltip cannot stand at "${side}": use "top", "bottom", "left" or "right".`);
  }
  const isBeside = side === 'left' || side === 'right';
  let top = vertical[side]();
  let left = horizontal[side]();

  if (left < 0) {
    left = isBeside ? toTheRight() : at.left;
  } else if (left + size.width > innerWidth) {
    if (isBeside) {
      move(toTheLeft());
      size = box.getBoundingClientRect();
      left = toTheLeft();
      if (left < 0) return placeBeside(box, target, 'bottom', gap, move);
    } else {
      left = at.right - size.width;
    }
  } else {
    return { side, top, left, bridge };
  }
  size = box.getBoundingClientRect();
  top = vertical[side]();
  return { side, top, left, bridge };
}
