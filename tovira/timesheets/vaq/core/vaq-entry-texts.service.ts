/*
 * Builds the texts for entries, punches and notes from shared formatting helpers, pipes and
 * translations. The configuration, the current day and the duration option come from the store as
 * signals and are read on each call, so a text computed in a template or a computed signal follows
 * their changes. The methods build on each other: titles fall back to amounts, and amounts to
 * durations.
 */
import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import {
  laborMetricMapOfEntry,
  timeOfPunch,
  vaqNameOf,
  VaqTimeHelperService,
  type VaqChoice,
  type VaqTimeCode,
  type VaqTimeEditBody,
  type VaqTimesheetNote,
  type VaqTimesheetPunch,
  type VaqWorkDetail,
} from '@tovira/time/vaq';
import { PlaDatePipe, PlaNumberPipe, PlaTimePipe, titleLine } from '@tovira/ui';
import moment from 'moment-timezone';
import { DAY_PART, type VaqNotePart } from './day-notes';
import { selectConfigGroup, selectCurrentDay, selectDurationOption } from './vaq-timesheet.selectors';

type AmountOfEntry = Partial<Pick<VaqTimeEditBody, 'currency' | 'numeric' | 'duration' | 'timeCode'>>;
export type DurationOption = Parameters<VaqTimeHelperService['getHourMinutesForTotalMinutes']>[1];

/** Describes entries, punches and notes in words, using the settings of the timesheet on the screen. */
@Injectable({ providedIn: 'root' })
export class VaqEntryTextsService {
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly translation = inject(TranslationService);
  private readonly dates = inject(PlaDatePipe);
  private readonly times = inject(PlaTimePipe);
  private readonly numbers = inject(PlaNumberPipe);
  private readonly configGroup = inject(Store).selectSignal(selectConfigGroup);
  private readonly day = inject(Store).selectSignal(selectCurrentDay);
  private readonly option = inject(Store).selectSignal(selectDurationOption);

  /** Rounds to minutes, because decimal hours may result in fractions of a minute. */
  duration(minutes: number, option: DurationOption = this.option()): string {
    // Only hours and minutes are rounded: 90.4 becomes 90. Other options get the exact value,
    // because rounding first would change their decimals.
    return this.vaqTimeHelperService.getHourMinutesForTotalMinutes(
      option === 'HOURS_AND_MINUTES' ? Math.round(minutes) : minutes,
      option,
    );
  }

  time(instant: string, zone: string): string {
    return this.vaqTimeHelperService.timeOfDay(instant, zone);
  }

  /** Marks a time that isn't on the given day. */
  timeOn(date: string, instant: string, zone: string): string {
    // The day is taken in the given zone: 02:00 UTC on March 6 is still March 5 in New York, so it
    // gets no marker on March 5. The English locale keeps the digits plain, which the comparisons
    // of the two dates as text rely on.
    const day = moment.tz(instant, zone).locale('en').format('YYYY-MM-DD');
    // The marker tells only the direction, so a time two days later is marked like one on the next
    // day.
    return this.time(instant, zone) + (day === date ? '' : this.vaqTimeHelperService.dayMarker(day > date ? 1 : -1));
  }

  /** Marks the times that aren't on the day on the screen. */
  timesOnDay(startTime: string, endTime: string): string {
    const { date, timeZone } = this.day() ?? {};
    return this.vaqTimeHelperService.formatTimeBasedOffCurrentDate(startTime, endTime, date, timeZone);
  }

  /** Such as "Clock in, 9:00 am". */
  punchTitle(punch: VaqTimesheetPunch): string {
    const { date = '', timeZone = '' } = this.day() ?? {};
    // A type without a translation key is passed on as it is.
    const type = this.translation.instant(this.vaqTimeHelperService.getPunchType(punch.type) ?? punch.type);
    return titleLine(type, this.timeOn(date, timeOfPunch(punch), timeZone));
  }

  formatCurrencyEntry(amount: number, currencyFormat?: string): string {
    // If the helper returns no text, the bare number is shown.
    return this.vaqTimeHelperService.currencyFormat(amount, currencyFormat) ?? String(amount);
  }

