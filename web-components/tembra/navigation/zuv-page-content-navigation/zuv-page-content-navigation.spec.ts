/*
 * Mounts the navigation in a page with three tall parts and drives it by keyboard and by
 * scrolling, comparing the entries that are active with the selection events recorded.
 */
import { mount, recordEvents, userEvent } from '../../testing';

/**
 * Entry C is disabled, and the bare span between the entries must not count as one when the arrow
 * keys move.
 */
async function mountPage() {
  const place = await mount(`<div id="page">
    <zuv-page-content-navigation parent-id="page" offset="20" mobile-breakpoint="0">
      <zuv-page-content-nav-item label="A"></zuv-page-content-nav-item>
      <zuv-page-content-nav-item label="B"></zuv-page-content-nav-item>
      <span></span>
      <zuv-page-content-nav-item label="C" is-disabled></zuv-page-content-nav-item>
    </zuv-page-content-navigation>
    ${['A', 'B', 'C'].map(id => `<div id="${id}" style="height: 1500px"></div>`).join('')}
  </div>`);
  const items = Array.from(place.querySelectorAll('zuv-page-content-nav-item'));
  const current = () => items.filter(item => item.isActive).map(item => item.identifier);
  return { items, current, selected: recordEvents(place, 'zuvPageContentNavItemSelected') };
}

// The window keeps its scroll position between tests, so a later one would otherwise start further
// down.
afterEach(() => window.scrollTo(0, 0));

test('keys wrap around the entries and go to a part; the current entry and a disabled one do nothing', async () => {
  const { items, current, selected } = await mountPage();
  items[0].focus();
  // Up from index 0 gives -1, which `at` reads as the last entry, C.
  await userEvent.keyboard('{ArrowUp}{Enter}');
  expect(document.activeElement).toBe(items[2]);
  expect(selected).toEqual([]);
  // Down from C wraps to A, then reaches B; the space chooses it.
  await userEvent.keyboard('{ArrowDown}{ArrowDown} ');
  await expect.poll(() => Math.round(document.getElementById('B')!.getBoundingClientRect().top)).toBe(20);
  await expect.poll(current).toEqual(['B']);
  selected.length = 0;
  await userEvent.keyboard('{Enter}');
  expect([selected, current()]).toEqual([[], ['B']]);
});

test('the current entry follows the scrolling', async () => {
  const { current, selected } = await mountPage();
  window.scrollTo(0, 1600);
  await expect.poll(current).toEqual(['B']);
  window.scrollTo(0, 100);
  await expect.poll(current).toEqual(['A']);
  expect(selected.map(({ detail }) => detail)).toEqual([
    { identifier: 'B', index: 1 },
    { identifier: 'A', index: 0 },
  ]);
});
