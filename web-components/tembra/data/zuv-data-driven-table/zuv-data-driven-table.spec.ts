/*
 * Mounts the table in its container, with or without a paginator, and drives it by mouse and
 * keyboard as a user would. The tests read the result from the page: the order of the names, the
 * detail of the last selection event and the state of the parent check box. Rendering is
 * asynchronous, so they wait with `settled` or poll before they compare.
 */
import { expectAccessible, inner, mount, page, recordEvents, settled, userEvent } from '../../testing';
import type { DataTableRow } from './data-table-row';

/**
 * The hours cover the edge cases of sorting: an empty cell, a 0 that must not count as empty, and
 * 9 and 10, which would swap if compared as plain text. The records are frozen, so a table that
 * wrote `selected` or `index` into them would throw.
 */
const people = [
  ['Cy', 10],
  ['Al', undefined],
  ['Bo', 9],
  ['Di', 0],
].map(([name, hours]) => Object.freeze({ data: { name, hours } }));

async function setup(settings: Partial<HTMLZuvDataDrivenTableElement> = {}, paginator = '') {
  const container = await mount(`
    <zuv-data-table-container>
      <zuv-data-driven-table heading="People"><b slot="right">Add</b><p>Nobody</p></zuv-data-driven-table>${paginator}
    </zuv-data-table-container>`);
  const table = container.querySelector('zuv-data-driven-table')!;
  Object.assign(table, { dataSource: people, ...settings });
  await settled();
  const selections = recordEvents<DataTableRow[]>(table, 'zuvRowSelected');
  return {
    container,
    table,
    names: () => Array.from(table.querySelectorAll('td.zuv-data-table-col-0'), cell => cell.textContent).join(),
    // Undefined until the first selection event; after that, the row numbers in the last event's
    // detail.
    selection: () => selections.at(-1)?.detail.map(({ index }) => index),
    parentState: () => inner(inner(table, 'th zuv-button'), 'button').ariaChecked,
  };
}

test('a header sorts up, down and not at all, with empty cells last', async () => {
  const { table, names } = await setup({ isSortable: true });
  inner(table, 'th').focus();
  // From the first header, the left arrow wraps round to the last one, so Enter sorts by hours: 0,
  // 9, 10, then the empty cell.
  await userEvent.keyboard('{ArrowLeft}');
  for (const expected of ['Di,Bo,Cy,Al', 'Cy,Bo,Di,Al', 'Cy,Al,Bo,Di']) {
    await userEvent.keyboard('{Enter}');
    await expect.poll(names).toBe(expected);
  }
});

test('a page that sorts by itself gets an event and shows its order with sort()', async () => {
  const { table, names } = await setup({ isSortable: true, disableDefaultSort: true });
  const sorts = recordEvents(table, 'zuvDataTableSortChanged');
  await userEvent.click(inner(table, 'th'));
  await table.sort('name', false);
  await settled();
  // The click reports "none" because the table has not changed its direction. After `sort` the
  // header says descending, yet the names keep the order of the source.
  expect([sorts[0].detail, inner(table, 'th').ariaSort, names()]).toEqual([
    { key: 'name', isAsc: 'none' },
    'descending',
    'Cy,Al,Bo,Di',
  ]);
});

test('the parent box follows the rows, clears a mixed selection and selects all', async () => {
  const { table, selection, parentState } = await setup({ selectable: true });
  // The steps build on each other: one row makes the box mixed, a click on the mixed box clears
  // it, and the next click selects all four rows.
  const steps = [
    ['td', [0], 'mixed'],
    ['th', [], 'false'],
    ['th', [0, 1, 2, 3], 'true'],
  ] as const;
  for (const [cell, selected, state] of steps) {
    await userEvent.click(inner(table, `${cell} zuv-button`));
    await expect.poll(parentState).toBe(state);
    expect(selection()).toEqual(selected);
  }
  await expectAccessible(table);
  // The new record has no `selected`, so the full selection from the last step must be gone.
  table.dataSource = [{ data: { name: 'Ed' } }];
  await expect.poll(parentState).toBe('false');
});

test('the paginator pages it, and a selected page stays selected', async () => {
  const { container, table, names, selection } = await setup(
    { selectable: true },
    '<zuv-paginator rows-per-page="2"></zuv-paginator>',
  );
  Object.assign(inner(container, 'zuv-paginator'), { totalItems: 4, rowsOptions: [2] });
  await userEvent.click(inner(table, 'th zuv-button'));
  await page
    .elementLocator(await vi.waitUntil(() => document.querySelector('zuv-menu-container')))
    .getByText('Select all on page (2)')
    .click();
  await userEvent.click(inner(container, '#paginate-next-page-btn'));
  await expect.poll(names).toBe('Bo,Di');
  await userEvent.click(inner(table, 'td zuv-button'));
  // Rows 0 and 1 come from the menu on the first page and row 2 from the click on the second, so
  // changing pages must not drop a selection.
  expect([selection(), table.canSelectAll]).toEqual([[0, 1, 2], true]);
});

