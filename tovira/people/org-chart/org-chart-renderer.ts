/*
 * Turns the positions, states and flags of the rows and cells into styles, classes and attributes
 * of their elements. Offsets are computed into the model first and reach the screen when a render
 * method runs, so the order of those calls matters. renderAll redraws everything, while
 * renderRowContainers, slideRow and renderRowNubs write little more than transforms and opacity.
 * The will-change hints are separate and stay until they are cleared.
 */
import {
  OrgChartCellState,
  OrgChartRowState,
  RowPosition,
  clamp,
  type GhostRow,
  type OrgChartCell,
  type OrgChartRow,
  type OrgChartStage,
} from './org-chart-model';

/** Writes the chart's model to its elements. Call the methods that set styles in an animation frame. */
export class OrgChartRenderer {
  private readonly rowWillChanges: HTMLElement[] = [];
  private readonly sliderWillChanges: HTMLElement[] = [];

  constructor(
    private readonly stage: OrgChartStage,
    private readonly rows: readonly OrgChartRow[],
    private readonly cells: readonly OrgChartCell[][],
    private readonly drawPerson: (cell: OrgChartCell) => void,
  ) {}

  determineRowOffsets(): void {
    this.rows.forEach(row => this.determineRowOffset(row));
  }

  /** Puts a row at rest. */
  determineRowOffset(row: OrgChartRow): void {
    const { rowHeight, focusedAvatarScale, ghostManagerRow, ghostReportsRow } = this.stage;
    // With a row height of 200, the rows rest at 0, 200 and 400, and the ghosts at -200 and 600.
    // That is just outside the stage, where renderRowContainers doesn't display them.
    row.y = row.position * rowHeight;
    row.opacity = 1;
    if (row.centerCell) row.centerCell.avatarScale = row.position === RowPosition.CENTER ? focusedAvatarScale : 1;
    if (row.position === RowPosition.TOP) ghostManagerRow.y = row.y - rowHeight;
    if (row.position === RowPosition.BOTTOM) ghostReportsRow.y = row.y + rowHeight;
  }

  determineRowSliderWidth({ sliderRef, totalCount }: OrgChartRow): void {
    sliderRef.style.width = `${totalCount * this.stage.cellWidth}px`;
  }

  determineRowSliderOffset(row: OrgChartRow): void {
    // A sliderAt of 3 with cells of 120 px gives -360. A sliderAt of -1 gives 120, which leaves
    // the first column empty.
    row.x = -row.sliderAt * this.stage.cellWidth;
  }

  setRowInitialPositions(): void {
    for (const row of this.rows) [row.initialX, row.initialY] = [row.x, row.y];
  }

  renderAll(): void {
    const cells = this.cells.flat();
    const focusedCell = cells.find(({ elementRef }) => elementRef.matches(':focus'));
    // Read before the rows are drawn, because drawing rewrites the labels. Without a focused cell
    // it is undefined, and the focus is left alone.
    const label = focusedCell?.elementRef.ariaLabel;
    this.rows.forEach(row => this.renderRow(row));
    this.renderRowContainers();
    this.sortRows();
    // Cells are reused, so the focus follows the person and not the cell.
    if (focusedCell?.elementRef.ariaLabel !== label)
      cells.find(({ elementRef }) => elementRef.ariaLabel === label)?.elementRef.focus({ preventScroll: true });
  }

  /** Sorts the rows' elements as they are on the screen. Doesn't move the one with the focus, which would lose it. */
  private sortRows(): void {
    // Sorts a copy, since renderCellAvatar looks rows up in this.rows by id.
    const elements = [...this.rows].sort((a, b) => a.position - b.position).map(({ elementRef }) => elementRef);
    if (elements.every((element, index) => !index || element.previousElementSibling === elements[index - 1])) return;
    const index = Math.max(
      0,
      elements.findIndex(element => element.matches(':focus-within')),
    );
    // The others are put around the row at index. With the focus in the last of three, index is 2:
    // two go before it and none after. Without a focus, the first row is the anchor.
    elements[index].before(...elements.slice(0, index));
    elements[index].after(...elements.slice(index + 1));
  }

  renderRow(row: OrgChartRow): void {
    row.elementRef.dataset['position'] = String(row.position);
    this.updateRowStateClass(row);
    this.renderRowSlider(row);
    this.renderRowCells(row);
    // Clean cells are included, as tabIndex depends on the row's sliderAt and not just on the
    // cell.
    for (const cell of this.cells[row.id]) this.renderCellAvatar(cell);
    this.renderRowNubs(row);
  }

  renderRowContainers(): void {
    const { rowHeight, ghostManagerRow, ghostReportsRow } = this.stage;
    for (const row of this.rows) {
      row.elementRef.style.transform = `translate3d(0, ${row.y}px, 0)`;
      this.setOpacity(row.elementRef, row.opacity);
      // A row that moves to the top keeps only the person who becomes the manager.
      const others = clamp(row.y / rowHeight, 0, 1);
      // At a row height of 200 and a y of 50, the others have an opacity of 0.25. At 0 they are
      // also hidden, as an element that is merely transparent could still get the focus.
      for (const cell of this.cells[row.id]) {
        const opacity = cell === row.centerCell ? 1 : others;
        this.setOpacity(cell.elementRef, opacity);
        cell.elementRef.style.visibility = opacity ? '' : 'hidden';
      }
      if (row.centerCell) this.transformCellAvatar(row.centerCell);
    }
    for (const ghost of [ghostManagerRow, ghostReportsRow]) {
      // An invisible spinner would still drain the battery.
      const isOnStage = ghost.y > -rowHeight && ghost.y < 3 * rowHeight;
      ghost.elementRef.style.display = isOnStage ? '' : 'none';
      ghost.elementRef.style.transform = `translate3d(0, ${ghost.y}px, 0)`;
      this.updateRowStateClass(ghost);
    }
  }

