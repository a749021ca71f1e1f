import { FeatureFlagsService } from '@frame/feature-flags';
import { PersonHubViewMode } from '@tovira/core/people/people-constants';
import { providePersonHubLinks } from '@tovira/core/people/person-extensions';

/** The way from an employee's hub to their timesheet, for their manager. */
export const provideVaqTimesheetLink = () =>
  providePersonHubLinks((injector, { profile, viewMode, isMyself }) =>
    isMyself || viewMode !== PersonHubViewMode.MANAGER
      ? []
      : [
          {
            icon: 'time-outline',
            label: { translationKey: 'mobile.home.timesheets' },
            enabled$: injector.get(FeatureFlagsService).isOn('VAQ_TEAM_EMPLOYEE_TIMESHEET_VIEW'),
            destination: { page: 'EmployeeTimesheetsPage', queryParams: { plaEmployeeId: profile.id } },
          },
        ],
  );
