/*
 * Measures two rows, slides each into the other's place by transforms alone, and changes the DOM
 * only once both slides have ended.
 */
import { prefersReducedMotion } from '../../utils';

/** Slides two neighbouring rows past each other. `done` puts them in their new order. */
export async function swapRows(
  row: HTMLElement,
  neighbour: HTMLElement,
  isUp: boolean,
  done: () => void,
): Promise<void> {
  const [own, other] = [row.getBoundingClientRect(), neighbour.getBoundingClientRect()];
  // With own at 0 to 40 and other at 50 to 80, the gap is 10: own moves down 10 + 30 = 40 and
  // other up 10 + 40 = 50, so they fill the same space even at unequal heights.
  const gap = isUp ? own.top - other.bottom : other.top - own.bottom;
  const sign = isUp ? -1 : 1;
  const timing = {
    duration: prefersReducedMotion() ? 0 : 300,
    easing: 'cubic-bezier(0.4, 0, 0.2, 1)',
    fill: 'forwards',
  } as const;
  const slides = [
    row.animate({ transform: `translateY(${sign * (gap + other.height)}px)` }, timing),
    neighbour.animate({ transform: `translateY(${-sign * (gap + own.height)}px)` }, timing),
  ];
  // A cancelled slide rejects, and the new order must be applied even then.
  await Promise.allSettled(slides.map(slide => slide.finished));
  done();
  // The fill holds the shifted positions, so without this the reordered rows would stay displaced.
  for (const slide of slides) slide.cancel();
}
