import type { PageId } from '@frame/navigation';

/** The pages of "timesheets.area.ts". The app reads them at its start: no imports of screens. */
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
