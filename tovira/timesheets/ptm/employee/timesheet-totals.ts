import type { SeenHours } from '@tovira/time';
import { PtmTimesheetStatus, type PtmTimesheet } from '@tovira/time/ptm';
import { hoursOfEntry, isPaidByAmount } from '../day/entry-hours';
import { sumOf, type TotalBucket } from '../ptm-timesheet-formats';

export const overtimeOf = (sheet: Partial<PtmTimesheet>): number =>
  sumOf(sheet.totalOvertime1, sheet.totalOvertime2, sheet.totalOvertime3, sheet.totalOvertime4, sheet.totalOvertime5);

export function getTotalBuckets(timesheet: Partial<PtmTimesheet>): TotalBucket[] {
  const regular = timesheet.totalRegHours ?? 0;
  return [
    { label: regular ? 'mobile.time.regHours' : 'mobile.time.totalReg', hours: regular },
    { label: regular ? 'mobile.time.overtime' : 'mobile.time.totalOT', hours: overtimeOf(timesheet) },
  ];
}

/**
 * What the page of a pay period shows of the hours. Managers may approve it before it is submitted, so a submission changes
 * nothing.
 */
export const seenHoursOf = (timesheet: PtmTimesheet): SeenHours => ({
  isApproved: String(timesheet.statusId === PtmTimesheetStatus.APPROVED),
  regular: timesheet.totalRegHours,
  overtime: overtimeOf(timesheet),
  ...Object.fromEntries(timesheet.days.map(({ date, entries }) => [date, sumOf(...entries.map(hoursOfEntry))])),
});

/** The same with the allowances, for managers who approve them. */
export const seenPayOf = (timesheet: PtmTimesheet): SeenHours => ({
  ...seenHoursOf(timesheet),
  ...Object.fromEntries(
    timesheet.days.map(({ date, entries }) => [
      `${date} money`,
      sumOf(...entries.map(entry => (isPaidByAmount(entry, timesheet.settings) ? entry.amount : 0))),
    ]),
  ),
});
