/*
 * Lets a user correct a stored termination and sends the result only if something has changed. The
 * inputs are turned into a form model when the component starts, while the code lists for the
 * employee's country are fetched separately and hold back the fields until they are there. A
 * snapshot of the form's values at opening is the basis both for finding changes and for saving.
 * The rules between the fields live in the form model; the template decides which of them are
 * shown.
 */
import { Component, Input, computed, inject, type OnInit } from '@angular/core';
import { Store } from '@ngrx/store';
import { injectAnswer } from '@tovira/core/http/inject-answer';
import { changesOf } from '@tovira/core/http/record-writes';
import { selectCountryOf, type Code, type EmployeeProfile } from '@tovira/core/people';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import { FULL_OR_PART_TIME_TEXTS } from '../code-texts';
import { CodeSelectComponent } from '../records/code-select.component';
import { RecordChangesService } from '../records/record-changes.service';
import { utcDayOf, type Termination, type TerminationChange } from './termination-api';
import { TerminationForm } from './termination-form';
import { TerminationService } from './termination.service';

/**
 * The sections for the record of employment and for COBRA belong to Canada and the USA, but also
 * appear for another country if the stored record has their flag set, so that it can be seen and
 * taken back. The reason fields inside show only while their checkbox is ticked. The termination
 * type is plain text because it follows from the chosen reason.
 */
