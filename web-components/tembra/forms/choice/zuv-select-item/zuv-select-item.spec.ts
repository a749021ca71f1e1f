/*
 * Mounts rows and checks the events they send and the markup they draw. A press takes effect only
 * when the row's timer ends, so one test waits for the real event and another runs faked timers.
 */
import { inner, mount, nextEvent, recordEvents, settled, userEvent } from '../../../testing';

type Row = HTMLZuvSelectItemElement;

test('a chosen row reports its value and closes the list only once, however often it is pressed', async () => {
  const row = await mount<Row>('<zuv-select-item label="May" selected show-check-icon tabindex="0"></zuv-select-item>');
  row.value = { month: 5 };
  const reported: string[] = [];
  for (const name of ['zuvSelected', 'zuvDismiss']) row.addEventListener(name, () => reported.push(name));
  const dismissed = nextEvent<{ value: unknown; originalEvent: Event }>(row, 'zuvDismiss');
  // The second click comes while the timer of the first is still pending, so it starts no other.
  await userEvent.dblClick(row);
  const { detail } = await dismissed;
  expect([detail.value, detail.originalEvent.type]).toEqual([row.value, 'click']);
  expect(reported).toEqual(['zuvSelected', 'zuvDismiss']);
});

test('only a usable row without a menu of its own closes the list', async () => {
  // Only `setTimeout` is faked: it holds back the effect of each press until `runAllTimers`.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  try {
    const list = await mount(
      `<div><zuv-select-item disabled label="a"></zuv-select-item><zuv-select-item has-sub-menu label="b"></zuv-select-item>
        <zuv-select-item is-button label="c"></zuv-select-item><zuv-select-item label="d"></zuv-select-item></div>`,
    );
    const dismissals = recordEvents(list, 'zuvDismiss');
    for (const row of list.querySelectorAll<Row>('zuv-select-item')) {
      for (const keyCode of [13, 32]) row.dispatchEvent(new KeyboardEvent('keydown', { keyCode }));
      row.click();
    }
    vi.runAllTimers();
    // Row "d" got Enter, Space and a click, yet reports once, because all three fell within one
    // timer.
    expect(dismissals.map(({ target }) => (target as Row).label)).toEqual(['d']);
  } finally {
    vi.useRealTimers();
  }
});

// In "Rote Äpfel" the lower-cased search matches at index 5, and the slice from 5 to 8 keeps the
// capital. In "Banana" only the "a" at index 1 is bold.
test.each([
  ['äpf', 'Rote Äpfel', 'Äpf'],
  ['a', 'Banana', 'a'],
  ['x', 'Banana', undefined],
])('searching "%s" marks in "%s": %s', async (highlight, label, bold) => {
  const row = await mount<Row>(`<zuv-select-item highlight="${highlight}" label="${label}"></zuv-select-item>`);
  expect(inner(row, '.inner-label').textContent).toBe(label);
  expect(Array.from(row.querySelectorAll('b'), ({ textContent }) => textContent)).toEqual(bold ? [bold] : []);
});

test('attributes of the list win over those of the row, and markup cannot run code', async () => {
  const row = await mount<Row>('<zuv-select-item label="May" disabled></zuv-select-item>');
  expect([row.getAttribute('role'), row.getAttribute('aria-disabled')]).toEqual(['option', 'true']);
  row.attrs = { role: 'menuitem' };
  row.customLabel = '<i onclick="alert(1)">May</i><img src="x" onerror="alert(1)">';
  await settled();
  // The markup is cleaned asynchronously before the render, so the result is polled for.
  await vi.waitFor(() => expect(inner(row, '.custom-label').innerHTML).toBe('<i>May</i><img src="x">'));
  expect(row.getAttribute('role')).toBe('menuitem');
});
