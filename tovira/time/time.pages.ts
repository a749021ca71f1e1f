import type { PageId } from '@frame/navigation';

/** The pages of "time.area.ts". Plain data: the drawer reads it without loading the app. */
export const timePages: readonly PageId[] = [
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
];
