import type { PageId } from '@frame/navigation';

/** The ids of the pages in `time.area.ts`. The app reads them at its start, so don't import screens here. */
export const timePages = [
  'BalanceTransactionsPage',
  'BalancesPage',
  'CoreTimeOffAccrualsPage',
  'EmployeeTeamTimeOffPage',
  'PtaMyStaffPage',
  'PtaRequestsDetailManagerPage',
  'PtaRequestsDetailUserPage',
  'PtmTimeOffHubPage',
  'PtmTimeOffPage',
  'PzrAppContainerPage',
  'RequestsDetailPage',
  'RequestsListPage',
  'TeamTimeOffDetailPage',
  'TeamTimeOffPage',
  'TeamTimeOffRequestsListPage',
  'TimeClockPage',
  'TimeClockPunchDetailPage',
  'TimeClockRecentActivityPage',
  'TimeOffPage',
] as const satisfies readonly PageId[];
