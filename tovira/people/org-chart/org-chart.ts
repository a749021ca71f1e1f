/*
 * Keeps three rows of pooled cells in step with the person in focus. A full load clears the rows,
 * fetches the person with their manager, reports and peers, and fills each row from the answer. A
 * move up or down gives the rows new positions instead, so that only the relatives not yet on show
 * have to load. Both go through `follow`, which closes the gesture gate, draws the loading state
 * and opens the gate in the frame that draws the result. `rebuilt$` ends whatever the previous
 * build still had under way.
 */
import type { LoggerService } from '@frame/contracts';
import { isSamePerson, isSamePersonById, type EmployeeId, type EmployeeRecord } from '@tovira/core/people';
import { BehaviorSubject, Subject, Subscription, finalize, forkJoin, take, takeUntil, type Observable } from 'rxjs';
import { employeesContains, indexOfPerson, type OrgChartDataService } from './org-chart-data';
import {
  OrgChartCellState,
  OrgChartRowState,
  POOL_LENGTH,
  RowPosition,
  readRows,
  type GhostRow,
  type OrgChartCell,
  type OrgChartRow,
  type OrgChartStage,
  type PeopleByIndex,
  type StageGeometry,
} from './org-chart-model';
import { OrgChartRenderer } from './org-chart-renderer';

const { TOP, CENTER, BOTTOM } = RowPosition;

interface OrgChartParts {
  /**
   * Must already contain the ghost rows, the rows and their cells, since the constructor looks
   * them up once.
   */
  host: HTMLElement;
  geometry: StageGeometry;
  data: OrgChartDataService;
  logger: LoggerService;
  /**
   * Page numbers and the first index of a page are worked out from this, so it must equal the
   * length of the pages that `data` loads.
   */
  pageSize: number;
  drawPerson(cell: OrgChartCell): void;
}

/**
 * The chart's three rows and the people in them: the manager, the focused person among their peers, their reports.
 * Each row shows its list through a small pool of cells and loads it page by page.
 */
export class OrgChart {
  /**
   * Shared with the renderer and changed in place, also when the size changes.
   */
  readonly stage: OrgChartStage;
  readonly rows: OrgChartRow[];
  /**
   * Indexed by row id, not by position: a row keeps its cells when it moves to another place in
   * the chart.
   */
  readonly cells: OrgChartCell[][];
  readonly renderer: OrgChartRenderer;
  /**
   * The rows by their present position. A rotation replaces this object, so references taken from
   * it earlier keep pointing to the same rows under their former names.
   */
  refs!: { topRow: OrgChartRow; centerRow: OrgChartRow; bottomRow: OrgChartRow };

  readonly focusedEmployee$ = new BehaviorSubject<EmployeeRecord | null>(null);
  /**
   * Also the owner of the centre row's list. It is null both for somebody without a manager and
   * while the manager is still loading.
   */
  readonly manager$ = new BehaviorSubject<EmployeeRecord | null>(null);
  /**
   * False from the start of a full load until its rows are filled. Moves within the chart leave it
   * true, so a failed move can still open the gate.
   */
  readonly initialDataLoaded$ = new BehaviorSubject(false);
  /** Why the last load failed. */
  readonly error$ = new BehaviorSubject<unknown>(null);
  /** The chart is being rebuilt: all animations must stop. */
  readonly rebuilt$ = new Subject<void>();

  private isGateOpen = false;
  /** By employee id, the `sliderAt` of the row of that person's reports. */
  private readonly reportsPositionMemory = new Map<EmployeeId, number>();
  private readonly rafHandles = new Map<string, number>();
  /**
   * Keys are the owner's id and the page number, so the same page isn't requested twice at once.
   */
  private readonly pagesUnderWay = new Set<string>();
  /** People whom the gateway leaves out are still missing after their page has loaded. */
  private readonly loadedPages = new Set<string>();
  private readonly loads = new Subscription();
  /**
   * Set when a load starts, not when it ends, so it can be ahead of `focusedEmployee$`.
   */
  private wantedId: EmployeeId = '';
  /**
   * What `retry` runs. Each `follow` and each failed page puts its own repetition here.
   */
  private repeatLoad = () => this.reload();

