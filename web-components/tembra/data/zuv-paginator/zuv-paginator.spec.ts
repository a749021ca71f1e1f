/*
 * Mounts a paginator and steers it with clicks, keys, menu choices, its setPage method and changed
 * properties, then checks what it reports and shows. The setup function returns the element with
 * helpers bound to it, one of which flattens the latest change event into [start, end, page, rows
 * per page, forward]. In these arrays items count from 0 and pages from 1, while the visible range
 * counts items from 1. Later tests cover visibility, narrow layouts, focus and language.
 */
import { inner, mount, page, recordEvents, settled, userEvent } from '../../testing';
import type { PaginatorChangeDetail } from './paginator-change';

/**
 * The default of 120 items makes five pages of 25. An empty string is not replaced by the default,
 * so it mounts a paginator without a total.
 */
async function setup(attributes = 'total-items="120"') {
  const paginator = await mount<HTMLZuvPaginatorElement>(`<zuv-paginator ${attributes}></zuv-paginator>`);
  const events = recordEvents<PaginatorChangeDetail>(paginator, 'zuvPageChanged');
  // Undefined until the first event has arrived.
  const last = () => {
    const detail = events.at(-1)?.detail;
    return (
      detail && [
        detail.range.start,
        detail.range.end,
        detail.pageInfo.currentPage,
        detail.pageInfo.rowsPerPage,
        detail.nextPage,
      ]
    );
  };
  // The menu is looked up in the whole document, once it has appeared. The exact match keeps "3"
  // from also finding "30", and the wait for the menu to go keeps the next call from picking the
  // one that is closing.
  const choose = async (button: string, entry: string) => {
    await userEvent.click(inner(paginator, button));
    await page
      .elementLocator(await vi.waitUntil(() => document.querySelector('zuv-menu-container')))
      .getByText(entry, { exact: true })
      .click();
    await expect.poll(() => document.querySelector('zuv-menu-container')).toBeNull();
  };
  // In document order: the two buttons that lead back come first, then the two that lead on.
  const disabled = () =>
    Array.from(paginator.querySelectorAll<HTMLZuvButtonElement>('[id^=paginate]'), button => button.disabled);
  return { paginator, last, choose, disabled, range: () => paginator.querySelector('.range-numbers')?.textContent };
}

test('the buttons step through the pages and stop at the ends', async () => {
  const { paginator, last, range, disabled } = await setup('total-items="1001"');
  expect([range(), disabled()]).toEqual(['1-25 of 1,001', [true, true, false, false]]);
  await userEvent.click(inner(paginator, '#paginate-next-page-btn'));
  expect(last()).toEqual([25, 49, 2, 25, true]);
  await userEvent.click(inner(paginator, '#paginate-last-page-btn'));
  await settled();
  // 1,001 items make 41 pages of 25, and the last holds a single item, so the text names one
  // number instead of a span.
  expect([range(), disabled()]).toEqual(['1,001 of 1,001', [false, false, true, true]]);
});

// A page that no longer exists gives way to the last one: 30 items leave two pages, so page 4
// becomes page 2 with the items 25 to 29. At 50 rows, 120 items make three pages. The size "10" is
// a string but is reported as a number, and the size "0" leaves the detail that setPage gave.
test.each([
  [{ totalItems: 30 }, [25, 29, 2, 25, false]],
  [{ totalItems: -1 }, [75, 99, 4, 25, false]],
  [{ rowsPerPage: 50 }, [100, 119, 3, 50, false]],
  [{ resetOnChange: true, rowsPerPage: '10' }, [0, 9, 1, 10, false]],
  [{ rowsPerPage: '0' }, [75, 99, 4, 25, true]],
])('on page 4 of 120 items, %o', async (change, expected) => {
  const { paginator, last } = await setup();
  await paginator.setPage(4);
  // Properties are assigned in the order written, so resetOnChange already holds when the new size
  // arrives. The result is read without waiting, so the event must be sent during the assignment.
  Object.assign(paginator, change);
  expect(last()).toEqual(expected);
});

