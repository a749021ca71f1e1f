/*
 * Mounts the tree list in a page and checks search, choice, group ticking and the search field
 * threshold through what a user or the surrounding select can observe. A shared helper mounts the
 * list with its settings, and others look up items by value or list the visible ones. After a
 * change that leads to a new render, the tests wait for it before they read the page.
 */
import { expectAccessible, inner, mount, recordEvents, settled, userEvent } from '../../testing';
import type { TreeOption } from './tree-nodes';

type List = HTMLZuvTreeMenuContainerElement;

const PLACES: TreeOption[] = [
  { label: 'Europe', value: 'europe' },
  { label: 'Spain', value: 'spain', parent: 'europe' },
  { label: 'Norway', value: 'norway', parent: 'europe' },
  { label: 'Asia', value: 'asia' },
  { label: 'Japan', value: 'japan', parent: 'asia' },
];

/**
 * Properties are set before the element joins the page, because the list works out which branches
 * start open only once, when it loads.
 */
async function mountList(settings: Partial<List>): Promise<List> {
  const place = await mount('<div></div>');
  const list = Object.assign(document.createElement('zuv-tree-menu-container'), { items: PLACES, ...settings });
  place.append(list);
  await settled();
  return list;
}

/**
 * Items in closed branches or hidden by a search can still be in the DOM, so only those with a
 * layout box count.
 */
const shown = (list: List) =>
  Array.from(list.querySelectorAll('zuv-tree-item'))
    .filter(item => item.getClientRects().length)
    .map(({ value }) => value);
const item = (list: List, value: string) =>
  Array.from(list.querySelectorAll('zuv-tree-item')).find(candidate => candidate.value === value)!;
const search = async (list: List, value: string) => {
  inner(list, 'zuv-searchbar').dispatchEvent(new CustomEvent('zuvChange', { detail: { value } }));
  await settled();
};

test('a search opens the way to what it finds, and keeps the choice', async () => {
  const list = await mountList({ multiple: true, filterable: true, okString: 'OK' });
  item(list, 'japan').checked = true;
  await search(list, 'spa');
  expect(shown(list)).toEqual(['europe', 'spain']);
  item(list, 'spain').checked = true;
  // The order is that of the tree, not of ticking, and Japan counts although the search has
  // removed it from the page.
  expect(await list.getChecked()).toEqual(['spain', 'japan']);
  await search(list, 'asia');
  expect(shown(list)).toEqual(['asia']);
  await search(list, 'nothing');
  await expectAccessible(list);
  expect(inner(list, '.empty-label').textContent).toBe('No options found.');
  await search(list, '');
  expect(shown(list)).toEqual(['europe', 'asia']);
  expect(['spain', 'norway', 'japan'].map(value => String(item(list, value).checked))).toEqual([
    'true',
    'false',
    'true',
  ]);
  expect(list.querySelectorAll('zuv-tree-item[tabindex="0"]')).toHaveLength(1);
});

test('a single choice is reported once, even if it was already chosen', async () => {
  const items = [
    { label: 'Spain', value: 'spain', selected: true },
    { label: 'Japan', value: 'japan' },
  ];
  const list = await mountList({ selectable: true, items });
  const choices = recordEvents<{ value: string }>(list, 'zuvDismiss');
  await userEvent.click(item(list, 'japan'));
  await userEvent.click(item(list, 'japan'));
  // Setting new options is not a choice by the user.
  list.items = [
    { label: 'Spain', value: 'spain', selected: true },
    { label: 'Japan', value: 'japan' },
  ];
  await settled();
  // Each click reports, even the second on the same item; the preselected Spain in the new options
  // adds no third event.
  expect(choices.map(({ detail }) => detail.value)).toEqual(['japan', 'japan']);
  expect(await list.getChecked()).toBe('spain');
});

test('ticking a group counts for all below it, drawn or not', async () => {
  const items = Array.from({ length: 5 }, (_, group) => ({
    label: `Team ${group}`,
    value: `team${group}`,
    children: Array.from({ length: 60 }, (_, person) => ({ label: 'Person', value: `${group}-${person}` })),
  }));
  const list = await mountList({ items, multiple: true, parentSelectable: true });
  const team = item(list, 'team4');
  const people = items[4].children.map(({ value }) => value);
  // The first team's 60 people bring the drawn nodes from 5 to 65, past the limit of 40, so the
  // last team's branch stays undrawn.
  expect(item(list, people[0])).toBeUndefined();
  team.checked = true;
  expect(await list.getChecked()).toEqual(people);
  await team.expand();
  await vi.waitUntil(() => item(list, people[59])?.getAttribute('aria-checked') === 'true');
  item(list, people[0]).checked = false;
  await settled();
  // With 59 of 60 people ticked the group is mixed, and its own value is never among the results.
  expect([team.getAttribute('aria-checked'), await list.getChecked()]).toEqual(['mixed', people.slice(1)]);
});

// The default threshold is 20 and must be exceeded.
test.each([
  [20, null],
  [21, 'zuv-searchbar'],
])('%i options', async (length, tag) => {
  const items = Array.from({ length }, (_, index) => ({ label: `${index}`, value: `${index}` }));
  const list = await mountList({ items, selectable: true });
  expect(list.querySelector('zuv-searchbar')?.localName ?? null).toBe(tag);
});
