/*
 * Turns the raw values of vaq, such as minutes, amounts, instants and codes, into what a screen
 * shows. Codes are looked up in the tables at the top, and depending on the method the result is a
 * finished text or a translation key that the caller still has to translate. Times take one path:
 * `read` puts them into a zone, `timeOfDay` writes the clock time, and the range methods add day
 * markers and join the two ends. The service keeps no state of its own, so its methods can be
 * called in any order.
 */
import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import { PlaDurationPipe, PlaTimePipe, PlaTimeRangePipe } from '@tovira/ui/formats/time.pipes';
import moment, { type Moment, type MomentInput } from 'moment-timezone';
import type { VaqChoice } from './vaq-api';
import { TIME_OFF_ERRORS_WITH_NUMBERS, fill, vaqErrorText } from './vaq-error-text';
import {
  DurationTimeFormatDisplayOption,
  LaborMetricDisplayType,
  VAQ_API_DATE_FORMAT,
  VAQ_DURATION_PRECISION,
  VaqEmploymentStatus,
  type LaborMetricValueType,
  type VaqCurrencyLocale,
  type VaqProduct,
  type VaqPunchType,
} from './vaq-values';

/**
 * A Map, so that null and any other value can be looked up without a check. `satisfies` makes the
 * compiler demand an entry for each `VaqPunchType`. The keys also decide what `isValidPunch`
 * accepts, so a new entry changes that answer too.
 */
const PUNCH_TYPES = new Map<unknown, string>(
  Object.entries({
    CHECK_IN: 'vaq.ta.domain.punch.type.checkIn',
    CHECK_OUT: 'vaq.ta.domain.punch.type.checkOut',
    MEAL_END: 'vaq.ta.domain.punch.type.mealEnd',
    MEAL_START: 'vaq.ta.domain.punch.type.mealStart',
    BREAK_END: 'vaq.ta.domain.punch.type.breakEnd',
    BREAK_START: 'vaq.ta.domain.punch.type.breakStart',
    PUNCH: 'vaq.ta.domain.punch.type.punch',
    TRANSFER: 'vaq.ta.domain.punch.type.transfer',
    CALL_BACK_IN: 'vaq.ta.domain.punch.type.callBackIn',
    CALL_BACK_OUT: 'vaq.ta.domain.punch.type.callBackOut',
  } satisfies Record<VaqPunchType, string>),
);

/**
 * These keys come without the "vaq.ta." prefix that the keys of the other tables have.
 */
const VALUE_TYPES: Record<string, string | undefined> = {
  CHOICE: 'domain.laborMetric.valueType.choice',
  CURRENCY: 'domain.laborMetric.valueType.currency',
  DECIMAL: 'domain.laborMetric.valueType.decimal',
  INT: 'domain.laborMetric.valueType.int',
  MULTI_CHOICE: 'domain.laborMetric.valueType.multiChoice',
  TEXT: 'domain.laborMetric.valueType.text',
} satisfies Record<LaborMetricValueType, string>;

/**
 * The codes are in capitals. `getSchedLaborMetricTitle` converts its code before the lookup,
 * `getTaLaborMetricTitle` takes it as it comes.
 */
const BUILT_IN_METRICS: Record<string, string | undefined> = {
  JOB: 'vaq.ta.page.manager.team.filters.job',
  LOCATION: 'vaq.ta.page.manager.team.filters.location',
  ORGLVL4: 'vaq.ta.domain.orgLevel4.entity',
  ORGLVL3: 'vaq.ta.domain.orgLevel3.entity',
  ORGLVL2: 'vaq.ta.domain.orgLevel2.entity',
  ORGLVL1: 'vaq.ta.domain.orgLevel1.entity',
  PROJECT: 'vaq.ta.domain.employee.job.project',
  SHIFT: 'vaq.ta.domain.employee.job.shift',
};

/**
 * ACTIVE has no entry on purpose of the lookup: a status that isn't found here is shown as an
 * empty text.
 */
const STATUSES: Record<string, string | undefined> = {
  LEAVE_OF_ABSENCE: 'vaq.ta.domain.employmentStatus.value.leaveOfAbsence',
  SUSPENDED: 'vaq.ta.domain.employmentStatus.value.suspended',
  ON_STRIKE: 'vaq.ta.domain.employmentStatus.value.onStrike',
  TERMINATED: 'vaq.ta.domain.employmentStatus.value.terminated',
  RELEASED: 'vaq.ta.domain.employmentStatus.value.released',
};

/**
 * The number takes the place of "#" in `shape`. JP has no decimals, so its `point` is empty and
 * nothing trails the whole number.
 */
