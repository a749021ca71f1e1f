/*
 * Runs the table in a real page and checks what a user would see or hear: shown rows, positions,
 * labels and even pixels. `setup` mounts a table inside its own scrolling box and returns it with
 * its headers and a function that lists the visible rows. Rows are built from names, and these
 * names make up the tree. Since rendering is asynchronous, the tests poll or wait for `settled`
 * before they read results.
 */
import { inner, mount, page, recordEvents, settled, userEvent } from '../../testing';

const box =
  '<td class="zuv-table-column-checkbox"><zuv-button icon-only role="checkbox" aria-label="Select"><zuv-checkbox-icon slot="icon-only"></zuv-checkbox-icon></zuv-button></td>';

/**
 * The name becomes the row's first class, which `shown` and several tests read back. The block of
 * 900px is there to make the table wide enough to scroll sideways.
 */
function row(name: string, state?: 'expandable' | 'expanded') {
  const control = state ? `<zuv-button icon-only parent-icon="expand-more" class="${name}-button"></zuv-button>` : '';
  return `<tr class="${name} ${state ? `zuv-table-row-${state}` : ''}">${box}<td>${control}${name}</td><td><div style="width: 900px">wide</div></td><td>end</td></tr>`;
}

/** The parser throws `zuv-th` out of a row, so these tests also rely on the table moving them back. */
async function setup(rows: string, attributes = '') {
  const scroller = await mount(`
    <div style="position: fixed; inset: 0; overflow: auto">
      <div style="height: 100px"></div>
      <zuv-data-table id="orgs" ${attributes}>
        <zuv-th type="parent-checkbox" sticky="left"></zuv-th>
        <zuv-th id="name" sortable sticky="left">Name</zuv-th>
        <zuv-th>Name</zuv-th>
        <zuv-th id="end" sortable sticky="right">End</zuv-th>
        <table><thead><tr></tr></thead><tbody>${rows}</tbody></table>
      </zuv-data-table>
    </div>`);
  const table = scroller.querySelector('zuv-data-table')!;
  // Plays the part of the page, which has to call `toggleCollapse` itself. Clicks from inside a
  // button's shadow root arrive with the `zuv-button` as their target, so its class can be read
  // here.
  table.addEventListener('click', ({ target }) => {
    const name = Array.from((target as Element).classList).find(name => /^orgs.*-button$/.test(name));
    if (name) void table.toggleCollapse(name);
  });
  const shown = () =>
    Array.from(table.querySelectorAll('tbody tr'))
      .filter(row => row.checkVisibility())
      .map(row => row.classList[0]);
  return { scroller, table, shown, headers: Array.from(table.querySelectorAll('zuv-th')) };
}

/**
 * `orgs-1` starts collapsed and so hides everything below it, although its child `orgs-1-2` is
 * marked as expanded.
 */
const tree =
  row('orgs-1', 'expandable') +
  row('orgs-1-1', 'expandable') +
  row('orgs-1-1-1') +
  row('orgs-1-2', 'expanded') +
  row('orgs-1-2-1') +
  row('orgs-2');

test('Space expands a row once, and each child keeps its own state', async () => {
  const { table, shown } = await setup(tree);
  const control = inner<HTMLZuvButtonElement>(table, '.orgs-1-button');
  // Only direct children count: `orgs-1-1` and `orgs-1-2`, not the rows below them.
  expect([shown(), inner(control, 'button').ariaLabel]).toEqual([['orgs-1', 'orgs-2'], 'orgs-1 contains 2 rows']);
  await control.setFocus();
  await userEvent.keyboard(' ');
  // `orgs-1-1-1` stays hidden because its own parent is still collapsed.
  await expect.poll(shown).toEqual(['orgs-1', 'orgs-1-1', 'orgs-1-2', 'orgs-1-2-1', 'orgs-2']);
  // The row is on level 3 and the scaler is 1: 1.75 + 1.5 * (3 - 2) = 3.25.
  expect(inner(table, '.orgs-1-2-1 .zuv-table-tree-cell').style.paddingLeft).toBe('3.25rem');
  await userEvent.click(control);
  await expect.poll(shown).toEqual(['orgs-1', 'orgs-2']);
});

