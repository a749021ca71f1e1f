/*
 * Loads an employee's records and the lists to choose from, builds one editor from them, and sends
 * the request that the editor makes. The records come first, because the lists depend on the
 * profile; manager and history are fetched along with the lists. Until all of it has arrived there
 * is no editor, so the list of reasons is empty and submitting does nothing. The count of waiting
 * requests is loaded separately and affects only the banner.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { Component, Input, computed, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { injectAnswer } from '@tovira/core/http/inject-answer';
import { EmployeeDataService, PLEmployeeService, type EmployeeId, type EmployeeRecord } from '@tovira/core/people';
import { FormSubmission, PlaCurrencyPipe, PlaForms, PlaSharedModule, type BannerData } from '@tovira/ui';
import { catchError, combineLatest, forkJoin, map, of, switchMap, take, type Observable } from 'rxjs';
import { EmployeeInfoService } from '../employment/employee-info.service';
import { PendingRequestsCounterService } from '../employment/pending-requests-counter.service';
import { EmploymentHistoryService } from '../history/employment-history.service';
import type { JobHistoryRecord } from '../history/history-api';
import { PelloraJobHistoryService } from '../history/job-history.service';
import { RecordChangesService } from '../records/record-changes.service';
import { COMMENT_MAX_LENGTH, RateFrequency } from './job-api';
import { JobGroupComponent } from './job-group.component';
import { JobReferenceDataService } from './job-reference-data.service';
import {
  JobSalaryActionsService,
  SubmitJobChange,
  SubmitJobChangeFail,
  SubmitJobChangePending,
  SubmitJobChangeSuccess,
} from './job-salary-actions.service';
import { JobSalaryEditor } from './job-salary-editor';
import { codeChoice, frequencyOf } from './job-salary-form';
import { basisOf } from './pay-rates';
import { PayrollFormComponent } from './payroll-form.component';
import { JobSalaryFormState } from './salary-change';
import { SalaryFormComponent } from './salary-form.component';
import type { LaterChange, TermsOnDay } from './terms-on-day';

/** Changes an employee's job, salary or both. A modal over the employment page, which has loaded their records. */
@Component({
  selector: 'pla-job-salary-form',
  imports: [JobGroupComponent, PayrollFormComponent, PlaForms, PlaSharedModule, SalaryFormComponent],
  templateUrl: './job-salary-form.component.html',
})
export class JobSalaryFormComponent {
  private readonly jobSalaryActions = inject(JobSalaryActionsService);
  private readonly jobService = inject(JobReferenceDataService);
  private readonly employeeInfoService = inject(EmployeeInfoService);
  private readonly employeeDataSvc = inject(EmployeeDataService);
  private readonly plEmployees = inject(PLEmployeeService);
  private readonly pendingRequests = inject(PendingRequestsCounterService);
  private readonly history = inject(EmploymentHistoryService);
  private readonly jobHistory = inject(PelloraJobHistoryService);
  private readonly translation = inject(TranslationService);
  private readonly currency = inject(PlaCurrencyPipe);

  /**
   * Angular sets inputs after the field initialisers have run, so the id has to be read inside the
   * callbacks below. Read directly in an initialiser, it would still be the empty string.
   */
  @Input() id: EmployeeId = '';
  @Input() initialState = JobSalaryFormState.Job;

  protected readonly commentMaxLength = COMMENT_MAX_LENGTH;
  protected readonly editor = injectAnswer(() => this.makeEditor());
  protected readonly submission = new FormSubmission(inject(RecordChangesService).failureTextOf);
  /** An employee can have only one job or salary change that waits for approval. */
  private readonly pendingCounts = injectAnswer(() =>
    forkJoin([
      this.pendingRequests.getPendingJobChangeRequestsCount(this.id),
      this.pendingRequests.getPendingSalaryChangeRequestsCount(this.id),
    ]),
  );
  /**
   * One count above zero is enough: [0, 1] gives the warning, [0, 0] doesn't. There is no banner
   * while the counts are loading, and a count that isn't a number is ignored.
   */
  protected readonly banner = computed((): BannerData | null =>
    this.pendingCounts.value()?.some(count => typeof count === 'number' && count > 0)
      ? { mode: 'warning', messageTranslations: [{ id: 'mobile.people.jobChangeWaiting' }] }
      : null,
  );
  protected readonly reasonConfig = computed(() => codeChoice(this.editor.value()?.data.reasons ?? []));

