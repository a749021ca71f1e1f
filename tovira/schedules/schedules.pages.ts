import type { PageId } from '@frame/navigation';

/** The pages of "schedules.area.ts". The app reads them at its start: no imports of screens. */
export const schedulesPages = [
  'EmployeeSchedulePage',
  'TeamSchedulePage',
  'PtaShiftSwapItemDetailPage',
  'VaqAvailabilityPage',
  'VaqScheduleDayPage',
] as const satisfies readonly PageId[];
