import { defineConfig } from 'vitest/config';
import base from './vitest-base.config.mts';

/** For the tests of the apps that need no real browser. */
export default defineConfig({
  test: {
    ...base.test,
    environment: './tools/shared-document.ts',
    // Frames are always real: if one never came, Ionic would wait for it in all later tests.
    fakeTimers: {
      toFake: [
        'setTimeout',
        'clearTimeout',
        'setInterval',
        'clearInterval',
        'setImmediate',
        'clearImmediate',
        'Date',
        'performance',
      ],
    },
  },
});