  formatNumericEntry(number: number | string, unit = ''): string {
    // Trimming removes the space that is left over when there is no unit.
    return `${this.numbers.transform(Number(number), '1.0-6')} ${unit}`.trim();
  }

  timeCodeLabel(timeCode?: VaqTimeCode): string {
    return this.vaqTimeHelperService.laborMetricDisplayFilter(timeCode, this.configGroup()?.timeCodeDisplayType);
  }

  payTypeLabel(payType?: Partial<VaqChoice>): string {
    return this.vaqTimeHelperService.laborMetricDisplayFilter(payType, this.configGroup()?.payTypeDisplayType);
  }

  /** The time code, then the labor metrics in the order of the configuration. */
  getEntrySubLabel(entry: VaqWorkDetail, orderedLaborMetrics: readonly { code: string }[]): string {
    const booked = laborMetricMapOfEntry(entry);
    // Follows the configuration, not the entry: metrics that the entry lacks are skipped, and
    // booked ones that the configuration doesn't list are left out.
    const ordered = Object.fromEntries(
      orderedLaborMetrics.filter(({ code }) => code in booked).map(({ code }) => [code, booked[code]]),
    );
    const labor = this.vaqTimeHelperService.laborMetricsText(ordered, this.configGroup()?.laborMetricDisplayType);
    // Empty labels are removed first, so that no stray comma appears.
    return [this.timeCodeLabel(entry.timeCode), labor].filter(Boolean).join(', ');
  }

  /** The amount or the number of an entry, otherwise its duration. */
  amountOf({ currency, numeric, duration, timeCode }: AmountOfEntry): string {
    // An amount of 0 counts as none and falls through to the number, then to the duration, which
    // is 0 minutes if it is missing too.
    if (currency) return this.formatCurrencyEntry(currency, timeCode?.currencyFormat);
    return numeric ? this.formatNumericEntry(numeric, timeCode?.numericUnit) : this.duration(duration ?? 0);
  }

  /** The times of an entry that has some, otherwise its amount. */
  entryTitle(entry: VaqTimeEditBody, zone: string): string {
    const { timeEditType, startTime, endTime } = entry;
    // Both times are needed. An hourly entry that has only one of them is described by its amount
    // instead.
    return timeEditType === 'HOURLY_TIME_EDIT' && startTime && endTime
      ? this.vaqTimeHelperService.formatTime(startTime, endTime, zone)
      : this.amountOf(entry);
  }

  getNoteCreatorName({ creator }: VaqTimesheetNote): string {
    return vaqNameOf(creator);
  }

  /** The name of what a note belongs to. */
  getNotePart(part: VaqNotePart, date: string, zone: string, option?: DurationOption): string {
    const { punchType, time, duration, startTime, endTime, currency, numeric, timeCode } = part;
    // The day's own notes carry a fixed marker instead of a real time code, which is replaced by a
    // translated word here.
    const code =
      timeCode === DAY_PART.timeCode ? this.translation.instant('vaq.ta.page.employee.timesheet.notes.day') : timeCode;
    const withCode = (text: string) => `${text} (${code})`;
    // A part with a single field has no value to show. That is the case for the day, which is
    // named by its date, and an empty part gives an empty text. This has to come before the checks
    // for values.
    if (Object.keys(part).length <= 1) return timeCode ? withCode(this.dates.transform(date, 'EEEE do')) : '';
    if (punchType && time) {
      const name = this.translation.instant(this.vaqTimeHelperService.getPunchType(punchType) ?? punchType);
      return `${name} (${this.times.transform(time, zone)})`;
    }
    // A bare duration wins over an amount or a number. For existing notes, getDayNoteItems leaves
    // the duration out if the entry has one of those, while targets for new notes keep it.
    if (duration && !startTime && !endTime) return withCode(this.duration(duration, option));
    if (startTime && endTime) return withCode(this.vaqTimeHelperService.formatTime(startTime, endTime, zone));
    if (currency) return withCode(this.formatCurrencyEntry(currency, part.currencyFormat));
    return numeric ? withCode(this.formatNumericEntry(numeric, part.numericUnit)) : '';
  }
}
