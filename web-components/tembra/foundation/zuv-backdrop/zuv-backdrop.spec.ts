/*
 * Checks how the backdrop turns touches and clicks into taps, what it lets through to the page,
 * and how long it blocks scrolling. The events are dispatched by hand, so a touch brings no click
 * of its own.
 */
import { mount, recordEvents, settled } from '../../testing';

const touch = (target: Element) => target.dispatchEvent(new TouchEvent('touchstart', { bubbles: true }));

test('a touch and the click that follows it are one tap', async () => {
  const backdrop = await mount('<zuv-backdrop></zuv-backdrop>');
  const taps = recordEvents(backdrop, 'zuvBackdropTap');
  touch(backdrop);
  // Comes well within the 2500 ms after the touch, so it must not count as a second tap.
  backdrop.click();
  expect(taps).toHaveLength(1);
});

test('a touch never clicks what is underneath, even if the backdrop is removed before the finger lifts', async () => {
  const backdrop = await mount('<zuv-backdrop></zuv-backdrop>');
  backdrop.addEventListener('zuvBackdropTap', () => backdrop.remove());
  touch(backdrop);
  expect(backdrop.isConnected).toBe(false);
  // `dispatchEvent` returns false when a listener has prevented the default, which here is the
  // click that would follow the touch.
  expect(backdrop.dispatchEvent(new TouchEvent('touchend', { cancelable: true }))).toBe(false);
});

// The second row shows that an untappable backdrop still swallows the click; only
// `stop-propagation` decides whether the page gets it.
test.each([
  ['', 1, 0],
  ['visible="false"', 1, 0],
  ['tappable="false"', 0, 0],
  ['stop-propagation="false"', 1, 1],
])('with %s a click is reported %i times and reaches the page %i times', async (attributes, reported, passedOn) => {
  const page = await mount(`<div><zuv-backdrop ${attributes}></zuv-backdrop></div>`);
  const taps = recordEvents(page, 'zuvBackdropTap');
  const clicks = recordEvents(page, 'click');
  page.querySelector('zuv-backdrop')!.click();
  expect([taps.length, clicks.length]).toEqual([reported, passedOn]);
});

test('the page scrolls again only when the last backdrop is gone, even if that one was moved', async () => {
  const place = await mount('<div><zuv-backdrop></zuv-backdrop><zuv-backdrop></zuv-backdrop></div>');
  const [first, second] = place.querySelectorAll('zuv-backdrop');
  const overflow = () => getComputedStyle(document.body).overflow;
  // Moving the element disconnects and reconnects it, so it has to block again by itself.
  document.body.append(first);
  second.remove();
  expect(overflow()).toBe('hidden');
  // Changed after loading, so it must have no effect.
  first.scrollable = true;
  await settled();
  expect(overflow()).toBe('hidden');
  first.remove();
  expect(overflow()).toBe('visible');
});
