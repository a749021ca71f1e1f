import { Directive, ElementRef, afterRenderEffect, computed, input, output, signal, viewChild } from '@angular/core';
import {
  IMPORT_IN_PROGRESS,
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

/** More than a screen shows below the page's head. */
const FIRST_ROWS = 10;

/** What the table of a node's positions and the all-positions table have in common. */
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

  protected readonly selectionCount = signal(0);
  protected readonly openFilterDrawer = signal<boolean | undefined>(undefined);
  private readonly sort = signal<SortRequest | undefined>(undefined);
  /** The column of the running sort cycle, and the clicks in it. */
  private tempKey = '';
  private tempCount = 0;

  /** After a failure the rows at hand are not those of the query. */
  protected readonly rows = computed(() => (this.hasListError() ? [] : (this.positionsDataSource()?.list ?? [])));
  private readonly hasFirstRows = signal(false);
  /** The first screen stands sooner when the rows below it follow. */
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
    // Rows keep their elements from page to page, and the table labels its buttons only when it renders.
    afterRenderEffect(() => {
      if (this.shownRows().length) void this.dataTable()?.nativeElement.forceRender();
    });
    afterRenderEffect(() => {
      if (!this.rows().length || this.hasFirstRows()) return;
      // The elements in these rows draw themselves in the next frame, and shall be seen before the others begin.
      requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(() => this.hasFirstRows.set(true))));
    });
    // A header has a cycle of its own, which ends in "none".
    afterRenderEffect(() => {
      const sort = this.sort();
      for (const header of this.dataTable()?.nativeElement.querySelectorAll('zuv-th') ?? [])
        void header.setSortDirection(header.id === sort?.key ? sort.isAsc : 'none');
    });
  }

  protected handleSearch(text: string): void {
    if (text === this.searchAblePositionQuery().searchValue) return;
    this.searchChanged.emit(text);
    this.showFirstPage();
  }

  /** Clicks on one column give asc, desc, asc, and then begin anew. */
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
    // The rows are about to be replaced, and the store has none to open.
    if (this.isLoading()) return;
    const table = this.dataTable()!.nativeElement;
    await table.toggleCollapse(`${row.nodeId}-button`);
    const isExpanded = !!table.querySelector(`.${row.nodeId}.zuv-table-row-expanded`);
    this.rowToggledEvent.emit({ data: { ...row, isExpanded }, status: isExpanded ? 'update' : 'reset' });
  }
}
