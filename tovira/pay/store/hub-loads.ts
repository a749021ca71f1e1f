import { inject } from '@angular/core';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { navigatedToPage } from '@frame/navigation';
import { Actions, ofType } from '@ngrx/effects';
import { filter, merge, switchMap, take, type Observable } from 'rxjs';
import { RefreshPayHub } from './pay-hub.actions';

/** For effects: emits when the user opens or refreshes the hub, if this flag is on. */
export function injectHubLoads(flag: FeatureFlagId): Observable<unknown> {
  const actions = inject(Actions);
  const flags = inject(FeatureFlagsService);
  return merge(actions.pipe(navigatedToPage('PayHubPage')), actions.pipe(ofType(RefreshPayHub))).pipe(
    switchMap(() => flags.isOn(flag).pipe(filter(Boolean), take(1))),
  );
}
