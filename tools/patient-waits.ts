import { vi } from 'vitest';

/** As long as `expect.poll` tries; these two have no setting of their own and give up after a second. */
const PATIENT = { timeout: 30_000 };

const { waitFor, waitUntil } = vi;
const patiently = (options?: number | object) => ({
  ...PATIENT,
  ...(typeof options === 'number' ? { timeout: options } : options),
});
vi.waitFor = (callback, options) => waitFor(callback, patiently(options));
vi.waitUntil = (callback, options) => waitUntil(callback, patiently(options));
