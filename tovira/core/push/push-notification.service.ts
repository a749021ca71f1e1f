/*
 * Connects the phone's push plug-in to the store and wraps the gateway's push endpoints. `init`
 * starts the plug-in and turns its events into actions for a token, a failed registration or a
 * tapped notification. The token is also kept in the service, so that it can be handed out again
 * after the store was cleared. The request methods share none of this state: callers pass the
 * token and `eeid` themselves.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { LoggerService, pageWindow } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { Store } from '@ngrx/store';
import type { PhoneWindow, PushNotice, PushRegistration } from '@plugins/phone-plugins';
import { map, type Observable } from 'rxjs';
import {
  PhoneRegistrationFail,
  PushNotificationNavigateToInboxItemDetail,
  RegistrationTokenReceived,
} from './push.actions';
import {
  PUSH_CHANNELS_PATH,
  PUSH_DEVICES_PATH,
  type ChannelAnswer,
  type ChannelConfiguration,
  type PushDevice,
  type PushTokenChange,
} from './push-api';

/**
 * The placeholder is filled from `params`: the code `news` leads to `/api/v1/push/channels/news`.
 */
const CHANNEL_PATH = `${PUSH_CHANNELS_PATH}/:channelCode`;

/** Push notifications on the phone and at the company's gateway. */
@Injectable({ providedIn: 'root' })
export class PushNotificationService {
  private readonly store = inject(Store);
  private readonly gateway = inject(GatewayClient);
  private readonly logger = inject(LoggerService);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  /**
   * The latest registration, the only one whose events count.
   */
  private registration?: PushRegistration;
  /**
   * Once set, it stays for the life of the service, and `init` no longer reaches the plug-in.
   */
  private registrationToken?: string;

  /** Registers the app with the phone, which asks the user for the permission if they haven't decided yet. */
  init(): void {
    // The phone registers the app only once, for all users, but the store is cleared when a user signs out.
    if (this.registrationToken) return this.takeToken(this.registrationToken);
    // After an error the plug-in sends no more events, so it must be initialised again.
    if (!this.page.PushNotification) return;
    const registration = this.page.PushNotification.init({
      android: {},
      ios: { alert: true, badge: true, sound: true },
    });
    // This must be set before the handlers run, because `ifCurrent` drops events while the field
    // holds another registration.
    this.registration = registration;
    // Wraps a handler so that it falls silent once a newer registration exists. If `init` runs
    // twice before a token arrives and the plug-in returns two objects, both have handlers, but
    // only the second one's events reach the store, so one tap can't be dispatched twice.
    const ifCurrent =
      <Value>(react: (value: Value) => void) =>
      (value: Value) =>
        this.registration === registration && react(value);
    // The field is assigned before the action goes out, so an `init` that follows from the action
    // already finds the token.
    registration.on(
      'registration',
      ifCurrent(({ registrationId }) => this.takeToken((this.registrationToken = registrationId))),
    );
    registration.on(
      'notification',
      ifCurrent((notice: PushNotice) => this.open(notice)),
    );
    registration.on(
      'error',
      ifCurrent(({ message }: Error) => {
        this.logger.warn(`PushNotificationService: the phone has not registered the app: ${message}`);
        // The reducer keeps the message as `error`, and the next token clears it.
        this.store.dispatch(PhoneRegistrationFail(message));
      }),
    );
  }

  private takeToken(registrationToken: string): void {
    this.store.dispatch(RegistrationTokenReceived({ registrationToken }));
  }

  /** Fails with HTTP 404 if the gateway doesn't know the device. */
  getRegisteredDevice(deviceId: string): Observable<Partial<PushDevice>> {
    const options = { query: { deviceId }, retry: false, mayBeEmpty: true };
    return this.gateway.get<Partial<PushDevice> | null>(PUSH_DEVICES_PATH, options).pipe(
      map(device => {
        // An empty answer means the same as a 404: the device was never registered. With one error
        // for both, `isMissing` recognises either, and the reducer doesn't count it as a failed
        // load.
        if (!device) throw new HttpErrorResponse({ status: 404 });
        return device;
      }),
    );
  }

  registerDevice(
    tenantId: string,
    eeid: string,
    registrationToken: string,
    deviceId: string,
    languageTag: string,
  ): Observable<unknown> {
    const device: PushDevice = { tenantId, eeid, registrationToken, deviceId, languageTag };
    return this.gateway.post(PUSH_DEVICES_PATH, device);
  }

  /**
   * The old token comes before the new one. Both are strings, so the compiler doesn't notice if a
   * caller swaps them.
   */
  updateDeviceRegistrationToken(
    tenantId: string,
    eeid: string,
    oldRegistrationToken: string,
    registrationToken: string,
    deviceId: string,
    languageTag: string,
  ): Observable<unknown> {
    const change: PushTokenChange = { tenantId, eeid, oldRegistrationToken, registrationToken, deviceId, languageTag };
    return this.gateway.put(PUSH_DEVICES_PATH, change);
  }

  getSubscribedChannels(registrationToken: string, eeid: string): Observable<ChannelConfiguration[]> {
    // The gateway may leave out `subChannels` or send null, but the reducer maps over the list
    // whenever it switches channels. `{ code: 'a', enabled: true }` therefore gets `subChannels:
    // []`.
    return this.gateway
      .getList<ChannelAnswer>(PUSH_CHANNELS_PATH, { query: { registrationToken, eeid }, retry: false })
      .pipe(map(channels => channels.map(channel => ({ ...channel, subChannels: channel.subChannels ?? [] }))));
  }

  subscribeToNotifications(registrationToken: string, eeid: string): Observable<unknown> {
    return this.gateway.put(PUSH_CHANNELS_PATH, null, { query: { registrationToken, eeid } });
  }

  unsubscribeFromNotifications(registrationToken: string, eeid: string): Observable<unknown> {
    return this.gateway.delete(PUSH_CHANNELS_PATH, { query: { registrationToken, eeid } });
  }

  subscribeToChannel(registrationToken: string, eeid: string, channelCode: string): Observable<unknown> {
    return this.gateway.put(CHANNEL_PATH, null, { params: { channelCode }, query: { registrationToken, eeid } });
  }

  unsubscribeFromChannel(registrationToken: string, eeid: string, channelCode: string): Observable<unknown> {
    return this.gateway.delete(CHANNEL_PATH, { params: { channelCode }, query: { registrationToken, eeid } });
  }

  /** A notification that arrives while the app is in the foreground wasn't tapped. */
  private open({ additionalData: { foreground, source, selfHref } }: PushNotice): void {
    // The notification's data is checked at run time. Without a string as its link there is no
    // item to open, so the tap is dropped.
    if (foreground || typeof selfHref !== 'string') return;
    // A `source` that isn't a string becomes undefined, which still opens `InboxDetailsPage`.
    this.store.dispatch(
      PushNotificationNavigateToInboxItemDetail({
        source: typeof source === 'string' ? source : undefined,
        selfHref,
      }),
    );
  }
}
