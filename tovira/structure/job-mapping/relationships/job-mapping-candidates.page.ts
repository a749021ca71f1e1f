/*
 * Lets the user pick one candidate for the job named in the URL and saves the choice. A search or
 * page change goes through show(), which records the query and asks the candidates service for the
 * answer; signals then derive the rows, the subtitle and the current mapping. A click is kept
 * apart in chosen until save() sends it. The service returns the full candidate list, so the
 * visible page is cut out here, and turning a page can reuse the cached answer.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormGroup } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { ZuvSearchbar } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { PlaSharedModule } from '@tovira/ui';
import { FormComponent, PlaForms } from '@tovira/ui/forms';
import { firstValueFrom } from 'rxjs';
import { Refusal, makeSubmission } from '../../shared/submission';
import {
  ASC,
  DISPLAY_VALUE,
  FeatureEnabledContainerComponent,
  JobMappingProblem,
  JobMappingRight,
  JobMappingSecurityRightsService,
  JobTypeCode,
  injectJobMappingNavigation,
  type Job,
} from '../core';
import { JobMappingCandidatesTableComponent } from './job-mapping-candidates-table.component';
import { ALIGN_CENTER, ALIGN_LEFT, nameOf, toCandidateRows, type CandidateColumnNames } from './job-rows';
import { JobMappingCandidatesService, JobRelationshipService, type CandidatesQuery } from './jobs.service';
import { withPageChange, type PageChange } from './paging';

/**
 * The constructor replaces both nulls before the first request; getCandidates() relies on jobId
 * being set.
 */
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

/** Here the user chooses the workforce job that belongs to a job of the main product. */
@Component({
  selector: 'bss-job-mapping-candidates-page',
  imports: [
    FeatureEnabledContainerComponent,
    JobMappingCandidatesTableComponent,
    PlaForms,
    PlaSharedModule,
    ZuvSearchbar,
  ],
  providers: [JobMappingCandidatesService],
  template: `
    <pla-form
      [title]="'cxhr.job.mapJobMenuOverFlow' | translate"
      [subtitle]="tovJob()"
      [submitLabel]="'pellora.Save' | translate"
      [submission]="submission"
      [hideSubmitButton]="!canEdit()"
      (dismissed)="leave()">
      <bss-feature-enabled-container>
        @if (tovJob(); as tovJob) {
          <p>
            {{ 'cxhr.job.pleaseSelectWhichZuvVelquistJobYouWouldLikeToSyncToTheToviraJob' | translate: { tovJob } }}
          </p>
        }
        <!-- The page's main button submits this form. -->
        <form hidden (ngSubmit)="save()" [formGroup]="form"></form>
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
          [disabled]="submission.busy() || !canEdit()"
          (candidateSelected)="choose($event)"
          (pageChanged)="handlePageChanged($event)" />
      </bss-feature-enabled-container>
    </pla-form>
  `,
  styleUrl: '../../shared/page.css',
})
export class JobMappingCandidatesPage {
  private readonly jobMappingCandidatesService = inject(JobMappingCandidatesService);
  private readonly translation = inject(TranslationService);
  private readonly navigation = injectJobMappingNavigation();
  /**
   * Read once on creation. The assertion holds as long as the route's path has a jobId parameter.
   */
  private readonly jobId = inject(ActivatedRoute).snapshot.paramMap.get('jobId')!;
  private readonly relationshipService = inject(JobRelationshipService);
  private readonly plaForm = viewChild.required(FormComponent);

  private readonly translate = (key: string) => this.translation.instant(key);
  /**
   * Undefined until the right is known, which counts as no: the submit button stays hidden and the
   * table disabled.
   */
  protected readonly canEdit = toSignal(inject(JobMappingSecurityRightsService).isOn(JobMappingRight.canEditMapping));
  protected readonly answer = toSignal(this.jobMappingCandidatesService.candidates.value$);
  protected readonly isLoading = toSignal(this.jobMappingCandidatesService.candidates.loading$);
  protected readonly hasError = toSignal(this.jobMappingCandidatesService.candidates.failed$);
  /**
   * Gives one problem type a message of its own; undefined leaves the other problems to
   * makeSubmission().
   */
  protected readonly submission = makeSubmission(({ type }) =>
    type === JobMappingProblem.jobNotAvailable ? 'cxhr.common.error.jobMappingSubmitError' : undefined,
  );
  /**
   * Has no controls. It gives the hidden form something to bind to and carries the dirty flag that
   * choose() sets.
   */
  protected readonly form = new FormGroup({});
  protected readonly queryInfo = signal(initialQueryInfo);
  /**
   * Null until the user clicks a row, so that the saved mapping shows through in
   * selectedMappedJob.
   */
  protected readonly chosen = signal<Job | null>(null);
  protected readonly columnNames = initialTableColumnNames;

