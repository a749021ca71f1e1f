/*
 * Starts push notifications at a login or when the app starts signed in, then compares the
 * gateway's record of this device with the current user, token and language. Each effect answers
 * one action with the next: a lookup leads to a registration, to an update or straight to the
 * channels. The effects read the current values when an action arrives instead of carrying them in
 * the actions. That makes `GetRegisteredDevice` the common way in for a new login, a change of the
 * language and another attempt.
 */
import { Injectable, inject } from '@angular/core';
import { tenantId$ } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { isNotFound } from '@frame/http/problem-detail';
import { TranslationService } from '@frame/language';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { AuthDataService } from '@session/auth/auth-data.service';
import {
  EMPTY,
  combineLatest,
  distinctUntilChanged,
  filter,
  map,
  skip,
  switchMap,
  take,
  tap,
  withLatestFrom,
} from 'rxjs';
import { MyselfDataService } from '../people/myself-data.service';
import { AppReady } from '../state/app.actions';
import { getHasNotificationPermissionEnabled, getPushRegistrationToken } from '../state/core.slice';
import { PushNotificationService } from './push-notification.service';
import * as Push from './push.actions';

/** Makes sure that the gateway knows this device, its user, and its current token and language. */
@Injectable()
export class DeviceRegistrationEffects {
  /**
   * `createEffect` calls its function while the instance is being created, so the fields that the
   * effects use must stay above them.
   */
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly settle = injectSettle();
  private readonly pushNotifications = inject(PushNotificationService);
  private readonly auth = inject(AuthDataService);

  /**
   * Compared with `true` below, because the value is null as long as the permission hasn't been
   * checked.
   */
  private readonly isPermitted$ = this.store.select(getHasNotificationPermissionEnabled);
  /** The phone's push service gives it to the app. */
  private readonly token$ = this.store.select(getPushRegistrationToken);
  /**
   * May be empty at first, so the effects that depend on the user have to filter or replace an
   * empty value.
   */
  private readonly myEeid$ = inject(MyselfDataService).getMyEeid();
  private readonly tenantId$ = inject(tenantId$);
  private readonly deviceId$ = inject(DeviceDetailsService).deviceDetails.pipe(map(({ uuid }) => uuid ?? ''));
  private readonly languageTag$ = inject(TranslationService).currentLang$;
  /** The record of this device that the gateway should have. */
  private readonly thisDevice$ = combineLatest({
    tenantId: this.tenantId$,
    eeid: this.myEeid$,
    token: this.token$,
    deviceId: this.deviceId$,
    languageTag: this.languageTag$,
  }).pipe(
    map(({ tenantId, eeid, token, deviceId, languageTag }) => ({
      tenantId: tenantId ?? '',
      eeid: eeid ?? '',
      token: token ?? '',
      deviceId,
      languageTag: languageTag ?? '',
    })),
  );

  /** Inside the shell, the user is already signed in when the app starts. */
  readonly initializeOnRestoredLoggedInAuthState$ = createEffect(() =>
    this.actions.pipe(
      ofType(AppReady),
      withLatestFrom(this.auth.getIsLoggedIn()),
      filter(([, isLoggedIn]) => isLoggedIn === true),
      map(() => Push.InitializePushNotifications()),
    ),
  );

  /**
   * Covers a sign-in while the app is running, which `AppReady` comes too early for.
   */
  readonly initializeOnLogin$ = createEffect(() =>
    this.auth.onLogin().pipe(map(() => Push.InitializePushNotifications())),
  );

