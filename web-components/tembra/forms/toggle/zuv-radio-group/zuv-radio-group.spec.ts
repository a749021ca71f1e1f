/*
 * Drives a radio group by mouse, keyboard and property changes, and compares the chosen row with
 * the group's value and its change events. The shared helper mounts the markup, lets it settle and
 * only then starts recording, so events from loading are not counted. The test about a row checked
 * in the markup therefore records on the document before it mounts.
 */
import { inner, mount, recordEvents, settled, userEvent } from '../../../testing';

const nativeOf = (row: Element) => inner<HTMLInputElement>(row, 'input');

async function open(attributes = '', markup = ['a', 'b', 'c'].map(rowOf).join('')) {
  const group = await mount<HTMLZuvRadioGroupElement>(`<zuv-radio-group ${attributes}>${markup}</zuv-radio-group>`);
  await settled();
  const changes = recordEvents<{ value: unknown }>(group, 'zuvChange');
  // Queried anew at each call, so a row that a test appends later is found too.
  const rows = () => [...group.querySelectorAll('zuv-radio-button')];
  return {
    group,
    rows,
    values: () => changes.map(({ detail }) => detail.value),
    /** The chosen row as it is drawn, as the browser has it, and as screen readers get it. */
    chosen: () => {
      const states = rows().map(row => {
        const native = nativeOf(row);
        const state = [row.checked, native.checked, native.getAttribute('aria-checked') === 'true'];
        // Three equal states leave one entry in the set; true, true, false would leave two and
        // fail the test that asked.
        expect(new Set(state).size).toBe(1);
        return row.checked && row.value;
      });
      // Rows that are not chosen give false and drop out. Two chosen rows would give "a,b", so
      // comparing with one value also shows that the rows exclude each other.
      return states.filter(Boolean).join();
    },
  };
}

const rowOf = (value: string) => `<zuv-radio-button value="${value}">Row ${value}</zuv-radio-button>`;

test('the rows, with their focus rings, are within a group as wide as the page', async () => {
  const { group, rows } = await open('full-width');
  const ring = inner(rows()[0], '.zuv-radio-item-container').getBoundingClientRect();
  const frame = group.getBoundingClientRect();
  expect([ring.left, ring.right].every(edge => edge >= frame.left && edge <= frame.right)).toBe(true);
});

test('a click and the arrow keys choose one row and report each choice once', async () => {
  const { group, rows, values, chosen } = await open('value="b"');
  expect(chosen()).toBe('b');
  // The second click selects row a again, but its value already equals the group's, so only one
  // "a" is recorded.
  for (let clicks = 0; clicks < 2; clicks++) {
    await userEvent.click(inner(rows()[0], 'label'));
    await settled();
  }
  expect([chosen(), group.value, values()]).toEqual(['a', 'a', ['a']]);
  await userEvent.keyboard('{ArrowDown}');
  await settled();
  await userEvent.keyboard('{ArrowDown}');
  await settled();
  expect([chosen(), await group.getValue(), values()]).toEqual(['c', 'c', ['a', 'b', 'c']]);
});

test('Tab passes the rows without choosing one; Space and the arrow keys choose', async () => {
  const { group, rows, values, chosen } = await open();
  const after = document.createElement('button');
  group.after(after);
  await userEvent.keyboard('{Tab}');
  expect(rows()[0].contains(document.activeElement)).toBe(true);
  // The rows are a single tab stop: this Tab goes past b and c.
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement).toBe(after);
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  expect(group.contains(document.activeElement)).toBe(true);
  await rows()[1].setFocus();
  expect([chosen(), values()]).toEqual(['', []]);
  await userEvent.keyboard(' ');
  await settled();
  expect([chosen(), values()]).toEqual(['b', ['b']]);
  await userEvent.keyboard('{ArrowUp}');
  await settled();
  expect([chosen(), values()]).toEqual(['a', ['b', 'a']]);
});

test('the value selects its row even if that is added or changed later', async () => {
  const { group, rows, values, chosen } = await open('value="7"');
  expect(chosen()).toBe('');
  // The attribute gave the group the text "7" and the row has the number 7; they match because the
  // group compares both as text.
  group.append(Object.assign(document.createElement('zuv-radio-button'), { value: 7 }));
  await settled();
  await settled();
  expect(chosen()).toBe('7');
  rows()[3].value = 8;
  await settled();
  // The group still holds "7", which no row has now, so the row is unchecked.
  expect(chosen()).toBe('');
  group.value = 8;
  await settled();
  expect(chosen()).toBe('8');
  expect(values()).toEqual([]);
});

test('a page that unchecks the rows clears the choice, and the same row can be chosen again', async () => {
  const { group, rows, values, chosen } = await open();
  await userEvent.click(rows()[1]);
  await settled();
  // Clearing row b makes the group forget its value. Otherwise the next click on b would count as
  // the same choice and go unreported.
  for (const row of rows()) row.checked = false;
  await settled();
  expect([chosen(), group.value]).toEqual(['', undefined]);
  await userEvent.click(rows()[1]);
  await settled();
  expect([chosen(), values()]).toEqual(['b', ['b', 'b']]);
});

test('a row that is checked in the markup becomes the value of the group, without a change event', async () => {
  const changes = recordEvents(document, 'zuvChange');
  const { group, chosen } = await open('', `${rowOf('a')}<zuv-radio-button value="b" checked>B</zuv-radio-button>`);
  expect([chosen(), group.value, changes]).toEqual(['b', 'b', []]);
});

test('text typed into a row is not reported as the choice', async () => {
  const { rows, values } = await open(
    '',
    `${rowOf('a')}<zuv-radio-button value="b">Other <zuv-input aria-label="Other"></zuv-input></zuv-radio-button>`,
  );
  await userEvent.click(rows()[1]);
  inner(rows()[1], 'zuv-input input').focus();
  // The space matters: on a row's mark it would choose the row, but in the text field it has to
  // remain text.
  await userEvent.keyboard('x y');
  expect(values()).toEqual(['b']);
  expect(rows()[1].querySelector('zuv-input')!.value).toBe('x y');
});
