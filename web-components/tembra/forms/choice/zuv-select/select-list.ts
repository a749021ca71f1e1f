import type { ListOverlay } from '../../../choices/list-opener';
import { hasMethod, hasSetFocus } from '../../../utils';

export const LISTS = 'zuv-menu-container, zuv-tree-menu-container';
const TREE_ITEM = 'zuv-tree-item';

type TreeItem = HTMLElement & { select(focus?: boolean): Promise<void> };

interface ListSettings {
  /** The list was opened with a key. */
  byKey: boolean;
  hasSearch: boolean;
}

/** Moves the focus to the search field or the chosen row. */
export async function focusMenu(overlay: ListOverlay, { byKey, hasSearch }: ListSettings): Promise<void> {
  const list = overlay.querySelector<HTMLZuvMenuContainerElement>('zuv-menu-container');
  if (hasSearch) {
    const search = overlay.querySelector('zuv-searchbar');
    if (byKey && hasSetFocus(search)) return search.setFocus(true);
    // In a dialog, focusing the search field would open the phone's keyboard: users tap it when they need it.
    if (await list?.focusSearch()) return;
  }
  const row = overlay.querySelector<HTMLZuvSelectItemElement>('zuv-select-item, zuv-checkbox');
  if (byKey) await overlay.querySelector('zuv-select-item-group')?.focusOnChild();
  else if (hasSetFocus(row)) await row.setFocus(false);
  overlay.querySelector('.zuv-ssi-selected')?.scrollIntoView({ block: 'nearest' });
}

export async function focusTree(overlay: ListOverlay, { byKey, hasSearch }: ListSettings): Promise<void> {
  const search = overlay.querySelector('zuv-searchbar.tree-search');
  const isInPopover = overlay.localName !== 'zuv-dialog';
  if (hasSearch && (byKey || isInPopover) && hasSetFocus(search)) return search.setFocus(true);
  const chosen = byKey ? overlay.querySelector(`${TREE_ITEM}:is([aria-checked="true"], [aria-checked="mixed"])`) : null;
  const item = (chosen ?? overlay.querySelector(TREE_ITEM)) as TreeItem | null;
  if (item && hasMethod(item, 'select')) await item.select(byKey || !isInPopover);
}

/** The elements between which Tab cycles in the overlay. In a tree it stops at one item only. */
export function assignFirstAndLastChildElements(
  overlay: ListOverlay,
  { hasSearch, multiple, currentItem }: { hasSearch: boolean; multiple: boolean; currentItem?: HTMLElement },
): void {
  const rows = overlay.querySelectorAll<HTMLElement>(`zuv-select-item, zuv-checkbox, ${TREE_ITEM}`);
  const buttons = overlay.querySelectorAll<HTMLElement>('zuv-button');
  const search = hasSearch ? overlay.querySelector<HTMLElement>('zuv-searchbar') : null;
  const current = currentItem ?? overlay.querySelector<HTMLElement>(`${TREE_ITEM}[tabindex="0"]`);
  overlay.firstChildElement = search ?? current ?? rows[0];
  const hasButtons = multiple || overlay.localName === 'zuv-dialog';
  overlay.lastChildElement = (hasButtons && buttons[buttons.length - 1]) || (current ?? rows[rows.length - 1]);
}
