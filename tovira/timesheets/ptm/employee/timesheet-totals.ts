import type { PtmTimesheet } from '@tovira/time/ptm';
import { sumOf, type TotalBucket } from '../ptm-timesheet-formats';

export const overtimeOf = (sheet: Partial<PtmTimesheet>): number =>
  sumOf(sheet.totalOvertime1, sheet.totalOvertime2, sheet.totalOvertime3, sheet.totalOvertime4, sheet.totalOvertime5);

export function getTotalBuckets(timesheet: Partial<PtmTimesheet>): TotalBucket[] {
  return timesheet.totalRegHours
    ? [
        { label: 'mobile.time.regHours', hours: timesheet.totalRegHours },
        { label: 'mobile.time.overtime', hours: overtimeOf(timesheet) },
      ]
    : [
        { label: 'mobile.time.totalReg', hours: 0 },
        { label: 'mobile.time.totalOT', hours: 0 },
      ];
}
