import { defineConfig } from 'vitest/config';

declare module 'vitest' {
  interface ProvidedContext {
    stepTimeout: number;
  }
}

/** How long a test waits for one thing, such as a text or an element. Set STEP_TIMEOUT to see a failure sooner. */
const stepTimeout = Number(process.env['STEP_TIMEOUT'] ?? 30_000);

/**
 * What all runners share, `ng test` included. The limits only end what will never succeed: an assertion that waits goes
 * on as soon as it holds, however slow the machine is.
 */
export default defineConfig({
  test: {
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: stepTimeout } },
    provide: { stepTimeout },
    setupFiles: ['./tools/wait-timeouts.ts'],
  },
});