  constructor(private readonly parts: OrgChartParts) {
    const ghostRow = (selector: string): GhostRow => ({
      y: 0,
      state: null,
      elementRef: parts.host.querySelector(selector)!,
    });
    this.stage = {
      ...parts.geometry,
      ghostManagerRow: ghostRow('.ghost-manager'),
      ghostReportsRow: ghostRow('.ghost-reports'),
    };
    // Has to precede the renderer, which works on these same rows and cells.
    ({ rows: this.rows, cells: this.cells } = readRows(parts.host));
    this.renderer = new OrgChartRenderer(this.stage, this.rows, this.cells, parts.drawPerson);
    this.setupRowReferencesBasedOnPositionValue();
  }

  /** The gesture gate: while the focus moves, gestures are ignored. */
  get readyForGestures(): boolean {
    return this.isGateOpen;
  }

  /**
   * The element around the ghost row is marked as busy for as long as the gate is closed.
   */
  set readyForGestures(isOpen: boolean) {
    this.isGateOpen = isOpen;
    this.stage.ghostManagerRow.elementRef.parentElement!.setAttribute('aria-busy', String(!isOpen));
  }

  destroy(): void {
    // This also ends loads that are added later, because a closed Subscription unsubscribes them
    // at once.
    this.loads.unsubscribe();
    this.cancelFrames();
  }

  /** Replaces a drawing of the same name that is still waiting for its frame. */
  onNextFrame(name: string, draw: () => void): void {
    this.cancelFrame(name);
    const handle = requestAnimationFrame(() => {
      // Forgotten before drawing, so that `draw` can ask for another frame of the same name
      // without losing its handle.
      this.rafHandles.delete(name);
      draw();
    });
    this.rafHandles.set(name, handle);
  }

  cancelFrame(name: string): void {
    // Handles are never 0, so cancelling 0 does nothing when no frame is waiting.
    cancelAnimationFrame(this.rafHandles.get(name) ?? 0);
    this.rafHandles.delete(name);
  }

  resizeStage(geometry: StageGeometry): void {
    Object.assign(this.stage, geometry);
    // Remembered positions count from the left cell. With another number of cells per row, they
    // would put somebody else in the middle.
    this.reportsPositionMemory.clear();
    this.reload();
  }

  /** Does nothing if the employee is in the middle already, or will be once they have loaded. */
  show(id: EmployeeId): void {
    if (!isSamePersonById(this.wantedId, id)) this.loadOrgChartForEmployee(id);
  }

  reload(): void {
    if (this.wantedId) this.loadOrgChartForEmployee(this.wantedId);
  }

  /** Loads again what has failed. What the chart shows stays. */
  retry(): void {
    // Clears the error before the load starts again.
    this.focusOn(this.wantedId);
    this.repeatLoad();
  }

  loadOrgChartForEmployee(id: EmployeeId): void {
    const { data } = this.parts;
    // Must come before `follow`: it ends the loads of the previous build, whose answers would
    // otherwise fill the cleared rows. The new load subscribes afterwards and isn't touched.
    this.rebuilt$.next();
    this.loadedPages.clear();
    // A stage drawing that is still waiting could otherwise open the gate during this load.
    this.cancelFrames();
    this.readyForGestures = false;
    this.initialDataLoaded$.next(false);
    this.rows.forEach(row => this.clearRowState(row));
    this.focusOn(id);
    // `forkJoin` answers once all four have completed, so the rows are filled together or not at
    // all.
    const relatives$ = forkJoin([
      data.getEmployeeFromStore(id),
      data.getManagerFromStore(id),
      data.getDirectReportsFromStore(id),
      data.getPeersFromStore(id),
    ]);
    this.follow(relatives$, ([person, manager, reports, peers]) => {
      // Without the person among their peers, the chart opens at the manager instead, who then
      // becomes the wanted person too.
      if (manager && !employeesContains(peers, id)) return this.loadOrgChartForEmployee(manager.id);
      // The order matters: the row updates read the focused person, and the centre row needs the
      // manager as its owner before it can load pages or remember its place.
      this.focusedEmployee$.next(person);
      this.updateStateWithManager(manager);
      this.updateStateWithReports(reports);
      this.updateStateWithPeers(peers, manager);
      this.initialDataLoaded$.next(true);
    });
  }

