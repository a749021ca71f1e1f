/*
 * Presents the table of jobs with its search, sorting, paging, export and import actions, and
 * leaves the work to the parent. Data comes in through inputs and requests go out through outputs;
 * computed signals combine the rights, the configuration and the latest import into what the user
 * may do. Search text and sort direction are an exception to this flow: the search bar and the
 * header hold their own copies, which the component has to write to directly.
 */
import { Component, computed, input, output, untracked, viewChild } from '@angular/core';
import {
  ZuvBanner,
  ZuvChip,
  ZuvDataTable,
  ZuvDataTableContainer,
  ZuvPaginator,
  ZuvSearchbar,
  ZuvTh,
} from '@bindings/generated/elements';
import { PlaSharedModule, injectMediaQuery } from '@tovira/ui';
import {
  ASC,
  DESC,
  JobErrorBannerComponent,
  JobImportStatus,
  JobTypeCode,
  isAutoMappingOn,
  type ConfigurationState,
  type JobImportSummary,
} from '../core';
import type { JobColumnNames, JobRow } from './job-rows';
import { PaginatorPageDirective, type PageChange } from './paging';

@Component({
  selector: 'bss-job-relationships-table',
  imports: [
    JobErrorBannerComponent,
    PaginatorPageDirective,
    PlaSharedModule,
    ZuvBanner,
    ZuvChip,
    ZuvDataTable,
    ZuvDataTableContainer,
    ZuvPaginator,
    ZuvSearchbar,
    ZuvTh,
  ],
  templateUrl: './job-relationships-table.component.html',
  styleUrls: ['../../shared/page.css', '../job-mapping.css'],
})
export class JobRelationshipsTableComponent {
  readonly dataSource = input.required<JobRow[]>();
  readonly columnNames = input.required<JobColumnNames>();
  readonly currentTableSelected = input.required<JobTypeCode>();
  readonly configuration = input<ConfigurationState | null>();
  /**
   * The page passes -1 until a total is known.
   */
  readonly totalMappedJobs = input(-1);
  readonly pageNumber = input(1);
  readonly perPageCount = input.required<number>();
  readonly searchValue = input('');
  readonly sortOrder = input(ASC);
  readonly isLoading = input(false);
  readonly hasError = input(false);
  /** A translation key. */
  readonly exportFailure = input('');
  readonly isExporting = input(false);
  readonly canEditMapping = input(false);
  readonly canImport = input(false);
  readonly latestImport = input<JobImportSummary | null>();

  readonly jobChosen = output<string>();
  readonly pageChanged = output<PageChange>();
  readonly searchChanged = output<string>();
  readonly sortChanged = output<string>();
  readonly refreshRequested = output();
  readonly exportRequested = output();
  readonly importRequested = output();
  readonly bannerDismissed = output();

  /**
   * Required queries throw if they are read before the view exists, so resetSearch() and
   * toggleSort() need a rendered table.
   */
  private readonly searchbar = viewChild.required(ZuvSearchbar);
  private readonly sortHeader = viewChild.required(ZuvTh);

  /** On phones there is space for the two jobs. The second one tells the status, and opens the form. */
  protected readonly isNarrow = injectMediaQuery('(max-width: 599px)');
  protected readonly information = 'info';
  /** Only set initially: later values from the page are older than what the user is typing. */
  protected readonly initialSearch = computed(() => untracked(this.searchValue));
  protected readonly isMainTable = computed(() => this.currentTableSelected() === JobTypeCode.TOV);
  /**
   * The strict comparison gives false while the configuration is null, undefined or has no value;
   * a plain negation would give true then.
   */
  protected readonly hasActions = computed(() => this.configuration()?.configuration?.autoMappingValue === false);
  protected readonly isAutoSynced = computed(() => isAutoMappingOn(this.configuration()?.configuration));
  protected readonly isImporting = computed(() => this.latestImport()?.importStatus === JobImportStatus.IN_PROGRESS);
  /**
   * Needs the right and also rules out two states: automatic mapping and an import in progress.
   * chooseJobMapping() reads it at the moment of the click, so a row clicked just after an import
   * has started emits nothing.
   */
  protected readonly canChoose = computed(() => this.canEditMapping() && !this.isAutoSynced() && !this.isImporting());
  /** The completed import whose banner was not dismissed. */
  protected readonly news = computed(() => {
    // No import gives null, as does one that is still running or already acknowledged.
    const latest = this.latestImport();
    return latest?.importStatus === JobImportStatus.COMPLETED && !latest.acknowledged ? latest : null;
  });

  /** Also resets the sort order, which the header keeps itself. */
  resetSearch(): void {
    // Written directly because initialSearch doesn't follow later inputs, so the parent's emptied
    // query wouldn't reach the search bar.
    this.searchbar().value = '';
    void this.sortHeader().setSortDirection(ASC);
  }

  protected chooseJobMapping(row: JobRow): void {
    if (this.canChoose()) this.jobChosen.emit(row.jobId);
  }

  protected changePerPageCount(change: PageChange): void {
    this.pageChanged.emit(change);
  }

  /**
   * Works from the sortOrder input and not from the header, so the parent has to pass the emitted
   * order back before the next toggle. ASC leads to DESC, and any other value leads to ASC.
   */
  protected toggleSort(): void {
    const order = this.sortOrder() === ASC ? DESC : ASC;
    void this.sortHeader().setSortDirection(order);
    this.sortChanged.emit(order);
  }

  protected handleRefreshDataTable(): void {
    this.refreshRequested.emit();
  }

  /**
   * Ignores further clicks until the parent turns isExporting off, so that two exports from this
   * table don't overlap.
   */
  protected downloadJobMappingsReport(): void {
    if (!this.isExporting()) this.exportRequested.emit();
  }

  protected openImportPage(): void {
    this.importRequested.emit();
  }

  protected bannerOptions(action: 'dismiss'): void {
    if (action === 'dismiss') this.bannerDismissed.emit();
  }
}
