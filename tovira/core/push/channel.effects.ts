import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType, pageWindow } from '@frame/contracts';
import { UnconfirmedError } from '@frame/http/explained-error';
import { timeToRetry } from '@frame/http/time-to-retry';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action, type ActionCreator } from '@ngrx/store';
import {
  concat,
  delay,
  filter,
  map,
  mergeMap,
  of,
  retry,
  switchMap,
  take,
  withLatestFrom,
  type Observable,
} from 'rxjs';
import { MyselfDataService } from '../people/myself-data.service';
import {
  getPushNotificationError,
  getPushRegistrationToken,
  getRootChannelBySubChannelCode,
} from '../state/core.slice';
import type { ChannelConfiguration } from './push-api';
import { PushNotificationService } from './push-notification.service';
import * as Push from './push.actions';

/** How long to wait for further switches before a root channel is updated to match its sub-channels, in ms. */
export const ROOT_CHANNEL_SYNC_DELAY = 500;

/** Loads the notification channels of this device, and switches one or all of them on and off. */
@Injectable()
export class ChannelEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly page = inject(pageWindow);
  private readonly settle = injectSettle();
  private readonly pushNotifications = inject(PushNotificationService);
  private readonly pushError = this.store.selectSignal(getPushNotificationError);
  private readonly token = this.store.selectSignal(getPushRegistrationToken);
  private readonly myEeid$ = inject(MyselfDataService)
    .getMyEeid()
    .pipe(map(eeid => eeid ?? ''));

  readonly loadChannelsOfNewDevice$ = createEffect(() =>
    this.actions.pipe(
      ofType(Push.RegisterDeviceSuccess, Push.UpdateDeviceRegistrationTokenSuccess),
      map(() => Push.GetSubscribedChannels()),
    ),
  );

  readonly getSubscribedChannels$ = createEffect(() =>
    this.actions.pipe(
      ofType(Push.GetSubscribedChannels),
      withLatestFrom(this.myEeid$),
      switchMap(([, eeid]) => this.load(this.pushNotifications.getSubscribedChannels(this.token() ?? '', eeid))),
    ),
  );

  readonly subscribeToNotifications$ = createEffect(() =>
    this.switchAll(Push.SubscribeToNotifications, {
      send: (token, eeid) => this.pushNotifications.subscribeToNotifications(token, eeid),
      success: Push.SubscribeToNotificationsSuccess,
      fail: Push.SubscribeToNotificationsFail,
      skipped: Push.SubscribeToNotificationsSkipped,
    }),
  );

  readonly unsubscribeFromNotifications$ = createEffect(() =>
    this.switchAll(Push.UnsubscribeFromNotifications, {
      send: (token, eeid) => this.pushNotifications.unsubscribeFromNotifications(token, eeid),
      success: Push.UnsubscribeFromNotificationsSuccess,
      fail: Push.UnsubscribeFromNotificationsFail,
      skipped: Push.UnsubscribeFromNotificationsSkipped,
    }),
  );

  readonly subscribeToChannel$ = createEffect(() =>
    this.switchOne(Push.SubscribeToChannel, {
      send: (token, eeid, code) => this.pushNotifications.subscribeToChannel(token, eeid, code),
      success: Push.SubscribeToChannelSuccess,
      fail: Push.SubscribeToChannelFail,
      skipped: Push.SubscribeToChannelSkipped,
    }),
  );

  readonly unsubscribeFromChannel$ = createEffect(() =>
    this.switchOne(Push.UnsubscribeFromChannel, {
      send: (token, eeid, code) => this.pushNotifications.unsubscribeFromChannel(token, eeid, code),
      success: Push.UnsubscribeFromChannelSuccess,
      fail: Push.UnsubscribeFromChannelFail,
      skipped: Push.UnsubscribeFromChannelSkipped,
    }),
  );

  readonly subscribeToChannelSuccess$ = createEffect(() =>
    this.switchRoot([Push.SubscribeToChannelSuccess, Push.SubscribeToChannelFail], Push.SubscribeToChannel, true),
  );

  readonly unsubscribeFromChannelSuccess$ = createEffect(() =>
    this.switchRoot(
      [Push.UnsubscribeFromChannelSuccess, Push.UnsubscribeFromChannelFail],
      Push.UnsubscribeFromChannel,
      false,
    ),
  );

  /** If the response was lost, also loads the switches as the server has them, once there is a connection. */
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
      mergeMap(action => {
        const error = errorOf(action);
        const failure = action.type.includes('Unsubscribe')
          ? 'mobile.notification.unregMessage'
          : 'mobile.notification.actMessage';
        const toast = ShowToastLocalized({
          id: 'PUSH_CHANNEL_NOT_CHANGED',
          translationKey: error instanceof UnconfirmedError ? 'mobile.common.changeUnconfirmed' : failure,
          type: ToastType.Danger,
        });
        return error instanceof UnconfirmedError ? concat(of(toast), this.loadOnceConnected()) : of(toast);
      }),
    ),
  );

  private load(channels$: Observable<ChannelConfiguration[]>): Observable<Action> {
    return this.settle(
      channels$,
      pushChannelConfigurations => Push.GetSubscribedChannelsSuccess({ pushChannelConfigurations }),
      error => Push.GetSubscribedChannelsFail(error),
    );
  }

  private loadOnceConnected(): Observable<Action> {
    const channels$ = this.myEeid$.pipe(
      take(1),
      switchMap(eeid => this.pushNotifications.getSubscribedChannels(this.token() ?? '', eeid)),
      retry({ delay: (_error, failures) => timeToRetry(this.page, failures - 1) }),
    );
    return this.load(channels$);
  }

  private switchAll<Trigger extends ActionCreator>(
    trigger: Trigger,
    { send, success, fail, skipped }: SwitchAll,
  ): Observable<Action> {
    return this.actions.pipe(
      ofType(trigger),
      withLatestFrom(this.myEeid$),
      switchMap(([, eeid]) =>
        this.pushError()
          ? of(skipped())
          : this.settle(
              send(this.token() ?? '', eeid),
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
    return this.actions.pipe(
      ofType(trigger as typeof Push.SubscribeToChannel),
      withLatestFrom(this.myEeid$),
      mergeMap(([{ payload }, eeid]) => {
        const { channelCode } = payload;
        return this.pushError()
          ? of(skipped({ channelCode }))
          : this.settle(
              send(this.token() ?? '', eeid, channelCode),
              () => success({ channelCode }),
              error => fail({ channelCode, error }),
            );
      }),
    );
  }

  /**
   * Switches a root channel on with the first of its sub-channels, and off with the last. If the response for a
   * sub-channel was lost, this happens once the channels have loaded again and show the change.
   */
  private switchRoot(
    outcomes:
      | [typeof Push.SubscribeToChannelSuccess, typeof Push.SubscribeToChannelFail]
      | [typeof Push.UnsubscribeFromChannelSuccess, typeof Push.UnsubscribeFromChannelFail],
    change: typeof Push.SubscribeToChannel | typeof Push.UnsubscribeFromChannel,
    isOn: boolean,
  ): Observable<Action> {
    return this.actions.pipe(
      ofType(...(outcomes as [typeof Push.SubscribeToChannelSuccess, typeof Push.SubscribeToChannelFail])),
      filter(({ payload }) => !('error' in payload) || payload.error instanceof UnconfirmedError),
      switchMap(({ payload }) =>
        this.store.select(getRootChannelBySubChannelCode(payload.channelCode)).pipe(
          filter(root => root !== null),
          filter(({ enabled, subChannels }) => enabled !== isOn && subChannels.some(sub => sub.enabled) === isOn),
          delay(ROOT_CHANNEL_SYNC_DELAY),
        ),
      ),
      map(({ code }) => change({ channelCode: code })),
    );
  }
}

/** The failure of a single channel has its error beside the channel's code. */
const errorOf = ({ payload }: Action & { payload?: unknown }): unknown =>
  payload instanceof Object && 'channelCode' in payload ? (payload as { error?: unknown }).error : payload;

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
