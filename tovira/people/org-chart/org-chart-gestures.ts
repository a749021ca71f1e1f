/*
 * Turns taps and pans on the org chart into movements of its rows and, where they lead to another
 * person, a new focus. A pan has its intent fixed by `handleDragStart`, shifts positions in
 * `handleDrag` and snaps to a resting place from `handleDragRelease`; a tap starts such an
 * animation directly. `gesture` carries the intent and row between these calls, and
 * `chart.readyForGestures` shuts new gestures out while the rows change places. Each snap ends by
 * letting the chart settle in its new state.
 */
import { isSamePerson, type EmployeeRecord } from '@tovira/core/people';
import type { OrgChart } from './org-chart';
import {
  OrgChartCellState,
  OrgChartRowState,
  POOL_LENGTH,
  RowPosition,
  clamp,
  type OrgChartCell,
  type OrgChartRow,
} from './org-chart-model';

/**
 * Starts at 1 so that each intent is truthy, because `gesture.intent` is false when there is none.
 */
export enum OrgChartGestureIntent {
  SLIDE_CENTER = 1,
  SLIDE_BOTTOM,
  VERTICAL_DRAG,
}

/** The fields of a recogniser's event that the chart uses. Velocities are in px/ms. */
interface GestureEvent {
  target: EventTarget | null;
  deltaX: number;
  deltaY: number;
  velocityX: number;
  velocityY: number;
  /** "panup", "pandown", "panleft" or "panright". */
  additionalEvent?: string;
}

const { SLIDE_CENTER, SLIDE_BOTTOM, VERTICAL_DRAG } = OrgChartGestureIntent;

// Milliseconds
const POP_DURATION = 150;
/**
 * Time constant of the exponential approach: after 125 ms about 37 % of the way remains, after 375
 * ms about 5 %.
 */
const SNAP_DECAY = 125;
/**
 * A cap that is rarely met: with this decay, only a way of almost 15000 px would still be outside
 * the tolerance after a second.
 */
const SNAP_LIMIT = 1000;
/** How long a released row would keep the finger's speed: this decides at which cell it stops. */
const GLIDE = 200;

/** A snap ends this close to its target, in px. */
const SNAP_TOLERANCE = 5;
/** A vertical pan moves the focus beyond this share of a row's height, or at this speed. */
const MOVE_SHARE = 0.25;
const FLICK_SPEED = 0.3;

const easeInQuad = (progress: number) => progress * progress;

/**
 * Id 0 is valid. It passes the check because that tests the attribute's text, and "0" is truthy;
 * undefined means that there is no such ancestor.
 */
function idOfAncestor(target: EventTarget | null, attribute: string): number | undefined {
  const id = target instanceof Element && target.closest(`[${attribute}]`)?.getAttribute(attribute);
  return id ? Number(id) : undefined;
}

/** Moves the chart with the finger and lets it settle. Handlers change the model; styles are written in frames. */
export class OrgChartGestures {
  /**
   * `intent` outlives `started`: after a row is released it stays set until the snap ends. That is
   * how a settling row is told from one at rest.
   */
  private readonly gesture = { started: false, intent: false as OrgChartGestureIntent | false, rowId: 0, deltaY: 0 };

  constructor(
    private readonly chart: OrgChart,
    private readonly openProfile: (person: EmployeeRecord) => void,
    private readonly prefersReducedMotion: () => boolean = () => false,
  ) {
    // After a rebuild the recorded row and offset no longer apply, so drag events are ignored
    // until a new pan starts.
    chart.rebuilt$.subscribe(() => this.endGesture());
  }

