/*
 * Shows the time windows of an availability as a list and edits one of them in a form. The list
 * emits the window that was tapped. The form copies its inputs into its controls in ngOnInit, and
 * both confirming and deleting end in close, which hands over the answer. Neither component sends
 * anything to the server itself.
 */
import { Component, Input, inject, input, output, type OnInit } from '@angular/core';
import { NonNullableFormBuilder, Validators } from '@angular/forms';
import { VaqTimeHelperService, type VaqTimeWindow } from '@tovira/time/vaq';
import { FormSubmission, PlaForms, PlaSharedModule, deleteAction } from '@tovira/ui';
import { SelectorMode } from '@tovira/ui/option-selector';
import { clockTimeOf, timeWindowOf } from './availability.helper';

export type TimeWindowAnswer = (VaqTimeWindow & { dayOfTheWeek: number }) | 'removed';

/** Asks for one time window and its weekday, and closes with a `TimeWindowAnswer`. */
@Component({
  selector: 'vaq-availability-time-window',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [actions]="window ? actions : null"
      [title]="'vaq.sched.mobile.page.availability.timeWindow' | translate"
      [submitLabel]="'pellora.Done' | translate">
      <form [formGroup]="form" (ngSubmit)="confirm()">
        <pla-form-item>
          <pla-select
            formControlName="dayOfTheWeek"
            required
            [label]="'vaq.sched.mobile.page.availability.weekday' | translate"
            [config]="weekdays" />
        </pla-form-item>
        <pla-form-row>
          <pla-form-col>
            <pla-form-item>
              <pla-datetime-picker
                clockTime
                formControlName="startTime"
                required
                [label]="'vaq.sched.domain.dataImport.startTime' | translate" />
            </pla-form-item>
          </pla-form-col>
          <pla-form-col>
            <pla-form-item>
              <pla-datetime-picker
                clockTime
                formControlName="endTime"
                required
                [label]="'vaq.sched.domain.dataImport.endTime' | translate" />
              <p>{{ 'vaq.sched.mobile.page.availability.overnightHint' | translate }}</p>
            </pla-form-item>
          </pla-form-col>
        </pla-form-row>
        <pla-form-item>
          <zuv-switch formControlName="preferred">{{ 'vaq.sched.page.availability.preferred' | translate }}</zuv-switch>
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class VaqAvailabilityTimeWindowComponent implements OnInit {
  /**
   * Counts from 1, like the option values in weekdays, so the default is the first option.
   */
  @Input() dayOfTheWeek = 1;
  /** The window to change; undefined for a new one. */
  @Input() window?: VaqTimeWindow;

  private readonly submission = new FormSubmission();
  /** Doesn't ask for confirmation, because the availability still has to be saved. */
  protected readonly actions = [deleteAction(() => this.close('removed'))];
  /**
   * The value is the position plus one: the first name gets 1 and the second 2. The array index
   * itself would be off by one from dayOfTheWeek.
   */
  protected readonly weekdays = {
    mode: SelectorMode.SINGLE_SELECT,
    options: inject(VaqTimeHelperService)
      .getWeekdays()
      .map((name, index) => ({ value: index + 1, label: { value: name } })),
  };
  /**
   * These values stand for a new window until ngOnInit patches in what it was given.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({
    dayOfTheWeek: [1, Validators.required],
    startTime: ['09:00', Validators.required],
    endTime: ['17:00', Validators.required],
    preferred: false,
  });

  ngOnInit(): void {
    const { dayOfTheWeek, window } = this;
    // This waits for ngOnInit because the inputs aren't set yet while the fields are initialised.
    // Spreading an undefined window adds nothing, so a new one keeps 09:00 to 17:00 and takes just
    // the weekday.
    this.form.patchValue({
      dayOfTheWeek,
      ...(window && {
        startTime: clockTimeOf(window.startTime),
        endTime: clockTimeOf(window.endTime),
        preferred: window.preferred,
      }),
    });
  }

  protected confirm(): void {
    const { dayOfTheWeek, startTime, endTime, preferred } = this.form.getRawValue();
    // With a missing weekday or time the form stays open. The validators don't compare the two
    // times, so 22:00 to 06:00 passes, in line with the hint about overnight windows in the
    // template.
    if (this.form.valid) this.close({ ...timeWindowOf(startTime, endTime, preferred), dayOfTheWeek });
  }

  private close(answer: TimeWindowAnswer): void {
    // Nothing here waits for the result of closing, which void makes explicit.
    void this.submission.close(answer);
  }
}

/**
 * Rows are tracked by startTime, so the windows passed in need different start times for a row to
 * keep its identity when the list changes.
 */
@Component({
  selector: 'vaq-availability-time-windows-list',
  imports: [PlaSharedModule],
  host: { class: 'pla-divided' },
  template: `
    @for (window of windows(); track window.startTime) {
      <zuv-list-item (zuvListItemClicked)="editTimeWindow.emit(window)">
        <p class="zuv-line-primary">{{ getDateRange(window) }}</p>
        @if (window.preferred) {
          <p class="zuv-line-tertiary">{{ 'vaq.sched.page.availability.preferred' | translate }}</p>
        }
        <zuv-icon slot="right" name="edit" />
      </zuv-list-item>
    }
  `,
  styles: ':host { display: block; padding-inline-start: var(--pla-gap); }',
})
export class VaqAvailabilityTimeWindowsListComponent {
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);

  readonly windows = input.required<VaqTimeWindow[]>();
  /**
   * Emits the same object that came in through windows, so a parent can find it there by identity.
   */
  readonly editTimeWindow = output<VaqTimeWindow>();

  protected getDateRange({ startTime, endTime }: VaqTimeWindow): string {
    return this.vaqTimeHelperService.formatTime(startTime, endTime);
  }
}
