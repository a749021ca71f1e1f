import { vi } from 'vitest';

/** The same timeout as for `expect.poll`. These two functions can't be configured and give up after a second. */
const PATIENT = { timeout: 30_000 };

const { waitFor, waitUntil } = vi;
const patiently = (options?: number | object) => ({
  ...PATIENT,
  ...(typeof options === 'number' ? { timeout: options } : options),
});
vi.waitFor = (callback, options) => waitFor(callback, patiently(options));
vi.waitUntil = (callback, options) => waitUntil(callback, patiently(options));
