/*
 * Checks the minimal bar's width, its movement without a value, and its events. The listeners are
 * set up before the change that triggers them, so that no event is missed.
 */
import { inner, mount, nextEvent, settled } from '../../testing';

test('fills with the value, never beyond the end, and sends an event when the work is done', async () => {
  const bar = await mount<HTMLZuvProgressMinimalElement>(
    '<zuv-progress-minimal description="Campaign progress" value="0.6"></zuv-progress-minimal>',
  );
  const width = () => inner(bar, '.zuv-progress-minimal-bar').style.width;
  expect(width()).toBe('60%');
  const completed = nextEvent(bar, 'zuvComplete');
  const grown = nextEvent(bar, 'zuvProgressAnimationEnd');
  // Beyond 1, the width is held at 100%.
  bar.value = 1.4;
  await Promise.all([completed, grown]);
  expect(width()).toBe('100%');
});

test('moves on its own without a value, and folds away when asked', async () => {
  const bar = await mount<HTMLZuvProgressMinimalElement>(
    '<zuv-progress-minimal description="Table loading" has-track="false"></zuv-progress-minimal>',
  );
  inner(bar, '.zuv-progress-minimal-bar-inc');
  expect(bar.shadowRoot?.querySelector('.zuv-progress-minimal-track')).toBeNull();
  const folded = nextEvent(bar, 'zuvCollapseAnimationEnd');
  // This promise does not wait for the folding; only the event tells its end.
  await bar.collapse();
  await folded;
  await settled();
  expect(bar.getBoundingClientRect().height).toBe(0);
});
