import type { NavMenuItem, NavMenuSection } from './user-menu-api';

const HIGHEST_COUNT = 99;

/** The user's tabs or sections, then the host's. Those with the same id are merged. */
export function joinMenus<T extends NavMenuSection>(...lists: (T[] | undefined)[]): T[] {
  const joined = new Map<string, T>();
  for (const menu of lists.flatMap(list => list ?? [])) {
    const earlier = joined.get(menu.uniqueId);
    const children = [...(earlier?.children ?? []), ...(menu.children ?? [])];
    joined.set(menu.uniqueId, { ...earlier, ...menu, children });
  }
  return [...joined.values()];
}

/** Copies of the elements and all below them, each with its index path. The offset counts at the top level only. */
export function generatePath<T extends NavMenuItem>(list: T[], offset = 0, parentPath: number[] = []): T[] {
  return list.map((entry, index) => {
    const path = [...parentPath, index + offset];
    return { ...entry, path, ...(entry.children && { children: generatePath(entry.children, 0, path) }) };
  });
}

/** All entries below the given ones, parents before their children. */
export function entriesBelow(parents: NavMenuItem[]): NavMenuItem[] {
  return parents.flatMap(({ children }) => children ?? []).flatMap(child => [child, ...entriesBelow([child])]);
}

export function startingCounts(menus: NavMenuItem[]): Record<string, number> {
  return Object.fromEntries(
    entriesBelow(menus).flatMap(({ uniqueId, badge }) => (badge?.value ? [[uniqueId, badge.value]] : [])),
  );
}

export function toBadgeValue(count: unknown): string | undefined {
  if (typeof count !== 'number' || !count) return undefined;
  return count > HIGHEST_COUNT ? `${HIGHEST_COUNT}+` : String(count);
}

/** Whether the entry's element has the attribute with that value. */
export function carries(entry: NavMenuItem, name: string, value: string): boolean {
  return Object.entries({ ...entry.attributes, id: entry.uniqueId }).some(
    ([own, ownValue]) => own.toLowerCase() === name.toLowerCase() && String(ownValue) === value,
  );
}

/** The entries that are not hidden, in the order in which they are shown. */
export function shownEntries({ children }: NavMenuItem, alphabetically: boolean): NavMenuItem[] {
  const shown = (children ?? []).filter(({ hide }) => !hide);
  return alphabetically ? shown.sort((one, other) => nameOf(one).localeCompare(nameOf(other))) : shown;
}

function nameOf({ label, htmlLabel }: NavMenuItem): string {
  return label ?? htmlLabel?.replace(/<[^>]*>/g, '') ?? '';
}
