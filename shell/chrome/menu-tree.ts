import { type MenuItem, MenuType } from './menu-model';

/** Finds an item at any depth. */
export function findMenuItemById(menuItems: readonly MenuItem[], id: string): MenuItem | undefined {
  for (const item of menuItems) {
    const found = item.id === id ? item : findMenuItemById(item.menuItems ?? [], id);
    if (found) return found;
  }
  return undefined;
}

/** All items of a tree by their id, groups included. */
export function getMenuItemMap(menuItems: readonly MenuItem[], map = new Map<string, MenuItem>()) {
  for (const item of menuItems) {
    map.set(item.id, item);
    getMenuItemMap(item.menuItems ?? [], map);
  }
  return map;
}

/** What users see of a menu, and where it leads. */
export const outlineOf = (menuItems: readonly MenuItem[]): string =>
  JSON.stringify([...getMenuItemMap(menuItems).values()].map(({ id, label, url }) => [id, label, url]));

/** The automation id for the markup. */
export function automationIdOf({ automationid, id }: MenuItem): string {
  return (automationid || id || '').toLowerCase().replace(/\s+/g, '');
}

export const isGroup = (item: MenuItem): boolean => item.type === MenuType.MENU_PARENT;

/** Whether an item belongs to a module, by the part of its id before the first dot. */
export const isOfModule = (item: MenuItem, moduleID: string): boolean => item.id.split('.')[0] === moduleID;
