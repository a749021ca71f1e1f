/** Taps within this time, in ms, count as one. */
const DOUBLE_TAP = 1000;

/**
 * Ignores the second tap of a double tap on a punch button: if the server responds in between, it would clock out
 * again.
 */
export function singleTap(punch: () => void): () => void {
  let lastTap = -Infinity;
  return () => {
    if (performance.now() - lastTap < DOUBLE_TAP) return;
    lastTap = performance.now();
    punch();
  };
}
