/** The first match inside a document or shadow root. */
export function queryInRoot<E extends Element = HTMLElement>(root: ParentNode, selector: string): E | null {
  return root.querySelector<E>(selector);
}

/** The first match inside the root, else in the whole document. */
export function findTarget<E extends Element = HTMLElement>(
  root: ParentNode,
  selector: string | null | undefined,
): E | null {
  if (!selector) return null;
  return queryInRoot<E>(root, selector) ?? (root === document ? null : queryInRoot<E>(document, selector));
}

/**
 * The elements right inside a parent. The `children` of an element without a shadow root leave out what it rendered
 * itself.
 */
export function getChildElements(parent: ParentNode): Element[] {
  return Array.from(parent instanceof Element ? parent.querySelectorAll(':scope > *') : parent.children);
}

/** The list cut into slices of the given size; the last may be shorter. */
export function chunkArray<T>(list: readonly T[], size: number): T[][] {
  if (!(size >= 1)) return [];
  return Array.from({ length: Math.ceil(list.length / size) }, (_, index) =>
    list.slice(index * size, (index + 1) * size),
  );
}

/** Whether two index paths lead to the same menu entry. The empty path leads to none. */
export function isSelectedPath(selected: readonly number[] | undefined, path: readonly number[]): boolean {
  return !!selected?.length && selected.length === path.length && path.every((index, at) => index === selected[at]);
}

let lastId = 0;

/** An id that no other element of the page has. */
export function makeUniqueId(prefix: string): string {
  let id: string;
  do id = `${prefix}-${lastId++}`;
  while (document.getElementById(id));
  return id;
}
