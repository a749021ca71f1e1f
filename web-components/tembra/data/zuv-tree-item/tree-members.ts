import type { CheckedState } from '../../forms/toggle/checked-state';

type Item = HTMLZuvTreeItemElement;

/** An attribute gives the state as text. Here the bare attribute does not mean checked. */
export function readItemState(state: unknown): CheckedState {
  return String(state) === 'mixed' ? 'mixed' : isChecked(state);
}

export function isChecked(state: unknown): boolean {
  return String(state) === 'true';
}

const isMarked = ({ selectable, selectableGroup }: Item) => selectable || selectableGroup;

/** The nearest items below that can be checked. Those further down belong to them. */
export function findMembers(item: Element): Item[] {
  const below = item.querySelectorAll<Item>(':scope > zuv-tree-branch > zuv-tree-item');
  return Array.from(below).flatMap(child => (isMarked(child) ? [child] : findMembers(child)));
}

/** The item to whose members this one belongs. */
export function findGroup(item: Element): Item | null | undefined {
  let above = item.parentElement?.closest('zuv-tree-item');
  while (above && !isMarked(above)) above = above.parentElement?.closest('zuv-tree-item');
  return above;
}

const treesWithBranches = new WeakMap<Element, boolean>();

/** Asked by all items of a tree while they are drawn, and looked up once for them. */
export function hasBranches(tree: Element): boolean {
  let answer = treesWithBranches.get(tree);
  if (answer === undefined) {
    answer = tree.querySelector('zuv-tree-branch') !== null;
    treesWithBranches.set(tree, answer);
    setTimeout(() => treesWithBranches.delete(tree));
  }
  return answer;
}
