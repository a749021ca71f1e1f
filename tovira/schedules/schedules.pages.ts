import type { PageId } from '@frame/navigation';

/** The pages of "schedules.area.ts". Plain data: the drawer reads it without loading the app. */
export const schedulesPages: readonly PageId[] = [
  'EmployeeSchedulePage',
  'TeamSchedulePage',
  'PtaShiftSwapItemDetailPage',
  'VaqAvailabilityPage',
  'VaqScheduleDayPage',
];
