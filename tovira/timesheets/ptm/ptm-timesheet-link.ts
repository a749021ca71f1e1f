import { FeatureFlagsService } from '@frame/feature-flags';
import { PersonHubViewMode } from '@tovira/core/people/people-constants';
import { providePersonHubLinks } from '@tovira/core/people/person-extensions';

/** The way from an employee's hub to their timesheet, for their manager. */
export const providePtmTimesheetLink = () =>
  providePersonHubLinks((injector, { profile: { ptmEmpId }, viewMode, isMyself }) =>
    isMyself || viewMode !== PersonHubViewMode.MANAGER || !ptmEmpId
      ? []
      : [
          {
            icon: 'time-outline',
            label: { translationKey: 'mobile.home.timesheets' },
            enabled$: injector.get(FeatureFlagsService).isOn('PTM_TEAM_TIMESHEET_VIEW'),
            destination: { page: 'EmployeeTimesheetsPage', queryParams: { empId: ptmEmpId } },
          },
        ],
  );
