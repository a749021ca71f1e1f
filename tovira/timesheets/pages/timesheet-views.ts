import type { LoadView, ProductView } from '@tovira/core/root/product-view';
import type { ProductFlags } from './timesheets-page-base';

const ptaViews = () => import('../pta/pta-timesheet.views');
const vaqAndPtmViews = () => import('./vaq-and-ptm-timesheet.views');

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

/** The time-and-attendance product stands alone: with it the page shows no other. */
const viewsOf = (
  { pta, vaq, ptm }: ProductFlags,
  load: Record<'pta' | 'vaqAndPtm' | 'vaq' | 'ptm', LoadView>,
): ProductView[] => [
  { flags: pta, load: load.pta },
  { flags: vaq, beside: ptm, load: load.vaqAndPtm },
  { flags: vaq, load: load.vaq },
  { flags: ptm, load: load.ptm },
];

export const employeeTimesheetViews = viewsOf(employeeTimesheetFlags, {
  pta: () => ptaViews().then(file => file.PtaEmployeeTimesheetView),
  vaqAndPtm: () => vaqAndPtmViews().then(file => file.VaqAndPtmEmployeeTimesheetView),
  vaq: () => import('../vaq/period/vaq-employee-timesheet.view').then(file => file.VaqEmployeeTimesheetView),
  ptm: () => import('../ptm/employee/ptm-employee-timesheet.view').then(file => file.PtmEmployeeTimesheetView),
});

export const teamTimesheetViews = viewsOf(teamTimesheetFlags, {
  pta: () => ptaViews().then(file => file.PtaTeamTimesheetsView),
  vaqAndPtm: () => vaqAndPtmViews().then(file => file.VaqAndPtmTeamTimesheetsView),
  vaq: () => import('../vaq/team/vaq-team-timesheets.view').then(file => file.VaqTeamTimesheetsView),
  ptm: () => import('../ptm/team/ptm-team-timesheets.view').then(file => file.PtmTeamTimesheetsView),
});
