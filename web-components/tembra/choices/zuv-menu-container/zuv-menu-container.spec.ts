/*
 * Drives the list from outside: the tests set options, send the events that check boxes and search
 * fields send, and compare the drawn rows or the reported values. The options hold the state, so
 * reported values can be read right after a tick, while drawn rows are read only after waiting for
 * the render. Sample options have their label in lower case as value.
 */
import { inner, mount, nextEvent, recordEvents, settled, userEvent } from '../../testing';
import type { MenuOption } from './menu-option';

type List = HTMLZuvMenuContainerElement;

async function mountList(items: MenuOption[], settings: Partial<List> = {}): Promise<List> {
  const place = await mount('<div></div>');
  // The properties are set before the element enters the page, so the first render already has the
  // options.
  const list = Object.assign(document.createElement('zuv-menu-container'), { items, ...settings });
  place.append(list);
  await settled();
  return list;
}

/**
 * In page order, with "---" for the line after the chosen options; other dividers are left out.
 * The text for an empty list is a row too, so it shows up here.
 */
const labels = (list: List) =>
  Array.from(list.querySelectorAll('zuv-select-item, zuv-checkbox, .zuv-group-selected-items'), row =>
    row.matches('zuv-divider') ? '---' : row.textContent!.trim(),
  );
/**
 * Only sends the event, which must bubble to reach the list. The option has changed when this
 * returns; the box itself follows with the next render.
 */
const tick = (list: List, label: string, checked: boolean) => {
  const box = Array.from(list.querySelectorAll('zuv-checkbox')).find(row => row.textContent!.trim() === label)!;
  box.dispatchEvent(new CustomEvent('zuvCheckboxChanged', { bubbles: true, detail: { checked } }));
};
/**
 * `at` counts all check boxes, including the one for "Select all".
 */
const isTicked = (list: List, at: number) => {
  const box = list.querySelectorAll<HTMLElement & { checked?: boolean }>('zuv-checkbox')[at];
  return box.checked ?? box.hasAttribute('checked');
};
const search = async (bar: Element, value: string) => {
  bar.dispatchEvent(new CustomEvent('zuvChange', { bubbles: true, composed: true, detail: { value } }));
  await settled();
};
const fruit = (...names: string[]): MenuOption[] => names.map(label => ({ label, value: label.toLowerCase() }));

// 3 rows take 60 * 3 = 180, 10 rows would take 600 and are capped at 240, and without a count the
// current height less 16 is kept: 300 - 16 = 284.
test.each([
  [3, 180],
  [10, 240],
  [undefined, 284],
])('locks the size for %s rows', async (count, height) => {
  const list = await mountList(fruit('Apple', 'Fig'));
  list.style.cssText = 'box-sizing: border-box; width: 200px; height: 300px';
  await list.lockSize(count);
  expect([list.style.height, list.style.width]).toEqual([`${height}px`, '200px']);
});

test('rows keep their ids, and their automation id once, when the list is drawn again', async () => {
  // Neither option has an id, so each gets a number that is tied to its object and survives a
  // redraw.
  const options = [
    { label: 'Apple', attributes: { 'data-automation': 'apple', onclick: 'window.wasRun = true' } },
    { label: 'Fig' },
  ];
  const list = await mountList(options);
  const ids = () => Array.from(list.querySelectorAll('zuv-select-item'), ({ id }) => id);
  const before = ids();
  expect(new Set(before).size).toBe(2);
  await list.update();
  await settled();
  expect(ids()).toEqual(before);
  const row = inner(list, 'zuv-select-item');
  // The suffix is added to a copy of the attributes. If it were written to the option, the second
  // drawing would give "apple-item-item".
  expect([row.dataset['automation'], row.hasAttribute('onclick')]).toEqual(['apple-item', false]);
});

test('a long list is complete and in order soon after it is shown', async () => {
  const names = Array.from({ length: 300 }, (_, index) => `Person ${index}`);
  const list = await mountList(fruit(...names));
  // The first render draws 50 rows, and five more steps of 50 follow, each after a frame and a
  // timer, so the test has to poll.
  await vi.waitUntil(() => list.querySelectorAll('zuv-select-item').length === 300);
  await settled();
  expect(labels(list)).toEqual(names);
});

test('with infinite scroll further rows come as the user scrolls', async () => {
  const list = await mountList(fruit(...Array.from({ length: 400 }, (_, index) => `Person ${index}`)), {
    infiniteScroll: true,
  });
  list.style.height = '300px';
  await settled();
  const rows = () => list.querySelectorAll('zuv-select-item').length;
  const before = rows();
  // In a window 800 high, rows come in steps of ceil(800 / 34) + 1 = 25, until the last one starts
  // at least two window heights down.
  expect(before).toBeLessThan(200);
  const group = inner(list, 'zuv-select-item-group');
  group.scrollTop = group.scrollHeight;
  await vi.waitUntil(() => rows() > before);
});

