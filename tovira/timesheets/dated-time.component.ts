import { ChangeDetectorRef, Component, computed, inject, input } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { TranslatePipe } from '@frame/language';
import { PlaDatePipe, PlaForms, SelectorMode, dayAfter } from '@tovira/ui';

/** An end before the start is on the next day. The times are "HH:mm". */
export const endDateOf = (startDate: string, start?: string | null, end?: string | null): string =>
  start && end && end < start ? dayAfter(startDate) : startDate;

/** A clock-out before the day's first clock-in is on the next day. Everything else is on the day itself. */
export const punchDateOf = (day: string, clockOut: string | false | null | undefined, clockIns: string[]): string =>
  clockOut && clockIns.length && clockIns.every(clockIn => day + clockOut.slice(10, 16) < clockIn)
    ? dayAfter(day)
    : day;

/** Sets the date of a new time, and again when the form changes, until the user chooses another one. */
export function presetDate(control: FormControl<string | null>, dateOf: () => string): void {
  let preset = dateOf();
  control.setValue(preset);
  control.parent!.valueChanges.subscribe(() => {
    if (control.value === preset && preset !== dateOf()) control.setValue((preset = dateOf()));
  });
}

/** The field of a time, with its date beside it: the page's day, the day before or the day after. */
@Component({
  selector: 'pla-dated-time',
  imports: [PlaForms, TranslatePipe],
  template: `
    <pla-form-row>
      <pla-form-col><ng-content /></pla-form-col>
      <pla-form-col>
        <pla-form-item>
          <pla-select
            [formControl]="date()"
            [label]="'pta.form.mob_timesheet.field_timesheet_details_clocks_date' | translate"
            [config]="choice()"
            (optionSelected)="changes.markForCheck()" />
        </pla-form-item>
      </pla-form-col>
    </pla-form-row>
  `,
})
export class DatedTimeComponent {
  private readonly dates = inject(PlaDatePipe);
  /** Refreshes the form, too, which shows the date of the end. */
  protected readonly changes = inject(ChangeDetectorRef);

  readonly date = input.required<FormControl<string | null>>();
  readonly day = input.required<string>();

  /** A stored time may be on another date, which it keeps. */
  protected readonly choice = computed(() => {
    const around = [-1, 0, 1].map(days => dayAfter(this.day(), days));
    return {
      mode: SelectorMode.SINGLE_SELECT,
      options: [...new Set([...around, this.date().value ?? this.day()])]
        .sort()
        .map(value => ({ value, label: { value: this.dates.transform(value, 'materialDate') } })),
    };
  });
}
