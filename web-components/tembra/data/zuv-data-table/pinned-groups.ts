/**
 * Moves a table's header or footer into a pinned state and back, while an empty copy holds the
 * place in the table. `update` compares positions and pins or releases, so it has to be called
 * whenever the page scrolls; `resize` carries the column widths over from the copies. Both rely on
 * the map of pinned groups, which has an entry only while a group is pinned.
 */
const PINNED = { thead: 'zuv-fixed-headers', tfoot: 'zuv-fixed-footers' } as const;

type GroupTag = keyof typeof PINNED;

const cellsOf = (group: Element) => Array.from(group.querySelectorAll<HTMLElement>(':scope > tr > *'));

/**
 * Keeps a table's header and footer in the viewport while the page scrolls. The page's own group is pinned, so that its
 * controls still work; a copy keeps its place in the table.
 */
export class PinnedGroups {
  private readonly pinned = new Map<GroupTag, { group: HTMLElement; copy: HTMLElement }>();

  constructor(
    private readonly host: HTMLElement,
    private readonly wrapper: HTMLElement,
  ) {
    // Scroll events of elements do not bubble, so only a capturing listener on the host hears the
    // wrapper and the pinned groups.
    host.addEventListener('scroll', this.syncScrolling, { capture: true, passive: true });
  }

  /** Pins or releases one group at most. */
  update(wanted: { headers: boolean; footers: boolean }): void {
    for (const [tag, { group }] of this.pinned) {
      if (!this.host.contains(group) || !(tag === 'thead' ? wanted.headers : wanted.footers)) this.release(tag);
    }
    const table = this.host.querySelector('table')?.getBoundingClientRect();
    const header = this.findInFlow('thead')?.getBoundingClientRect();
    if (!table || !header) return;
    const footer = this.findInFlow('tfoot')?.getBoundingClientRect();
    const topLine = this.readOffset('--zuv-data-table-fixed-headers-top');
    const bottomLine = innerHeight - this.readOffset('--zuv-data-table-fixed-footers-bottom');

    // With an offset of 56 and a header 40 high, the header is pinned once its top reaches 56, and
    // only while the table's bottom is below 96, so that it never hangs out under the table.
    const pinsHeader = wanted.headers && header.top <= topLine && table.bottom > topLine + header.height;
    const pinsFooter =
      wanted.footers &&
      !!footer &&
      table.top < innerHeight - header.height - footer.height &&
      table.bottom > bottomLine;
    if (pinsHeader && !this.pinned.has('thead')) this.pin('thead');
    else if (pinsFooter && !this.pinned.has('tfoot')) this.pin('tfoot');
    else if (!pinsHeader && this.pinned.has('thead')) this.release('thead');
    else if (!pinsFooter) this.release('tfoot');
  }

  /** Lines the pinned cells up with the columns. */
  resize(): void {
    if (!this.pinned.size) return;
    const { left, width } = this.wrapper.getBoundingClientRect();
    for (const { group, copy } of this.pinned.values()) {
      // The copy is part of the table's layout and the pinned group is not, so the copy has the
      // true widths. Cells are paired by their order.
      const widths = cellsOf(copy).map(cell => cell.getBoundingClientRect().width);
      Object.assign(group.style, { left: `${left}px`, width: `${width}px` });
      cellsOf(group).forEach((cell, index) => {
        if (index in widths) cell.style.minWidth = cell.style.maxWidth = `${widths[index]}px`;
      });
      group.scrollLeft = this.wrapper.scrollLeft;
    }
  }

  releaseAll(): void {
    for (const tag of this.pinned.keys()) this.release(tag);
  }

  /**
   * While a group is pinned this finds its copy, which lacks the class. `update` therefore
   * measures the place in the table; the pinned group's own position would tell nothing about when
   * to release it.
   */
  private findInFlow(tag: GroupTag) {
    return this.host.querySelector<HTMLElement>(`${tag}:not(.${PINNED[tag]})`);
  }

  private readOffset(property: string) {
    return parseInt(this.host.style.getPropertyValue(property), 10) || 0;
  }

  /**
   * The shape is copied before the class is added, while the cells still have their sizes in the
   * table. The entry must be in the map before `resize` runs, which reads it.
   */
  private pin(tag: GroupTag) {
    const group = this.findInFlow(tag)!;
    const copy = copyShape(group);
    if (tag === 'thead') group.before(copy);
    else group.after(copy);
    group.classList.add(PINNED[tag]);
    this.host.classList.add('zuv-page-sticky');
    this.pinned.set(tag, { group, copy });
    this.resize();
  }

  private release(tag: GroupTag) {
    const { group, copy } = this.pinned.get(tag) ?? {};
    // `update` may ask to release a footer that is not pinned; that ends here.
    if (!group || !copy) return;
    this.pinned.delete(tag);
    copy.remove();
    group.classList.remove(PINNED[tag]);
    Object.assign(group.style, { left: '', width: '' });
    for (const cell of cellsOf(group)) cell.style.minWidth = cell.style.maxWidth = '';
    if (!this.pinned.size) this.host.classList.remove('zuv-page-sticky');
  }

  private readonly syncScrolling = ({ target }: Event) => {
    // Each write can cause a scroll event of its own. Once the positions are equal, writing them
    // again scrolls nothing, and the echo ends.
    const scrollers = [this.wrapper, ...Array.from(this.pinned.values(), ({ group }) => group)];
    const source = scrollers.find(scroller => scroller === target);
    if (source) for (const scroller of scrollers) if (scroller !== source) scroller.scrollLeft = source.scrollLeft;
  };
}

/** Empty cells of the same sizes. A deep copy would repeat ids and controls, and each `zuv-th` would render twice. */
function copyShape(group: HTMLElement): HTMLElement {
  const copy = document.createElement(group.localName);
  // The table's mutation observer skips inert nodes, so inserting or removing a copy does not
  // cause a render.
  copy.inert = true;
  // Chromium 156 would leave out the lines of the rows below it in columns that stick to the left.
  copy.style.border = '0';
  copy.setAttribute('aria-hidden', 'true');
  for (const row of group.querySelectorAll(':scope > tr')) {
    const rowCopy = copy.appendChild(document.createElement('tr'));
    for (const cell of row.querySelectorAll<HTMLTableCellElement>(':scope > *')) {
      const { width, height } = cell.getBoundingClientRect();
      const cellCopy = rowCopy.appendChild(document.createElement('th'));
      Object.assign(cellCopy, { colSpan: cell.colSpan ?? 1, rowSpan: cell.rowSpan ?? 1 });
      Object.assign(cellCopy.style, {
        width: `${width}px`,
        minWidth: `${width}px`,
        height: `${height}px`,
        padding: '0',
      });
    }
  }
  return copy;
}
