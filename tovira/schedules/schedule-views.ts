import type { ProductView } from '@tovira/core/root/product-view';

const ptaViews = () => import('./pta/pta-schedule.views');

// A user who has both products gets pta's, as on the timesheets.
export const employeeScheduleViews: ProductView[] = [
  { flags: ['PTA_MYSELF_SCHEDULE_VIEW'], load: () => ptaViews().then(file => file.PtaEmployeeScheduleView) },
  {
    flags: ['VAQ_MYSELF_SCHEDULE_VIEW'],
    load: () => import('./vaq/employee/employee-schedule.view').then(file => file.VaqEmployeeScheduleView),
  },
];

export const teamScheduleViews: ProductView[] = [
  { flags: ['PTA_TEAM_SCHEDULE_VIEW'], load: () => ptaViews().then(file => file.PtaTeamScheduleView) },
  {
    flags: ['VAQ_MYSELF_TEAM_SCHEDULE_VIEW', 'VAQ_TEAM_SCHEDULE_VIEW'],
    load: () => import('./vaq/manager/team-schedule.view').then(file => file.VaqTeamScheduleView),
  },
];
