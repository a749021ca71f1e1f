import { ApplicationRef, makeEnvironmentProviders } from '@angular/core';
import { MyselfDataService } from '@tovira/core/people/myself-data.service';
import { providePersonActions } from '@tovira/core/people/person-extensions';
import { distinctUntilChanged, filter, switchMap } from 'rxjs';

/** What runs from the app's start. It counts toward the first screen: no screens, Apollo or moment. */
export const providePerformanceRoot = () =>
  makeEnvironmentProviders([
    providePersonActions((injector, id) =>
      injector
        .get(MyselfDataService)
        .isMyself(id)
        .pipe(
          distinctUntilChanged(),
          // Users have no meetings with themselves, so their own hub needn't load the GraphQL client.
          filter(isMyself => !isMyself),
          // Otherwise the person's page would have to wait for this file.
          switchMap(() => injector.get(ApplicationRef).whenStable()),
          switchMap(() => import('./checkins/checkin-person-actions.provider')),
          switchMap(file => injector.get(file.CheckinPersonActionsProvider).getActions(id)),
        ),
    ),
  ]);
