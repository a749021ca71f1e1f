/*
 * Mounts small trees from HTML strings, works them by keyboard, by click and by setting `checked`,
 * then reads back the focus, `aria-checked` and the tree's value. The markup helpers use one name
 * as an item's id, value and label, so the same word finds an item, answers to its first letter
 * and appears in the results. Changes spread from item to item asynchronously, so most tests await
 * `settled` before they read.
 */
import { mount, recordEvents, settled, userEvent } from '../../testing';

type Item = HTMLZuvTreeItemElement;

const leaf = (name: string, attributes = '') =>
  `<zuv-tree-item id="${name}" value="${name}" ${attributes}><div slot="item">${name}</div></zuv-tree-item>`;
/**
 * The branch starts closed unless `branch` says otherwise, as 'expandable expanded' does.
 */
const parent = (name: string, attributes: string, children: string, branch = 'expandable') => `
  <zuv-tree-item id="${name}" value="${name}" ${attributes}>
    <div slot="item">${name}</div><zuv-tree-branch slot="branch" ${branch}>${children}</zuv-tree-branch>
  </zuv-tree-item>`;
const item = (name: string) => document.getElementById(name) as Item;
const focused = () => document.activeElement?.id;

test('the arrow keys and letters walk through what is shown', async () => {
  await mount(`<zuv-tree>
    ${parent('europe', 'tabindex="0"', leaf('spain') + leaf('norway'))}${leaf('asia')}${leaf('africa')}
  </zuv-tree>`);
  await userEvent.keyboard('{Tab}');
  // Each pair is a key and the item that has the focus afterwards. The second ArrowUp stays on
  // europe because nothing lies above it. The first ArrowRight leaves the focus where it is, the
  // second enters the branch. No label begins with x, so that key falls back to the first item.
  // The first ArrowLeft climbs from spain to europe and the second closes it, which is why
  // ArrowDown then reaches asia and not spain.
  const steps = [
    ['{ArrowDown}', 'asia'],
    ['{ArrowUp}', 'europe'],
    ['{ArrowUp}', 'europe'],
    ['{ArrowRight}', 'europe'],
    ['{ArrowRight}', 'spain'],
    ['n', 'norway'],
    ['{End}', 'africa'],
    ['x', 'europe'],
    ['s', 'spain'],
    ['{ArrowLeft}', 'europe'],
    ['{ArrowLeft}', 'europe'],
    ['{ArrowDown}', 'asia'],
  ];
  // The walk is compared as a whole, so a failure shows where each key led.
  const walked: unknown[][] = [];
  for (const [key] of steps) {
    await userEvent.keyboard(key);
    await settled();
    walked.push([key, focused()]);
  }
  expect(walked).toEqual(steps);
  // Every move must take the tab stop away from the item that had it.
  expect(document.querySelectorAll('zuv-tree-item[tabindex="0"]')).toHaveLength(1);
});

test('without a current item Tab leads to the tree, and Down to its first item', async () => {
  await mount(`<zuv-tree>${leaf('asia')}${leaf('africa')}</zuv-tree>`);
  // With no current item the index is -1: ArrowUp looks for item -2 and does nothing, ArrowDown
  // takes item 0.
  await userEvent.keyboard('{Tab}{ArrowUp}{ArrowDown}');
  // The key handler doesn't wait for the move to end, so the focus is polled.
  await vi.waitUntil(() => focused() === 'asia');
});

test('groups and their items follow each other', async () => {
  const tree = await mount<HTMLZuvTreeElement>(`<zuv-tree multi-selectable>
    ${parent('world', 'selectable-group', parent('europe', 'selectable-group', leaf('spain', 'selectable checked') + leaf('norway', 'selectable')) + leaf('asia', 'selectable'))}
  </zuv-tree>`);
  await settled();
  const states = () =>
    ['world', 'europe', 'spain', 'norway', 'asia'].map(name => item(name).getAttribute('aria-checked'));
  // One checked leaf of two makes europe mixed, and a mixed group makes world mixed in turn.
  expect(states()).toEqual(['mixed', 'mixed', 'true', 'false', 'false']);
  item('world').checked = true;
  await settled();
  expect(states()).toEqual(['true', 'true', 'true', 'true', 'true']);
  // Groups are checked too, but the value lists only the leaves, in page order.
  expect(await tree.getTreeValue()).toEqual(['spain', 'norway', 'asia']);
  item('norway').checked = false;
  await settled();
  expect(states()).toEqual(['mixed', 'mixed', 'true', 'false', 'true']);
  // World is not touched here: it must become unchecked because both of its children are.
  item('europe').checked = false;
  item('asia').checked = false;
  await settled();
  expect(states()).toEqual(['false', 'false', 'false', 'false', 'false']);
});

test('a single choice replaces the previous one, and the row and its mark are checked once', async () => {
  const tree = await mount<HTMLZuvTreeElement>(`<zuv-tree single-selectable>
    ${parent('europe', '', leaf('spain', 'selectable checked'), 'expandable expanded')}${leaf('asia', 'selectable')}
  </zuv-tree>`);
  expect(await tree.getTreeValue()).toBe('spain');
  const changes = recordEvents<{ checked: boolean }>(tree, 'zuvTreeItemChanged');
  // This click lands on the mark, the next one on the row's text.
  await userEvent.click(item('asia').querySelector('zuv-radio-icon')!);
  expect(await tree.getTreeValue()).toBe('asia');
  await userEvent.click(item('spain').querySelector('[slot="item"]')!);
  expect(await tree.getTreeValue()).toBe('spain');
  const log = changes.map(({ target, detail }) => `${(target as Item).id} ${detail.checked}`);
  // Two entries for each click, the new choice before the one it replaces. If mark and row both
  // reacted to one click, there would be more.
  expect(log).toEqual(['asia true', 'spain false', 'spain true', 'asia false']);
});

test('Enter follows the link of an item', async () => {
  await mount(`<zuv-tree>
    <zuv-tree-item tabindex="0"><a slot="item" href="#norway">Norway</a></zuv-tree-item>
  </zuv-tree>`);
  await userEvent.keyboard('{Tab}{Enter}');
  expect(location.hash).toBe('#norway');
  // The address is put back without a new history entry, so the hash doesn't stay behind for later
  // tests.
  history.replaceState(null, '', location.pathname + location.search);
});
