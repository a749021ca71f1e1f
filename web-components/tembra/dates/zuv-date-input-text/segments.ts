import { daysInMonth, parseIsoDate, tembraConfig } from '../../utils';
import { DateValidationCode } from '../date-codes';
import { type DateTest, readDate } from '../days';

export type Segment = 'day' | 'month' | 'year';
export type Segments = Record<Segment, string>;

/** Independent of the date format: "M/D/YY" must also accept 12/24/2030. */
export const LENGTH: Record<Segment, number> = { day: 2, month: 2, year: 4 };
export const SEGMENTS: Segment[] = ['day', 'month', 'year'];
export const NO_SEGMENTS: Segments = { day: '', month: '', year: '' };

interface Layout {
  separator: string;
  fields: { segment: Segment; placeholder: string }[];
}

/** The order of the fields in the page's date format, or in the locale's where that is not day, month and year. */
export function getLayout(): Layout {
  const local = tembraConfig.get('moment')?.localeData().longDateFormat('L');
  return readFormat(tembraConfig.get('dateFormat')) ?? readFormat(local) ?? readFormat('MM/DD/YYYY')!;
}

function readFormat(wanted: string | null | undefined): Layout | undefined {
  // Null after the shell's attribute was removed.
  const format = wanted ?? '';
  const parts = format.toLowerCase().match(/[a-z]+/g) ?? [];
  const fields = parts.flatMap(placeholder => {
    const segment = (['month', 'day', 'year'] as const).find(name => placeholder.includes(name[0]));
    return segment ? [{ segment, placeholder }] : [];
  });
  if (fields.length !== 3 || new Set(fields.map(({ segment }) => segment)).size !== 3) return undefined;
  return { fields, separator: /[^a-z]+/i.exec(format)![0] };
}

export const pad = (segment: Segment, value: string | number) => String(value).padStart(LENGTH[segment], '0');

export function splitDate(date: string): Segments {
  const [year, month, day] = date.split('-');
  return { year, month, day };
}

/** Empty while one of the segments is empty. */
export function joinDate({ year, month, day }: Segments): string {
  return year && month && day ? [pad('year', year), pad('month', month), pad('day', day)].join('-') : '';
}

/** Steps a segment up or down. Day and month wrap around; an empty segment starts with today's. */
export function stepSegment(segments: Segments, segment: Segment, step: number): Segments {
  const now = new Date();
  const today = { day: now.getDate(), month: now.getMonth() + 1, year: now.getFullYear() };
  const lastDay = ({ month, year }: Segments) => (month ? daysInMonth(Number(month), Number(year) || undefined) : 31);
  const last = { day: lastDay(segments), month: 12, year: 9999 }[segment];
  const next = segments[segment] ? Number(segments[segment]) + step : Math.min(today[segment], last);
  const stepped = { ...segments, [segment]: pad(segment, next < 1 ? last : next > last ? 1 : next) };
  return Number(stepped.day) > lastDay(stepped) ? { ...stepped, day: pad('day', lastDay(stepped)) } : stepped;
}

const MISSING: Record<string, DateValidationCode> = {
  day: DateValidationCode.MissingDay,
  month: DateValidationCode.MissingMonth,
  year: DateValidationCode.MissingYear,
  'day month': DateValidationCode.MissingDayMonth,
  'day year': DateValidationCode.MissingDayYear,
  'month year': DateValidationCode.MissingMonthYear,
};

interface Rules {
  minDate?: string;
  maxDate?: string;
  disableDates?: DateTest;
}

/** The error in a date text and the segments that show it. Three empty segments are valid. */
export function validate(text: string, segments: Segments, rules: Rules): DateValidationCode | undefined {
  const date = readDate(text);
  if (text && !date) return DateValidationCode.InvalidDate;
  if (date && date < (readDate(rules.minDate) ?? date)) return DateValidationCode.PriorToMinDate;
  if (date && date > (readDate(rules.maxDate) ?? date)) return DateValidationCode.PosteriorToMaxDate;
  const missing = MISSING[SEGMENTS.filter(segment => !segments[segment]).join(' ')];
  if (missing) return missing;
  if (segments.year && segments.year.length < LENGTH.year) return DateValidationCode.InvalidYearLength;
  return date && rules.disableDates?.(parseIsoDate(date)) ? DateValidationCode.DisabledDate : undefined;
}