test('rows that load when their parent is expanded are not counted before', async () => {
  // The `hidden` attribute on the first child marks rows yet to load, so the label must leave out
  // the number.
  const { table } = await setup(row('orgs-1', 'expandable') + '<tr hidden class="orgs-1-1"></tr>');
  expect(inner(inner(table, '.orgs-1-button'), 'button').ariaLabel).toBe('orgs-1');
});

test('child rows that come just before the toggle are shown, indented and sticky', async () => {
  const { table, shown } = await setup(row('orgs-1', 'expandable'));
  inner(table, 'tbody').insertAdjacentHTML('beforeend', row('orgs-1-1'));
  await table.toggleCollapse('orgs-1-button');
  await settled();
  expect(shown()).toEqual(['orgs-1', 'orgs-1-1']);
  // Finding the cell by its sticky class and reading its indentation checks both at once. Level 2
  // gives 1.75 + 1.5 * 0.
  expect(inner(table, '.orgs-1-1 .zuv-is-last-sticky').style.paddingLeft).toBe('1.75rem');
});

test('the custom pattern runs over the rows that are shown', async () => {
  const { table } = await setup(tree);
  table.customZebra = { numberOfNonTintedRows: 1, numberOfTintedRows: 2 };
  await table.toggleCollapse('orgs-1-button');
  // The shown rows have positions 0 to 4, and the pattern repeats after 3. Positions 1, 2 and 4
  // leave a remainder of at least 1 and are tinted; `orgs-1-2-1` at position 3 starts a new block
  // and stays plain.
  expect(Array.from(table.querySelectorAll('.zuv-row-highlight'), row => row.classList[0])).toEqual([
    'orgs-1-1',
    'orgs-1-2',
    'orgs-2',
  ]);
});

test('sticky columns stay under their headers, also below a row that spans the table', async () => {
  const { table, headers } = await setup(`<tr><td colspan="4">None</td></tr>${row('orgs-1')}`);
  const lefts = (cells: Iterable<Element>) => Array.from(cells, cell => Math.round(cell.getBoundingClientRect().left));
  const before = lefts(headers);
  inner(table, '.zuv-table-wrapper').scrollLeft = 120;
  // Only the third column is not sticky, so it alone moves by the 120 pixels.
  expect(lefts(inner(table, '.orgs-1').children)).toEqual([before[0], before[1], before[2] - 120, before[3]]);
});

test('headers sort by keys as by a click, one at a time', async () => {
  const { table, headers } = await setup(row('orgs-1'));
  const [clicks, sorts] = [recordEvents(table, 'click'), recordEvents(table, 'zuvDataTableSortChanged')];
  headers[1].focus();
  // Enter sorts by name, the arrow goes from there round to the other sortable header at the end,
  // and the two spaces sort by that one up and then down.
  await userEvent.keyboard('{Enter}{ArrowLeft}  ');
  await settled();
  expect(sorts.map(({ detail }) => detail)).toEqual([
    { key: 'name', isAsc: true },
    { key: 'end', isAsc: true },
    { key: 'end', isAsc: false },
  ]);
  // Sorting by the second header sets the first back to "none"; headers that cannot be sorted have
  // no such state at all.
  expect([clicks.length, headers.map(header => header.ariaSort)]).toEqual([3, [null, 'none', null, 'descending']]);
});

