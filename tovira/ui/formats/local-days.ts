/** A `Date`, an ISO text, milliseconds since 1970, or a moment. */
export type DateValue = Date | string | number | { toDate(): Date };

const DAY = 24 * 60 * 60 * 1000;

/** A text without a time is the start of that day in local time; `new Date` would use midnight UTC. */
export function toDate(value: DateValue): Date {
  if (typeof value === 'string') return new Date(/^\d{4}-\d\d-\d\d$/.test(value) ? `${value}T00:00:00` : value);
  return typeof value === 'number' || value instanceof Date ? new Date(value) : value.toDate();
}

/**
 * The start of a calendar day on this device. For an ISO text, that is the day as written, whatever its time and
 * offset.
 */
export function localDay(value: DateValue = new Date()): Date {
  const day = toDate(typeof value === 'string' ? (/^\d{4}-\d\d-\d\d/.exec(value)?.[0] ?? value) : value);
  day.setHours(0, 0, 0, 0);
  return day;
}

/** The day as "YYYY-MM-DD". Defaults to today. */
export function isoDay(value?: DateValue): string {
  const day = localDay(value);
  const pad = (part: number, length: number) => String(part).padStart(length, '0');
  return `${pad(day.getFullYear(), 4)}-${pad(day.getMonth() + 1, 2)}-${pad(day.getDate(), 2)}`;
}

/** Whether a text, such as one from an address, is a day that exists, as "YYYY-MM-DD". */
export const isDay = (text: unknown): text is string => typeof text === 'string' && isoDay(text) === text;

/** The day on this device at that instant, such as "2026-03-02T04:59:59Z". Its text may name the next day. */
export const dayOfInstant = (instant: DateValue): string => isoDay(toDate(instant));

/** The last instant of a day on this device, for servers. */
export const endOfDay = (day: string): string => new Date(addDays(day, 1).getTime() - 1).toISOString();

/** Adds calendar days, also across daylight-saving changes. */
export function addDays(value: DateValue, days: number): Date {
  const day = localDay(value);
  day.setDate(day.getDate() + days);
  return localDay(day);
}

/** The next day, or the day that many days later; earlier if the number is negative. As "YYYY-MM-DD". */
export const dayAfter = (day: DateValue, days = 1): string => isoDay(addDays(day, days));

/** The number of calendar days from one day to another; negative if the second is earlier. */
export function daysBetween(start: DateValue, end: DateValue): number {
  return Math.round((localDay(end).getTime() - localDay(start).getTime()) / DAY);
}

/** The number of days from start to end, including both. Counts Saturdays and Sundays only on request. */
export function countDaysInRange(start: DateValue, end: DateValue, includeWeekends = false): number {
  const days = daysBetween(start, end) + 1;
  if (includeWeekends) return days;
  if (days <= 0) return 0;
  const firstWeekday = localDay(start).getDay();
  const beyondWholeWeeks = Array.from({ length: days % 7 }, (_, index) => (firstWeekday + index) % 7);
  return Math.floor(days / 7) * 5 + beyondWholeWeeks.filter(weekday => weekday !== 0 && weekday !== 6).length;
}
