import { FeatureFlagsService } from '@frame/feature-flags';
import { PersonHubViewMode } from '@tovira/core/people/people-constants';
import { providePersonHubLinks } from '@tovira/core/people/person-extensions';
import { combineLatest, map } from 'rxjs';
import { employeeTimesheetFlags } from './pages/timesheet-flags';

/**
 * The way from an employee's hub to their timesheet, for their manager. For users with pta the page shows a pta
 * timesheet, whose employees the hub can't name.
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
        enabled$: combineLatest([mayView$, flags.hasAny(employeeTimesheetFlags.pta)]).pipe(
          map(([mayView, hasPta]) => mayView && !hasPta),
        ),
        destination: {
          page: 'EmployeeTimesheetsPage',
          queryParams: { plaEmployeeId: id, ...(ptmEmpId && { empId: ptmEmpId }) },
        },
      },
    ];
  });