  /** The focus moves to the person in the middle of the bottom row. */
  shiftRowsUp(): void {
    const { topRow, centerRow, bottomRow } = this.refs;
    // Has to happen before `focusOnCenterCell` replaces the focused person, who is now the
    // manager.
    this.manager$.next(this.focusedEmployee$.value);
    this.stage.ghostManagerRow.state = OrgChartRowState.LOADING;
    // The old top row goes to the bottom, where it is cleared and used for the next reports.
    this.rotate(centerRow, bottomRow, topRow);
    this.focusOnCenterCell();
  }

  /** The focus moves to the person in the middle of the centre row, whose reports then load. */
  focusOnCenterCell(): void {
    const { centerRow, bottomRow } = this.refs;
    // Callers must make sure that the centre cell holds a loaded person.
    const person = centerRow.centerCell!.data!;
    this.focusedEmployee$.next(person);
    this.focusOn(person.id);
    this.rememberPlace(centerRow);
    // With a total of 0 the row also stops counting as the former person's list, so a late page of
    // theirs can't land in it.
    this.clearRowState(bottomRow);
    bottomRow.state = person.directReports ? OrgChartRowState.LOADING : OrgChartRowState.NO_REPORTS;
    this.follow(this.parts.data.getDirectReportsFromStore(person.id), reports => this.updateStateWithReports(reports));
  }

  shiftRowsDown(manager: EmployeeRecord): void {
    const { data } = this.parts;
    const { topRow, centerRow, bottomRow } = this.refs;
    // The former peers become the bottom row with their people and position intact, so no reports
    // have to load.
    this.rotate(bottomRow, topRow, centerRow);
    this.focusedEmployee$.next(manager);
    // Until the next manager is known, the centre row has no owner and can neither load pages nor
    // store its place under the wrong person.
    this.manager$.next(null);
    this.focusOn(manager.id);
    // `bottomRow` was read before the rotation, so this is the row that now stands at the top.
    this.clearRowState(bottomRow);
    bottomRow.state = OrgChartRowState.LOADING;
    this.follow(
      forkJoin([data.getManagerFromStore(manager.id), data.getPeersFromStore(manager.id)]),
      ([next, peers]) => {
        this.updateStateWithManager(next);
        this.updateStateWithPeers(peers, next);
      },
    );
  }

  /** A row has stopped at another position. */
  settleRow(row: OrgChartRow, sliderAt: number): void {
    // The index of the person in the left cell. It is negative when the list starts further right:
    // at -1, the first person is in the second cell.
    row.sliderAt = sliderAt;
    this.bindRowWithData(row);
    this.rememberPlace(row);
  }

  updateGhostReportsRowState(next = this.refs.bottomRow.centerCell?.data): void {
    this.stage.ghostReportsRow.state = next?.directReports ? OrgChartRowState.LOADING : OrgChartRowState.NO_REPORTS;
  }

