import { type Side, getCellsByColumn, positionStickyColumns } from '../table/sticky-columns';

/** The classes that were added to each cell, to remove them when its column changes. */
const given = new WeakMap<Element, string[]>();

/** Numbers the cells of the page's table by column, and makes them stick where their header does. */
export function layColumns(table: HTMLElement, getSide: (header: HTMLZuvThElement) => Side | undefined): void {
  const headers = Array.from(table.querySelectorAll<HTMLZuvThElement>('thead zuv-th'));
  const rows = table.querySelectorAll('tbody > tr, tfoot:not([inert]) > tr');
  const classes = headers.map((header, index) => {
    const side = getSide(header);
    const sticky = side ? ['zuv-is-sticky', `zuv-is-sticky--${side}`, `sticky-${side}-${index}`] : [];
    return [`zuv-data-table-col-${index}`, ...sticky];
  });
  if (!headers.length) return;
  for (const cells of [headers, ...Array.from(rows, getCellsByColumn)]) {
    cells.forEach((cell, index) => cell && giveClasses(cell, classes[index] ?? []));
  }
  positionStickyColumns(headers, rows);
}

function giveClasses(cell: HTMLElement, classes: string[]) {
  const former = given.get(cell)?.filter(name => !classes.includes(name)) ?? [];
  if (former.length) cell.classList.remove(...former);
  if (!classes.every(name => cell.classList.contains(name))) cell.classList.add(...classes);
  given.set(cell, classes);
}
