/*
 * Checks on fake timers how often `Writes` has shown data load again after a lost response, and
 * when the mark for an unconfirmed change comes and goes.
 */
import { TestBed } from '@angular/core/testing';
import { Writes } from './writes';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** How often shown data has loaded again after each number of seconds, and whether it is marked. */
function follow(writes: Writes, seconds: number[]) {
  // Seconds count from the call of `follow`, so only the difference is advanced: from 2 to 6 it is
  // 4 s.
  let now = 0;
  return seconds.map(second => {
    vi.advanceTimersByTime((second - now) * 1000);
    now = second;
    return [second, writes.reloads(), writes.unconfirmed().length > 0];
  });
}

test('after a lost response, shown data loads again for a while, and is marked', () => {
  const writes = TestBed.inject(Writes);
  writes.lose();
  expect(follow(writes, [0, 2, 6, 16, 34, 36])).toEqual([
    [0, 1, false],
    [2, 1, true],
    [6, 2, true],
    [16, 3, true],
    [34, 3, true],
    [36, 4, false],
  ]);
});

test('once the change is found, shown data loads for the last time', () => {
  const writes = TestBed.inject(Writes);
  const lost = writes.lose();
  vi.advanceTimersByTime(2000);
  lost.found();
  // A second `found` adds no reload: of the two, one comes from `lose` and one from the first
  // `found`.
  lost.found();
  expect(follow(writes, [0, 60])).toEqual([
    [0, 2, false],
    [60, 2, false],
  ]);
});
