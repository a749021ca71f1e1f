/*
 * Pairs the views of the employee and the team page with the flags they depend on, and loads each
 * view only when it is asked for.
 */
import type { ProductView } from '@tovira/core/root/product-view';
import { TIME_PRODUCT_FLAGS } from '@tovira/core/root/time-products';

const { EmployeeSchedulePage, TeamSchedulePage } = TIME_PRODUCT_FLAGS;
/**
 * Used by both lists. Repeated imports give the same module, so its code is loaded once.
 */
const ptaViews = () => import('./pta/pta-schedule.views');

// A user who has both products gets pta's, as on the timesheets.
export const employeeScheduleViews: ProductView[] = [
  { flags: EmployeeSchedulePage.PTA, load: () => ptaViews().then(file => file.PtaEmployeeScheduleView) },
  {
    flags: EmployeeSchedulePage.VAQ,
    load: () => import('./vaq/employee/employee-schedule.view').then(file => file.VaqEmployeeScheduleView),
  },
];

/**
 * In the same order as the list above, by the same rule for users with both products.
 */
export const teamScheduleViews: ProductView[] = [
  { flags: TeamSchedulePage.PTA, load: () => ptaViews().then(file => file.PtaTeamScheduleView) },
  {
    flags: TeamSchedulePage.VAQ,
    load: () => import('./vaq/manager/team-schedule.view').then(file => file.VaqTeamScheduleView),
  },
];
