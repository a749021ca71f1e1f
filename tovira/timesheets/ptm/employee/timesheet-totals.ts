import type { PtmTimesheet } from '@tovira/time/ptm';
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
