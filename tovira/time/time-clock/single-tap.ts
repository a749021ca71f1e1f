import { effect } from '@angular/core';

/** Taps within this time, in ms, count as one. */
const DOUBLE_TAP = 1000;

/**
 * Ignores the second tap of a double tap on a punch button: if the server responds in between, it would clock out
 * again. For the same reason, it ignores taps right after the button was busy.
 *
 * @param isBusy whether a punch is being sent
 */
export function singleTap(punch: () => void, isBusy = () => false): () => void {
  let ignoredUntil = -Infinity;
  const ignoreNext = () => (ignoredUntil = performance.now() + DOUBLE_TAP);
  let wasBusy = false;
  effect(() => {
    if (wasBusy && !isBusy()) ignoreNext();
    wasBusy = isBusy();
  });
  return () => {
    if (performance.now() < ignoredUntil) return;
    ignoreNext();
    punch();
  };
}