const CURRENCIES: Record<string, { decimals: number; group: string; point: string; shape: string } | undefined> = {
  US: { decimals: 2, group: ',', point: '.', shape: '$ #' },
  CAEN: { decimals: 2, group: ' ', point: '.', shape: '$ #' },
  CAFR: { decimals: 2, group: ' ', point: ',', shape: '# $' },
  JP: { decimals: 0, group: ',', point: '', shape: '¥ #' },
} satisfies Record<VaqCurrencyLocale, object>;

interface VaqIssueFacts {
  /**
   * Matched against the `code` of the issue types, and shown as it is if none matches.
   */
  type?: string;
  /**
   * If just one of the two times is present, the issue is treated as a missing punch.
   */
  startTime?: MomentInput;
  endTime?: MomentInput;
  timeZone?: string;
  breakType?: string | null;
  breakIdentifier?: string | number | null;
  timeCode?: { code?: string } | null;
  /** Minutes. */
  duration?: number | null;
}

/** Reads a time in the given zone. Without a zone, takes the day and time from the text and ignores its offset. */
function read(time: MomentInput, zone?: string | null): Moment {
  // A text with an offset is converted to the zone: "2031-03-05T03:00:00Z" in America/Chicago is 9
  // pm on March 4. A text without an offset is taken as a time in that zone.
  if (zone) return moment.tz(time, zone);
  // The format has no token for an offset, so "2031-03-05T17:00:00-05:00" stays at 17:00 on every
  // device. Without the format, moment would convert it to the device's zone.
  return typeof time === 'string' ? moment(time, 'YYYY-MM-DDTHH:mm:ss.SSSS') : moment(time);
}

/**
 * Rounds before `toFixed`, which works on the binary value: 1.005 is stored slightly too low and
 * would become "1.00" instead of "1.01".
 */
const toFixedText = (value: number, decimals: number) => roundDecimal(value, decimals).toFixed(decimals);

/**
 * Clones first, because `add` changes the Moment it is called on. The result is the calendar day
 * in the Moment's own zone, so two times can be compared by day whatever their hours.
 */
const dayOf = (time: Moment, daysLater = 0) => time.clone().add(daysLater, 'day').format(VAQ_API_DATE_FORMAT);

/** Formats durations, amounts, times and errors of vaq, as texts or translation keys. */
@Injectable({ providedIn: 'root' })
export class VaqTimeHelperService {
  private readonly translation = inject(TranslationService);
  private readonly times = inject(PlaTimePipe);
  private readonly ranges = inject(PlaTimeRangePipe);
  private readonly durations = inject(PlaDurationPipe);
  private readonly numbers = inject(PlaNumberPipe);

  /**
   * The default only replaces undefined. 135 minutes give "2h 15m" without an option, but "2.25
   * Hours" with null, false or HOURS.
   */
  getHourMinutesForTotalMinutes(
    minutes: number,
    option: `${DurationTimeFormatDisplayOption}` | null | false = DurationTimeFormatDisplayOption.HOURS_AND_MINUTES,
  ): string {
    if (option !== DurationTimeFormatDisplayOption.HOURS_AND_MINUTES) {
      const digits = `1.${VAQ_DURATION_PRECISION}-${VAQ_DURATION_PRECISION}`;
      // Rounds to the shown precision, so 100 minutes become 1.67. Without grouping, 60,000
      // minutes are written as 1000.00.
      const hours = this.numbers.transform(roundDecimal(minutes / 60, VAQ_DURATION_PRECISION), digits, {
        useGrouping: false,
      });
      // Gets the same precision as the number above, so that the noun is chosen for the number as
      // it is shown.
      const isSingular = this.numbers.isSingular(minutes / 60, VAQ_DURATION_PRECISION);
      return `${hours} ${this.translation.instant(isSingular ? 'mobile.time.hour' : 'mobile.time.hours')}`;
    }
    return this.durations.transform(minutes);
  }

  /**
   * Returns null for a missing or unknown locale, so the caller has to decide what to show then.
   */
  currencyFormat(amount: number, locale: string | null | undefined): string | null {
    const currency = CURRENCIES[locale ?? ''];
    if (!currency) return null;
    // `toFixed` writes a "." in every language, which makes the split reliable. For JP there is no
    // "." and the fraction falls back to an empty text.
    const [whole, fraction = ''] = toFixedText(amount, currency.decimals).split('.');
    // Puts the separator wherever a multiple of three digits follows. The `\B` prevents one before
    // the first digit: "123456" becomes "123,456" and not ",123,456", also after a minus sign.
    return fill(currency.shape, '#', whole.replace(/\B(?=(\d{3})+$)/g, currency.group) + currency.point + fraction);
  }