  updateVisibleCellsWithData(row: OrgChartRow, shouldLoad = false): void {
    const { cellWidth, cellsPerRow } = this.stage;
    // The first and the last one are the nubs.
    const first = Math.ceil(-row.x / cellWidth) - 1;
    // Starts with the whole pool; whatever the loop doesn't claim is hidden afterwards.
    const unused = new Set(this.cells[row.id]);
    const missingPages = new Set<number>();
    // With cells 100 wide, three per row and x at -200, `first` is 1 and the loop covers 1 to 5:
    // the three visible people from 2 to 4 and a nub on either side. The limits cut off indexes
    // before the first and after the last person.
    for (let index = Math.max(first, 0); index < Math.min(first + cellsPerRow + 2, row.totalCount); index++) {
      const cell = this.cellAt(row, index)!;
      unused.delete(cell);
      this.updateCellContentsWith(cell, index);
      // With pages of 30, index 29 belongs to page 1 and index 30 to page 2. The set turns several
      // gaps in one page into one request.
      if (shouldLoad && !row.loadedData[index]) missingPages.add(Math.ceil((index + 1) / this.parts.pageSize));
    }
    unused.forEach(cell => this.clearCellState(cell));
    missingPages.forEach(page => this.loadPage(row, page));
  }

  updateCellContentsWith(cell: OrgChartCell, index: number): void {
    const row = this.rows[cell.rowId];
    if (index >= row.totalCount) {
      this.parts.logger.warn('OrgChartSwiper: Trying to update a cell to a data index thats out of bounds.');
      this.clearCellState(cell);
    }
    // Somebody within the total who hasn't loaded yet is shown as a ghost.
    const data = row.loadedData[index] ?? null;
    const state = data ? OrgChartCellState.HAS_DATA : OrgChartCellState.GHOST;
    const focused = this.focusedEmployee$.value;
    cell.isFocused =
      row.position === CENTER && isSamePerson(data, focused) && index === indexOfPerson(row.loadedData, focused?.id);
    // Only the focused avatar may differ in size, so a cell that loses the focus goes back to 1.
    if (!cell.isFocused) cell.avatarScale = 1;
    // An unchanged cell isn't marked dirty. Focus and scale are set before this check because they
    // can change while the person stays.
    if (cell.state === state && cell.position === index && cell.data?.id === data?.id) return;
    Object.assign(cell, { dirty: true, state, data, position: index, x: index * this.stage.cellWidth });
  }

  private updateStateWithManager(manager: EmployeeRecord | null): void {
    const row = this.refs.topRow;
    this.manager$.next(manager);
    this.clearRowState(row);
    row.state = manager ? null : OrgChartRowState.NO_MANAGER;
    this.stage.ghostManagerRow.state = row.state ?? OrgChartRowState.LOADING;
    // Minus the centre offset puts index 0 in the middle: with an offset of 1, the left cell would
    // be index -1, which has no cell.
    if (manager) this.fillRow(row, [manager], 1, -this.stage.centerPosOffset);
  }

  private updateStateWithPeers(peers: PeopleByIndex, manager: EmployeeRecord | null): void {
    const { centerPosOffset } = this.stage;
    const person = this.focusedEmployee$.value!;
    const index = indexOfPerson(peers, person.id);
    // The gateway may leave this person out of the list of their peers, although the user can go up to them.
    if (!manager || index < 0) return this.fillRow(this.refs.centerRow, [person], 1, -centerPosOffset);
    // The larger count wins, so that no loaded person lies beyond the end of the row. Index 30
    // with a centre offset of 1 gives a position of 29.
    this.fillRow(this.refs.centerRow, peers, Math.max(manager.directReports, peers.length), index - centerPosOffset);
    this.rememberPlace(this.refs.centerRow);
  }

  private updateStateWithReports(reports: PeopleByIndex): void {
    const { cellsPerRow, centerPosOffset } = this.stage;
    const row = this.refs.bottomRow;
    const { id, directReports } = this.focusedEmployee$.value!;
    // The loaded list decides whether there are reports at all; the person's own count can only
    // make the row longer.
    const totalCount = reports.length ? Math.max(directReports, reports.length) : 0;
    row.state = reports.length ? null : OrgChartRowState.NO_REPORTS;
    // A remembered position comes first. Otherwise, with three cells per row, a team of two starts
    // at -1 with its first person in the middle, and a team of three or more at 0 with its second.
    this.fillRow(
      row,
      reports,
      totalCount,
      this.reportsPositionMemory.get(id) ?? (totalCount < cellsPerRow ? -centerPosOffset : 0),
    );
    this.rememberPlace(row);
    this.updateGhostReportsRowState();
  }

