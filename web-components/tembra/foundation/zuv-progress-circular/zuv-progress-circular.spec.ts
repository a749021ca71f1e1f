/*
 * Checks the ring, the text in its centre, the announcements and the timed removal. Timeouts are
 * faked so that the tests can stand one millisecond before and exactly at a deadline. The ring is
 * judged by its dash offset, where 0 is full and 276 is empty for the default large size.
 */
import { inner, mount, recordEvents, settled } from '../../testing';

// Only the two timeout functions are faked; promises and animation frames keep running, so waiting
// for a render still works.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => void vi.useRealTimers());

const ring = (indicator: Element) => Number(inner(indicator, '.circle-indicator').getAttribute('stroke-dashoffset'));

// Offsets are the unfilled part of 276: 42 of 100 leaves 58%, or 160.08. The two complete rows
// need no-check, since a check mark would otherwise replace the percentage they read.
test.each([
  ['', '0%', 276],
  ['value="0.5"', '50%', 138],
  ['value="42" max="100"', '42%', 276 * 0.58],
  ['value="60" min="10" max="110"', '60%', 276 * 0.4],
  ['value="1" no-check', '100%', 0],
  ['value="3" min="2" max="2" no-check', '100%', 0],
])('with %s it shows %s', async (attributes, text, offset) => {
  const indicator = await mount(`<zuv-progress-circular ${attributes}></zuv-progress-circular>`);
  expect(inner(indicator, '.percentage').textContent).toBe(text);
  expect(ring(indicator)).toBeCloseTo(offset, 5);
});

test('a value beyond the end gives a full ring with a check mark, and one event for each such change', async () => {
  const indicator = await mount<HTMLZuvProgressCircularElement>('<zuv-progress-circular></zuv-progress-circular>');
  const completions = recordEvents(indicator, 'zuvComplete');
  indicator.value = 1.2;
  await settled();
  expect(ring(indicator)).toBe(0);
  expect(inner<HTMLZuvIconElement>(indicator, 'zuv-icon').size).toBe('xxxl');
  expect(completions).toHaveLength(1);
});

test('reads a new value out with the name the page gave, until values stop changing', async () => {
  const indicator = await mount<HTMLZuvProgressCircularElement>(
    '<zuv-progress-circular aria-label="Loading"></zuv-progress-circular>',
  );
  const announcement = inner(indicator, '[aria-live] span');
  // The label moves from the host to the inner progressbar, so it is not exposed twice.
  expect(indicator.hasAttribute('aria-label')).toBe(false);
  expect(inner(indicator, '[role=progressbar]').getAttribute('aria-label')).toBe('Loading');
  indicator.value = 0.3;
  await settled();
  expect(announcement.textContent).toBe('Loading, 30%');
  // The announcement stays for 199 ms after the last change and is gone at 200.
  vi.advanceTimersByTime(199);
  await settled();
  expect(announcement.style.display).toBe('block');
  vi.advanceTimersByTime(1);
  await settled();
  expect(announcement.style.display).toBe('none');
});

test('an indeterminate one exposes no value', async () => {
  const indicator = await mount('<zuv-progress-circular indeterminate></zuv-progress-circular>');
  expect(indicator.getAttribute('value')).toBe('0.15');
  expect(inner(indicator, '[role=progressbar]').hasAttribute('aria-valuenow')).toBe(false);
  expect(indicator.shadowRoot?.querySelector('.percentage')).toBeNull();
  // The component sets its own starting value of 0.15, which must not be announced as a change.
  expect(inner(indicator, '[aria-live] span').style.display).toBe('none');
});

test('a dismissed indicator shrinks and then leaves the page', async () => {
  const indicator = await mount<HTMLZuvProgressCircularElement>('<zuv-progress-circular></zuv-progress-circular>');
  // The promise resolves when the removal is scheduled, not when it is done; the element goes
  // after 299 + 1 ms.
  await indicator.dismiss();
  await settled();
  expect(indicator.classList.contains('zuv-animate-leave')).toBe(true);
  vi.advanceTimersByTime(299);
  expect(indicator.isConnected).toBe(true);
  vi.advanceTimersByTime(1);
  expect(indicator.isConnected).toBe(false);
});