test('the menus choose a size, all items, and a page again', async () => {
  const { paginator, last, choose, range, disabled } = await setup('total-items="120" enable-show-all');
  expect(inner(inner(paginator, '#row-count-button'), 'button').ariaHasPopup).toBe('listbox');
  await choose('#row-count-button', '50');
  expect(last()).toEqual([0, 49, 1, 50, false]);
  await choose('#page-of-button', 'Show all');
  expect([last(), range(), disabled()]).toEqual([[0, 119, 1, 120, false], '120 items', [true, true, true, true]]);
  // Choosing a page leaves the view of all items and brings back the size of 50 chosen before, so
  // page 3 holds the items 100 to 119.
  await choose('#page-of-button', '3');
  expect(last()).toEqual([100, 119, 3, 50, true]);
});

// The smallest size decides, wherever it stands in the list: with 50 and 5, four items are hidden
// and five are shown. A total of -1 is shown whatever the size.
test.each([
  [-1, [5], true],
  [0, [1], false],
  [4, [50, 5], false],
  [5, [50, 5], true],
])('with %i items and the sizes %j it is shown: %s', async (totalItems, sizes, isShown) => {
  const { paginator } = await setup('');
  // The sizes are frozen, so sorting them in place would throw.
  Object.assign(paginator, { totalItems, rowsOptions: Object.freeze(sizes) });
  await settled();
  expect(paginator.checkVisibility()).toBe(isShown);
});

test.each([
  [320, '100%'],
  [350, '200%'],
])('at %i px with text at %s every button can be pressed', async (width, size) => {
  const { style } = document.documentElement;
  style.fontSize = size;
  // Registered as clean-up, which also runs when an expectation fails.
  onTestFinished(() => void style.removeProperty('font-size'));
  await page.viewport(width, 844);
  onTestFinished(() => page.viewport(390, 844));
  const { paginator } = await setup('total-items="12000"');
  // Page 400 of 480 makes the texts long, with item numbers up to 10,000.
  await paginator.setPage(400);
  await settled();
  const buttons = Array.from(paginator.querySelectorAll('zuv-button'));
  const frame = paginator.getBoundingClientRect();
  expect(buttons).toHaveLength(6);
  for (const button of buttons) {
    const { left, right, top, height } = button.getBoundingClientRect();
    expect(left).toBeGreaterThanOrEqual(frame.left);
    // Probes 8 pixels inside each end at mid-height. Another id means that something covers the
    // button, and nothing is found outside the window.
    const hit = [left + 8, right - 8].map(x => document.elementFromPoint(x, top + height / 2)?.id);
    expect(hit).toEqual([button.id, button.id]);
  }
});

test('the page menu opens at the current page, however many there are', async () => {
  const { paginator } = await setup('total-items="3000"');
  await paginator.setPage(97);
  await settled();
  await userEvent.click(inner(paginator, '#page-of-button'));
  const focused = () => document.activeElement as HTMLZuvSelectItemElement;
  await expect.poll(() => focused().label).toBe('97');
  // Page 97 of 120 lies far down the menu, so its entry is only in view if the menu has scrolled
  // to it.
  const { top, bottom } = focused().getBoundingClientRect();
  expect([top >= 0, bottom <= window.innerHeight]).toEqual([true, true]);
});

test('at the last page the focus goes to the button that leads back, and at the first one to the other', async () => {
  const { paginator, range } = await setup('total-items="50"');
  await inner<HTMLZuvButtonElement>(paginator, '#paginate-next-page-btn').setFocus();
  // 50 items make two pages, so one step reaches the last page, where the focused button can't
  // lead any further.
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => document.activeElement?.id).toBe('paginate-prev-page-btn');
  await userEvent.keyboard(' ');
  await expect.poll(() => document.activeElement?.id).toBe('paginate-next-page-btn');
  expect(range()).toBe('1-25 of 50');
});

test('a new language reaches all its texts', async () => {
  const shell = await mount<HTMLZuvTembraShellElement>(
    '<zuv-tembra-shell><zuv-paginator total-items="120"></zuv-paginator></zuv-tembra-shell>',
  );
  const next = () => inner(inner(shell, '#paginate-next-page-btn'), 'button').ariaLabel;
  expect(next()).toBe('Next page');
  shell.language = 'fr-FR';
  // Polls until the new language has arrived, so that the next line can read its text just once.
  await expect.poll(next).toBe('Page suivante');
  expect(shell.querySelector('#page-of-button')?.textContent).toBe('Page 1 sur 5');
});