  /**
   * Gives a translation key, not a text.
   */
  getPunchType(type: string | null | undefined): string | null {
    return PUNCH_TYPES.get(type) ?? null;
  }

  /** The type of a labor metric's values, or null if the metric's type is unknown. @public */
  getLaborMetricValueType(type: string): string | null {
    return VALUE_TYPES[type] ?? null;
  }

  /** A translation key for the built-in metrics, else a text: `translate` leaves that as it is. */
  getTaLaborMetricTitle(
    code: string,
    settings: readonly { laborMetric: { code: string; nameKey: string } }[] = [],
  ): string {
    // Built-in codes win, even if the settings have a metric with the same code.
    const builtIn = BUILT_IN_METRICS[code];
    if (builtIn) return builtIn;
    // Without settings, a code that contains "domain" is taken as the rest of a translation key.
    if (!settings.length) return code.includes('domain') ? this.translation.instant(`vaq.ta.${code}`) : code;
    const metric = settings.find(({ laborMetric }) => laborMetric.code === code)?.laborMetric;
    // The code is the fallback in two cases: no setting has it, or the name's key has no text.
    return (metric && this.textOf(`vaq.ta.${metric.nameKey}`)) || code;
  }

  /** The title key of a built-in scheduling metric, or the code of a company's own metric. */
  getSchedLaborMetricTitle(key: string | null | undefined, id?: string | null): string {
    // Uses `||`, so that an empty key also gives way to the id.
    const code = key || id || '';
    // Only the lookup is in capitals: "job" finds the key of JOB, while an unknown code keeps its
    // own spelling.
    return BUILT_IN_METRICS[code.toUpperCase()] ?? code;
  }

  /**
   * The value under "time" is a finished text, but the one under "missingPunch" is a key to
   * translate. Without any time the list is empty.
   */
  getIssueText({ startTime, endTime, timeZone }: VaqIssueFacts): { key: string; value: string }[] {
    if (!startTime && !endTime) return [];
    if (startTime && endTime) return [{ key: 'time', value: this.formatTime(startTime, endTime, timeZone) }];
    return [
      { key: 'time', value: this.timeOfDay(startTime || endTime, timeZone) },
      { key: 'missingPunch', value: 'vaq.ta.page.manager.timesheet.issues.missingPunch' },
    ];
  }

  getIssueLabel(issue: VaqIssueFacts, issueTypes: readonly { code: string; nameKey: string }[]): string {
    const type = issueTypes.find(({ code }) => code === issue.type);
    if (!type) return issue.type ?? '';
    // Translated without values, so the placeholders are still there for `fill`. Each `fill`
    // replaces the first occurrence only and writes null as an empty text.
    let label = this.translation.instant(type.nameKey);
    label = fill(label, '{{breakType}}', issue.breakType);
    label = fill(label, '{{breakIdentifier}}', issue.breakIdentifier);
    label = fill(label, '{{timeCode}}', issue.timeCode?.code);
    // Compares with null, because 0 minutes is a real duration and must appear as "0h 0m".
    return fill(
      label,
      '{{duration}}',
      issue.duration == null ? '' : this.getHourMinutesForTotalMinutes(issue.duration),
    );
  }

  /** "9:00 pm", as this product writes it. */
  timeOfDay(time: MomentInput, timeZone?: string | null): string {
    // The format leaves out the offset, so the pipe gets the clock time of the zone and has
    // nothing left to convert.
    return this.times.transform(read(time, timeZone).format('YYYY-MM-DDTHH:mm')).toLowerCase();
  }

  /** "9:00 pm - 5:30 am (+1d)" */
  formatTime(start: MomentInput, end: MomentInput, timeZone?: string | null): string {
    const [from, to] = [read(start, timeZone), read(end, timeZone)];
    // Compares calendar days, not elapsed hours: 11:59 pm to 12:01 am is marked. Both ends are in
    // the given zone, so the same range can be marked in one zone and not in another.
    const marker = dayOf(from, 1) === dayOf(to) ? this.dayMarker(1) : '';
    return this.range(this.timeOfDay(start, timeZone), this.timeOfDay(end, timeZone) + marker);
  }

