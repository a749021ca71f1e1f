/** Milliseconds within which a second tap belongs to the first. */
const DOUBLE_TAP = 1000;

/** For a punch button. A fast server answers between the two taps of a double tap, and the second would clock out again. */
export function singleTap(punch: () => void): () => void {
  let lastTap = -Infinity;
  return () => {
    if (performance.now() - lastTap < DOUBLE_TAP) return;
    lastTap = performance.now();
    punch();
  };
}
