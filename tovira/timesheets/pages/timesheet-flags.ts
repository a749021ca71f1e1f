import type { FeatureFlagId } from '@frame/feature-flags';

export type ProductFlags = Record<'pta' | 'ptm' | 'vaq', FeatureFlagId[]>;

/** The flags that open the timesheet page, by time product. Users with pta only see pta there. */
export const employeeTimesheetFlags: ProductFlags = {
  pta: ['PTA_MYSELF_TIMESHEET_VIEW', 'PTA_TEAM_TIMESHEET_VIEW'],
  vaq: ['VAQ_MYSELF_TIMESHEETS_VIEW', 'VAQ_TEAM_TIMESHEET_APPROVAL_VIEW', 'VAQ_TEAM_EMPLOYEE_TIMESHEET_VIEW'],
  ptm: ['PTM_MYSELF_TIMESHEET_VIEW', 'PTM_TEAM_TIMESHEET_VIEW'],
};

export const teamTimesheetFlags: ProductFlags = {
  pta: ['PTA_TEAM_TIMESHEET_VIEW'],
  ptm: ['PTM_TEAM_TIMESHEET_VIEW'],
  vaq: ['VAQ_TEAM_TIMESHEET_APPROVAL_VIEW'],
};
