import {
  Directive,
  ElementRef,
  afterRenderEffect,
  computed,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { injectMediaQuery } from '@tovira/ui';
import {
  DEFAULT_SORT_FIELD,
  IMPORT_IN_PROGRESS,
  SortOrder,
  StructureStatus,
  type ImportProgress,
  type MovementValidation,
  type NotificationStatus,
  type PositionQuery,
  type PositionRow,
  type PositionsPage,
  type Structure,
} from '../../core';
import type {
  Incumbents,
  PageRequest,
  PositionFilterValues,
  RowActionRequest,
  RowToggle,
  SortRequest,
} from '../list-events';
import { countFilters } from '../filters/drawer';

const COLUMN_LABELS = {
  jobCode: 'cxhr.positionStructure.jobCodeLabel',
  jobTitle: 'cxhr.positionStructure.jobTitleLabel',
  positionNumber: 'cxhr.positionStructure.positionNumberLabel',
  alternatePositionNumber: 'cxhr.positionStructure.alternativePositionLabel',
  title: 'cxhr.positionStructure.positionNameLabel',
  fte: 'cxhr.positionStructure.positionFteLabel',
  startDate: 'cxhr.positionStructure.effectiveDateLabel',
  incumbents: 'cxhr.positionStructure.IncumbentsLabel',
  path: 'cxhr.positionStructure.pathLabel',
  status: 'cxhr.positionStructure.statusLabel',
};

export const initializeColumns = (...keys: (keyof typeof COLUMN_LABELS)[]) =>
  keys.map(key => ({ key, label: COLUMN_LABELS[key] }));

const CLICKS_IN_SORT_CYCLE = 3;

/** How many rows are rendered first. They fill more than one screen. */
const FIRST_ROWS = 10;

/** The base class of the table of a node's positions and the all-positions table. */
@Directive()
export abstract class PositionsTableBase {
  readonly positionsDataSource = input<PositionsPage>();
  readonly searchAblePositionQuery = input.required<PositionQuery>();
  readonly structure = input<Structure>();
  readonly isLoading = input(false);
  readonly hasListError = input(false);
  readonly deletePositionLoading = input(false);
  readonly notificationStatus = input<NotificationStatus>();
  readonly importStatus = input<ImportProgress>();
  readonly canAddEditPositions = input(false);
  readonly enableEffectiveDateFeature = input(false);
  readonly enableJobTypeColumn = input(false);
  readonly incumbents = input<Incumbents>({});
  readonly movePositionResponse = input<MovementValidation>();
  readonly invalidPositionWarning = input(false);

  readonly searchChanged = output<string>();
  readonly pageChanged = output<PageRequest>();
  readonly sortChanged = output<SortRequest>();
  readonly applyButtonClicked = output<PositionFilterValues>();
  readonly rowToggledEvent = output<RowToggle>();
  readonly validateJobNodeEvent = output<RowActionRequest>();
  readonly viewSettingsPageClickEvent = output();

  private readonly dataTable = viewChild<unknown, ElementRef<HTMLZuvDataTableElement>>('dataTable', {
    read: ElementRef,
  });
  private readonly paginator = viewChild<unknown, ElementRef<HTMLZuvPaginatorElement>>('paginator', {
    read: ElementRef,
  });

  protected abstract readonly positionsColumnNames: ReturnType<typeof initializeColumns>;
  protected readonly isNarrow = injectMediaQuery('(width < 40rem)');
  /** A phone shows only the first column, with the arrows, and the names. */
  protected readonly shownColumns = computed(() =>
    this.positionsColumnNames.filter(({ key }, index) => !this.isNarrow() || !index || key === 'title'),
  );

  protected readonly selectionCount = linkedSignal(() => countFilters(this.searchAblePositionQuery()));
  protected readonly openFilterDrawer = signal<boolean | undefined>(undefined);
  private readonly sort = signal<SortRequest | undefined>(undefined);
  /** When the page opens, the address may contain another order than the default. */
  private readonly shownSort = computed((): SortRequest | undefined => {
    const { sortField: key, sortOrder } = this.searchAblePositionQuery();
    const isDefault = key === DEFAULT_SORT_FIELD && sortOrder === SortOrder.asc;
    return this.sort() ?? (isDefault ? undefined : { key, isAsc: sortOrder.direction });
  });
  /** The column that was last sorted, and how often its header has been clicked. */
  private tempKey = '';
  private tempCount = 0;

  /** Empty after a failure, because the old rows belong to another query. */
  protected readonly rows = computed(() => (this.hasListError() ? [] : (this.positionsDataSource()?.list ?? [])));
  private readonly hasFirstRows = signal(false);
  /** The first screen appears sooner if the rows below it are rendered later. */
  protected readonly shownRows = computed(() => (this.hasFirstRows() ? this.rows() : this.rows().slice(0, FIRST_ROWS)));
  protected readonly isBusy = computed(() => this.isLoading() || this.deletePositionLoading());
  protected readonly canChange = computed(() => {
    const status = this.structure()?.status;
    return (
      this.canAddEditPositions() &&
      !!status &&
      status !== StructureStatus.DEACTIVATED &&
      this.importStatus()?.status !== IMPORT_IN_PROGRESS &&
      !this.deletePositionLoading()
    );
  });
  protected readonly emptyMessage = computed(() => {
    if (this.hasListError()) return 'cxhr.positionStructure.positions.notLoaded';
    if (this.isBusy() || this.positionsDataSource()?.totalCount) return 'cxhr.positionStructure.positions.loading';
    if (this.searchAblePositionQuery().searchValue)
      return 'cxhr.positionStructure.positions.searchPositions.noPositionsFound';
    if (this.selectionCount()) return 'cxhr.positionStructure.positions.searchPositions.noFilterResult';
    return this.structure()?.status === StructureStatus.DEACTIVATED
      ? 'cxhr.positionStructure.positions.searchPositions.noPositionsMessageAfterDeactivation'
      : 'cxhr.positionStructure.positions.searchPositions.noPositionsYet';
  });

  constructor() {
    // The rows keep their elements from page to page, but the table only labels their buttons when it renders.
    afterRenderEffect(() => {
      if (this.shownRows().length) void this.dataTable()?.nativeElement.forceRender();
    });
    afterRenderEffect(() => {
      if (!this.rows().length || this.hasFirstRows()) return;
      // The elements in the first rows render in the next frame. The other rows wait for that.
      requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(() => this.hasFirstRows.set(true))));
    });
    // The paginator opens on page 1, but the address may contain another one.
    afterRenderEffect(() => {
      const paginator = this.paginator()?.nativeElement;
      const { pageNumber } = untracked(this.searchAblePositionQuery);
      if (paginator && pageNumber > 1) void paginator.componentOnReady().then(() => paginator.setPage(pageNumber));
    });
    // The headers have their own sort cycle, which ends with "none", so set the order that is really used.
    afterRenderEffect(() => {
      const sort = this.shownSort();
      this.shownColumns();
      for (const header of this.dataTable()?.nativeElement.querySelectorAll('zuv-th') ?? [])
        void header.setSortDirection(header.id === sort?.key ? sort.isAsc : 'none');
    });
  }

  protected handleSearch(text: string): void {
    if (text === this.searchAblePositionQuery().searchValue) return;
    this.searchChanged.emit(text);
    this.showFirstPage();
  }

  /** The paginator is below the rows, so a user who goes to the next page would only see its end. */
  protected handlePageChanged(request: PageRequest): void {
    const table = this.dataTable()?.nativeElement;
    if (table && table.getBoundingClientRect().top < 0) table.scrollIntoView();
    this.pageChanged.emit(request);
  }

  /** Clicks on the same column sort asc, desc, asc, and then start again with asc. */
  protected checkSortClick(key: string): void {
    const isSameCycle = key === this.tempKey;
    const sort: SortRequest = { key, isAsc: isSameCycle && this.sort()?.isAsc === 'asc' ? 'desc' : 'asc' };
    this.tempCount = (isSameCycle ? this.tempCount + 1 : 1) % CLICKS_IN_SORT_CYCLE;
    this.tempKey = this.tempCount ? key : '';
    this.sort.set(sort);
    this.sortChanged.emit(sort);
  }

  protected resetSorting(): void {
    this.tempKey = '';
    this.sort.set(undefined);
  }

  protected showFirstPage(): void {
    void this.paginator()?.nativeElement.setPage(1);
  }

  protected view(row: PositionRow): void {
    this.validateJobNodeEvent.emit({ row, action: 'viewPosition' });
  }

  protected async handleRowToggled(row: PositionRow): Promise<void> {
    // The rows are being replaced, so there is none in the store to open.
    if (this.isLoading()) return;
    const table = this.dataTable()!.nativeElement;
    await table.toggleCollapse(`${row.nodeId}-button`);
    const isExpanded = !!table.querySelector(`.${row.nodeId}.zuv-table-row-expanded`);
    this.rowToggledEvent.emit({ data: { ...row, isExpanded }, status: isExpanded ? 'update' : 'reset' });
  }
}
