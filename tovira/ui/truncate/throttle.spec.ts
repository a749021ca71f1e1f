/*
 * Checks on a fake clock which of three calls within one 100 ms window get through, by default and
 * with either the leading or trailing run switched off.
 */
import { throttle } from './throttle';

test.each([
  [{}, [0, 60]],
  [{ trailing: false }, [0]],
  [{ leading: false }, [60]],
])('with %o calls at 0, 30 and 60 ms run as %o', (options, expected) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const runs: number[] = [];
  const throttled = throttle((time: number) => runs.push(time), 100, options);
  for (const time of [0, 30, 60]) {
    throttled(time);
    vi.advanceTimersByTime(30);
  }
  vi.advanceTimersByTime(200);
  expect(runs).toEqual(expected);
});
