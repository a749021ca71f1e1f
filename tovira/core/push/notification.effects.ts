import { Injectable, inject } from '@angular/core';
import { AuthDataService } from '@auth-flow/auth/auth-data.service';
import { ShowToastLocalized, ToastType, pageWindow, tenantId$ } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { TranslationService } from '@frame/language';
import { NavigationDataService, navigatedToPage, type PageId } from '@frame/navigation';
import { ModalController } from '@frame/ui/overlays';
import { Platform } from '@ionic/angular/platform';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action, type ActionCreator } from '@ngrx/store';
import type { PhoneWindow } from '@plugins/phone-plugins';
import {
  EMPTY,
  combineLatest,
  defer,
  delay,
  exhaustMap,
  filter,
  from,
  fromEvent,
  map,
  merge,
  mergeMap,
  of,
  switchMap,
  take,
  tap,
  withLatestFrom,
  type Observable,
} from 'rxjs';
import { InboxItemSource } from '../inbox/inbox-item-source';
import { MyselfDataService } from '../people/myself-data.service';
import { AppReady } from '../state/app.actions';
import { getIsCordova, getIsReady } from '../state/app.reducer';
import {
  getHasNotificationPermissionEnabled,
  getHasSeenHardNotificationPermissionAsk,
  getHasSeenInboxNotificationSoftPermissionAsk,
  getPushNotificationError,
  getPushRegistrationToken,
  getRootChannelBySubChannelCode,
} from '../state/core.slice';
import { injectSettle } from '../state/settle';
import { NotificationPermissionEnabledPollService } from './notification-permission-enabled-poll.service';
import { PushNotificationService } from './push-notification.service';
import * as Push from './push.actions';
import { isMissing } from './push.slice';

/** How long to wait for further switches before a root channel is updated to match its sub-channels, in ms. */
export const ROOT_CHANNEL_SYNC_DELAY = 500;

/** Sources of notifications whose items have no page in the inbox. */
const SOURCES_WITHOUT_PAGE = ['pta', 'talent'];
/** The pages that notifications open, by their source. All others open `InboxDetailsPage`. */
const DETAIL_PAGES: Record<string, PageId> = {
  [InboxItemSource.CommunityBroadcast]: 'CommunityBroadcastInboxDetailsPage',
  [InboxItemSource.UnifiedInbox]: 'UnifiedInboxDetailsPage',
};

/**
 * Push notifications: registers the device, asks for the permission, opens the page for a notification that the user has
 * tapped, and switches channels.
 */