  private fillRow(row: OrgChartRow, loadedData: PeopleByIndex, totalCount: number, sliderAt: number): void {
    Object.assign(row, { loadedData, totalCount, sliderAt });
    this.bindRowWithData(row);
  }

  /**
   * The slider offset has to be set first, because the visible range is worked out from the row's
   * x.
   */
  private bindRowWithData(row: OrgChartRow): void {
    this.renderer.determineRowSliderOffset(row);
    this.updateVisibleCellsWithData(row, true);
    this.setupCellReferencesInRow(row);
  }

  private setupCellReferencesInRow(row: OrgChartRow): void {
    const { cellsPerRow, centerPosOffset } = this.stage;
    const { sliderAt, totalCount } = row;
    row.leftCell = this.cellAt(row, sliderAt);
    row.centerCell = this.cellAt(row, sliderAt + centerPosOffset);
    row.rightCell = this.cellAt(row, sliderAt + cellsPerRow - 1);
    // A former nub may become an ordinary cell now, and its picture would stay shifted away from
    // the name.
    for (const nub of [row.leftNubCell, row.rightNubCell]) if (nub?.avatarOffsetX) this.renderer.offsetAvatar(nub, 0);
    row.leftNubCell = this.cellAt(row, sliderAt - 1);
    // Past the end of the list there is no right nub, whereas the right cell may still be a hidden
    // one.
    row.rightNubCell = sliderAt + cellsPerRow < totalCount ? this.cellAt(row, sliderAt + cellsPerRow) : undefined;
  }

  private setupRowReferencesBasedOnPositionValue(): void {
    // Sorts a copy, because `rows` itself is indexed by row id.
    const [topRow, centerRow, bottomRow] = [...this.rows].sort((a, b) => a.position - b.position);
    this.refs = { topRow, centerRow, bottomRow };
  }

  private rotate(top: OrgChartRow, center: OrgChartRow, bottom: OrgChartRow): void {
    // Only the positions change hands; people, cells and sliders stay with their rows.
    [top.position, center.position, bottom.position] = [TOP, CENTER, BOTTOM];
    this.setupRowReferencesBasedOnPositionValue();
  }

  private cellAt(row: OrgChartRow, index: number): OrgChartCell | undefined {
    // Indexes that are POOL_LENGTH apart share a cell, so the visible range with its nubs must not
    // be longer than the pool.
    return index < 0 ? undefined : this.cells[row.id][index % POOL_LENGTH];
  }

  /** Whose reports a row lists. */
  private ownerOf({ position }: OrgChartRow): EmployeeRecord | null {
    // The top row holds just the manager, so it has no further pages and no place to remember.
    if (position === TOP) return null;
    return position === CENTER ? this.manager$.value : this.focusedEmployee$.value;
  }

  private rememberPlace(row: OrgChartRow): void {
    const owner = this.ownerOf(row);
    if (owner) this.reportsPositionMemory.set(owner.id, row.sliderAt);
  }

