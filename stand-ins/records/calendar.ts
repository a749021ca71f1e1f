import type { Person } from './types';

/** A calendar day, "YYYY-MM-DD". Days can be compared as texts. */
export type Day = string;

const DAY_MS = 24 * 60 * 60 * 1000;
/** A Monday on which a pay period began. */
const FIRST_PAY_PERIOD = '2024-01-01';
export const PAY_PERIODS_A_YEAR = 26;

// Calculated in UTC, where every day has 24 hours.
const midnight = (day: Day) => new Date(`${day}T00:00:00Z`);
const dayAt = (time: number) => new Date(time).toISOString().slice(0, 10);

/** The day of an instant in this machine's time zone, which is also the browser's. */
export function dayOf(instant: Date): Day {
  return dayAt(Date.UTC(instant.getFullYear(), instant.getMonth(), instant.getDate()));
}

export function today(): Day {
  return dayOf(new Date());
}

/** The instant of a local time ("HH:mm") on a day, in this machine's time zone. */
export function instantOf(day: Day, time: string): Date {
  return new Date(`${day}T${time}`);
}

export function hoursAgo(hours: number): Date {
  return new Date(Date.now() - hours * 60 * 60 * 1000);
}

export function addDays(day: Day, days: number): Day {
  return dayAt(midnight(day).getTime() + days * DAY_MS);
}

/** The same day of another month, or that month's last day. */
export function addMonths(day: Day, months: number): Day {
  const date = midnight(day);
  const [year, month] = [date.getUTCFullYear(), date.getUTCMonth() + months];
  return dayAt(Math.min(Date.UTC(year, month, date.getUTCDate()), Date.UTC(year, month + 1, 0)));
}

export function daysBetween(from: Day, to: Day): number {
  return (midnight(to).getTime() - midnight(from).getTime()) / DAY_MS;
}

/** Every day from the first to the last, both included. */
export function daysFrom(first: Day, last: Day): Day[] {
  return Array.from({ length: Math.max(0, daysBetween(first, last) + 1) }, (_, index) => addDays(first, index));
}

/** 1 for Monday to 7 for Sunday. */
export function weekday(day: Day): number {
  return midnight(day).getUTCDay() || 7;
}

/** The Monday of a day's week. */
export function startOfWeek(day: Day = today()): Day {
  return addDays(day, 1 - weekday(day));
}

/** "March 2, 2026", for texts that the server writes itself. */
export function dayInWords(day: Day, language = 'en-US'): string {
  return midnight(day).toLocaleDateString(language, { dateStyle: 'long', timeZone: 'UTC' });
}

/** "Mar 3 – 5, 2031", or a single day. */
export function daysInWords([first, last]: readonly [first: Day, last: Day], language = 'en-US'): string {
  // Not `dateStyle: 'medium'`, which has no words in Puerto Rico: "03/09/2031".
  const parts = { year: 'numeric', month: 'short', day: 'numeric' } as const;
  const format = new Intl.DateTimeFormat(language, { ...parts, timeZone: 'UTC' });
  return format.formatRange(midnight(first), midnight(last));
}

/** Two weeks from a Monday, paid on the Friday after. Timesheets cover the same periods. */
export interface PayPeriod {
  start: Day;
  end: Day;
  payDay: Day;
}

export function payPeriodOf(day: Day = today()): PayPeriod {
  const start = addDays(FIRST_PAY_PERIOD, Math.floor(daysBetween(FIRST_PAY_PERIOD, day) / 14) * 14);
  return { start, end: addDays(start, 13), payDay: addDays(start, 18) };
}

/** The periods that have been paid and that end on `since` or later, newest first. */
export function paidPeriods(since: Day, until: Day = today()): PayPeriod[] {
  const periods: PayPeriod[] = [];
  for (let period = payPeriodOf(until); period.end >= since; period = payPeriodOf(addDays(period.start, -1))) {
    if (period.payDay <= until) periods.push(period);
  }
  return periods;
}

export function nextPayDay(after: Day = today()): Day {
  return payPeriodOf(addDays(after, -4)).payDay;
}

interface Holiday {
  day: Day;
  name: string;
}

/** Every month has a holiday, on its second Monday unless the table contains another day. */
const HOLIDAYS: [name: string, dayOfMonth?: number][] = [
  ['New Year’s Day', 1],
  ['Winter Break'],
  ['Founders’ Day'],
  ['Spring Holiday'],
  ['Community Day'],
  ['Early Summer Holiday'],
  ['Summer Holiday'],
  ['Family Day'],
  ['Harvest Day'],
  ['Autumn Holiday'],
  ['Remembrance Day', 11],
  ['Christmas Day', 25],
];

function holidays(year: number): Holiday[] {
  return HOLIDAYS.map(([name, dayOfMonth], month) => ({
    name,
    day: dayOfMonth ? dayAt(Date.UTC(year, month, dayOfMonth)) : startOfWeek(dayAt(Date.UTC(year, month, 14))),
  }));
}

export function holidayOn(day: Day): Holiday | undefined {
  return holidays(Number(day.slice(0, 4))).find(holiday => holiday.day === day);
}

export function isWorkday(day: Day): boolean {
  return weekday(day) <= 5 && !holidayOn(day);
}

/** Whether a text from a request is a day that exists, as in "2025-02-28". */
export const isDay = (text: unknown): text is Day =>
  typeof text === 'string' && /^\d{4}-\d\d-\d\d$/.test(text) && !!new Date(text).toJSON()?.startsWith(text);

/** Adds workdays to a day. `count` may be negative. */
export function addWorkdays(day: Day, count: number): Day {
  if (count === 0) return day;
  const next = addDays(day, Math.sign(count));
  return addWorkdays(next, isWorkday(next) ? count - Math.sign(count) : count);
}

interface PlannedShift {
  day: Day;
  /** "HH:mm" */
  start: string;
  end: string;
  /** The unpaid break, four hours into a shift of more than six. */
  meal?: { start: string; end: string };
  /** Paid hours. */
  hours: number;
}

/** A person's paid hours on a workday, also before their weekly hours changed. */
export function dailyHoursOn({ earlierHours = [], weeklyHours }: Person, day: Day): number {
  return (earlierHours.find(({ until }) => day <= until)?.weeklyHours ?? weeklyHours) / 5;
}

/** A person's planned working time on a day. Schedules, punches and pay are based on it. */
export function plannedShift(person: Person, day: Day): PlannedShift | undefined {
  if (!isWorkday(day) || day < person.hiredOn || day > (person.terminatedOn ?? day)) return undefined;
  const hours = dailyHoursOn(person, day);
  const start = person.startsAt;
  const after = (passed: number) =>
    new Date(Date.parse(`${day}T${start}Z`) + passed * 60 * 60 * 1000).toISOString().slice(11, 16);
  if (hours <= 6) return { day, start, end: after(hours), hours };
  return { day, start, end: after(hours + 0.5), meal: { start: after(4), end: after(4.5) }, hours };
}
