import type { PageId } from '@frame/navigation';

/** The pages of "timesheets.area.ts". Plain data: the drawer reads it without loading the app. */
export const timesheetsPages: readonly PageId[] = [
  'EmployeeTimesheetsPage',
  'TeamTimesheetsPage',
  'PtaTimesheetDayPage',
  'PtaClockDetailPage',
  'PtaElapsedTimePage',
  'PtaWorkDetailPage',
  'PtmTimesheetDayPage',
  'VaqTimesheetDayPage',
];