  private loadPage(row: OrgChartRow, page: number): void {
    const owner = this.ownerOf(row);
    const key = `${owner?.id} ${page}`;
    if (!owner || this.pagesUnderWay.has(key) || this.loadedPages.has(key)) return;
    this.pagesUnderWay.add(key);
    const firstIndex = (page - 1) * this.parts.pageSize;
    // The list counts as loaded once the first person of the page is there: index 30 for page 2
    // with pages of 30.
    const page$ = this.parts.data.loadReportsPage(owner.id, page, list => !!list[firstIndex]);
    const load = page$
      .pipe(
        takeUntil(this.rebuilt$),
        finalize(() => this.pagesUnderWay.delete(key)),
      )
      .subscribe({
        next: list => {
          // Recorded only on success, so a page that failed can be requested again.
          this.loadedPages.add(key);
          // The focus may have moved on, and with it the rows.
          const shownIn = this.rows.find(
            candidate => candidate.totalCount && isSamePerson(this.ownerOf(candidate), owner),
          );
          if (!shownIn) return;
          shownIn.loadedData = list;
          // Doesn't load: a page that still has gaps would otherwise ask for more from within its
          // own answer.
          this.updateVisibleCellsWithData(shownIn);
          this.onNextFrame(`page ${shownIn.id}`, () => this.renderer.renderRowCells(shownIn));
        },
        error: (error: unknown) => {
          // A failed page leaves the gate alone; `retry` then loads just this page.
          this.repeatLoad = () => this.loadPage(row, page);
          this.error$.next(error);
        },
      });
    this.loads.add(load);
  }

  private focusOn(id: EmployeeId): void {
    this.wantedId = id;
    this.error$.next(null);
    this.parts.data.focus(id);
  }

  /** Draws the rows while they load and again once they have. Gestures then work again, also after a failure. */
  private follow<Answer>(answer$: Observable<Answer>, use: (answer: Answer) => void): void {
    this.repeatLoad = () => this.follow(answer$, use);
    this.readyForGestures = false;
    // If the answer comes at once, the second drawing replaces this one before its frame, and no
    // loading state appears.
    this.renderStage(false);
    // Only the first answer counts, so later changes to the data don't rearrange rows that the
    // user is looking at.
    const load = answer$.pipe(take(1), takeUntil(this.rebuilt$)).subscribe({
      next: answer => {
        use(answer);
        // False if `use` has started over with the manager and that load isn't finished; its own
        // answer then opens the gate.
        if (this.initialDataLoaded$.value) this.renderStage(true);
      },
      error: (error: unknown) => {
        // Otherwise the rows would go on showing that they load.
        for (const row of this.rows) if (row.state === OrgChartRowState.LOADING) row.state = null;
        this.error$.next(error);
        // After a failed first load there is nobody to move to, so the gate stays closed.
        this.renderStage(this.initialDataLoaded$.value);
      },
    });
    this.loads.add(load);
  }

  /** Draws everything at rest. */
  renderStage(opensGate: boolean): void {
    for (const row of this.rows) this.updateVisibleCellsWithData(row);
    this.renderer.determineRowOffsets();
    // Drawing and opening share one frame, so no gesture starts from rows that aren't at rest yet.
    // A later call replaces both the drawing and its `opensGate`.
    this.onNextFrame('stage', () => {
      this.renderer.renderAll();
      this.renderer.clearRowWillChanges();
      this.renderer.clearSliderWillChanges();
      this.readyForGestures = opensGate;
    });
  }

  private clearRowState(row: OrgChartRow): void {
    Object.assign(row, { loadedData: [], totalCount: 0, sliderAt: 0, x: 0, state: null });
    row.leftCell = row.centerCell = row.rightCell = row.leftNubCell = row.rightNubCell = undefined;
    this.cells[row.id].forEach(cell => this.clearCellState(cell));
  }

  private clearCellState(cell: OrgChartCell): void {
    // Leaves hidden cells clean, so that they aren't drawn again for nothing.
    if (cell.state === OrgChartCellState.HIDDEN) return;
    Object.assign(cell, {
      dirty: true,
      state: OrgChartCellState.HIDDEN,
      data: null,
      avatarScale: 1,
      avatarOffsetX: 0,
      isFocused: false,
    });
  }

  private cancelFrames(): void {
    for (const name of this.rafHandles.keys()) this.cancelFrame(name);
  }
}
