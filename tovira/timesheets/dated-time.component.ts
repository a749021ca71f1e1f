import { ChangeDetectorRef, Component, computed, inject, input } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { TranslatePipe } from '@frame/language';
import { PlaDatePipe, PlaForms, SelectorMode, dayAfter } from '@tovira/ui';

const HOUR = 60 * 60 * 1000;

/** An end before the start is on the next day. The times are "HH:mm". */
export const endDateOf = (startDate: string, start?: string | null, end?: string | null): string =>
  startDate && start && end && end < start ? dayAfter(startDate) : startDate;

/** The dates that can be chosen for a time on a day's page. */
const datesAround = (day: string) => [-1, 0, 1].map(days => dayAfter(day, days));

/** In milliseconds, between an old time ("YYYY-MM-DDTHH:mm") and a new one ("HH:mm") on a date. */
const distance = (old: string, date: string, time: string) =>
  Math.abs(Date.parse(`${date}T${time}Z`) - Date.parse(`${old}Z`));

/**
 * The date of a corrected start. Empty if the new time would be closer to the old one on another date: after 11:50 PM →
 * 12:10 AM, only the user knows the date.
 */
export function correctedDateOf(day: string, old: string, time: string): string {
  const date = old.slice(0, 10);
  return datesAround(day).some(other => distance(old, other, time) < distance(old, date, time)) ? '' : date;
}

/**
 * The date of new work. A start up to two hours after the last end goes on from there, also over midnight. For any other
 * start after a night, this is empty: only the user knows the date.
 */
export function nextDateOf(day: string, lastEnd: string | null | undefined, time: string): string {
  if (!lastEnd) return day;
  const date = endDateOf(lastEnd.slice(0, 10), lastEnd.slice(11, 16), time);
  if (distance(lastEnd.slice(0, 16), date, time) > 2 * HOUR) return lastEnd.startsWith(day) ? day : '';
  return date;
}

/**
 * The date of a new or corrected punch. A new clock-out comes after the day's first clock-in, a corrected one after the
 * last clock-in before it. If that has been corrected already, the clock-out may now have to be earlier. So if the day's
 * first clock-in gives a date that is closer to the old time, that one counts. Times are local ("YYYY-MM-DDTHH:mm"), and
 * `time` is "HH:mm".
 */
export function punchDateOf(
  day: string,
  { time, isClockOut, clockIns, stored }: { time: string; isClockOut: boolean; clockIns: string[]; stored?: string },
): string {
  const earlier = clockIns.filter(clockIn => !stored || clockIn < stored).sort();
  if (!isClockOut || !earlier.length || !time || stored?.endsWith(time))
    return stored ? correctedDateOf(day, stored, time) : day;
  const dates = datesAround(day).slice(stored ? 0 : 1);
  const [first = '', last = first] = [earlier[0], earlier.at(-1)!].map(clockIn =>
    dates.find(date => `${date}T${time}` >= clockIn),
  );
  return !stored || distance(stored, first, time) < distance(stored, last, time) ? first : last;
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
