import type { LoadView, ProductView } from '@tovira/core/root/product-view';
import { employeeTimesheetFlags, teamTimesheetFlags, type ProductFlags } from './timesheet-flags';

const ptaViews = () => import('../pta/pta-timesheet.views');
const vaqAndPtmViews = () => import('./vaq-and-ptm-timesheet.views');

/** With the time-and-attendance product, the page shows no other one. */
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