  handleTap({ target }: Pick<GestureEvent, 'target'>): void {
    const { chart } = this;
    const id = idOfAncestor(target, 'data-cell-id');
    if (!chart.readyForGestures || id === undefined) return;
    // Cell ids count through the pool of one row after another: if `POOL_LENGTH` were 10, id 23
    // would be cell 3 of row 2.
    const cell = chart.cells[Math.floor(id / POOL_LENGTH)][id % POOL_LENGTH];
    if (!cell.data) return;
    if (isSamePerson(cell.data, chart.focusedEmployee$.value)) return this.openProfile(cell.data);

    if (this.gesture.intent && this.gesture.rowId !== cell.rowId) {
      // Another row is still settling; it must not stay between two places.
      const row = chart.rows[this.gesture.rowId];
      // `sliderAt` is the resting place in cells, so this puts the row back where it last settled.
      this.slideTo(row, -row.sliderAt * chart.stage.cellWidth);
      this.drawSlide(row);
    }
    // A frame left over from the snap would later call `finishSlide` with the old target, in the
    // middle of the new animation.
    this.cancelSnapSlider();
    this.endGesture();
    this.focusOnCell(cell);
  }

  handleDragStart({ target, additionalEvent, deltaX, deltaY }: GestureEvent): void {
    const { chart, gesture } = this;
    // Outside a row the index is -1, which gives undefined and ends the method below.
    const row = chart.rows[idOfAncestor(target, 'data-row-id') ?? -1] as OrgChartRow | undefined;
    if (!chart.readyForGestures || !row) return;
    // Looked up by the row's position: the top row can't slide, the centre and bottom rows have an
    // intent each.
    const slide = [false as const, SLIDE_CENTER, SLIDE_BOTTOM][row.position];

    if (gesture.intent && gesture.intent === slide) {
      // The finger catches a row that is still settling.
      gesture.started = true;
      // Otherwise the snap would keep pulling against the finger. The positions are recorded anew
      // because `rowSlideHandler` adds the pan's distance to `initialX`.
      this.cancelSnapSlider();
      chart.renderer.setRowInitialPositions();
      return;
    }
    if (gesture.started || gesture.intent) return;

    // A very quick pan is recognised before it has a direction.
    const isVertical = additionalEvent
      ? ['panup', 'pandown'].includes(additionalEvent)
      : Math.abs(deltaY) > Math.abs(deltaX);
    // A sideways pan where nothing can slide, on the top row or on one without people, becomes a
    // vertical drag.
    const intent = (!isVertical && row.totalCount > 0 && slide) || VERTICAL_DRAG;
    Object.assign(gesture, { started: true, intent, rowId: row.id, deltaY: 0 });
    chart.renderer.setRowInitialPositions();
    if (intent !== VERTICAL_DRAG) return chart.renderer.setRowSliderWillChanges(row);
    chart.updateGhostReportsRowState();
    chart.renderer.setRowWillChanges();
  }

  handleDrag(event: GestureEvent): void {
    const { started, intent, rowId } = this.gesture;
    if (!started) return;
    if (intent === VERTICAL_DRAG) this.verticalDragHandler(event);
    else this.rowSlideHandler(event, this.chart.rows[rowId]);
  }

  /**
   * Leaves `intent` to the two branches: `releaseRows` clears it at once, `snapSlider` only when
   * the row has come to rest.
   */
  handleDragRelease(event: GestureEvent): void {
    if (!this.gesture.started) return;
    this.gesture.started = false;
    if (this.gesture.intent === VERTICAL_DRAG) this.releaseRows(event);
    else this.snapSlider(event, this.chart.rows[this.gesture.rowId]);
  }

  private verticalDragHandler({ deltaY }: GestureEvent): void {
    const { stage, manager$, refs, renderer } = this.chart;
    // The rows move by one height at most, upward only if there are reports and downward only if
    // there is a manager. With a height of 200 and no manager, a pan of 80 gives 0 and one of -260
    // gives -200 if there are reports.
    const highest = refs.bottomRow.totalCount ? -stage.rowHeight : 0;
    this.gesture.deltaY = clamp(deltaY, highest, manager$.value ? stage.rowHeight : 0);
    this.offsetRowsBy(this.gesture.deltaY);
    this.chart.onNextFrame('verticalDrag', () => renderer.renderRowContainers());
  }

