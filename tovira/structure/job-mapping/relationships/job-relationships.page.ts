/*
 * Shows the jobs in two tabs, one per job type, once job mapping is set up, and supplies a warning
 * about what is not configured until then. Status and configuration are loaded first; when they
 * and the user's rights allow it, the first query goes out and the watch on imports starts. From
 * then on, tab, page, search and sort changes build a new query and pass it to show(), which keeps
 * the signal and the service's query equal. The service outlives this page, so a user who returns
 * within job mapping finds the last query again.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ZuvTab, ZuvTabBar } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { PlaSharedModule } from '@tovira/ui';
import { combineLatest, concatMap, filter, finalize, map, take, throwError } from 'rxjs';
import {
  FeatureEnabledContainerComponent,
  JobErrorBannerComponent,
  JobMappingRight,
  JobMappingSecurityRightsService,
  JobMappingStatusService,
  JobTypeCode,
  JobWarningBannerComponent,
  UNMAPPED_FILTER,
  injectJobMappingNavigation,
  type SetupStatus,
} from '../core';
import { injectJobFiles } from '../import/job-files';
import { JobRelationshipImportService } from '../import/job-relationship-import.service';
import { JobMappingConfigurationService } from '../settings/settings.service';
import { JobRelationshipsTableComponent } from './job-relationships-table.component';
import { toJobRow, type JobColumnNames } from './job-rows';
import { JobMappingJobsService, defaultJobsQueryInfo, type JobsQuery } from './jobs.service';
import { withPageChange, type PageChange } from './paging';

const TABS = [
  { jobTypeCode: JobTypeCode.TOV, title: 'cxhr.job.toviraJobsTitleName' },
  { jobTypeCode: JobTypeCode.PZR, title: 'cxhr.job.zuvUnmappedPZRJobsTitleName' },
];

/**
 * Names the part that is missing. An unknown status gives no warning. A complete job configuration
 * without API settings gives the API message, the reverse gives the relationship message, and if
 * both are missing there is one message for the two.
 */
function warningOf(status: SetupStatus | null): string {
  if (!status) return '';
  if (status.jobConfigComplete) return status.apiConfigComplete ? '' : 'cxhr.job.apiSettingsNotSetup';
  return status.apiConfigComplete ? 'cxhr.job.jobRelationshipConfigNotSetup' : 'cxhr.job.bothConfigsNotSetup';
}

@Component({
  selector: 'bss-job-relationships-page',
  imports: [
    FeatureEnabledContainerComponent,
    JobErrorBannerComponent,
    JobRelationshipsTableComponent,
    JobWarningBannerComponent,
    PlaSharedModule,
    ZuvTab,
    ZuvTabBar,
  ],
  templateUrl: './job-relationships.page.html',
  styleUrl: '../../shared/page.css',
  styles: 'zuv-tab-bar { margin-block-end: var(--zuv_ref_spacing_16); }',
})
export class JobRelationshipsPage {
  private readonly jobService = inject(JobMappingJobsService);
  private readonly securityRightsService = inject(JobMappingSecurityRightsService);
  private readonly statusService = inject(JobMappingStatusService);
  private readonly translation = inject(TranslationService);
  private readonly files = injectJobFiles();
  protected readonly importJobMappingService = inject(JobRelationshipImportService);
  protected readonly configurationService = inject(JobMappingConfigurationService);
  protected readonly navigation = injectJobMappingNavigation();

  private readonly status = this.statusService.status;
  /**
   * A status that is null counts as not configured.
   */
  private readonly isJobConfigured$ = this.status.value$.pipe(map(status => !!status?.jobConfigComplete));
  private readonly isAPIConfigured$ = this.status.value$.pipe(map(status => !!status?.apiConfigComplete));
  /**
   * Users who may view the jobs but not the configuration see them without it. If the rights failed to load, everybody waits
   * for the configuration.
   */
  protected readonly isSetUp$ = combineLatest([
    this.isJobConfigured$,
    this.isAPIConfigured$,
    this.configurationService.hasConfiguration$,
    this.securityRightsService.isOn(JobMappingRight.canViewConfiguration),
    this.securityRightsService.isOn(JobMappingRight.canViewMapping),
  ]).pipe(
    map(
      ([hasJobs, hasApi, hasConfiguration, canViewIt, canViewJobs]) =>
        hasJobs && hasApi && (hasConfiguration || (canViewJobs && !canViewIt)),
    ),
  );
  protected readonly warningMessage$ = this.status.value$.pipe(map(warningOf));
  /**
   * One failed source is enough, since isSetUp$ draws on both.
   */
  protected readonly errorConfiguration$ = combineLatest([
    this.status.failed$,
    this.configurationService.errorConfiguration$,
  ]).pipe(map(failures => failures.some(Boolean)));
  /**
   * Waits for both sources, so that a result based on just one of them isn't taken as final.
   */
  protected readonly contentLoadedConfiguration$ = combineLatest([
    this.status.settled$,
    this.configurationService.contentLoadedConfiguration$,
  ]).pipe(map(parts => parts.every(Boolean)));
  protected readonly canEditMapping$ = this.securityRightsService.isOn(JobMappingRight.canEditMapping);
  protected readonly isLoading$ = this.jobService.jobs.loading$;

