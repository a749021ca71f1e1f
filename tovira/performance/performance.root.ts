import { makeEnvironmentProviders } from '@angular/core';
import { providePersonActions } from '@tovira/core/people/person-extensions';
import { from, switchMap } from 'rxjs';

/** What runs from the app's start. It counts toward the first screen: no screens, Apollo or moment. */
export const providePerformanceRoot = () =>
  makeEnvironmentProviders([
    providePersonActions((injector, id) =>
      from(import('./checkins/checkin-person-actions.provider')).pipe(
        switchMap(file => injector.get(file.CheckinPersonActionsProvider).getActions(id)),
      ),
    ),
  ]);
