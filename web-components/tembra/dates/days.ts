import { formatIsoDate, isValidIsoDate, parseIsoDate } from '../utils';

/** True for a date that may not be chosen. */
export type DateTest = (date: Date) => boolean;

/** Start and end as "YYYY-MM-DD". */
export interface DateRangeValue {
  startDate?: string | null;
  endDate?: string | null;
}

/** A date that a field has taken, and whether the field is the end of a range. */
export interface DateInputted {
  date: string | null;
  end?: boolean;
}

const YEARS_AROUND = 20;

export const getDefaultMinDate = () => `${new Date().getFullYear() - YEARS_AROUND}-01-01`;
export const getDefaultMaxDate = () => `${new Date().getFullYear() + YEARS_AROUND}-12-31`;

/** The month counts from 0. Months and days beyond their end run on into the next year or month. */
export function toIsoDate(year: number, month: number, day: number): string {
  const date = new Date(2000, 0, 1);
  date.setFullYear(year, month, day);
  return formatIsoDate(date);
}

/** Converts a date, also one in the locale's short form, to "YYYY-MM-DD"; undefined if the text isn't a date. */
export function readDate(text: unknown): string | undefined {
  if (!text || typeof text !== 'string') return undefined;
  if (isValidIsoDate(text)) return text;
  const date = parseIsoDate(text);
  return Number.isNaN(date.getTime()) ? undefined : formatIsoDate(date);
}

/** The range after a click on a day: it adds the end that is missing, or else begins a new range. */
export function extendRange({ startDate, endDate }: DateRangeValue, date: string): [string, string | undefined] {
  if (startDate && !endDate && date >= startDate) return [startDate, date];
  if (endDate && !startDate && date <= endDate) return [date, endDate];
  return [date, undefined];
}

/** The days from the start up to, but without, the end. */
export function listDays(start: string, end: string): Date[] {
  const first = parseIsoDate(start);
  const days: Date[] = [];
  if (!readDate(start) || !readDate(end)) return days;
  const last = parseIsoDate(end);
  // Each is counted from the first: where a clock change skips midnight, that day's hour must not carry over.
  for (let day = first; day < last;) {
    days.push(day);
    day = parseIsoDate(toIsoDate(first.getFullYear(), first.getMonth(), first.getDate() + days.length));
  }
  return days;
}