  /**
   * Just the first mapping counts; a job without mappings gives null.
   */
  private readonly initialCandidate = computed(() => this.answer()?.job.jobMappings?.at(0) ?? null);
  /**
   * The user's click wins over the saved mapping. With B mapped and nothing clicked this is B;
   * after a click on C it is C, even when a later search no longer lists C.
   */
  protected readonly selectedMappedJob = computed(() => this.chosen() ?? this.initialCandidate());
  protected readonly tovJob = computed(() => {
    const job = this.answer()?.job;
    return job && nameOf(job, this.translate);
  });
  /**
   * A failure empties the table, even if an earlier answer is still held.
   */
  protected readonly rows = computed(() =>
    this.mapJobMappingCandidatesToTableData(this.hasError() ? [] : (this.answer()?.candidates ?? [])),
  );

  constructor() {
    this.show({ ...initialQueryInfo, jobId: this.jobId, candidateJobTypeCode: JobTypeCode.PZR });
  }

  /**
   * Trimming first means that typing a space after a word starts no new request. A new text goes
   * back to page 1, since its result may have fewer pages than the one on screen.
   */
  protected search(text: string): void {
    const searchValue = text.trim();
    if (searchValue !== this.queryInfo().searchValue) this.show({ ...this.queryInfo(), searchValue, pageNumber: 1 });
  }

  /**
   * withPageChange() may return nothing, in which case the query stands and nothing loads.
   */
  protected handlePageChanged(change: PageChange): void {
    const query = withPageChange(this.queryInfo(), change);
    if (query) this.show(query);
  }

  /**
   * The job id is read before the submission starts, so a later click can't alter what is sent. If
   * run() reports no success, the page stays open with the choice intact; otherwise the old
   * answers are dropped and the user leaves.
   */
  protected async save(): Promise<void> {
    const mappedJobId = this.selectedMappedJob()?.jobId;
    const save = async () => {
      // Thrown inside the callback, so that run() meets a missing choice the same way as a
      // rejected request.
      if (!mappedJobId) throw new Refusal('cxhr.job.chooseFirst');
      // Keeping the existing mapping sends nothing: with B mapped and B selected, the callback
      // resolves without a request.
      if (mappedJobId !== this.initialCandidate()?.jobId)
        await firstValueFrom(this.relationshipService.save(this.jobId, mappedJobId));
    };
    const saved = { header: this.tovJob(), translationKey: 'cxhr.job.saved' };
    if (!(await this.submission.run(save, { saved }))) return;
    this.jobMappingCandidatesService.invalidateJobMappingCandidatesCache();
    this.navigation.leaveFinished('relationships');
  }

  /**
   * Going back to the saved mapping makes the form pristine again: with B mapped, a click on C
   * marks it dirty and a click on B undoes that. Without a saved mapping, a choice marks it dirty.
   */
  protected choose(job: Job): void {
    this.chosen.set(job);
    if (job.jobId === this.initialCandidate()?.jobId) this.form.markAsPristine();
    else this.form.markAsDirty();
  }

  /**
   * Navigates just when mayClose() agrees, so the form can keep the user here.
   */
  protected async leave(): Promise<void> {
    if (await this.plaForm().mayClose()) this.navigation.back('relationships');
  }

  /**
   * Runs inside the rows computation and reads queryInfo there, so a new page number alone is
   * enough to recompute the rows.
   */
  private mapJobMappingCandidatesToTableData(candidates: Job[]) {
    return toCandidateRows(candidates, this.queryInfo(), this.translate);
  }

  /**
   * The one place that changes queryInfo, so that the query on screen and the one requested stay
   * the same.
   */
  private show(query: CandidatesQuery): void {
    this.queryInfo.set(query);
    this.jobMappingCandidatesService.updateTableData(query);
  }
}