@Injectable()
export class NotificationEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly settle = injectSettle();
  private readonly pushNotificationService = inject(PushNotificationService);
  private readonly notificationPermissionEnabledPollService = inject(NotificationPermissionEnabledPollService);
  private readonly modalController = inject(ModalController);
  private readonly platform = inject(Platform);
  private readonly auth = inject(AuthDataService);
  private readonly navigation = inject(NavigationDataService);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);

  private readonly sources = {
    selectGetHasSeenHardNotificationPermissionAsk: this.store.select(getHasSeenHardNotificationPermissionAsk),
    selectGetHasNotificationPermissionEnabled: this.store.select(getHasNotificationPermissionEnabled),
    selectGetHasSeenInboxNotificationSoftPermissionAsk: this.store.select(getHasSeenInboxNotificationSoftPermissionAsk),
    selectGetPushRegistrationToken: this.store.select(getPushRegistrationToken),
    selectGetPushNotificationError: this.store.select(getPushNotificationError),
    selectGetRootChannelBySubChannelCode: (code: string) => this.store.select(getRootChannelBySubChannelCode(code)),
    selectGetAppIsReady: this.store.select(getIsReady),
    selectGetAppIsCordova: this.store.select(getIsCordova),
    getIsLoggedIn: this.auth.getIsLoggedIn(),
    // Every sign-in, including a session that already exists when the app starts, as inside the shell.
    onLogin: this.actions.pipe(ofType(Push.InitializePushNotifications)) as Observable<unknown>,
    selectDeviceId: inject(DeviceDetailsService).deviceDetails.pipe(map(({ uuid }) => uuid)),
    selectGetCurrentTenantId: inject(tenantId$),
    selectGetMyEeid: inject(MyselfDataService)
      .getMyEeid()
      .pipe(map(eeid => eeid ?? '')),
    selectGetUserLanguageTag: inject(TranslationService).currentLang$,
  };

  // The phone

  readonly enableNotifications$ = createEffect(() => {
    const { selectGetHasSeenHardNotificationPermissionAsk: hasSeenAsk$ } = this.sources;
    return this.actions.pipe(
      ofType(Push.EnableNotifications),
      withLatestFrom(hasSeenAsk$),
      tap(([, hasSeenAsk]) => hasSeenAsk !== true && this.pushNotificationService.init()),
      map(() => Push.EnableNotificationsSuccess()),
    );
  });

  readonly showApplicationDetailsNativeSettings$ = createEffect(
    () => {
      const { selectGetAppIsReady, selectGetAppIsCordova } = this.sources;
      return this.actions.pipe(
        ofType(Push.ShowApplicationDetailsNativeSettings),
        withLatestFrom(selectGetAppIsReady, selectGetAppIsCordova),
        filter(([, isReady, isCordova]) => isReady && isCordova),
        tap(() =>
          this.page.cordova?.plugins.settings.open(
            'application_details',
            () => undefined,
            () => undefined,
          ),
        ),
      );
    },
    { dispatch: false },
  );

  readonly showInboxNotificationSoftPermissionAsk$ = createEffect(
    () => {
      const {
        selectGetHasNotificationPermissionEnabled,
        selectGetHasSeenHardNotificationPermissionAsk,
        selectGetHasSeenInboxNotificationSoftPermissionAsk,
      } = this.sources;
      return this.actions.pipe(
        ofType(Push.ShowInboxNotificationSoftPermissionAsk),
        withLatestFrom(
          selectGetHasNotificationPermissionEnabled,
          selectGetHasSeenHardNotificationPermissionAsk,
          selectGetHasSeenInboxNotificationSoftPermissionAsk,
        ),
        filter(([, ...answers]) => this.platform.is('ios') && !answers.includes(true)),
        exhaustMap(() => this.presentSoftAsk()),
      );
    },
    { dispatch: false },
  );

  readonly askAtInbox$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('InboxPage'),
      map(() => Push.ShowInboxNotificationSoftPermissionAsk()),
    ),
  );

  readonly pushNotificationNavigateToInboxItemDetail$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(Push.PushNotificationNavigateToInboxItemDetail),
        tap(({ payload: { source = '', selfHref } }) => {
          if (SOURCES_WITHOUT_PAGE.some(beginning => source.startsWith(beginning))) return;
          const page = Object.hasOwn(DETAIL_PAGES, source) ? DETAIL_PAGES[source] : 'InboxDetailsPage';
          this.navigation.setRootPage(page, { queryParams: { selfHref: encodeURIComponent(selfHref) } });
        }),
      ),
    { dispatch: false },
  );

  /** The user may change the permission in the phone's settings while the app is in the background. */
  readonly checkPermission$ = createEffect(
    () =>
      merge(
        this.actions.pipe(ofType(AppReady, Push.InitializePushNotifications)),
        fromEvent(this.page.document, 'resume'),
      ).pipe(switchMap(() => this.notificationPermissionEnabledPollService.check())),
    { dispatch: false },
  );

  // This device at the gateway

  readonly initializeOnRestoredLoggedInAuthState$ = createEffect(() => {
    const { getIsLoggedIn } = this.sources;
    return this.actions.pipe(
      ofType(AppReady),
      withLatestFrom(getIsLoggedIn),
      filter(([, isLoggedIn]) => isLoggedIn === true),
      map(() => Push.InitializePushNotifications()),
    );
  });

  readonly initializeOnLogin$ = createEffect(() =>
    this.auth.onLogin().pipe(map(() => Push.InitializePushNotifications())),
  );

  readonly initializePushNotifications$ = createEffect(
    () => {
      const { selectGetHasNotificationPermissionEnabled } = this.sources;
      return this.actions.pipe(
        ofType(Push.InitializePushNotifications),
        switchMap(() => selectGetHasNotificationPermissionEnabled),
        filter(isEnabled => isEnabled === true),
        tap(() => this.pushNotificationService.init()),
      );
    },
    { dispatch: false },
  );

  readonly triggerGetRegisteredDevice$ = createEffect(() => {
    const { onLogin, selectGetPushRegistrationToken, selectGetHasNotificationPermissionEnabled } = this.sources;
    return onLogin.pipe(
      switchMap(() =>
        combineLatest([selectGetPushRegistrationToken, selectGetHasNotificationPermissionEnabled]).pipe(
          filter(([token, isEnabled]) => !!token && isEnabled === true),
          take(1),
        ),
      ),
      map(() => Push.GetRegisteredDevice()),
    );
  });

  readonly getRegisteredDevice$ = createEffect(() => {
    const { selectDeviceId, selectGetPushRegistrationToken } = this.sources;
    return this.actions.pipe(
      ofType(Push.GetRegisteredDevice),
      withLatestFrom(selectDeviceId, selectGetPushRegistrationToken),
      switchMap(([, deviceId, token]) => {
        if (!token) {
          // The phone hasn't registered the app yet. Once it has, `triggerGetRegisteredDevice$` continues.
          this.pushNotificationService.init();
          return EMPTY;
        }
        return this.settle(
          this.pushNotificationService.getRegisteredDevice(deviceId ?? ''),
          device => Push.GetRegisteredDeviceSuccess({ device }),
          error => Push.GetRegisteredDeviceFail(error),
        );
      }),
    );
  });

  /** Registers a device that is unknown or belongs to another user, and updates the token if it is old. */
  readonly bringDeviceUpToDate$ = createEffect(() => {
    const { selectGetMyEeid, selectGetPushRegistrationToken, selectGetCurrentTenantId } = this.sources;
    return this.actions.pipe(
      ofType(Push.GetRegisteredDeviceSuccess, Push.GetRegisteredDeviceFail),
      filter(action => action.type === Push.GetRegisteredDeviceSuccess.type || isMissing(action.payload)),
      // The next steps need to know whose device it is.
      switchMap(action =>
        selectGetMyEeid.pipe(
          filter(Boolean),
          take(1),
          map(myEeid => ({ action, myEeid })),
        ),
      ),
      withLatestFrom(selectGetPushRegistrationToken, selectGetCurrentTenantId),
      map(([{ action, myEeid }, token, myTenantId]) => {
        if (action.type === Push.GetRegisteredDeviceFail.type) return Push.RegisterDevice();
        const { registrationToken, eeid, tenantId } = action.payload.device;
        // A phone has one token, whoever is signed in.
        if (eeid !== myEeid || tenantId !== myTenantId) return Push.RegisterDevice();
        return registrationToken === token
          ? Push.GetSubscribedChannels()
          : Push.UpdateDeviceRegistrationToken({ oldRegistrationToken: registrationToken });
      }),
    );
  });

  readonly registerDevice$ = createEffect(() =>
    this.actions.pipe(
      ofType(Push.RegisterDevice),
      withLatestFrom(this.thisDevice()),
      switchMap(([, { tenantId, eeid, token, deviceId, languageTag }]) =>
        this.settle(
          this.pushNotificationService.registerDevice(tenantId, eeid, token, deviceId, languageTag),
          () => Push.RegisterDeviceSuccess(),
          error => Push.RegisterDeviceFail(error),
        ),
      ),
    ),
  );

  readonly updateDeviceRegistrationToken$ = createEffect(() =>
    this.actions.pipe(
      ofType(Push.UpdateDeviceRegistrationToken),
      withLatestFrom(this.thisDevice()),
      switchMap(([{ payload }, { tenantId, eeid, token, deviceId, languageTag }]) =>
        this.settle(
          this.pushNotificationService.updateDeviceRegistrationToken(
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

  // Channels

  readonly loadChannelsOfNewDevice$ = createEffect(() =>
    this.actions.pipe(
      ofType(Push.RegisterDeviceSuccess, Push.UpdateDeviceRegistrationTokenSuccess),
      map(() => Push.GetSubscribedChannels()),
    ),
  );

  readonly getSubscribedChannels$ = createEffect(() => {
    const { selectGetPushRegistrationToken, selectGetMyEeid } = this.sources;
    return this.actions.pipe(
      ofType(Push.GetSubscribedChannels),
      withLatestFrom(selectGetPushRegistrationToken, selectGetMyEeid),
      switchMap(([, token, eeid]) =>
        this.settle(
          this.pushNotificationService.getSubscribedChannels(token ?? '', eeid),
          pushChannelConfigurations => Push.GetSubscribedChannelsSuccess({ pushChannelConfigurations }),
          error => Push.GetSubscribedChannelsFail(error),
        ),
      ),
    );
  });

  readonly subscribeToNotifications$ = createEffect(() =>
    this.switchAll(Push.SubscribeToNotifications, {
      send: (token, eeid) => this.pushNotificationService.subscribeToNotifications(token, eeid),
      success: Push.SubscribeToNotificationsSuccess,
      fail: Push.SubscribeToNotificationsFail,
      skipped: Push.SubscribeToNotificationsSkipped,
    }),
  );

  readonly unsubscribeFromNotifications$ = createEffect(() =>
    this.switchAll(Push.UnsubscribeFromNotifications, {
      send: (token, eeid) => this.pushNotificationService.unsubscribeFromNotifications(token, eeid),
      success: Push.UnsubscribeFromNotificationsSuccess,
      fail: Push.UnsubscribeFromNotificationsFail,
      skipped: Push.UnsubscribeFromNotificationsSkipped,
    }),
  );

  readonly subscribeToChannel$ = createEffect(() =>
    this.switchOne(Push.SubscribeToChannel, {
      send: (token, eeid, code) => this.pushNotificationService.subscribeToChannel(token, eeid, code),
      success: Push.SubscribeToChannelSuccess,
      fail: Push.SubscribeToChannelFail,
      skipped: Push.SubscribeToChannelSkipped,
    }),
  );

  readonly unsubscribeFromChannel$ = createEffect(() =>
    this.switchOne(Push.UnsubscribeFromChannel, {
      send: (token, eeid, code) => this.pushNotificationService.unsubscribeFromChannel(token, eeid, code),
      success: Push.UnsubscribeFromChannelSuccess,
      fail: Push.UnsubscribeFromChannelFail,
      skipped: Push.UnsubscribeFromChannelSkipped,
    }),
  );

  readonly subscribeToChannelSuccess$ = createEffect(() =>
    this.switchRoot(Push.SubscribeToChannelSuccess, Push.SubscribeToChannel, true),
  );

  readonly unsubscribeFromChannelSuccess$ = createEffect(() =>
    this.switchRoot(Push.UnsubscribeFromChannelSuccess, Push.UnsubscribeFromChannel, false),
  );

  readonly tellFailure$ = createEffect(() =>
    this.actions.pipe(
      ofType(
        Push.SubscribeToNotificationsFail,
        Push.SubscribeToNotificationsSkipped,
        Push.SubscribeToChannelFail,
        Push.SubscribeToChannelSkipped,
        Push.UnsubscribeFromNotificationsFail,
        Push.UnsubscribeFromNotificationsSkipped,
        Push.UnsubscribeFromChannelFail,
        Push.UnsubscribeFromChannelSkipped,
      ),
      map(({ type }) =>
        ShowToastLocalized({
          id: 'PUSH_CHANNEL_NOT_CHANGED',
          translationKey: type.includes('Unsubscribe')
            ? 'mobile.notification.unregMessage'
            : 'mobile.notification.actMessage',
          type: ToastType.Danger,
        }),
      ),
    ),
  );

  /** What identifies this device and its user at the gateway. */
  private thisDevice() {
    const inputs = this.sources;
    return combineLatest({
      tenantId: inputs.selectGetCurrentTenantId,
      eeid: inputs.selectGetMyEeid,
      token: inputs.selectGetPushRegistrationToken,
      deviceId: inputs.selectDeviceId,
      languageTag: inputs.selectGetUserLanguageTag,
    }).pipe(
      map(({ tenantId, eeid, token, deviceId, languageTag }) => ({
        tenantId: tenantId ?? '',
        eeid,
        token: token ?? '',
        deviceId: deviceId ?? '',
        languageTag: languageTag ?? '',
      })),
    );
  }

  private switchAll<Trigger extends ActionCreator>(
    trigger: Trigger,
    { send, success, fail, skipped }: SwitchAll,
  ): Observable<Action> {
    const { selectGetPushNotificationError, selectGetPushRegistrationToken, selectGetMyEeid } = this.sources;
    return this.actions.pipe(
      ofType(trigger),
      withLatestFrom(selectGetPushNotificationError, selectGetPushRegistrationToken, selectGetMyEeid),
      switchMap(([, pushError, token, eeid]) =>
        pushError
          ? of(skipped())
          : this.settle(
              send(token ?? '', eeid),
              () => success(),
              error => fail(error),
            ),
      ),
    );
  }

  private switchOne(
    trigger: typeof Push.SubscribeToChannel | typeof Push.UnsubscribeFromChannel,
    { send, success, fail, skipped }: SwitchOne,
  ): Observable<Action> {
    const { selectGetPushNotificationError, selectGetPushRegistrationToken, selectGetMyEeid } = this.sources;
    return this.actions.pipe(
      ofType(trigger as typeof Push.SubscribeToChannel),
      withLatestFrom(selectGetPushNotificationError, selectGetPushRegistrationToken, selectGetMyEeid),
      mergeMap(([{ payload }, pushError, token, eeid]) => {
        const { channelCode } = payload;
        return pushError
          ? of(skipped({ channelCode }))
          : this.settle(
              send(token ?? '', eeid, channelCode),
              () => success({ channelCode }),
              error => fail({ channelCode, error }),
            );
      }),
    );
  }

  /** Switches a root channel on with the first of its sub-channels, and off with the last. */
  private switchRoot(
    trigger: typeof Push.SubscribeToChannelSuccess | typeof Push.UnsubscribeFromChannelSuccess,
    change: typeof Push.SubscribeToChannel | typeof Push.UnsubscribeFromChannel,
    isOn: boolean,
  ): Observable<Action> {
    const { selectGetRootChannelBySubChannelCode } = this.sources;
    return this.actions.pipe(
      ofType(trigger as typeof Push.SubscribeToChannelSuccess),
      switchMap(({ payload }) =>
        selectGetRootChannelBySubChannelCode(payload.channelCode).pipe(
          filter(root => root !== null),
          filter(({ enabled, subChannels }) => enabled !== isOn && subChannels.some(sub => sub.enabled) === isOn),
          delay(ROOT_CHANNEL_SYNC_DELAY),
        ),
      ),
      map(({ code }) => change({ channelCode: code })),
    );
  }

  private presentSoftAsk(): Observable<unknown> {
    return defer(() =>
      from(
        import('./inbox-notification-soft-permission-ask.component').then(async file => {
          const component = file.InboxNotificationSoftPermissionAskComponent;
          const modal = await this.modalController.create({ component, backdropDismiss: false });
          await modal.present();
        }),
      ),
    );
  }
}

interface SwitchAll {
  send: (token: string, eeid: string) => Observable<unknown>;
  success: () => Action;
  fail: (error: unknown) => Action;
  skipped: () => Action;
}

interface SwitchOne {
  send: (token: string, eeid: string, channelCode: string) => Observable<unknown>;
  success: (payload: { channelCode: string }) => Action;
  fail: (payload: { channelCode: string; error: unknown }) => Action;
  skipped: (payload: { channelCode: string }) => Action;
}
