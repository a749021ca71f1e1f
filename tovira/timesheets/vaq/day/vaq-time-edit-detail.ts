/*
 * Shows one time entry in a modal, and in a second modal the rules by which a holiday is paid. The
 * entry modal can also delete: after a confirmation it sends the request through the submission
 * inherited from TimesheetForm, which also supplies the store and the timesheet. Editing isn't
 * done here; the modal closes with an answer and leaves it to its opener to show the form. The
 * holiday modal only displays what its entry already carries.
 */
import { Component, Input, computed, inject } from '@angular/core';
import { DialogService } from '@frame/ui/dialog.service';
import {
  laborMetricMapOfEntry,
  vaqApiDeleteTimesheetEdit,
  vaqApiDeleteTimesheetEditFailure,
  vaqApiDeleteTimesheetEditSuccess,
  VaqTimeHelperService,
  type VaqTimeEdit,
  type VaqTimesheetConfigGroup,
} from '@tovira/time/vaq';
import { PlaDatePipe, PlaForms, PlaSharedModule, deleteAction, editAction, titleLine } from '@tovira/ui';
import { injectEmployeeName } from '../core/employee-name';
import { partIndexOf } from '../core/entry-values';
import { VaqEntryTextsService, type DurationOption } from '../core/vaq-entry-texts.service';
import { selectCurrentDay } from '../core/vaq-timesheet.selectors';
import { TimesheetForm } from '../forms/timesheet-form';

