/*
 * Shows slotted cells as a grid and moves the focus among them by keyboard. Setting `shown` only
 * raises a flag; the focus follows after the render. That path and the keys both end in
 * `focusCell`, which leaves a single cell as the tab stop. Choosing is up to the cells, and Escape
 * goes out as an event.
 */
import { Component, Element, Event, type EventEmitter, Host, Listen, Method, Prop, Watch, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/**
 * Positions to move by in rows of three: from cell 4, up leads to 1 and down to 7. Left and right
 * run on across row ends, from 2 to 3.
 */
const STEPS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -3, ArrowDown: 3 };

/** The months or the years of a `zuv-calendar`, in rows of three. It takes the focus when it is shown. */
@Component({ tag: 'zuv-calendar-grid', styleUrl: 'zuv-calendar-grid.scss', scoped: true })
export class ZuvCalendarGrid {
  private isOpening = false;

  @Element() private host!: HTMLElement;

  @Prop() shown = false;

  /** Escape was pressed in the grid. */
  @Event() zuvItemCanceled!: EventEmitter<void>;

  @Watch('shown')
  protected followShown(shown: boolean) {
    this.isOpening = shown;
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  /**
   * The focus waits until `zuv-shown` is on the host. The flag is then cleared, or every later
   * render would pull the focus back.
   */
  componentDidRender() {
    if (this.isOpening) void this.setFocus();
    this.isOpening = false;
  }

  /** Focuses the selected cell, or else the first that can be chosen. */
  @Method()
  async setFocus(): Promise<void> {
    const enabled = this.cells.filter(({ disabled }) => !disabled);
    const cell = enabled.find(({ selected }) => selected) ?? enabled[0];
    if (!cell) return;
    // Puts the cell in the middle of the view: at offset 400, with a height of 40 in a grid of
    // 200, it scrolls to 320. The browser limits values beyond either end.
    this.host.scrollTop = cell.offsetTop - (this.host.clientHeight - cell.offsetHeight) / 2;
    await this.focusCell(cell);
  }

  /**
   * Read anew at each use, since the slotted cells can change.
   */
  private get cells() {
    return Array.from(this.host.querySelectorAll('zuv-calendar-grid-cell'));
  }

  private async focusCell(cell: HTMLZuvCalendarGridCellElement | undefined) {
    // A step past the edge or onto a disabled cell ends here, and the focus stays where it was.
    if (!cell || cell.disabled) return;
    for (const other of this.cells) other.focusable = other === cell;
    await cell.setFocus();
  }

  /** Paging through the years isn't reported to the page. */
  @Listen('scroll', { passive: true })
  @Listen('wheel', { passive: true })
  protected handleScroll(event: Event) {
    event.stopPropagation();
  }

  @Listen('keydown')
  protected handleKeys(event: KeyboardEvent) {
    const { key } = event;
    const { cells } = this;
    // Only Home and End skip disabled cells; the arrows count all of them, or the columns would
    // shift.
    const enabled = cells.filter(({ disabled }) => !disabled);
    const index = cells.findIndex(cell => cell.contains(event.target as Node));
    if (key === 'Escape') this.zuvItemCanceled.emit();
    else if (key === 'Home' || key === 'End') void this.focusCell(enabled.at(key === 'Home' ? 0 : -1));
    else if (key in STEPS) void this.focusCell(cells[index + STEPS[key]]);
    else return;
    // Reached for each handled key, even if the focus didn't move, so arrows don't scroll the
    // page. Others, such as Tab and Enter, pass through.
    event.preventDefault();
    event.stopPropagation();
  }

  render() {
    return (
      <Host role="grid" class={{ 'zuv-shown': this.shown }}>
        <div class="zuv-grid-list" role="rowgroup">
          <slot></slot>
        </div>
      </Host>
    );
  }
}
