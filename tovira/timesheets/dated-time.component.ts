import { ChangeDetectorRef, Component, computed, inject, input } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { TranslatePipe } from '@frame/language';
import { PlaDatePipe, PlaForms, SelectorMode, dayAfter } from '@tovira/ui';

/** An end before the start is on the next day. The times are "HH:mm". */
export const endDateOf = (startDate: string, start?: string | null, end?: string | null): string =>
  startDate && start && end && end < start ? dayAfter(startDate) : startDate;

/** The dates that can be chosen for a time on a day's page. */
const datesAround = (day: string) => [-1, 0, 1].map(days => dayAfter(day, days));

/**
 * The date of a corrected start. Empty if the new time ("HH:mm") would be closer to the old one ("YYYY-MM-DDTHH:mm") on
 * another date: after 11:50 PM → 12:10 AM, only the user knows the date.
 */
export function correctedDateOf(day: string, old: string, time: string): string {
  const distance = (date: string) => Math.abs(Date.parse(`${date}T${time}Z`) - Date.parse(`${old}Z`));
  const date = old.slice(0, 10);
  return datesAround(day).some(other => distance(other) < distance(date)) ? '' : date;
}

/**
 * The date of a new or corrected punch. A clock-out comes after its clock-in: the last one before the stored clock-out,
 * or the day's first. Times are local ("YYYY-MM-DDTHH:mm"), and `time` is "HH:mm".
 */
export function punchDateOf(
  day: string,
  { time, isClockOut, clockIns, stored }: { time: string; isClockOut: boolean; clockIns: string[]; stored?: string },
): string {
  const earlier = clockIns.filter(clockIn => !stored || clockIn < stored).sort();
  const clockIn = earlier.at(stored ? -1 : 0);
  if (isClockOut && clockIn && time && !stored?.endsWith(time)) {
    const dates = datesAround(day).slice(stored ? 0 : 1);
    return dates.find(date => `${date}T${time}` >= clockIn) ?? '';
  }
  return stored ? correctedDateOf(day, stored, time) : day;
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
            [placeholder]="'pellora.Select' | translate"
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
  protected readonly choice = computed(() => ({
    mode: SelectorMode.SINGLE_SELECT,
    options: [...new Set([...datesAround(this.day()), this.date().value || this.day()])]
      .sort()
      .map(value => ({ value, label: { value: this.dates.transform(value, 'materialDate') } })),
  }));
}