  private rowSlideHandler({ deltaX }: GestureEvent, row: OrgChartRow): void {
    this.slideTo(row, row.initialX + deltaX);
    // A pop from the previous slide writes the same avatar offsets and scale, and would work
    // against the finger.
    this.chart.cancelFrame(`animateInNubs ${row.id}`);
    if (row.position === RowPosition.CENTER) this.chart.cancelFrame('animateFocusedEmployee');
    this.chart.onNextFrame('rowSlider', () => this.drawSlide(row));
  }

  private releaseRows({ velocityY }: GestureEvent): void {
    const { chart } = this;
    const { rowHeight } = chart.stage;
    const { deltaY } = this.gesture;
    // Positive while the finger still moves the way it has dragged, negative once it has turned
    // back.
    const speed = velocityY * Math.sign(deltaY);
    // With a height of 200 the share is 50 px. Released at rest, a drag of 60 moves the focus and
    // one of 40 doesn't; at a speed of 0.4 the 40 are enough, while 60 px thrown back at 0.4
    // return.
    const moves = speed > FLICK_SPEED || (speed > -FLICK_SPEED && Math.abs(deltaY) > rowHeight * MOVE_SHARE);
    this.endGesture();
    chart.readyForGestures = false;
    // The snap counts from where the finger left the rows, so its amplitude is only the rest of
    // the way: 140 after a drag of 60 with a height of 200.
    chart.renderer.setRowInitialPositions();

    const snapBy = (name: string, amplitude: number, end: () => void, limit = SNAP_LIMIT) =>
      this.snap(name, amplitude, limit, end, progress => {
        this.offsetRowsBy(amplitude * progress);
        chart.renderer.renderRowContainers();
      });
    // A positive offset needs a manager, since `verticalDragHandler` clamps it to 0 without one;
    // hence the `!`.
    if (moves && deltaY > 0) snapBy('snapDown', rowHeight - deltaY, () => chart.shiftRowsDown(chart.manager$.value!));
    else if (moves && chart.refs.bottomRow.centerCell?.state === OrgChartCellState.HAS_DATA) {
      // Only if the person in the middle of the bottom row has loaded, as they are to get the
      // focus; otherwise the rows go back.
      snapBy('snapUp', -rowHeight - deltaY, () => chart.shiftRowsUp());
    } else snapBy('snapVerticalReset', -deltaY, () => chart.renderStage(true), 2 * SNAP_LIMIT);
  }

  /** Lets a released row glide to a whole cell. The gate stays open, so that the finger can catch it. */
  private snapSlider({ velocityX }: GestureEvent, row: OrgChartRow): void {
    const { cellWidth, centerPosOffset } = this.chart.stage;
    // The cell at which the row last rested. The loop below steps toward it and stops there at the
    // latest, so it always ends.
    const restIndex = row.sliderAt + centerPosOffset;
    // Takes the cell that the row would reach by gliding on. With cells of 100 px, a centre offset
    // of 2, x at -130 and a velocity of -0.4, the way is 210 px, which rounds to 2 cells and gives
    // index 4, if the row has that many people.
    let index = clamp(Math.round(-(row.x + velocityX * GLIDE) / cellWidth) + centerPosOffset, 0, row.totalCount - 1);
    // An employee who hasn't loaded yet can't get the focus.
    while (row.position === RowPosition.CENTER && index !== restIndex && !row.loadedData[index])
      index += Math.sign(restIndex - index);

    const start = row.x;
    const amplitude = -(index - centerPosOffset) * cellWidth - start;
    // Doesn't run if the finger catches the row, since the frame that leads here is then
    // cancelled.
    const end = () => {
      this.endGesture();
      this.finishSlide(row, index);
    };
    this.snap('rowSlider', amplitude, SNAP_LIMIT, end, progress => {
      this.slideTo(row, start + amplitude * progress);
      this.drawSlide(row);
    });
  }

