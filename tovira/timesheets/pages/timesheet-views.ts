import type { ProductView } from '@tovira/core/root/product-view';
import type { ProductFlags } from './timesheets-page-base';

const ptaViews = () => import('../pta/pta-timesheet.views');
const otherViews = () => import('./other-timesheet.views');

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
const viewsOf = ({ pta, vaq, ptm }: ProductFlags, loadPta: ProductView['load'], loadOthers: ProductView['load']) => [
  { flags: pta, load: loadPta },
  { flags: [...vaq, ...ptm], load: loadOthers },
];

export const employeeTimesheetViews = viewsOf(
  employeeTimesheetFlags,
  () => ptaViews().then(file => file.PtaEmployeeTimesheetView),
  () => otherViews().then(file => file.EmployeeTimesheetView),
);

export const teamTimesheetViews = viewsOf(
  teamTimesheetFlags,
  () => ptaViews().then(file => file.PtaTeamTimesheetsView),
  () => otherViews().then(file => file.TeamTimesheetsView),
);