test('"Select all" also chooses options that the search hides, and follows those that are shown', async () => {
  // The search for "P" finds every fruit but Fig, which is how the test tells hidden options from
  // shown ones.
  const options = [{ label: 'All', value: 'all', selectAll: true }, ...fruit('Apple', 'Fig', 'Grape', 'Pear')];
  const list = await mountList(options, { multiple: true, filterable: true });
  const chosen = async () => (await list.getChecked()).filter(({ checked }) => checked).map(({ value }) => value);
  await search(inner(list, 'zuv-searchbar'), 'P');
  expect(labels(list)).toEqual(['All', 'Apple', 'Grape', 'Pear']);
  // This goes through all items, not just those found, so Fig is chosen as well. The option for
  // "all" is never among the reported values.
  tick(list, 'All', true);
  expect(await chosen()).toEqual(['apple', 'fig', 'grape', 'pear']);
  tick(list, 'Pear', false);
  await settled();
  expect([isTicked(list, 0), await chosen()]).toEqual([false, ['apple', 'fig', 'grape']]);
  tick(list, 'Pear', true);
  await settled();
  // Only the shown options decide whether this box is ticked.
  expect(isTicked(list, 0)).toBe(true);
});

test('chosen options come first, and no row moves while the user ticks', async () => {
  const options = fruit('Apple', 'Fig', 'Grape', 'Pear');
  options[2].selected = true;
  const list = await mountList(options, { multiple: true, groupSelectedItems: true });
  const before = ['Grape', '---', 'Apple', 'Fig', 'Pear'];
  expect(labels(list)).toEqual(before);
  tick(list, 'Pear', true);
  await settled();
  // A tick redraws the same arrangement, so Pear stays below the line until the list is updated.
  expect(labels(list)).toEqual(before);
  await list.update();
  await settled();
  // Chosen options keep their order in the list, whichever was ticked first.
  expect(labels(list)).toEqual(['Grape', 'Pear', '---', 'Apple', 'Fig']);
});

test("the OK button of a select's list reports the ticked values", async () => {
  // A plain element will do as the owner; together with `multiple` and no dialog it brings up the
  // footer with the button.
  const isSelect = document.createElement('div');
  const list = await mountList(fruit('Apple', 'Fig', 'Pear'), { multiple: true, isSelect, okString: 'OK' });
  tick(list, 'Pear', true);
  tick(list, 'Apple', true);
  // Listening starts before the click, or the event could be missed.
  const dismissed = nextEvent<{ value: unknown }>(list, 'zuvDismiss');
  await userEvent.click(inner(list, '.zuv-select-footer zuv-button'));
  // Pear was ticked first, but the values come in the order of the options.
  expect((await dismissed).detail.value).toEqual(['apple', 'pear']);
});

test("in a dialog the list follows the dialog's search field", async () => {
  const dialog = await mount(`
    <zuv-dialog content-type="menu"><zuv-searchbar></zuv-searchbar><zuv-menu-container></zuv-menu-container></zuv-dialog>`);
  const list = inner<List>(dialog, 'zuv-menu-container');
  // With `dialog` set, the list draws no search field of its own and looks for the one in the
  // dialog around it.
  Object.assign(list, { dialog: true, filterable: true, items: fruit('Apple', 'Fig'), emptyLabel: 'Nothing' });
  await settled();
  for (const [text, found] of [
    ['fi', ['Fig']],
    ['x', ['Nothing']],
    ['', ['Apple', 'Fig']],
  ] as const) {
    // This event starts outside the list, which hears it only through its listener on the
    // document.
    await search(inner(dialog, 'zuv-searchbar'), text);
    expect(labels(list)).toEqual(found);
  }
});

test('a row without a handler clicks its entry, one with a handler runs that, a disabled one neither', async () => {
  const ref = document.createElement('div');
  const clicks = recordEvents(ref, 'click');
  const onClick = vi.fn();
  // The entries share one element and have no ids, so they would all get the same row id. The "-"
  // added to repeated ids lets each click find its own option instead of the first.
  const list = await mountList([
    { label: 'A', ref },
    { label: 'B', ref, onClick },
    { label: 'C', ref, disabled: true },
  ]);
  for (const row of list.querySelectorAll('zuv-select-item')) row.click();
  // Only A clicks the shared element: B runs its handler instead, and C is ignored.
  expect([clicks.length, onClick.mock.calls.length]).toEqual([1, 1]);
});