  /**
   * Brings the tapped cell to the centre, moving the rows and sliding its own row with one shared
   * progress. A cell above moves everything down, one below moves it up, and one in the centre row
   * only slides.
   */
  private focusOnCell(cell: OrgChartCell): void {
    const { chart } = this;
    const { stage, renderer } = chart;
    const row = chart.rows[cell.rowId];
    const index = cell.position;
    const offsetX = -(index - stage.centerPosOffset) * stage.cellWidth - row.x;
    const offsetY = (RowPosition.CENTER - row.position) * stage.rowHeight;
    chart.readyForGestures = false;
    for (const name of [`animateInNubs ${row.id}`, 'animateFocusedEmployee']) chart.cancelFrame(name);
    if (offsetY > 0) stage.ghostManagerRow.state = OrgChartRowState.LOADING;
    if (offsetY < 0) {
      chart.updateGhostReportsRowState(cell.data);
      // Takes the centre role at once, so that `offsetRowsBy` enlarges the avatar of the tapped
      // cell and not that of the cell it replaces.
      row.centerCell = cell;
    }
    // A nub's avatar is drawn off its place, toward the edge. On its way to the centre the cell
    // loses that role and the offset with it.
    for (const side of ['leftNubCell', 'rightNubCell'] as const) {
      if (row[side] !== cell) continue;
      row[side] = undefined;
      renderer.offsetAvatar(cell, 0);
    }
    renderer.setRowInitialPositions();
    renderer.setRowWillChanges();
    renderer.setRowSliderWillChanges(row);

    const end = () => {
      if (offsetY > 0) return chart.shiftRowsDown(chart.manager$.value!);
      if (!offsetY) return this.finishSlide(row, index);
      // The row below must rest on the tapped cell before it moves up and becomes the centre row.
      chart.settleRow(row, index - stage.centerPosOffset);
      chart.shiftRowsUp();
    };
    // The length of the diagonal serves only to decide when the snap is close enough; the drawing
    // scales each axis by itself.
    this.snap('animateToCell', Math.hypot(offsetX, offsetY), SNAP_LIMIT, end, progress => {
      if (offsetY) this.offsetRowsBy(offsetY * progress);
      this.slideTo(row, row.initialX + offsetX * progress);
      this.drawSlide(row);
      renderer.renderRowContainers();
    });
  }

  private finishSlide(row: OrgChartRow, index: number): void {
    const { chart } = this;
    const sliderAt = index - chart.stage.centerPosOffset;
    const hasMoved = sliderAt !== row.sliderAt;
    chart.settleRow(row, sliderAt);
    const movesFocus = hasMoved && row.position === RowPosition.CENTER;
    // Only a centre row that came to rest on another cell changes the focus. The pops come last,
    // because they use the centre and nub cells as they are after settling.
    if (movesFocus) chart.focusOnCenterCell();
    else chart.renderStage(true);
    if (hasMoved) this.animateInNubs(row);
    if (movesFocus) this.animateFocusedEmployee(row.centerCell!);
  }

  private animateFocusedEmployee(cell: OrgChartCell): void {
    const { stage, renderer } = this.chart;
    this.pop('animateFocusedEmployee', share => {
      cell.avatarScale = 1 + (stage.focusedAvatarScale - 1) * share;
      renderer.renderCellAvatar(cell);
    });
  }

  private animateInNubs(row: OrgChartRow): void {
    const { stage, renderer } = this.chart;
    // The row's id is part of the name, so that one row's pop can be cancelled without stopping
    // that of another.
    this.pop(`animateInNubs ${row.id}`, share => {
      const offset = stage.avatarToEdge + stage.nubSize * share;
      renderer.offsetAvatar(row.leftNubCell, offset);
      renderer.offsetAvatar(row.rightNubCell, -offset);
    });
  }

  /** Over one cell of travel the focused avatar shrinks and the person's reports fade. */
  private slideTo(row: OrgChartRow, x: number): void {
    const { stage, refs } = this.chart;
    row.x = x;
    this.chart.updateVisibleCellsWithData(row);
    if (row.position !== RowPosition.CENTER) return;
    // Distance from the resting place in cells. With cells of 100 px, `sliderAt` 1 and x at -130
    // it is 0.3, so the reports have an opacity of 0.7 and a focused scale of 1.5 shrinks to 1.35.
    const travel = clamp(Math.abs(x + row.sliderAt * stage.cellWidth) / stage.cellWidth, 0, 1);
    if (row.centerCell) row.centerCell.avatarScale = stage.focusedAvatarScale - (stage.focusedAvatarScale - 1) * travel;
    refs.bottomRow.opacity = 1 - travel;
  }

