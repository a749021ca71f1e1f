/*
 * Offers the schedules that are available for copying and sends the chosen one, with the copy
 * type, as a write into the shown week. The store supplies both the schedules and the target week,
 * and the form holds the two choices. The submission sends the action and is told which success or
 * failure action ends it.
 */
import { Component, computed, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { Store } from '@ngrx/store';
import {
  CopySchedule,
  CopyScheduleFailure,
  CopyScheduleSuccess,
  injectVaqSubmission,
  type VaqCopyType,
  type VaqScheduleOutline,
} from '@tovira/time/vaq';
import { DateRangePipe, PlaForms, PlaSharedModule } from '@tovira/ui';
import { SelectorMode } from '@tovira/ui/option-selector';
import { selectSchedulesAvailableForCopy, selectWeekOfWrites } from './team-schedule.selectors';

/** Chooses the schedule that is copied into the shown week. */
@Component({
  selector: 'vaq-copy-schedule',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'vaq.sched.page.schedule.create.copy' | translate"
      [submission]="submission"
      [submitLabel]="'vaq.sched.page.schedule.create.title' | translate">
      <form [formGroup]="form" (ngSubmit)="copy()">
        <pla-form-item>
          <pla-select
            formControlName="schedule"
            required
            [label]="'vaq.sched.page.schedule.create.copyFrom' | translate"
            [config]="schedules()" />
        </pla-form-item>
        <pla-form-item>
          <pla-select
            formControlName="copyType"
            required
            [label]="'vaq.sched.page.schedule.create.copyType' | translate"
            [config]="copyTypes" />
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class VaqCopyScheduleComponent {
  private readonly ranges = inject(DateRangePipe);
  private readonly store = inject(Store);
  private readonly available = this.store.selectSignal(selectSchedulesAvailableForCopy);
  private readonly week = this.store.selectSignal(selectWeekOfWrites);

  protected readonly submission = injectVaqSubmission('sched');
  /**
   * Starts with the first available schedule, read once when the form is created, so the signal
   * has to be declared above. With none available the value is null, and the required validator
   * makes the form invalid.
   */
  protected readonly form = new FormGroup({
    schedule: new FormControl(this.available().at(0) ?? null, Validators.required),
    copyType: new FormControl<VaqCopyType>('SHIFTS_AND_ASSIGNEES', { nonNullable: true }),
  });
  /**
   * Unlike the form's start value, the options follow the store while the form is open.
   */
  protected readonly schedules = computed(() => ({
    mode: SelectorMode.SINGLE_SELECT,
    options: this.available().map(value => ({
      value,
      label: { value: this.ranges.transform(this.getScheduleDropdownText(value)) },
    })),
  }));
  protected readonly copyTypes = {
    mode: SelectorMode.SINGLE_SELECT,
    options: [
      {
        value: 'SHIFTS_AND_ASSIGNEES',
        label: { translationKey: 'vaq.sched.page.schedule.create.copyType.withAssignees' },
      },
      { value: 'SHIFTS_ONLY', label: { translationKey: 'vaq.sched.page.schedule.create.copyType.shiftsOnly' } },
    ],
  };

  protected copy(): void {
    const { schedule, copyType } = this.form.getRawValue();
    // The target week is the one in the store at the time of sending; without it or without a
    // schedule nothing is sent.
    const week = this.week();
    if (!schedule || !week) return;
    // Names the week that is written to, not the one that is copied from.
    this.submission.about = this.ranges.transform(week);
    void this.submission.send(
      CopySchedule({ scheduleId: schedule.id, ...week, copyType }),
      CopyScheduleSuccess,
      CopyScheduleFailure,
    );
  }

  private getScheduleDropdownText({ startDate, endDate }: VaqScheduleOutline) {
    return { startDate, endDate };
  }
}