@Component({
  selector: 'pla-termination-form',
  imports: [CodeSelectComponent, PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'mobile.people.termination.edit' | translate"
      [employeeId]="profile.id"
      [submission]="submission">
      @let fields = form.fields;
      <form *plaWhenLoaded="lists; let lists" [formGroup]="form.group" (ngSubmit)="onSubmit()">
        @if (profile.fullOrPartTime?.code; as code) {
          <pla-detail [label]="'pellora.FullPartTime' | translate">{{
            fullOrPartTimeTexts[code] ?? 'pellora.FullTime' | translate
          }}</pla-detail>
        }
        <pla-date-picker
          required
          controlName="terminationDate"
          [parentForm]="form.group"
          [label]="'pellora.TerminationDate' | translate"
          [pickableStartDate]="firstDay" />
        <pla-date-picker
          controlName="lastDayWorked"
          [parentForm]="form.group"
          [label]="'pellora.LastDayWorked' | translate"
          [pickableStartDate]="firstDay" />
        <pla-date-picker
          controlName="paidThroughDate"
          [parentForm]="form.group"
          [label]="'pellora.PaidThrough' | translate"
          [modalTitle]="'pellora.PaidThrough' | translate"
          [canBackwardsSelected]="false"
          [pickableStartDate]="firstDay"
          [required]="form.paidThroughDateRequired" />
        <pla-code-select
          required
          [control]="fields.terminationReasonCode"
          [codes]="lists.types.terminationReasons"
          [stored]="storedReason"
          [label]="'pellora.Reason' | translate" />
        @if (fields.terminationTypeCode.value; as type) {
          <pla-detail [label]="'pellora.TerminationType' | translate">{{ type }}</pla-detail>
        }
        <pla-form-item
          ><zuv-checkbox formControlName="deactivateAutopay">{{
            'pellora.InactivateAutopay' | translate
          }}</zuv-checkbox></pla-form-item
        >
        <pla-form-item
          ><zuv-checkbox formControlName="isDirectDepositInactive">{{
            'pellora.InactivateDirectDeposit' | translate
          }}</zuv-checkbox></pla-form-item
        >
        <pla-form-item
          ><zuv-checkbox formControlName="eligibleForSeverance">{{
            'pellora.EligibleForSeverence' | translate
          }}</zuv-checkbox></pla-form-item
        >
        @if (countryCode === 'CAN' || termination.issueRoeReason) {
          <pla-form-item
            ><zuv-checkbox formControlName="issueRoeReason">{{
              'pellora.IssueRecordOfEmployment' | translate
            }}</zuv-checkbox></pla-form-item
          >
          @if (fields.issueRoeReason.value) {
            <pla-code-select
              required
              [control]="fields.roeIssueReason"
              [codes]="roeReasons()"
              [label]="'pellora.ROEIssueReason' | translate" />
          }
        }
        @if (countryCode === 'USA' || termination.isCobraQualifyingEvent) {
          <pla-form-item
            ><zuv-checkbox formControlName="isCobraQualifyingEvent">{{
              'pellora.CobraQualifyingEvent' | translate
            }}</zuv-checkbox></pla-form-item
          >
          @if (fields.isCobraQualifyingEvent.value) {
            <pla-code-select
              required
              [control]="fields.cobraReason"
              [codes]="lists.cobraQualifyingReasons"
              [label]="'mobile.people.termination.cobraReason' | translate" />
            <pla-date-picker
              controlName="cobraDate"
              [parentForm]="form.group"
              [label]="'mobile.people.termination.cobraDate' | translate"
              [pickableStartDate]="firstDay" />
          }
        }
        <pla-form-item
          ><zuv-label>{{ 'pellora.Notes' | translate }}</zuv-label
          ><zuv-textarea formControlName="notes"
        /></pla-form-item>
      </form>
    </pla-form>
  `,
})
export class TerminationFormComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly terminations = inject(TerminationService);

  /**
   * Both inputs are read in ngOnInit only, so replacing them on a living component does not
   * rebuild the form.
   */
  @Input({ required: true }) profile!: EmployeeProfile;
  @Input({ required: true }) termination!: Termination;

  protected readonly fullOrPartTimeTexts = FULL_OR_PART_TIME_TEXTS;
  protected readonly submission = new FormSubmission(inject(RecordChangesService).failureTextOf);
  /**
   * The function reads countryCode, which ngOnInit sets; running it earlier would ask for the
   * lists without a country.
   */
  protected readonly lists = injectAnswer(() => this.terminations.getLists(this.countryCode));
  /** Users know these by their letters. */
  protected readonly roeReasons = computed(() =>
    this.lists.value()?.roeReasons.map(({ code, description }) => ({
      code,
      description: [code, description].filter(Boolean).join(' '),
    })),
  );
  /**
   * The fields from here on depend on the inputs, which are not yet set when field initializers
   * run, so ngOnInit fills them.
   */
  protected countryCode!: string;
  protected storedReason!: Code;
  protected form!: TerminationForm;
  protected firstDay: string | undefined;
  /**
   * What the form would have sent at the moment it opened.
   */
  private shown!: TerminationChange;

  /**
   * The order matters: the form is built first, then gets its earliest day, and the snapshot is
   * taken last, when the form is complete.
   */
  ngOnInit(): void {
    this.countryCode = this.store.selectSignal(selectCountryOf(this.profile))();
    const { terminationReasonCode: code, reasonDescription } = this.termination;
    // If the record has no description for its reason, the code itself is shown.
    this.storedReason = { code, description: reasonDescription || code };
    // The types are passed as a function because the lists may still be loading here; the form
    // looks them up when it needs them.
    this.form = new TerminationForm(this.termination, () => this.lists.value()?.types);
    const { terminationDate, lastDayWorked, paidThroughDate, cobraDate } = this.termination;
    // Days as "YYYY-MM-DD" sort correctly as text, so a plain comparison is enough. With a hire
    // date of 2024-05-01 and a stored last day worked of 2023-11-30, the limit is dropped for all
    // date fields. If the stored days are on or after the hire date, or missing, the hire date is
    // the earliest day to pick.
    const days = [terminationDate, lastDayWorked, paidThroughDate, cobraDate].map(utcDayOf);
    const { hireDate } = this.profile;
    // A stored day can be before the hire date: after a rehire, the earlier termination can still be corrected.
    this.firstDay = hireDate && days.some(day => day && day < hireDate.slice(0, 10)) ? undefined : hireDate;
    // The second argument is true when the stored record has no paid-through date.
    this.form.updateDateValidators(this.firstDay, !this.termination.paidThroughDate);
    // Taken from the form and not from the input, so that both sides of the later comparison went
    // through the same conversion. Otherwise, a mere difference in notation could count as a
    // change.
    this.shown = this.form.change();
  }

  protected onSubmit(): void {
    // An invalid form sends nothing.
    if (this.form.group.invalid) return;
    const change = this.form.change();
    // If nothing differs from the snapshot, the form closes without a request.
    if (this.submission.closeIfUnchanged(changesOf(this.shown, change))) return;
    // The snapshot goes along with the change, so the service knows both the old and the new
    // values.
    void this.submission.run(() => this.terminations.save(this.profile.id, change, this.shown), { saved: null });
  }
}