  /**
   * Undefined while no table is rendered, which resetSearch() tolerates.
   */
  private readonly table = viewChild(JobRelationshipsTableComponent);
  private readonly jobs = toSignal(this.jobService.jobs.value$);
  protected readonly exportFailure = signal('');
  protected readonly jobsFailed = toSignal(this.jobService.jobs.failed$);
  protected readonly importsFailed = toSignal(this.importJobMappingService.failed$);
  protected readonly isExporting = signal(false);
  /**
   * Starts from the query that the service kept, so tab, page and search text survive a visit to
   * another job mapping page.
   */
  protected readonly jobsQueryInfo = signal(this.jobService.query);
  protected readonly tabs = TABS;
  /**
   * Fixed on creation; later tab changes don't alter it.
   */
  protected readonly firstTab = this.jobService.query.jobTypeCode;

  /**
   * -1 stands for a total that isn't known; 0 is a real, empty result.
   */
  protected readonly total = computed(() => this.jobs()?.totalCount ?? -1);
  protected readonly rows = computed(() =>
    // After a failure the old rows belong to another query.
    this.jobsFailed() ? [] : (this.jobs()?.list ?? []).map(job => toJobRow(job, key => this.translation.instant(key))),
  );
  /**
   * The keys follow the cells of a JobRow, plus the actions. In the PZR tab, displayValue holds
   * the PZR jobs themselves, so it takes the heading that the mapping column has in the TOV tab.
   */
  protected readonly columnNames = computed<JobColumnNames>(() => ({
    displayValue: {
      label:
        this.jobsQueryInfo().jobTypeCode === JobTypeCode.TOV
          ? 'cxhr.job.toviraJobsColumnName'
          : 'cxhr.job.syncedPZRColumnName',
    },
    'jobMappings.displayValue': { label: 'cxhr.job.syncedPZRColumnName' },
    hasMappedJobs: { label: 'cxhr.job.statusColumnName' },
    actions: { label: 'cxhr.job.action' },
  }));

  constructor() {
    this.loadSetup();
    // The shared service may still hold the jobs of an earlier visit, which shouldn't appear
    // before the setup is known.
    this.jobService.jobs.clear();
    // Called here because the constructor is an injection context; the function it returns can
    // then start the watch from a callback, where inject() is not available.
    const watchImports = this.importJobMappingService.injectWatch();
    // combineLatest emits once each of its sources has a value, and take(1) settles on the first
    // true result, so a later status load neither repeats the first query nor starts a second
    // watch. For example, a complete status without a configuration passes for a user who may view
    // the mapping but not the configuration.
    this.isSetUp$.pipe(filter(Boolean), take(1), takeUntilDestroyed()).subscribe(() => {
      this.show(this.jobsQueryInfo());
      watchImports();
    });
    // reportChange() has replaced the cache by the time this runs, so the same query fetches fresh
    // rows.
    this.jobService.changed$.pipe(takeUntilDestroyed()).subscribe(() => this.show(this.jobsQueryInfo()));
  }

  protected loadSetup(): void {
    this.statusService.load();
    this.configurationService.load();
  }

  /**
   * Starts from the defaults, so page, page size, search and sort don't carry over: page 3 with 20
   * rows becomes page 1 with 10. PZR gets the unmapped filter; going back to TOV leaves that
   * filter in the query, and the service blanks it when sending.
   */
  protected handleTabSelected({ jobTypeCode }: { jobTypeCode: JobTypeCode }): void {
    const filter = jobTypeCode === JobTypeCode.PZR ? UNMAPPED_FILTER : this.jobsQueryInfo().filter;
    // Makes a return to a tab fetch its rows anew.
    this.jobService.invalidateMappedJobsCache();
    this.show({ ...defaultJobsQueryInfo, filter, jobTypeCode });
    // Comes after show(), so that if the search bar reports its cleared text, search() finds it
    // equal to the query and loads nothing.
    this.resetSearch();
  }

  /**
   * A change for which withPageChange() gives no query is ignored.
   */
  protected handlePagination(change: PageChange): void {
    const query = withPageChange(this.jobsQueryInfo(), change);
    if (!query) return;
    this.jobService.updateTableDataPerPageCount$(query.perPageCount);
    this.show(query);
  }

  /**
   * Going back to page 1 matters: page 4 of the old result may not exist in the new one.
   */
  protected search(text: string): void {
    const searchValue = text.trim();
    if (searchValue !== this.jobsQueryInfo().searchValue)
      this.show({ ...this.jobsQueryInfo(), searchValue, pageNumber: 1 });
  }

  /**
   * Another order puts other jobs on each page, so paging starts again.
   */
  protected sort(sortOrder: string): void {
    this.show({ ...this.jobsQueryInfo(), sortOrder, pageNumber: 1 });
  }

  /**
   * The list reloads by way of changed$, which the constructor listens to, so show() isn't called
   * here. The import state is requested again just if it had failed.
   */
  protected refresh(): void {
    if (this.importsFailed()) this.importJobMappingService.refresh();
    this.jobService.reportChange();
  }

  /**
   * A missing or empty report is turned into an error, so it ends in the same message as a failed
   * request or a failed attempt to save the file. finalize() clears isExporting on success and on
   * failure, which lets the table accept another export. The message of an earlier try is removed
   * at the start.
   */
  protected exportRelationships(): void {
    const fail = () => this.exportFailure.set('cxhr.job.exportFailed');
    this.exportFailure.set('');
    this.isExporting.set(true);
    this.jobService
      .getReport()
      .pipe(
        concatMap(report => (report?.size ? this.files.saveCsv(report) : throwError(() => new Error('No report')))),
        finalize(() => this.isExporting.set(false)),
      )
      .subscribe({ error: fail });
  }

  private resetSearch(): void {
    this.table()?.resetSearch();
  }

  /**
   * Both copies of the query have to change together: the signal feeds this page, and the
   * service's copy outlives it.
   */
  private show(query: JobsQuery): void {
    this.jobsQueryInfo.set(query);
    this.jobService.updateTableData(query);
  }
}
