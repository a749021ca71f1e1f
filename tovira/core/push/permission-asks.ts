import { Injectable, inject } from '@angular/core';
import { runningInLumeno } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, createAction, createFeature, createReducer, on, props } from '@ngrx/store';
import { LumenoCommonHelperService } from '@shell/common/client';
import { EMPTY, catchError, defer, filter, map, tap } from 'rxjs';
import * as Push from './push.actions';

interface PermissionAsks {
  /** Whether the phone's own permission prompt was shown. */
  hasSeenHardNotificationPermissionAsk: boolean;
  /** Whether the app's own explanation was shown, which comes before that prompt. */
  hasSeenInboxNotificationSoftPermissionAsk: boolean;
}

/** Key of the shell's global data. */
const ASKS_KEY = 'tov.push.permissionAsks';

const AsksRestored = createAction('[Push] Permission Asks Restored', props<{ asks: PermissionAsks }>());

/**
 * Which questions about notifications were shown on this phone. A phone asks only once, whoever uses it, so a sign-out
 * doesn't reset this.
 */
export const permissionAsksFeature = createFeature({
  name: 'permissionAsks',
  reducer: createReducer<PermissionAsks>(
    { hasSeenHardNotificationPermissionAsk: false, hasSeenInboxNotificationSoftPermissionAsk: false },
    on(AsksRestored, (_, { asks }) => asks),
    on(Push.EnableNotificationsSuccess, state => ({ ...state, hasSeenHardNotificationPermissionAsk: true })),
    on(Push.InboxNotificationSoftPermissionAskShown, state => ({
      ...state,
      hasSeenInboxNotificationSoftPermissionAsk: true,
    })),
  ),
});

/** The paths that are stored on the device. Inside the shell, they would be in the user's own data. */
export const persistedAsksPaths = [
  'permissionAsks.hasSeenHardNotificationPermissionAsk',
  'permissionAsks.hasSeenInboxNotificationSoftPermissionAsk',
];

@Injectable()
export class PermissionAsksEffects {
  private readonly actions = inject(Actions);
  private readonly shellData = inject(LumenoCommonHelperService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly asks = inject(Store).selectSignal(permissionAsksFeature.selectPermissionAsksState);

  readonly restore$ = createEffect(() =>
    defer(() => (this.runningInLumeno ? this.shellData.getGlobalData<PermissionAsks>(ASKS_KEY) : EMPTY)).pipe(
      filter(Boolean),
      map(asks => AsksRestored({ asks })),
      catchError(() => EMPTY),
    ),
  );

  readonly store$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(Push.EnableNotificationsSuccess, Push.InboxNotificationSoftPermissionAskShown),
        filter(() => this.runningInLumeno),
        tap(() => this.shellData.setGlobalData({ key: ASKS_KEY, value: this.asks() })),
      ),
    { dispatch: false },
  );
}
