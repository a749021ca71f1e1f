/*
 * Pairs the time products' flags with the views to load for them, once for the employee page and
 * once for the team page. Both lists have the same four cases in the same order, with the combined
 * view standing before those for VAQ or PTM alone.
 */
import type { LoadView, ProductView } from '@tovira/core/root/product-view';
import { TIME_PRODUCT_FLAGS } from '@tovira/core/root/time-products';

/**
 * A function, so that the import starts only when a view is loaded. Both pages take their pta view
 * from this module, which is evaluated once however often it is imported.
 */
const ptaViews = () => import('../pta/pta-timesheet.views');
const vaqAndPtmViews = () => import('./vaq-and-ptm-timesheet.views');

const viewsOf = (
  page: 'EmployeeTimesheetsPage' | 'TeamTimesheetsPage',
  load: Record<'pta' | 'vaqAndPtm' | 'vaq' | 'ptm', LoadView>,
): ProductView[] => {
  const flags = TIME_PRODUCT_FLAGS[page];
  return [
    { flags: flags.PTA, load: load.pta },
    { flags: flags.VAQ, beside: flags.PTM, load: load.vaqAndPtm },
    { flags: flags.VAQ, load: load.vaq },
    { flags: flags.PTM, load: load.ptm },
  ];
};

export const employeeTimesheetViews = viewsOf('EmployeeTimesheetsPage', {
  pta: () => ptaViews().then(file => file.PtaEmployeeTimesheetView),
  vaqAndPtm: () => vaqAndPtmViews().then(file => file.VaqAndPtmEmployeeTimesheetView),
  vaq: () => import('../vaq/period/vaq-employee-timesheet.view').then(file => file.VaqEmployeeTimesheetView),
  ptm: () => import('../ptm/employee/ptm-employee-timesheet.view').then(file => file.PtmEmployeeTimesheetView),
});

export const teamTimesheetViews = viewsOf('TeamTimesheetsPage', {
  pta: () => ptaViews().then(file => file.PtaTeamTimesheetsView),
  vaqAndPtm: () => vaqAndPtmViews().then(file => file.VaqAndPtmTeamTimesheetsView),
  vaq: () => import('../vaq/team/vaq-team-timesheets.view').then(file => file.VaqTeamTimesheetsView),
  ptm: () => import('../ptm/team/ptm-team-timesheets.view').then(file => file.PtmTeamTimesheetsView),
});
