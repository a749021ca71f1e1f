/*
 * Checks in a real page how the banner folds, how it is announced and how wide its content gets.
 * Folding is animated, so the tests wait for the Did events before they measure heights.
 */
import { inner, mount, nextEvent, page, recordEvents, settled, userEvent } from '../../../testing';

// The last test widens the window, which would otherwise stay wide for whatever runs next.
afterEach(() => page.viewport(390, 844));

/**
 * The order for closing and then opening again; the first test compares the recorded events with
 * the whole list, so a missing or repeated step fails, too.
 */
const STEPS = ['zuvBannerWillClose', 'zuvBannerDidClose', 'zuvBannerWillOpen', 'zuvBannerDidOpen'];

test('the close button folds the banner away, and the page can open it again', async () => {
  const banner = await mount<HTMLZuvBannerElement>(
    '<zuv-banner close-button-label="Close">Saved <a href="#here">here</a></zuv-banner>',
  );
  const height = banner.offsetHeight;
  const order: string[] = [];
  for (const step of STEPS) banner.addEventListener(step, ({ type }) => order.push(type));

  // The wait is set up before the click, so that the event can't pass unnoticed.
  const closed = nextEvent(banner, 'zuvBannerDidClose');
  await userEvent.click(inner(banner, 'zuv-button'));
  await closed;
  expect([banner.isOpen, banner.offsetHeight]).toEqual([false, 0]);
  // A folded banner still has its link in the document, but the Tab key must not reach it.
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement).not.toBe(banner.querySelector('a'));

  const opened = nextEvent(banner, 'zuvBannerDidOpen');
  banner.isOpen = true;
  await opened;
  expect(banner.offsetHeight).toBe(height);
  expect(order).toEqual(STEPS);
});

test('a banner that starts closed takes no space, and can be opened', async () => {
  const banner = await mount<HTMLZuvBannerElement>('<zuv-banner is-open="false" inline>Saved</zuv-banner>');
  expect(banner.offsetHeight).toBe(0);
  const opened = nextEvent(banner, 'zuvBannerDidOpen');
  banner.isOpen = true;
  await opened;
  expect(banner.offsetHeight).toBeGreaterThan(40);
});

// "information" is no key of the banner's types and falls back to "info", whose class name is
// "information"; both rows therefore expect the same.
test.each([
  ['important', 'alert', 'zuv-important-type'],
  ['success', 'status', 'zuv-success-type'],
  ['info', 'status', 'zuv-information-type'],
  ['information', 'status', 'zuv-information-type'],
])('a banner of type %s is announced as %s', async (type, role, name) => {
  const place = await mount('<div></div>');
  // Recorded on the parent, before the banner exists, so that an event sent while it loads is
  // caught.
  const loads = recordEvents(place, 'zuvLiveRegionDidLoad');
  place.innerHTML = `<zuv-banner type="${type}">Text</zuv-banner>`;
  await settled();
  const banner = place.firstElementChild!;
  expect(inner(banner, 'zuv-live-region').getAttribute('role')).toBe(role);
  expect(inner(banner, '.zuv-banner-wrapper').classList).toContain(name);
  await expect.poll(() => loads.length).toBe(1);
});

test('on a wide page the content has its own width, in the middle', async () => {
  await page.viewport(1600, 800);
  const banner = await mount<HTMLZuvBannerElement>('<zuv-banner>Saved</zuv-banner>');
  const width = () => inner(banner, '.zuv-banner-container').offsetWidth;
  expect(width()).toBe(1280);
  banner.noMaxWidth = true;
  await settled();
  expect(width()).toBe(banner.offsetWidth);
});
