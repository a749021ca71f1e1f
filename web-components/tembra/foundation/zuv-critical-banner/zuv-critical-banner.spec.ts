/*
 * Checks that the critical banner repeats the events of the banner inside it, hides its bar by
 * state and window width, and reports button presses without closing. The inner banner's events
 * are dispatched by hand, so the tests need not wait for a real opening or closing.
 */
import { inner, mount, page, recordEvents, settled } from '../../testing';

// The viewport is shared by the tests, so its size is put back after each one.
afterEach(() => page.viewport(390, 844));

const isHidden = (banner: Element) => banner.classList.contains('top-bar-hidden');
/**
 * The event has to bubble to reach the listeners on the critical banner's host.
 */
const send = (banner: Element, name: string) =>
  inner(banner, 'zuv-banner').dispatchEvent(new CustomEvent(name, { bubbles: true, composed: true }));

test('follows the banner inside, and hides its bar on phones', async () => {
  await page.viewport(481, 800);
  const banner = await mount('<zuv-critical-banner>Update now</zuv-critical-banner>');
  const opened = recordEvents(banner, 'zuvCriticalBannerWillOpen');
  const closed = recordEvents(banner, 'zuvCriticalBannerWillClose');
  send(banner, 'zuvBannerWillOpen');
  await settled();
  expect([opened.length, isHidden(banner)]).toEqual([1, false]);
  // The limit is inclusive: 480 pixels hides the bar, 481 shows it.
  await page.viewport(480, 800);
  await vi.waitFor(() => expect(isHidden(banner)).toBe(true));
  await page.viewport(481, 800);
  await vi.waitFor(() => expect(isHidden(banner)).toBe(false));
  send(banner, 'zuvBannerWillClose');
  await settled();
  expect([closed.length, isHidden(banner)]).toEqual([1, true]);
});

test('the buttons report and leave the banner open', async () => {
  const banner = await mount<HTMLZuvCriticalBannerElement>(
    '<zuv-critical-banner action-label="Update" dismiss-label="Later">Update now</zuv-critical-banner>',
  );
  const presses = ['zuvActionButtonClicked', 'zuvDismissButtonClicked'].map(name => recordEvents(banner, name));
  inner(banner, '.zuv-action-button').click();
  inner(banner, '.zuv-action-button').click();
  inner(banner, '.zuv-dismiss-button').click();
  // Two presses of the action button and one of the dismiss button, each counted on its own event.
  expect(presses.map(({ length }) => length)).toEqual([2, 1]);
  expect(banner.isOpen).toBe(true);
});
