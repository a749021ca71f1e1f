import { defineConfig } from 'vitest/config';
import base from './vitest-base.config.mts';

/** For the tests in a real browser. In CI a failed one is run once more, and `npm test` names it at its end. */
export default defineConfig({
  test: {
    ...base.test,
    setupFiles: ['./tools/wait-timeouts.ts', './tools/delivered-resizes.ts'],
    retry: process.env['CI'] ? 1 : 0,
    browser: { connectTimeout: 300_000 },
  },
});