test('check boxes work by Space and tell their state', async () => {
  const { table, headers } = await setup(row('orgs-1'));
  const changes = recordEvents(table, 'zuvDataTableCheckboxChanged');
  // Reads the native button inside, since a rendered `zuv-button` has moved its role there.
  const state = (place: Element) => inner(inner(place, 'zuv-button'), 'button').ariaChecked;
  await inner<HTMLZuvButtonElement>(table, 'tbody zuv-button').setFocus();
  await userEvent.keyboard(' ');
  await expect.poll(() => state(inner(table, '.zuv-table-row-selected'))).toBe('true');
  await headers[0].setParentCheckbox('mixed');
  await expect.poll(() => state(headers[0])).toBe('mixed');
  await userEvent.click(inner(headers[0], 'zuv-button'));
  await expect.poll(() => state(headers[0])).toBe('false');
  // The row's check box and the call of `setParentCheckbox` also changed states, yet only one
  // event of this name may arrive.
  expect(changes).toHaveLength(1);
});

test('the header is pinned at its offset, follows sideways, and is released', async () => {
  const rows = Array.from({ length: 40 }, (_, index) => row(`orgs-${index + 1}`)).join('');
  const { scroller, table, headers } = await setup(
    rows,
    'sticky-headers style="--zuv-data-table-fixed-headers-top: 56px"',
  );
  const lefts = (cells: Iterable<Element>) => Array.from(cells, cell => cell.getBoundingClientRect().left);
  // The header starts 100 pixels down, so this takes it well past its offset.
  scroller.scrollTop = 400;
  await expect.poll(() => table.querySelector('.zuv-fixed-headers')?.getBoundingClientRect().top).toBe(56);
  inner(table, '.zuv-table-wrapper').scrollLeft = 120;
  await settled();
  // The pinned header is outside the table's layout, so equal positions show that both its widths
  // and its sideways scrolling follow the body. `closeTo` with 0 digits allows differences below
  // half a pixel.
  expect(lefts(headers)).toEqual(lefts(inner(table, '.orgs-9').children).map(left => expect.closeTo(left, 0)));
  scroller.scrollTop = 0;
  // While the header is pinned there are two `thead` elements, the page's own and the copy.
  await expect.poll(() => table.querySelectorAll('thead').length).toBe(1);
});

test('below a pinned header the lines between the rows go through all columns', async () => {
  const rows = Array.from({ length: 40 }, (_, index) => row(`orgs-${index + 1}`)).join('');
  const { scroller, table } = await setup(rows, 'sticky-headers no-row-hover');
  scroller.scrollTop = 400;
  await expect.poll(() => table.querySelector('.zuv-fixed-headers')).toBeTruthy();
  await settled();
  const picture = new Image();
  picture.src = `data:image/png;base64,${await page.screenshot({ save: false })}`;
  await picture.decode();
  const canvas = new OffscreenCanvas(picture.width, picture.height).getContext('2d')!;
  canvas.drawImage(picture, 0, 0);
  // Beside the check boxes in the first column, and between the texts of the third one.
  const [first, , third] = Array.from(table.querySelectorAll('.orgs-12 td'), cell => cell.getBoundingClientRect());
  // Looks at a strip one pixel wide and 600 high, starting 100 pixels down. Each pixel takes four
  // bytes, of which the first is red; a value below 250 counts as part of a line.
  const countLines = (x: number) => {
    const { data } = canvas.getImageData(Math.round(x), 100, 1, 600);
    return Array.from({ length: 600 }, (_, y) => data[y * 4]).filter(red => red < 250).length;
  };
  const expected = countLines(third.left + 12);
  // Without this, a picture with no lines at all would pass, as 0 equals 0.
  expect(expected).toBeGreaterThan(5);
  expect(countLines(first.left + 3)).toBe(expected);
});

test('the heading bar may be added later, and an empty table is replaced by its message', async () => {
  const table = await mount<HTMLZuvDataTableElement>(
    '<zuv-data-table><table><tr><td>A</td></tr></table><p class="zuv-empty-message">None</p></zuv-data-table>',
  );
  // `innerText` leaves out what is not displayed, so this also proves that the message is hidden
  // at first.
  expect(table.innerText.trim()).toBe('A');
  Object.assign(table, { heading: 'Units', isEmpty: true });
  await settled();
  expect(table.innerText.trim().split(/\s+/)).toEqual(['Units', 'None']);
});
