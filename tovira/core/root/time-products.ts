import type { FeatureFlagId } from '@frame/feature-flags';

/**
 * Which time products a user has: pta, ptm, vaq or, for time off, the main product (core). The feature flags decide
 * this for each page: somebody may clock in with ptm and have their time off in core. A user with several products sees:
 *
 * - time off: the one chosen on the hub, with vaq next to it
 * - timesheets: pta, or else vaq and ptm together
 * - clock and schedules: the first in `time-clock-views.ts` and `schedule-views.ts`
 *
 * The flags that show a page in menus and search are in its registry entry, as for every page.
 */
export const TIME_PRODUCT_FLAGS = {
  TimeOffPage: {
    CORE_ADD: ['CORE_MYSELF_TIME_OFF_ADD'],
    PTM: ['PTM_MYSELF_TIME_OFF_VIEW'],
    PTA: ['PTA_MYSELF_TIME_OFF_VIEW'],
    CORE_VIEW: ['CORE_MYSELF_TIME_OFF_VIEW'],
    VAQ: ['VAQ_MYSELF_TIME_OFF_VIEW', 'VAQ_TEAM_EMPLOYEE_TIME_OFF_VIEW', 'VAQ_TEAM_EMPLOYEE_TIME_OFF_EDIT'],
  },
  TeamTimeOffPage: {
    PTA: ['PTA_TEAM_TIME_OFF_VIEW'],
    PTM: ['PTM_TEAM_VIEW'],
    VAQ: ['VAQ_TEAM_TIME_OFF_VIEW'],
  },
  TimeClockPage: {
    PTA: ['PTA_MYSELF_MOBILE_CLOCK_VIEW'],
    PTM: ['PTM_MYSELF_PUNCH_VIEW'],
    VAQ: ['VAQ_MYSELF_MOBILE_CLOCK_VIEW'],
  },
  EmployeeTimesheetsPage: {
    PTA: ['PTA_MYSELF_TIMESHEET_VIEW', 'PTA_TEAM_TIMESHEET_VIEW'],
    VAQ: ['VAQ_MYSELF_TIMESHEETS_VIEW', 'VAQ_TEAM_TIMESHEET_APPROVAL_VIEW', 'VAQ_TEAM_EMPLOYEE_TIMESHEET_VIEW'],
    PTM: ['PTM_MYSELF_TIMESHEET_VIEW', 'PTM_TEAM_TIMESHEET_VIEW'],
  },
  TeamTimesheetsPage: {
    PTA: ['PTA_TEAM_TIMESHEET_VIEW'],
    VAQ: ['VAQ_TEAM_TIMESHEET_APPROVAL_VIEW'],
    PTM: ['PTM_TEAM_TIMESHEET_VIEW'],
  },
  EmployeeSchedulePage: {
    PTA: ['PTA_MYSELF_SCHEDULE_VIEW'],
    VAQ: ['VAQ_MYSELF_SCHEDULE_VIEW'],
  },
  TeamSchedulePage: {
    PTA: ['PTA_TEAM_SCHEDULE_VIEW'],
    VAQ: ['VAQ_MYSELF_TEAM_SCHEDULE_VIEW', 'VAQ_TEAM_SCHEDULE_VIEW'],
  },
} as const satisfies Record<string, Record<string, readonly FeatureFlagId[]>>;

/** The products of a page that the user has, in the order in which they are listed. */
export function timeProductsOf<Product extends string>(
  flagsByProduct: Readonly<Record<Product, readonly FeatureFlagId[]>>,
  enabledFlags: readonly FeatureFlagId[],
): Product[] {
  return (Object.keys(flagsByProduct) as Product[]).filter(product =>
    flagsByProduct[product].some(flag => enabledFlags.includes(flag)),
  );
}
