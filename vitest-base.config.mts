import { defineConfig } from 'vitest/config';

/**
 * What all runners share, `ng test` included. The limits only end what will never succeed: an assertion that waits goes
 * on as soon as it holds, however slow the machine is.
 */
export default defineConfig({
  test: {
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 30_000 } },
    setupFiles: ['./tools/wait-timeouts.ts'],
  },
});
