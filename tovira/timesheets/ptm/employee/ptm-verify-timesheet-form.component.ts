/*
 * Shows the hours of a period with the attestation message, takes the employee's answer and
 * submits both together. The store's timesheet supplies the display, while the reactive form holds
 * the answer until it is sent. The chosen answer controls the comment: only disagreement enables
 * it, and with that makes it required. With viewOnly the same component serves to look at an
 * answer given earlier.
 */
import { Component, Input, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { Store, createSelector } from '@ngrx/store';
import {
  ATTEST_AGREE,
  ATTEST_DISAGGREE,
  ChangePtmTimesheetFail,
  ChangePtmTimesheetSuccess,
  getPtmEmployeeTimesheet,
  getPtmIsTeamMemberTimesheet,
  PtmHoursPipe,
  SubmitPtmTimesheet,
  type PtmTimesheet,
} from '@tovira/time/ptm';
import { PlaForms, PlaSharedModule, isoDay } from '@tovira/ui';
import { BehaviorSubject, filter, map } from 'rxjs';
import { injectTimesheetSubmission } from '../../timesheet-submission';
import { overtimeOf, seenHoursOf } from './timesheet-totals';

const SHORT_MESSAGE = 120;

/**
 * The comment stays undefined until there is an answer, whereas a missing message becomes '' so
 * that shortened always gets a string.
 */
const attestationOf = (timesheet: PtmTimesheet) => ({
  timesheet,
  hourTotals: [
    { name: 'mobile.time.regHours', duration: timesheet.totalRegHours },
    { name: 'mobile.time.overtime', duration: overtimeOf(timesheet) },
  ],
  message: timesheet.attestationDetail?.message ?? '',
  comment: timesheet.attestationDetail?.answer?.comment,
});

/**
 * Passes on the empty value while no timesheet is loaded. The result is memoized, so the totals
 * are rebuilt only when the timesheet changes.
 */
const selectAttestation = createSelector(getPtmEmployeeTimesheet, sheet => sheet && attestationOf(sheet));

/** Employees attest to their hours and submit them here. Afterwards, the form shows their answer. */
@Component({
  selector: 'ptm-verify-timesheet-form',
  imports: [PlaForms, PlaSharedModule, PtmHoursPipe],
  templateUrl: './ptm-verify-timesheet-form.component.html',
  styles: `
    .message {
      margin: 0;
    }

    .rows {
      margin: var(--zuv_ref_spacing_08) calc(-1 * var(--zuv_ref_spacing_16)) var(--zuv_ref_spacing_16);
    }
  `,
})
export class PtmVerifyTimesheetFormComponent {
  private readonly store = inject(Store);

  @Input() viewOnly = false;

  protected readonly isTeamMember = this.store.selectSignal(getPtmIsTeamMemberTimesheet);
  /**
   * Drops the empty values, so subscribers wait for a timesheet and keep the last one if the store
   * clears it.
   */
  protected readonly attestation$ = this.store.select(selectAttestation).pipe(filter(Boolean));
  protected readonly agreeToAttest$ = this.attestation$.pipe(
    map(({ timesheet }) => timesheet.attestationDetail?.answer?.agree),
  );
  protected readonly expandAttestationMessage$ = new BehaviorSubject(false);
  protected readonly submission = injectTimesheetSubmission('mobile.ptm.timesheets.changeFailed');
  /**
   * A disabled control counts neither for the validity nor for the value of the group, so agreeing
   * needs no comment. The pattern asks for one visible character, because required alone accepts
   * spaces.
   */
  protected readonly form = new FormGroup({
    answer: new FormControl<string | null>(null, Validators.required),
    comment: new FormControl({ value: '', disabled: true }, [Validators.required, Validators.pattern(/\S/)]),
  });

  protected readonly today = isoDay();
  protected readonly ATTEST_AGREE = ATTEST_AGREE;
  protected readonly ATTEST_DISAGGREE = ATTEST_DISAGGREE;

  constructor() {
    // Listens to the value and not to taps, because the arrow keys choose too.
    this.form.controls.answer.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe(answer =>
        answer === ATTEST_DISAGGREE ? this.disagreeSelected() : this.form.controls.comment.disable(),
      );
  }

  protected shortened(message: string): string {
    // Cuts at 120 characters and then drops the last word with the space before it, as it may be
    // incomplete: a cut ending in "hours wor" becomes "hours…". Text without any space is cut in
    // mid-word. A message of exactly 120 characters stays whole.
    return message.length > SHORT_MESSAGE ? `${message.slice(0, SHORT_MESSAGE).replace(/\s+\S*$/, '')}…` : message;
  }

  protected showMore(): void {
    this.expandAttestationMessage$.next(true);
  }

  protected showLess(): void {
    this.expandAttestationMessage$.next(false);
  }

  /**
   * The control keeps its text while disabled, so switching to agreement and back doesn't lose a
   * comment.
   */
  protected disagreeSelected(): void {
    this.form.controls.comment.enable();
  }

  protected submit(timesheet: PtmTimesheet): void {
    if (!this.form.valid) return;
    // When the employee agrees, the comment is disabled and missing from the value, hence the
    // optional call below.
    const { answer, comment } = this.form.value;
    const attestation = { agree: answer === ATTEST_AGREE, comment: comment?.trim() };
    // The two action types are how write$ reports the end of a submission. Since attestation is
    // set, write$ shows no error toast and leaves the error to this form.
    void this.submission.send(
      SubmitPtmTimesheet({ empId: timesheet.empId, date: timesheet.start, attestation, seen: seenHoursOf(timesheet) }),
      ChangePtmTimesheetSuccess,
      ChangePtmTimesheetFail,
    );
  }
}
