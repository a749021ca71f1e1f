import { tembraConfig } from './config';

const ISO_DATE = /^(\d{4})-(\d{2})-(\d{2})$/;

/** The number of days of a month from 1 to 12; without a year, in a leap year. */
export function daysInMonth(month: number, year = 2020): number {
  return localDate(year, month + 1, 0).getDate();
}

/** Whether a text is a real calendar date, "YYYY-MM-DD". */
export function isValidIsoDate(text: string): boolean {
  const [year, month, day] = partsOf(text);
  return month >= 1 && month <= 12 && day >= 1 && day <= daysInMonth(month, year);
}

/**
 * The local midnight of a calendar date, whatever the device's time zone. A text of another shape is read in the
 * locale's short date format. Returns an invalid date and logs a warning if the text isn't a date.
 */
export function parseIsoDate(text: string): Date {
  if (isValidIsoDate(text)) {
    const [year, month, day] = partsOf(text);
    return localDate(year, month, day);
  }
  console.warn(`${text} is not a valid ISO 8601 date string.`);
  if (ISO_DATE.test(text)) return new Date(NaN);
  console.warn(`${text} does not respect the ISO 8601 format.`);
  return tembraConfig.get('moment')?.(text, 'L', true).toDate() ?? new Date(NaN);
}

/** The calendar date as the device's clock shows it, "YYYY-MM-DD". */
export function formatIsoDate(date: Date): string {
  const pad = (part: number, length: number) => String(part).padStart(length, '0');
  return [pad(date.getFullYear(), 4), pad(date.getMonth() + 1, 2), pad(date.getDate(), 2)].join('-');
}

export function isValidDate(value: Date | string): boolean {
  return !Number.isNaN((value instanceof Date ? value : parseIsoDate(value)).getTime());
}

function partsOf(text: string): number[] {
  return (ISO_DATE.exec(text) ?? []).slice(1).map(Number).concat([NaN, NaN, NaN]).slice(0, 3);
}

/** `new Date(50, ...)` would mean the year 1950. */
function localDate(year: number, month: number, day: number): Date {
  const date = new Date(2000, 0, 1);
  date.setFullYear(year, month - 1, day);
  return date;
}
