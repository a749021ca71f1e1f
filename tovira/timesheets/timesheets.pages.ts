import type { PageId } from '@frame/navigation';

/** The pages of "timesheets.area.ts". The app reads them at its start: no imports of screens. */
export const timesheetsPages = [
  'EmployeeTimesheetsPage',
  'TeamTimesheetsPage',
  'PtaTimesheetDayPage',
  'PtaClockDetailPage',
  'PtaElapsedTimePage',
  'PtaWorkDetailPage',
  'PtmTimesheetDayPage',
  'VaqTimesheetDayPage',
] as const satisfies readonly PageId[];
