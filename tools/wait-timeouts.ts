import { inject, vi } from 'vitest';

const { waitFor, waitUntil } = vi;
/** These two functions can't be configured, and would give up after a second. */
const withTimeout = (options?: number | object) => ({
  timeout: inject('stepTimeout'),
  ...(typeof options === 'number' ? { timeout: options } : options),
});
vi.waitFor = (callback, options) => waitFor(callback, withTimeout(options));
vi.waitUntil = (callback, options) => waitUntil(callback, withTimeout(options));
