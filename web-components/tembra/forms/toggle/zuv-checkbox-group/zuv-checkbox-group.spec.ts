/*
 * Checks what passes between a check box group and its rows, in both directions and with one group
 * nested in another. Clicks test the way up, where a group reports the state of all its boxes at
 * once. Properties set on the group test the way down to the rows, and the last test reads
 * computed styles, as the error shows in the colour of an edge.
 */
import { inner, mount, recordEvents, settled, userEvent } from '../../../testing';

type Entries = { value: unknown; checked: unknown }[];

test('a change reports all check boxes of the group; a nested group does not report for the outer one', async () => {
  const outer = await mount<HTMLZuvCheckboxGroupElement>(`
    <zuv-checkbox-group>
      <zuv-checkbox>Mail</zuv-checkbox>
      <zuv-checkbox-group is-child><zuv-checkbox value="d" checked>Daily</zuv-checkbox></zuv-checkbox-group>
    </zuv-checkbox-group>`);
  const child = outer.querySelector('zuv-checkbox-group')!;
  const [all, part] = [outer, child].map(group => recordEvents<Entries>(group, 'zuvOnChecked'));
  await userEvent.click(outer.querySelector('zuv-checkbox')!);
  // A box without a `value` reports its text, and the list of the outer group includes the nested
  // box.
  expect(all.map(({ detail }) => detail)).toEqual([
    [
      { value: 'Mail', checked: true },
      { value: 'd', checked: true },
    ],
  ]);
  expect(all[0].target).toBe(outer);
  await userEvent.click(child.querySelector('zuv-checkbox')!);
  // A third entry in `all` would mean that the event of the nested group had reached the outer
  // one.
  expect([all.length, part.length]).toEqual([2, 1]);
  expect(part[0].detail).toEqual([{ value: 'd', checked: false }]);
});

test('a value and the disabled state reach the rows, also those that are added later', async () => {
  const group = await mount<HTMLZuvCheckboxGroupElement>(
    '<zuv-checkbox-group><zuv-checkbox value="a">A</zuv-checkbox><zuv-checkbox value="b" disabled>B</zuv-checkbox></zuv-checkbox-group>',
  );
  // No row has the value "c" yet; the one appended below has to pick up its state from here.
  group.value = [
    { value: 'a', checked: true },
    { value: 'c', checked: true },
  ];
  group.disabled = true;
  const later = Object.assign(document.createElement('zuv-checkbox'), { value: 'c', textContent: 'C' });
  group.append(later);
  await settled();
  const states = () => [...group.querySelectorAll('zuv-checkbox')].map(row => [row.checked, row.disabled]);
  expect(states()).toEqual([
    [true, true],
    [false, true],
    [true, true],
  ]);
  group.disabled = false;
  group.value = '';
  // Read without waiting, so the rows must follow both properties synchronously. "B" was disabled
  // by itself and stays so.
  expect(states()).toEqual([
    [false, false],
    [false, true],
    [false, false],
  ]);
});

test('an error shows its text and colours the edge, but not that of a nested group', async () => {
  const group = await mount<HTMLZuvCheckboxGroupElement>(
    '<zuv-checkbox-group label="Topics"><zuv-checkbox-group is-child></zuv-checkbox-group></zuv-checkbox-group>',
  );
  const isMarked = () =>
    Array.from(
      group.querySelectorAll('.checkbox-group'),
      rows => getComputedStyle(rows).borderInlineStartColor !== 'rgba(0, 0, 0, 0)',
    );
  expect(isMarked()).toEqual([false, false]);
  group.error = true;
  await settled();
  expect(isMarked()).toEqual([true, false]);
  expect(inner(group, '.error-label').textContent).toBe('Required Selection');
});
