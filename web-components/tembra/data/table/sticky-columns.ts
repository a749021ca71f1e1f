export type Side = 'left' | 'right';

/** The cells of a row by column. One that spans several columns belongs to none. */
export function getCellsByColumn(row: Element): (HTMLElement | undefined)[] {
  return (Array.from(row.children) as HTMLTableCellElement[]).flatMap(cell =>
    cell.colSpan > 1 ? Array.from({ length: cell.colSpan }, () => undefined) : [cell],
  );
}

/** Gives each sticky cell the width of the sticky columns between it and its edge as its offset. */
export function positionStickyColumns(headers: HTMLElement[], rows: Iterable<Element>): void {
  // Measure everything before writing anything, so that the browser lays out the table only once.
  const columns = (['left', 'right'] as const).flatMap(side => {
    const sticky = headers.filter(header => header.classList.contains(`zuv-is-sticky--${side}`));
    if (side === 'right') sticky.reverse();
    let width = 0;
    return sticky.map(header => {
      const offset = `${width}px`;
      const isLast = header === sticky.at(-1);
      // Measuring forces a layout of the whole table, which a single sticky column doesn't need.
      if (!isLast) width += header.getBoundingClientRect().width;
      return { side, offset, index: headers.indexOf(header), isLast };
    });
  });
  if (!columns.length) return;
  for (const cells of [headers, ...Array.from(rows, getCellsByColumn)]) {
    for (const { side, offset, index, isLast } of columns) {
      cells[index]?.style.setProperty(side, offset);
      cells[index]?.classList.toggle('zuv-is-last-sticky', isLast);
    }
  }
}
