import type { PageId } from '@frame/navigation';

/** The pages of "time.area.ts". The app reads them at its start: no imports of screens. */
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
