import { FeatureFlagsService } from '@frame/feature-flags';
import { extractIds } from '@tovira/core/people/employee-id';
import { PersonHubViewMode } from '@tovira/core/people/people-constants';
import { providePersonHubLinks } from '@tovira/core/people/person-extensions';

/** The link to an employee's time off on their hub, for their manager. */
export const provideVaqTimeOffLink = () =>
  providePersonHubLinks((injector, { profile, viewMode, isMyself }) =>
    isMyself || viewMode !== PersonHubViewMode.MANAGER
      ? []
      : [
          {
            icon: 'airplane-sharp',
            label: { translationKey: 'mobile.home.timeOff' },
            enabled$: injector
              .get(FeatureFlagsService)
              .hasAny(['VAQ_TEAM_EMPLOYEE_TIME_OFF_VIEW', 'VAQ_TEAM_EMPLOYEE_TIME_OFF_EDIT']),
            destination: { page: 'TimeOffPage', queryParams: extractIds(profile.id) },
          },
        ],
  );
