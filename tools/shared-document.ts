import { builtinEnvironments, type Environment } from 'vitest/runtime';

const { jsdom } = builtinEnvironments;
const { setTimeout, clearTimeout } = globalThis;
let isThere = false;

/**
 * One simulated document for all test files of a process. A new one for each file would mean loading the app anew, too,
 * which takes far longer than the tests.
 */
export default {
  name: 'shared-document',
  viteEnvironment: 'client',
  async setup(global, options) {
    if (!isThere) {
      isThere = true;
      await jsdom.setup(global, options);
      global.requestAnimationFrame = (draw: FrameRequestCallback) => +setTimeout(() => draw(performance.now()), 16);
      global.cancelAnimationFrame = clearTimeout;
    }
    return {
      teardown() {
        document.body.replaceChildren();
        localStorage.clear();
        sessionStorage.clear();
        history.replaceState(null, '', '/');
      },
    };
  },
} satisfies Environment;
