import { vi } from 'vitest';

/** The same timeout as for `expect.poll`. These two functions can't be configured and give up after a second. */
const TIMEOUT = 30_000;

const { waitFor, waitUntil } = vi;
const withTimeout = (options?: number | object) => ({
  timeout: TIMEOUT,
  ...(typeof options === 'number' ? { timeout: options } : options),
});
vi.waitFor = (callback, options) => waitFor(callback, withTimeout(options));
vi.waitUntil = (callback, options) => waitUntil(callback, withTimeout(options));
