/*
 * Turns a timesheet record from the server into the form the pages use, with lists that are never
 * missing, a time zone for each day and the dates of the period.
 */
import type { VaqDayRecord, VaqTimesheet, VaqTimesheetRecord } from '@tovira/time/vaq';
import moment from 'moment-timezone';

/**
 * The day's own zone comes first, then the first one found on its punches or issues, part by part.
 */
const zoneOf = ({ timeZone, parts = [] }: VaqDayRecord) =>
  timeZone ??
  parts.flatMap(({ punches = [], issues = [] }) => [...punches, ...issues]).find(part => part.timeZone)?.timeZone;

/**
 * Adds what follows from the rest of a timesheet.
 *
 * @param date a day of its period
 */
export function readTimesheet({ days: records = [], ...sheet }: VaqTimesheetRecord, date: string): VaqTimesheet {
  // For days that name no zone: that of the first day that does, then the employee's, and the
  // device's only as a last resort.
  const usualZone = records.map(zoneOf).find(Boolean) ?? sheet.persona?.timeZone ?? moment.tz.guess();
  const days = records.map(({ parts = [], details = [], notes = [], ...day }) => {
    const timeZone = zoneOf({ ...day, parts }) ?? usualZone;
    // Deleted punches are dropped here, and a part without a list of punches stays without one. An
    // issue keeps its own zone if it has one, but its date is always replaced by that of the day.
    const datedParts = parts.map(({ issues = [], punches, ...part }) => ({
      ...part,
      ...(punches && { punches: punches.filter(({ deleted }) => !deleted) }),
      issues: issues.map(issue => ({ timeZone, ...issue, date: day.date })),
    }));
    return { ...day, timeZone, details, notes, parts: datedParts };
  });
  // The spread comes after the derived dates, so dates that the record itself has win over those
  // of its first and last day.
  return { startDate: days.at(0)?.date ?? date, endDate: days.at(-1)?.date ?? date, ...sheet, days };
}