  updateRowStateClass({ elementRef, state }: OrgChartRow | GhostRow): void {
    for (const name of Object.values(OrgChartRowState)) elementRef.classList.toggle(name, name === state);
  }

  renderRowSlider(row: OrgChartRow): void {
    this.determineRowSliderWidth(row);
    this.slideRow(row);
  }

  slideRow({ sliderRef, x }: OrgChartRow): void {
    sliderRef.style.transform = `translate3d(${x}px, 0, 0)`;
  }

  renderRowCells(row: OrgChartRow): void {
    // Drawing a person drops the photo and asks for it again, so clean cells are skipped. Whoever
    // changes a cell's data, x or state must set dirty, or the old content stays.
    for (const cell of this.cells[row.id].filter(({ dirty }) => dirty)) {
      cell.dirty = false;
      cell.elementRef.hidden = cell.state === OrgChartCellState.HIDDEN;
      cell.elementRef.classList.toggle('ghost', cell.state === OrgChartCellState.GHOST);
      cell.elementRef.style.transform = `translateX(${cell.x}px)`;
      this.drawPerson(cell);
      this.renderCellAvatar(cell);
    }
  }

  /** A nub's avatar stays at the edge until its cell has caught up with it. */
  renderRowNubs(row: OrgChartRow): void {
    if (row.position === RowPosition.TOP) return;
    const { cellWidth, avatarToEdge, nubSize } = this.stage;
    // How far the slider is from its resting place. With cells of 120 px, avatars of 64 and nubs
    // of 14, full is 28 + 14 = 42, so at rest the nubs are shifted by 42 and -42. After a travel
    // of 30, the left one is shifted by 12 and has not moved on the screen, while the right one
    // keeps -42 and goes along with its cell. From a whole cell on, both are 0.
    const travel = row.x + row.sliderAt * cellWidth;
    const full = Math.abs(travel) >= cellWidth ? 0 : avatarToEdge + nubSize;
    this.offsetAvatar(row.leftNubCell, Math.max(0, full - Math.max(0, travel)));
    this.offsetAvatar(row.rightNubCell, Math.min(0, -full - Math.min(0, travel)));
  }

  offsetAvatar(cell: OrgChartCell | undefined, offsetX: number): void {
    if (!cell) return;
    cell.avatarOffsetX = offsetX;
    this.transformCellAvatar(cell);
  }

  renderCellAvatar(cell: OrgChartCell): void {
    const column = cell.position - this.rows[cell.rowId].sliderAt;
    // The Tab key leaves out the people at the edges, who are only partly visible.
    cell.elementRef.tabIndex = column >= 0 && column < this.stage.cellsPerRow ? 0 : -1;
    cell.elementRef.ariaCurrent = String(cell.isFocused);
    cell.elementRef.classList.toggle('focused', cell.isFocused);
    this.transformCellAvatar(cell);
  }

  transformCellAvatar({ avatarRef, avatarOffsetX, avatarScale }: OrgChartCell): void {
    // The scale is applied first, so the offset isn't enlarged along with the avatar.
    avatarRef.style.transform = `translateX(${avatarOffsetX}px) scale(${avatarScale})`;
  }

  setOpacity(element: HTMLElement, opacity: number): void {
    element.style.opacity = String(opacity);
  }

  setRowWillChanges(): void {
    const hint = hinter(this.rowWillChanges);
    for (const row of this.rows) {
      const isCenter = row.position === RowPosition.CENTER;
      hint(row.elementRef, isCenter ? 'transform' : 'transform, opacity');
      hint(row.centerCell?.avatarRef, 'transform');
      if (!isCenter) continue;
      for (const cell of this.cells[row.id]) if (cell !== row.centerCell) hint(cell.elementRef, 'opacity');
    }
    hint(this.stage.ghostManagerRow.elementRef, 'transform');
    hint(this.stage.ghostReportsRow.elementRef, 'transform');
  }

  setRowSliderWillChanges({ sliderRef, leftNubCell, rightNubCell }: OrgChartRow): void {
    const hint = hinter(this.sliderWillChanges);
    const nubParts = [leftNubCell, rightNubCell].flatMap(nub => [nub?.avatarRef, nub?.labelRef]);
    for (const element of [sliderRef, ...nubParts]) hint(element, 'transform');
  }

  clearRowWillChanges(): void {
    // splice empties the same list that the hinter fills, so a second call has nothing to do.
    for (const element of this.rowWillChanges.splice(0)) element.style.willChange = '';
  }

  clearSliderWillChanges(): void {
    for (const element of this.sliderWillChanges.splice(0)) element.style.willChange = '';
  }
}

/**
 * Skips missing elements, so callers can pass on a cell that a row doesn't have.
 */
const hinter = (hinted: HTMLElement[]) => (element: HTMLElement | undefined, properties: string) => {
  if (!element) return;
  element.style.willChange = properties;
  hinted.push(element);
};