/** One entry of hours, an amount or a number. Closes with "edit" if the user wants to change it. */
@Component({
  selector: 'vaq-time-edit-detail',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      hideSubmitButton
      [displayFormActions]="false"
      [submission]="submission"
      [actions]="actions()"
      [title]="timeCodeLabel"
      [subtitle]="[employeeName(), day]">
      <div class="pla-surface pla-divided">
        @if (edit.startTime; as time) {
          <pla-detail [label]="'vaq.ta.page.employee.timesheet.day.timeEntry.hourly.startTime' | translate">{{
            formatTime(time)
          }}</pla-detail>
        }
        @if (edit.endTime; as time) {
          <pla-detail [label]="'vaq.ta.page.employee.timesheet.day.timeEntry.hourly.endTime' | translate">{{
            formatTime(time)
          }}</pla-detail>
        }
        @if (edit.duration; as minutes) {
          <pla-detail [label]="'vaq.ta.domain.time.duration' | translate">{{
            getHoursFromMinutes(minutes)
          }}</pla-detail>
        }
        @if (edit.currency; as amount) {
          <pla-detail [label]="'vaq.ta.domain.timeCode.datatype.currency' | translate">{{
            texts.formatCurrencyEntry(amount, edit.timeCode.currencyFormat)
          }}</pla-detail>
        }
        @if (edit.numeric; as number) {
          <pla-detail [label]="'vaq.ta.domain.timeCode.datatype.numeric' | translate">{{
            texts.formatNumericEntry(number, edit.timeCode.numericUnit)
          }}</pla-detail>
        }
        <pla-detail [label]="'vaq.ta.domain.timeCode.entity' | translate">{{ timeCodeLabel }}</pla-detail>
        @if (laborMetrics) {
          <pla-detail [label]="'mobile.punch.laborMetrics' | translate">{{ laborMetrics }}</pla-detail>
        }
      </div>
      @if (edit.systemGenerated) {
        <p class="pla-note">{{ 'vaq.ta.page.employee.timesheet.day.timeEntry.systemGenerated' | translate }}</p>
      }
    </pla-form>
  `,
  styleUrl: '../core/modal-list.css',
})
export class VaqTimeEditDetailComponent extends TimesheetForm {
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly dialogs = inject(DialogService);
  private readonly dates = inject(PlaDatePipe);
  /**
   * Needed only for deleting, where the entry's position among the parts of the day has to be
   * looked up.
   */
  private readonly currentDay = this.store.selectSignal(selectCurrentDay);
  protected readonly texts = inject(VaqEntryTextsService);
  protected readonly employeeName = injectEmployeeName();

  /**
   * The template tests each value for truthiness, so a row appears only for what the entry has. A
   * duration, amount or number of 0 gets no row, just like a missing one.
   */
  @Input({ required: true }) edit!: VaqTimeEdit;
  @Input({ required: true }) timeZone!: string;
  @Input({ required: true }) currentDayDate!: string;
  @Input() displayAddTime = false;
  @Input() canEdit = false;
  /**
   * Can be null or undefined. The labor metrics are then put into words without a display type.
   */
  @Input() timesheetConfigGroup?: VaqTimesheetConfigGroup | null;
  @Input() durationTimeFormatDisplayOption?: DurationOption;

  /**
   * All three conditions must hold: with displayAddTime and canEdit true, a system-generated entry
   * still gets an empty list. The inputs are plain fields and not signals, so this is worked out
   * at the first read and isn't recomputed if an input changes later. It must not be read before
   * the inputs are set, which rules out the constructor.
   */
  protected readonly actions = computed(() =>
    this.displayAddTime && this.canEdit && !this.edit.systemGenerated
      ? [editAction(() => this.submission.close('edit')), deleteAction(() => this.deleteTime())]
      : [],
  );

  /**
   * Used in the subtitle and in the question before deleting, so both name the day in the same
   * format.
   */
  protected get day(): string {
    return this.dates.transform(this.currentDayDate, 'materialDate');
  }

  protected get timeCodeLabel(): string {
    return this.texts.timeCodeLabel(this.edit.timeCode);
  }

  /**
   * An empty result hides the whole row, because the template shows it only for a truthy text.
   */
  protected get laborMetrics(): string {
    return this.vaqTimeHelperService.laborMetricsText(
      laborMetricMapOfEntry(this.edit),
      this.timesheetConfigGroup?.laborMetricDisplayType,
    );
  }

  /**
   * Takes the day as well as the time, since a time zone's offset can differ from one date to
   * another.
   */
  protected formatTime(time: string): string {
    return this.texts.timeOn(this.currentDayDate, time, this.timeZone);
  }

  protected getHoursFromMinutes(minutes: number): string {
    return this.texts.duration(minutes, this.durationTimeFormatDisplayOption);
  }

  protected async deleteTime(): Promise<void> {
    const about = titleLine(this.employeeName(), this.day);
    // If the user declines, nothing is sent and the modal stays open.
    if (!(await this.dialogs.confirm({ header: 'mobile.form.deleteEntry', about, confirm: 'pellora.Delete' }))) return;
    // The request names the entry by timesheet, date, index of the day part and id. The index is
    // looked up only now, after the confirmation, in the day that the store holds at this moment;
    // that day must be loaded. The other two arguments are the actions that report success and
    // failure, which is how the submission can tell the outcome.
    await this.submission.send(
      vaqApiDeleteTimesheetEdit({
        timesheet: this.timesheet,
        date: this.currentDayDate,
        dayPartIndex: partIndexOf(this.currentDay()!, this.edit),
        editId: this.edit.id,
      }),
      vaqApiDeleteTimesheetEditSuccess,
      vaqApiDeleteTimesheetEditFailure,
    );
  }
}

/** Another name of the modal. @public */
export { VaqTimeEditDetailComponent as VaqTimeEntryDetailsModal };

/** Whether a holiday is paid, and by which rules. */
@Component({
  selector: 'vaq-holiday-eligibility',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      hideSubmitButton
      [displayFormActions]="false"
      [title]="'vaq.ta.page.employee.timesheet.holiday.eligibility' | translate"
      [subtitle]="[employeeName(), edit.holiday?.name]">
      <div class="pla-surface pla-divided">
        @for (rule of edit.holiday?.rules; track rule.nameKey) {
          <pla-detail inline [label]="rule.nameKey | translate">
            <pla-status [tone]="rule.met ? 'success' : 'danger'">{{
              (rule.met
                ? 'vaq.ta.page.employee.timesheet.holiday.met'
                : 'vaq.ta.page.employee.timesheet.holiday.notMet'
              ) | translate
            }}</pla-status>
          </pla-detail>
        }
        <pla-detail total [label]="'vaq.ta.page.employee.timesheet.paid' | translate">{{
          texts.duration(edit.duration ?? 0)
        }}</pla-detail>
      </div>
    </pla-form>
  `,
  styleUrl: '../core/modal-list.css',
})
export class VaqHolidayEligibilityModal {
  protected readonly texts = inject(VaqEntryTextsService);
  protected readonly employeeName = injectEmployeeName();

  /**
   * Without a holiday or its rules the list is simply empty, and a missing duration counts as 0
   * minutes in the total. Rules are tracked by nameKey, so the keys should be unique within one
   * holiday.
   */
  @Input({ required: true }) edit!: VaqTimeEdit;
}
