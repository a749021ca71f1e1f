import type { PageId } from '@frame/navigation';

/** The ids of the pages in `timesheets.area.ts`. The app reads them at its start, so don't import screens here. */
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
