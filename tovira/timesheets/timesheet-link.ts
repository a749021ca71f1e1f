import { FeatureFlagsService } from '@frame/feature-flags';
import { PersonHubViewMode } from '@tovira/core/people/people-constants';
import { providePersonHubLinks } from '@tovira/core/people/person-extensions';
import type { TIME_PRODUCT_FLAGS } from '@tovira/core/root/time-products';
import { combineLatest, map } from 'rxjs';

/** Repeated here, since the first screen loads this file and not the whole table. */
const PTA_FLAGS: typeof TIME_PRODUCT_FLAGS.EmployeeTimesheetsPage.PTA = [
  'PTA_MYSELF_TIMESHEET_VIEW',
  'PTA_TEAM_TIMESHEET_VIEW',
];

/**
 * The link to an employee's timesheet on their hub, for their manager. Not for users with pta: the page would show pta
 * timesheets, and the hub doesn't know the employee's name there.
 */
export const provideTimesheetLink = () =>
  providePersonHubLinks((injector, { profile: { id, ptmEmpId }, viewMode, isMyself }) => {
    if (isMyself || viewMode !== PersonHubViewMode.MANAGER) return [];
    const flags = injector.get(FeatureFlagsService);
    const mayView$ = flags.hasAny([
      'VAQ_TEAM_EMPLOYEE_TIMESHEET_VIEW',
      ...(ptmEmpId ? ['PTM_TEAM_TIMESHEET_VIEW' as const] : []),
    ]);
    return [
      {
        icon: 'time-outline',
        label: { translationKey: 'mobile.home.timesheets' },
        enabled$: combineLatest([mayView$, flags.hasAny(PTA_FLAGS)]).pipe(
          map(([mayView, hasPta]) => mayView && !hasPta),
        ),
        destination: {
          page: 'EmployeeTimesheetsPage',
          queryParams: { plaEmployeeId: id, ...(ptmEmpId && { empId: ptmEmpId }) },
        },
      },
    ];
  });
