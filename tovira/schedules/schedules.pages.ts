import type { PageId } from '@frame/navigation';

/** The ids of the pages in `schedules.area.ts`. The app reads them at its start, so don't import screens here. */
export const schedulesPages = [
  'EmployeeSchedulePage',
  'TeamSchedulePage',
  'PtaShiftSwapItemDetailPage',
  'VaqAvailabilityPage',
  'VaqScheduleDayPage',
] as const satisfies readonly PageId[];
