import { Component, DestroyRef, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { ZuvBanner, ZuvButtonGroup, ZuvSearchbar } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { PlaSharedModule } from '@tovira/ui';
import { delay, filter, first, tap } from 'rxjs';
import {
  ASC,
  DISPLAY_VALUE,
  FeatureEnabledContainerComponent,
  JobErrorBannerComponent,
  JobMappingRight,
  JobMappingSecurityRightsService,
  JobTypeCode,
  injectJobMappingNavigation,
  type Job,
} from '../core';
import { JobMappingCandidatesTableComponent } from './job-mapping-candidates-table.component';
import { ALIGN_CENTER, ALIGN_LEFT, nameOf, toCandidateRows, type CandidateColumnNames } from './job-rows';
import {
  JobMappingCandidatesService,
  JobMappingJobsService,
  JobRelationshipService,
  type CandidatesQuery,
} from './jobs.service';
import { withPageChange, type PageChange } from './paging';

/** Milliseconds between a save and the way back. */
const RETURN_DELAY = 1000;

const initialQueryInfo: CandidatesQuery = {
  perPageCount: 5,
  pageNumber: 1,
  sortField: DISPLAY_VALUE,
  sortOrder: ASC,
  searchValue: '',
  candidateJobTypeCode: null,
  jobId: null,
};

const initialTableColumnNames: CandidateColumnNames = {
  radioButton: { align: ALIGN_CENTER, label: ' ' },
  displayValue: { align: ALIGN_LEFT, label: 'cxhr.job.ZuvVelquistJob' },
};

/** Chooses the workforce job of one job of the main product. */
@Component({
  selector: 'bss-job-mapping-candidates-page',
  imports: [
    FeatureEnabledContainerComponent,
    JobErrorBannerComponent,
    JobMappingCandidatesTableComponent,
    PlaSharedModule,
    ZuvBanner,
    ZuvButtonGroup,
    ZuvSearchbar,
  ],
  providers: [JobMappingCandidatesService],
  template: `
    <wr2-page
      pageTitle="cxhr.job.mapJobMenuOverFlow"
      contentPadding
      overrideBackButton
      (backButtonClicked)="goToJobsList()">
      <bss-feature-enabled-container class="page narrow">
        @if (tovJob(); as tovJob) {
          <h2>
            {{ 'cxhr.job.pleaseSelectWhichZuvVelquistJobYouWouldLikeToSyncToTheToviraJob' | translate: { tovJob } }}
          </h2>
        }
        <div class="bar">
          <zuv-searchbar
            class="grow"
            roundedBorder
            [debounce]="400"
            [placeholder]="'cxhr.job.searchJobs' | translate"
            [inputAriaLabel]="'cxhr.job.searchJobs' | translate"
            (zuvChange)="search($event.detail.value ?? '')" />
        </div>
        <bss-job-mapping-candidates-table
          [dataSource]="rows()"
          [columnNames]="columnNames"
          [selectedMappedJob]="selectedMappedJob()"
          [totalJobMappingCandidates]="answer()?.candidates?.length ?? -1"
          [pageNumber]="queryInfo().pageNumber"
          [isLoading]="!!isLoading()"
          [isSearching]="!!queryInfo().searchValue"
          [hasError]="!!hasError()"
          [disabled]="isJobRelationshipSaving() || !canEdit()"
          (candidateSelected)="chosen.set($event)"
          (pageChanged)="handlePageChanged($event)" />
        <div class="outcome">
          @if (relationshipService.failure$ | async; as failure) {
            <bss-error-banner>{{ failure | translate }}</bss-error-banner>
          } @else if (relationshipService.submission.saved$ | async) {
            <zuv-banner type="success" inline noMaxWidth>{{ 'cxhr.job.saved' | translate }}</zuv-banner>
          }
        </div>
        <zuv-button-group>
          <zuv-button [disabled]="!isSaveEnabled()" (zuvMenuTrigger)="save()">{{
            'pellora.Save' | translate
          }}</zuv-button>
          <zuv-button emphasis="low" [disabled]="!isCancelEnabled()" (zuvMenuTrigger)="goToJobsList()">{{
            'pellora.Cancel' | translate
          }}</zuv-button>
        </zuv-button-group>
      </bss-feature-enabled-container>
    </wr2-page>
  `,
  styleUrl: '../../shared/page.css',
  styles: '.outcome { margin-block-start: var(--zuv_ref_spacing_16); }',
})
export class JobMappingCandidatesPage {
  private readonly jobMappingCandidatesService = inject(JobMappingCandidatesService);
  private readonly jobService = inject(JobMappingJobsService);
  private readonly translation = inject(TranslationService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly navigation = injectJobMappingNavigation();
  private readonly jobId = inject(ActivatedRoute).snapshot.paramMap.get('jobId')!;
  protected readonly relationshipService = inject(JobRelationshipService);

  private readonly translate = (key: string) => this.translation.instant(key);
  protected readonly canEdit = toSignal(inject(JobMappingSecurityRightsService).isOn(JobMappingRight.canEditMapping));
  protected readonly answer = toSignal(this.jobMappingCandidatesService.candidates.value$);
  protected readonly isLoading = toSignal(this.jobMappingCandidatesService.candidates.loading$);
  protected readonly hasError = toSignal(this.jobMappingCandidatesService.candidates.failed$);
  private readonly submission = toSignal(this.relationshipService.submission.state$, { requireSync: true });
  protected readonly queryInfo = signal(initialQueryInfo);
  protected readonly chosen = signal<Job | null>(null);
  protected readonly columnNames = initialTableColumnNames;
  private readonly isReturning = signal(false);

  private readonly initialCandidate = computed(() => this.answer()?.job.jobMappings.at(0) ?? null);
  protected readonly selectedMappedJob = computed(() => this.chosen() ?? this.initialCandidate());
  protected readonly tovJob = computed(() => {
    const job = this.answer()?.job;
    return job && nameOf(job, this.translate);
  });
  protected readonly rows = computed(() =>
    this.mapJobMappingCandidatesToTableData(this.hasError() ? [] : (this.answer()?.candidates ?? [])),
  );
  protected readonly isJobRelationshipSaving = computed(
    () => this.submission().step === 'saving' || this.isReturning(),
  );
  protected readonly isCancelEnabled = computed(() => !this.isJobRelationshipSaving());
  protected readonly isSaveEnabled = computed(
    () => this.selectedMappedJob()?.jobId !== this.initialCandidate()?.jobId && !this.isJobRelationshipSaving(),
  );

  constructor() {
    this.relationshipService.submission.reset();
    this.show({ ...initialQueryInfo, jobId: this.jobId, candidateJobTypeCode: JobTypeCode.PZR });
  }

  protected search(text: string): void {
    const searchValue = text.trim();
    if (searchValue !== this.queryInfo().searchValue) this.show({ ...this.queryInfo(), searchValue, pageNumber: 1 });
  }

  protected handlePageChanged(change: PageChange): void {
    const query = withPageChange(this.queryInfo(), change);
    if (query) this.show(query);
  }

  protected save(): void {
    if (!this.isSaveEnabled()) return;
    this.relationshipService.save(this.jobId, this.selectedMappedJob()!.jobId);
    this.handleSubmitSuccess();
  }

  protected goToJobsList(): void {
    this.navigation.back('relationships');
  }

  /** For the save that has just begun. */
  private handleSubmitSuccess(): void {
    this.relationshipService.submission.state$
      .pipe(
        first(({ step }) => step !== 'saving'),
        filter(({ step }) => step === 'saved'),
        tap(() => this.isReturning.set(true)),
        delay(RETURN_DELAY),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => {
        this.jobService.invalidateMappedJobsCache();
        this.jobMappingCandidatesService.invalidateJobMappingCandidatesCache();
        this.goToJobsList();
      });
  }

  private mapJobMappingCandidatesToTableData(candidates: Job[]) {
    return toCandidateRows(candidates, this.queryInfo(), this.translate);
  }

  private show(query: CandidatesQuery): void {
    this.queryInfo.set(query);
    this.jobMappingCandidatesService.updateTableData(query);
  }
}