  /**
   * Follows the permission instead of reading it once, so a user who grants it later is registered
   * with the phone then. Another initialization replaces the subscription, which avoids a second
   * `init` for the same change. Without `dispatch: false`, the permission's boolean would be sent
   * to the store as an action.
   */
  readonly initializePushNotifications$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(Push.InitializePushNotifications),
        switchMap(() => this.isPermitted$),
        filter(isPermitted => isPermitted === true),
        tap(() => this.pushNotifications.init()),
      ),
    { dispatch: false },
  );

  /**
   * Token and permission can arrive in either order, and the lookup starts once both are there.
   * `take(1)` limits this to one lookup for each initialization, however often the two values
   * change afterwards.
   */
  readonly triggerGetRegisteredDevice$ = createEffect(() =>
    this.actions.pipe(
      ofType(Push.InitializePushNotifications),
      switchMap(() =>
        combineLatest([this.token$, this.isPermitted$]).pipe(
          filter(([token, isPermitted]) => !!token && isPermitted === true),
          take(1),
        ),
      ),
      map(() => Push.GetRegisteredDevice()),
    ),
  );

  /** Notifications come in the language of the device's record. */
  readonly followLanguage$ = createEffect(() =>
    this.languageTag$.pipe(
      distinctUntilChanged(),
      skip(1),
      withLatestFrom(this.token$, this.isPermitted$),
      filter(([, token, isPermitted]) => !!token && isPermitted === true),
      map(() => Push.GetRegisteredDevice()),
    ),
  );

  /**
   * A newer request replaces one that is still running, so an outdated answer can't reach the
   * comparison.
   */
  readonly getRegisteredDevice$ = createEffect(() =>
    this.actions.pipe(
      ofType(Push.GetRegisteredDevice),
      withLatestFrom(this.deviceId$, this.token$),
      switchMap(([, deviceId, token]) => {
        if (!token) {
          // The phone hasn't registered the app yet. Once it has, `triggerGetRegisteredDevice$` continues.
          this.pushNotifications.init();
          // Dispatches nothing, neither success nor failure, because the gateway hasn't been
          // asked.
          return EMPTY;
        }
        return this.settle(
          this.pushNotifications.getRegisteredDevice(deviceId),
          device => Push.GetRegisteredDeviceSuccess({ device }),
          error => Push.GetRegisteredDeviceFail(error),
        );
      }),
    ),
  );

  /** Registers a device that is unknown or belongs to another user, and updates its token and language. */
  readonly bringDeviceUpToDate$ = createEffect(() =>
    this.actions.pipe(
      ofType(Push.GetRegisteredDeviceSuccess, Push.GetRegisteredDeviceFail),
      filter(action => action.type === Push.GetRegisteredDeviceSuccess.type || isNotFound(action.payload)),
      // The next steps need to know whose device it is.
      switchMap(action =>
        this.myEeid$.pipe(
          filter(Boolean),
          take(1),
          map(myEeid => ({ action, myEeid })),
        ),
      ),
      withLatestFrom(this.token$, this.tenantId$, this.languageTag$),
      map(([{ action, myEeid }, token, myTenantId, myLanguage]) => {
        // Just a failure that means "not found" gets past the filter above. After any other
        // failure it is unknown whether the device is registered, so the chain ends there.
        if (action.type === Push.GetRegisteredDeviceFail.type) return Push.RegisterDevice();
        // The record's ID is made a string because `===` would never find the number 7 equal to
        // '7'.
        const { registrationToken, eeid, tenantId, languageTag } = action.payload.device;
        // A phone has one token, whoever is signed in.
        const isMine = String(eeid) === myEeid && tenantId === myTenantId;
        // An update needs an old token to replace. A record without one is therefore registered
        // anew, even if it belongs to this user.
        if (!isMine || !registrationToken) return Push.RegisterDevice();
        // With the token 'new', a record with 'old' leads to an update that names 'old' as the one
        // to replace. A record with 'new' and en-US is also updated if the language is now fr-CA,
        // with the same token as old and new. An unknown language doesn't count as a difference,
        // so it can't overwrite the one in the record.
        return registrationToken === token && (!myLanguage || languageTag === myLanguage)
          ? Push.GetSubscribedChannels()
          : Push.UpdateDeviceRegistrationToken({ oldRegistrationToken: registrationToken });
      }),
    ),
  );

  /**
   * Takes the whole record at the moment of the action. `thisDevice$` has a value only after each
   * of its sources has emitted, and an action that arrives earlier is dropped.
   */
  readonly registerDevice$ = createEffect(() =>
    this.actions.pipe(
      ofType(Push.RegisterDevice),
      withLatestFrom(this.thisDevice$),
      switchMap(([, { tenantId, eeid, token, deviceId, languageTag }]) =>
        this.settle(
          this.pushNotifications.registerDevice(tenantId, eeid, token, deviceId, languageTag),
          () => Push.RegisterDeviceSuccess(),
          error => Push.RegisterDeviceFail(error),
        ),
      ),
    ),
  );

  /**
   * The old token comes from the gateway's record through the action, the new one from the store.
   * After a failure, the next lookup can therefore find the same difference and repeat the update.
   */
  readonly updateDeviceRegistrationToken$ = createEffect(() =>
    this.actions.pipe(
      ofType(Push.UpdateDeviceRegistrationToken),
      withLatestFrom(this.thisDevice$),
      switchMap(([{ payload }, { tenantId, eeid, token, deviceId, languageTag }]) =>
        this.settle(
          this.pushNotifications.updateDeviceRegistrationToken(
            tenantId,
            eeid,
            payload.oldRegistrationToken,
            token,
            deviceId,
            languageTag,
          ),
          () => Push.UpdateDeviceRegistrationTokenSuccess(),
          error => Push.UpdateDeviceRegistrationTokenFail(error),
        ),
      ),
    ),
  );
}
