import { availableParallelism } from 'node:os';
import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { findChromium } from './tools/chromium.mjs';
import base from './vitest-base.config.mts';
import inBrowser from './vitest-browser.config.mts';

const browser = {
  ...inBrowser.test?.browser,
  enabled: true,
  headless: true,
  screenshotFailures: false,
  provider: playwright({ launchOptions: { executablePath: findChromium() } }),
  instances: [{ browser: 'chromium' as const, viewport: { width: 390, height: 844 } }],
};

/** The tests that need no Angular compiler. `npm test` also runs those of the apps, through `ng test`. */
export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: {
    ...base.test,
    projects: [
      {
        extends: true,
        test: {
          name: 'pages',
          environment: 'jsdom',
          globals: true,
          include: ['{shell,plugins,handlers,dev}/**/*.spec.ts'],
          exclude: ['handlers/tov/**', '**/*.browser.spec.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'node',
          environment: 'node',
          globals: true,
          include: ['{stand-ins,tools}/**/*.spec.ts'],
          exclude: ['**/*.browser.spec.ts'],
        },
      },
      {
        // Elements and pages as the user meets them: real focus, layout and keys in Chromium.
        extends: true,
        // A dependency that Vite discovers only during the run would reload the page under a running test.
        optimizeDeps: { noDiscovery: true, include: ['axe-core'] },
        test: {
          name: 'browser',
          globals: true,
          include: ['web-components/tembra/**/*.spec.ts', '{shell,handlers,dev,stand-ins}/**/*.browser.spec.ts'],
          browser,
          setupFiles: ['./tools/delivered-resizes.ts'],
          retry: inBrowser.test?.retry,
        },
      },
      {
        // Whole roads over the running servers.
        extends: true,
        test: {
          name: 'journeys',
          environment: 'node',
          globals: true,
          include: ['journeys/**/*.spec.ts'],
          testTimeout: 300_000,
          retry: inBrowser.test?.retry,
          // Each has a browser and servers of its own.
          maxWorkers: Math.ceil(availableParallelism() * 0.75),
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
