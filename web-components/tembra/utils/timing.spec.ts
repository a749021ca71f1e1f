/*
 * Checks the delaying helpers on a fake clock, so waits of up to a second pass instantly and their
 * limits can be tested to the millisecond.
 */
import type { EventEmitter } from '@stencil/core';
import { debounceByKey } from './live-region';
import { callAsyncWithCount, debounceEmitter } from './timing';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('a debounced emitter', () => {
  const emit = vi.fn();
  const emitter = { emit } as EventEmitter<string>;
  beforeEach(() => emit.mockClear());

  test('sends the last of several, also when the delay changes in between', () => {
    const slow = debounceEmitter(emitter, 500);
    slow.emit('a');
    // Wrapping `slow` shares its held emission, so `quick` replaces the waiting 'a' and sends 'ab'
    // after 100 ms.
    const quick = debounceEmitter(slow, 100);
    quick.emit('ab');
    vi.advanceTimersByTime(1000);
    expect(emit.mock.calls).toEqual([['ab']]);
  });

  test('sends at once, and once, when the user leaves', () => {
    const debounced = debounceEmitter(emitter, 500);
    debounced.emit('a');
    debounced.flush();
    debounced.flush();
    vi.advanceTimersByTime(1000);
    expect(emit.mock.calls).toEqual([['a']]);
  });
});

test('callbacks with the same text replace each other, others do not', () => {
  const runs: string[] = [];
  // Both calls pass a callback with the same source text, although `name` differs, so they share a
  // key.
  const announce = (name: string) => debounceByKey(() => runs.push(name));
  announce('first');
  vi.advanceTimersByTime(150);
  announce('second');
  debounceByKey(() => runs.push('other'), 10);
  // 'first' was due 50 ms into this step but was replaced; 'second' is due 200 ms after its own
  // call.
  vi.advanceTimersByTime(199);
  expect(runs).toEqual(['other']);
  vi.advanceTimersByTime(1);
  expect(runs).toEqual(['other', 'second']);
});

test('a request is retried up to the limit, then fails with the last error', async () => {
  const request = vi.fn().mockRejectedValueOnce('1').mockRejectedValueOnce('2').mockResolvedValueOnce('menu');
  // Two failures cost pauses of 200 and 400 ms before the third try succeeds.
  const answer = callAsyncWithCount(3, request);
  await vi.runAllTimersAsync();
  expect(await answer).toBe('menu');
  // `catch` is attached before the timers run, so the rejection is never unhandled.
  const failure = callAsyncWithCount(2, vi.fn().mockRejectedValueOnce('1').mockRejectedValueOnce('2')).catch(String);
  await vi.runAllTimersAsync();
  expect(await failure).toBe('2');
});
