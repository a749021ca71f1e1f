import type { PtmTimesheet } from '@tovira/time';
import { formatHours, sumOf, type TotalBucket } from '../ptm-timesheet-formats';

export const overtimeOf = (sheet: Partial<PtmTimesheet>): number =>
  sumOf(sheet.totalOvertime1, sheet.totalOvertime2, sheet.totalOvertime3, sheet.totalOvertime4, sheet.totalOvertime5);

export function getTotalBuckets(timesheet: Partial<PtmTimesheet>): TotalBucket[] {
  return timesheet.totalRegHours
    ? [
        { label: 'mobile.time.regHours', hours: formatHours(timesheet.totalRegHours) },
        { label: 'mobile.time.overtime', hours: formatHours(overtimeOf(timesheet)) },
      ]
    : [
        { label: 'mobile.time.totalReg', hours: formatHours(0) },
        { label: 'mobile.time.totalOT', hours: formatHours(0) },
      ];
}