  /**
   * Writes to the page what `slideTo` put into the model, so it has to follow it. Only the centre
   * row affects the focused avatar and the opacity of the reports.
   */
  private drawSlide(row: OrgChartRow): void {
    const { renderer, refs } = this.chart;
    renderer.slideRow(row);
    renderer.renderRowCells(row);
    renderer.renderRowNubs(row);
    if (row.position !== RowPosition.CENTER) return;
    if (row.centerCell) renderer.renderCellAvatar(row.centerCell);
    renderer.setOpacity(refs.bottomRow.elementRef, refs.bottomRow.opacity);
  }

  /** Counts from the recorded positions. Avatars grow toward the centre, and a row fades as it leaves the stage. */
  private offsetRowsBy(distance: number): void {
    const { rows, refs, stage } = this.chart;
    for (const row of rows) {
      row.y = row.initialY + distance;
      const fromCenter = Math.abs(row.y / stage.rowHeight - RowPosition.CENTER);
      // Fully opaque up to one row from the centre and gone at two: at a distance of 1.5 rows the
      // opacity is 0.5, and the avatar has its normal size.
      row.opacity = clamp(2 - fromCenter, 0, 1);
      if (row.centerCell) row.centerCell.avatarScale = 1 + (stage.focusedAvatarScale - 1) * clamp(1 - fromCenter, 0, 1);
    }
    // The ghost rows take their places from rows that the loop has just moved, so this must come
    // after it.
    stage.ghostManagerRow.y = refs.topRow.y - stage.rowHeight;
    stage.ghostReportsRow.y = refs.bottomRow.y + stage.rowHeight;
  }

  /** Approaches its target exponentially; the last frame lands exactly on it. */
  private snap(
    name: string,
    amplitude: number,
    limit: number,
    end: () => void,
    draw: (progress: number) => void,
  ): void {
    const startedAt = Date.now();
    const step = () => {
      const elapsed = Date.now() - startedAt;
      const remaining = Math.exp(-elapsed / SNAP_DECAY);
      // A way of 140 px comes within the tolerance after about 420 ms. With reduced motion the
      // first frame is also the last and jumps to the target.
      const goesOn =
        Math.abs(amplitude) * remaining > SNAP_TOLERANCE && elapsed < limit && !this.prefersReducedMotion();
      // The final draw at 1 comes before `end`, which thus starts from the exact target and not
      // from up to 5 px beside it.
      draw(goesOn ? 1 - remaining : 1);
      if (goesOn) this.chart.onNextFrame(name, step);
      else end();
    };
    // A snap without any distance also goes through a frame, so `end` is called for it as well.
    this.chart.onNextFrame(name, step);
  }

  private pop(name: string, draw: (share: number) => void): void {
    const startedAt = Date.now();
    const step = () => {
      // Limited to 1, so a late frame can't overshoot. After half the time, 75 ms, the easing has
      // covered a quarter of the change.
      const progress = this.prefersReducedMotion() ? 1 : Math.min(1, (Date.now() - startedAt) / POP_DURATION);
      draw(easeInQuad(progress));
      if (progress < 1) this.chart.onNextFrame(name, step);
    };
    this.chart.onNextFrame(name, step);
  }

  private cancelSnapSlider(): void {
    // `rowSlideHandler` draws under the same frame name as `snapSlider`, so this also drops a
    // drawing that is still waiting.
    this.chart.cancelFrame('rowSlider');
  }

  /**
   * The row id and offset keep their old values; they count only while a gesture has an intent,
   * and the next start overwrites them.
   */
  private endGesture(): void {
    Object.assign(this.gesture, { started: false, intent: false });
  }
}