test('a list that is loaded again on a later page shows that page, and is sorted as a whole', async () => {
  const { container, table, names, selection } = await setup(
    { selectable: true, isSortable: true },
    '<zuv-paginator rows-per-page="2"></zuv-paginator>',
  );
  const paginator = inner<HTMLZuvPaginatorElement>(container, 'zuv-paginator');
  Object.assign(paginator, { totalItems: 4, rowsOptions: [2] });
  await settled();
  await userEvent.click(inner(container, '#paginate-next-page-btn'));
  await expect.poll(names).toBe('Bo,Di');
  // The list has as many rows as the total, so they are numbered 0 to 3 although the second page
  // is showing. Adding the page's start here would number them 2 to 5 and show the wrong rows.
  table.dataSource = [...people];
  await settled();
  expect([names(), table.canSelectAll]).toEqual(['Bo,Di', true]);
  await userEvent.click(inner(table, 'th:not(.zuv-toolbar)'));
  // Sorted as a whole the list is Al, Bo, Cy, Di, so its second page holds Cy and Di. Cy is still
  // row 0 of the source, as the selection below shows.
  await expect.poll(names).toBe('Cy,Di');
  await userEvent.click(inner(table, 'td zuv-button'));
  expect(selection()).toEqual([0]);
  // The list is set before the total on purpose: for a moment two rows stand against a total of 4
  // and look like a single page.
  table.dataSource = people.slice(0, 2);
  paginator.totalItems = 2;
  await expect.poll(names).toBe('Al,Cy');
});

test('a table that gets one page at a time numbers and sorts the rows of that page', async () => {
  const { container, table, names, selection } = await setup(
    { selectable: true, isSortable: true, dataSource: people.slice(0, 2) },
    '<zuv-paginator rows-per-page="2"></zuv-paginator>',
  );
  Object.assign(inner(container, 'zuv-paginator'), { totalItems: 4, rowsOptions: [2] });
  await settled();
  await userEvent.click(inner(container, '#paginate-next-page-btn'));
  table.dataSource = people.slice(2);
  await expect.poll(names).toBe('Bo,Di');
  for (const expected of ['Bo,Di', 'Di,Bo']) {
    await userEvent.click(inner(table, 'th:not(.zuv-toolbar)'));
    await expect.poll(names).toBe(expected);
  }
  await userEvent.click(inner(table, 'td zuv-button'));
  // Sorted downwards, Di comes first. It is the second row of a page that starts at 2, so its
  // number is 3.
  expect([selection(), table.canSelectAll]).toEqual([[3], false]);
});

test('cells hold elements; hidden columns keep their number; sticky ones line up', async () => {
  const { table } = await setup({
    selectable: true,
    hasAvatar: true,
    hasStickyAvatar: true,
    columnNames: { id: { visible: false }, state: { label: 'State', sticky: 'left' }, note: 'Note' },
    dataSource: [
      { data: { state: { component: 'zuv-badge', props: { value: 'New' } }, note: { component: 'zuv-input' } } },
    ],
  });
  const changes = recordEvents(table, 'zuvCellChanged');
  // The hidden `id` column keeps number 0, so `state` is column 1.
  const cell = inner(table, '.zuv-data-table-col-1.zuv-badge-data-cell.zuv-is-last-sticky');
  // The sticky offset must equal the widths of the check box and avatar columns before it; with 0
  // digits, a difference below half a pixel passes.
  expect(parseFloat(cell.style.left)).toBeCloseTo(
    cell.getBoundingClientRect().left - inner(table, 'table').getBoundingClientRect().left,
    0,
  );
  inner(inner(table, 'zuv-input'), 'input').focus();
  await userEvent.keyboard('a{Tab}');
  await expect.poll(() => changes.length).toBeGreaterThan(0);
});

test('its children show only while it has no rows', async () => {
  const { table } = await setup();
  // `b` sits in the "right" slot of the heading bar and stays visible; `p` is in the default slot,
  // which is hidden while there are rows.
  const shown = () => ['b', 'p'].map(tag => inner(table, tag).checkVisibility());
  expect(shown()).toEqual([true, false]);
  table.dataSource = [];
  await expect.poll(shown).toEqual([true, true]);
});