  /** The same, but marks a start or end that is on another day than the given one. */
  formatTimeBasedOffCurrentDate(
    start: MomentInput,
    end: MomentInput,
    currentDay: MomentInput,
    timeZone?: string | null,
  ): string {
    // All three are read in the same zone, since the days are compared as texts.
    const [from, to, day] = [start, end, currentDay].map(time => read(time, timeZone));
    const [today, yesterday] = [dayOf(day), dayOf(day, -1)];
    const [before, after] = [this.dayMarker(-1), this.dayMarker(1)];
    // Needs `??`: the marker for today is an empty text, which `||` would replace with the later
    // one. Any day besides these two gets the later marker.
    const markerOf = (time: Moment) => ({ [yesterday]: before, [today]: '' })[dayOf(time)] ?? after;
    const startMarker = markerOf(from);
    // An end can't come before its start, so it is later whenever the start is. If the start is
    // today, an end on any other day is later too. After a start yesterday, the end is looked up
    // by its own day.
    const endIsLater = startMarker === after || (startMarker === '' && dayOf(to) !== today);
    const endMarker = endIsLater ? after : markerOf(to);
    return this.range(this.timeOfDay(start, timeZone) + startMarker, this.timeOfDay(end, timeZone) + endMarker);
  }

  /** The text after a time that is on another day: " (+1d)", in French " (+1j)". */
  dayMarker(days: 1 | -1): string {
    // `signDisplay` makes the plus sign appear, and the narrow unit brings the letter of the
    // user's language.
    const format = { style: 'unit', unit: 'day', unitDisplay: 'narrow', signDisplay: 'always' } as const;
    return ` (${this.numbers.transform(days, '1.0-0', format)})`;
  }

  /** Joins two times of day. */
  range(start: string, end: string): string {
    return this.ranges.join([start, end], ' - ');
  }

  /** The employment status on one day of a timesheet; its text is empty for an active employee. */
  getEmployeeStatusObj(
    history: readonly { startDate: string; status: string }[],
    timesheet: { days: readonly { date: string }[] },
    date: string,
  ): { status: string; startDate: string } | undefined {
    // Undefined means that the day isn't in this timesheet, unlike the empty status of an active
    // employee.
    if (!timesheet.days.some(day => day.date === date)) return undefined;
    // Takes the last entry that has begun by the date, which requires a history sorted by
    // ascending start. An entry that starts on the date itself counts already. With none, the
    // employee is active.
    const entry = history.filter(({ startDate }) => !moment(startDate).isAfter(date)).at(-1);
    return {
      status: this.getEmployeeStatusTranslationString(entry?.status ?? VaqEmploymentStatus.ACTIVE),
      startDate: entry?.startDate ?? '',
    };
  }

  /**
   * Gives an empty text for every status without an entry in `STATUSES`, never the code.
   */
  getEmployeeStatusTranslationString(status: string): string {
    const key = STATUSES[status];
    return key ? this.translation.instant(key) : '';
  }

  /** The server's reason for refusing a request, if it gave one. */
  getErrorMessageTranslated(response: unknown, area: VaqProduct): string | undefined {
    return vaqErrorText(this.translation, response, area);
  }

  /** The errors whose texts have numbers to fill in. @public */
  getVaqToaRequestErrorTranslationStringsWithPipes() {
    return TIME_OFF_ERRORS_WITH_NUMBERS;
  }

  /** The names of the weekdays in the user's language, Monday first. */
  getWeekdays(): string[] {
    // The formatter and the dates below both use the device's zone, so no name can slip to the
    // neighboring day.
    const names = new Intl.DateTimeFormat(this.translation.currentLang, { weekday: 'long' });
    // January 1, 2024 was a Monday.
    return Array.from({ length: 7 }, (_, index) => names.format(new Date(2024, 0, index + 1)));
  }

  /**
   * Prefers the description unless told otherwise. If the preferred part is empty, the other one
   * is shown.
   */
  laborMetricDisplayFilter(item: Partial<VaqChoice> | null | undefined, displayType?: string | null): string {
    const { code = '', description = '' } = item ?? {};
    if (displayType === LaborMetricDisplayType.CODE) return code || description;
    // Drops an empty part, so that a lone code "A1" isn't shown as "A1 - ".
    if (displayType === LaborMetricDisplayType.CODE_AND_DESCRIPTION)
      return [code, description].filter(Boolean).join(' - ');
    return description || code;
  }

  /** The names of what a punch or an entry is booked on. */
  laborMetricsText(
    values: Record<string, VaqChoice | VaqChoice[] | string | number> = {},
    displayType?: string | null,
  ): string {
    // A metric can hold several choices, which `flat` puts in line with the single ones. Texts and
    // numbers are shown unchanged.
    return Object.values(values)
      .flat()
      .map(value => (typeof value === 'object' ? this.laborMetricDisplayFilter(value, displayType) : value))
      .join(', ');
  }

  /** Whether a changed field of the history is the time of a punch. */
  isValidPunch(fieldName: string | null | undefined): boolean {
    return PUNCH_TYPES.has(fieldName);
  }

  /** Empty if the key has no text. */
  private textOf(key: string): string {
    const text = this.translation.instant(key);
    // `instant` returns the key itself if there is no text for it.
    return text === key ? '' : text;
  }
}
