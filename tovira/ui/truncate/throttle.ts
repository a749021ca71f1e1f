/**
 * Calls a function at most once in `wait` milliseconds. Calls in between are combined into one at the end, with the
 * latest arguments.
 */
export function throttle<This, Args extends unknown[], Result>(
  run: (this: This, ...args: Args) => Result,
  wait: number,
  { leading = true, trailing = true } = {},
): (this: This, ...args: Args) => Result | undefined {
  let lastRun = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let latest: () => Result;
  let result: Result | undefined;

  function runLatest(time: number): void {
    clearTimeout(timer);
    timer = undefined;
    lastRun = time;
    result = latest();
  }

  return function (...args) {
    const now = Date.now();
    if (!lastRun && !leading) lastRun = now;
    const remaining = wait - (now - lastRun);
    latest = () => run.apply(this, args);
    if (remaining <= 0) runLatest(now);
    else if (trailing) timer ??= setTimeout(() => runLatest(leading ? Date.now() : 0), remaining);
    return result;
  };
}