  protected get isForJob(): boolean {
    return this.initialState === JobSalaryFormState.Job;
  }

  onSubmit(): void {
    const change = this.editor.value()?.toRequest();
    // Nothing is sent while the editor is still loading or when it returns no request.
    if (!change) return;
    void this.submission.send(
      SubmitJobChange({ id: this.id, change }),
      [SubmitJobChangeSuccess, SubmitJobChangePending],
      SubmitJobChangeFail,
    );
  }

  /**
   * Call this only once the editor has loaded, since its data is read without a check.
   */
  protected textOf({ job, rates, currencyCode }: TermsOnDay | LaterChange): string {
    const { jobInfo, salaryInfo } = this.editor.value()!.data;
    const frequency = basisOf(rates ?? {}, frequencyOf(jobInfo.payType));
    const unit = this.translation.instant(frequency === RateFrequency.HOURLY ? 'pellora.Hourly' : 'pellora.Annual');
    const amount = this.currency.format(rates?.[frequency], currencyCode, null, null, 4);
    // The code is added only where it differs from the currency of the current salary: with a
    // salary in CAD, a rate in USD gets " USD" and one in CAD gets nothing.
    const currency = currencyCode === salaryInfo?.currencyCode ? '' : ` ${currencyCode}`;
    // Without an amount the unit is dropped too, so "(Hourly)" never stands alone.
    const pay = amount && `${amount}${currency} (${unit})`;
    // A job and a pay give "Nurse, 25.00 (Hourly)", a job alone gives "Nurse", and neither gives
    // the general word for salary.
    return [job?.description, pay].filter(Boolean).join(', ') || this.translation.instant('pellora.Salary');
  }

  private makeEditor(): Observable<JobSalaryEditor> {
    const { id, initialState } = this;
    // Waits until all four sources have emitted, then take(1) ends the subscription. Without it, a
    // later update of a record would build a new editor, without what the user has entered.
    return combineLatest([
      this.employeeDataSvc.getProfileById(id),
      this.employeeInfoService.getJobInfo$(id),
      this.employeeInfoService.getSalaryInfo$(id),
      this.jobSalaryActions.canEditJobAndSalary(id),
    ]).pipe(
      take(1),
      switchMap(([profile, jobInfo, salaryInfo, canEditBoth]) => {
        // The first values count even if they are empty, so the records must be there before the
        // form opens. A missing salary is accepted only when the form opens for the job.
        if (!profile || !jobInfo || (!salaryInfo && !this.isForJob))
          throw new Error('The employee’s records are missing.');
        // forkJoin emits only when all three have completed, so a source that stays open would
        // keep the form from loading.
        return forkJoin([this.jobService.getReferenceData$(profile), this.loadManager(), this.loadHistory()]).pipe(
          map(([lists, manager, history]) => {
            // The form requires a reason, so with an empty list it could never be submitted.
            if (!lists.reasons.length) throw new Error('The company has no reasons for a job change.');
            // The last argument is false for an employee without salary records, even if the user
            // may edit both parts.
            return new JobSalaryEditor(
              { ...lists, profile, jobInfo, salaryInfo, manager, history },
              initialState,
              canEditBoth && !!salaryInfo,
            );
          }),
        );
      }),
    );
  }

  /** Not from the store, where the org chart may have put a manager from further up. */
  private loadManager(): Observable<EmployeeRecord | null> {
    // Takes the first manager in the answer, or null if the list is empty.
    return this.plEmployees.getManagers(this.id).pipe(map(({ employees }) => employees.at(0) ?? null));
  }

  /** Not from the store, which may not have the latest planned changes yet. Null for users who may not see it. */
  private loadHistory(): Observable<JobHistoryRecord[] | null> {
    // take(1) completes the permission check, which the forkJoin in makeEditor relies on.
    return this.history.canView(this.id).pipe(
      take(1),
      switchMap(canView => (canView ? this.jobHistory.getEmployeeJobHistory(this.id) : of(null))),
      catchError((error: unknown) => {
        // A refusal by the server counts the same as canView being false. Other errors go on and
        // stop the form from loading, because null would wrongly say that the user may not see the
        // history.
        if (error instanceof HttpErrorResponse && error.status === 403) return of(null);
        throw error;
      }),
    );
  }
}
