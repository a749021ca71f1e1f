/*
 * Drives a group of three columns by keyboard and mouse, and checks the reported order, the focus
 * and how the rows follow an order set by the page.
 */
import { inner, mount, nextEvent, settled, userEvent } from '../../testing';

async function setup() {
  const group = await mount<HTMLZuvColumnOrderGroupElement>('<zuv-column-order-group></zuv-column-order-group>');
  group.columnNames = { a: 'A', b: { label: 'B' }, c: 'C' };
  await settled();
  await settled();
  return {
    group,
    names: () => Array.from(group.querySelectorAll('zuv-column-order-item'), row => row.columnName).join(''),
  };
}

test('a row moves up by keys and keeps the focus, even if the page sets the same order again', async () => {
  const { group, names } = await setup();
  const moved = nextEvent(group, 'zuvReorderColumnToLeft');
  // Tab enters the first row, ArrowDown leads to B, and the next Tab reaches B's button for moving
  // up.
  await userEvent.keyboard('{Tab}{ArrowDown}{Tab}{Enter}');
  expect((await moved).detail).toEqual({ columnKey: 'b', order: ['b', 'a', 'c'] });
  // These keys match the order after the move, so the rows are kept instead of rebuilt; new rows
  // would lose the focus.
  group.columnNames = { b: 'B', a: 'A', c: 'C' };
  // Each row has an up and a down button; only the first up and the last down are disabled.
  await expect
    .poll(() => Array.from(group.querySelectorAll('zuv-button'), button => button.disabled))
    .toEqual([true, false, false, false, false, true]);
  expect([names(), document.activeElement?.ariaLabel]).toEqual(['BAC', 'B']);
});

test('after a move the page can set the former order again', async () => {
  const { group, names } = await setup();
  const moved = nextEvent(group, 'zuvReorderColumnToRight');
  await userEvent.click(inner(group, '.zuv-column-go-down-icon'));
  await moved;
  expect(names()).toBe('BAC');
  // This differs from the current b, a, c, so the group renders new rows in the given order.
  group.columnNames = { a: 'A', b: 'B', c: 'C' };
  await expect.poll(names).toBe('ABC');
});
