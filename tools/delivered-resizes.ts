import { page } from 'vitest/browser';

const { viewport } = page;

/**
 * On a busy machine, the window's "resize" event could arrive late and close or move something that the test has opened
 * in the meantime.
 */
page.viewport = async (width, height) => {
  const isSame = innerWidth === width && innerHeight === height;
  const delivered = isSame || new Promise(done => addEventListener('resize', done, { once: true }));
  await viewport(width, height);
  await delivered;
};
