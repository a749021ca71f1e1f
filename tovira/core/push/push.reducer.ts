import { HttpErrorResponse } from '@angular/common/http';
import { createReducer, on } from '@ngrx/store';
import * as Push from './push.actions';
import type { ChannelConfiguration, SubChannelConfiguration } from './push-api';

export interface PushState {
  /** Null while this device has none. */
  registrationToken: string | null;
  /** Null until the phone has been asked. */
  hasNotificationPermissionEnabled: boolean | null;
  /** The phone's own permission prompt was shown. */
  hasSeenHardNotificationPermissionAsk: boolean;
  /** The app's own question before that prompt was shown. */
  hasSeenInboxNotificationSoftPermissionAsk: boolean;
  /** Why this device gets no notifications. Holds until a later attempt to register succeeds. */
  error: unknown;
  channels: ChannelConfiguration[];
  channelsLoaded: boolean;
  /** The last attempt to read the device or its channels failed. Unlike `error`, this holds back no change. */
  hasLoadFailed: boolean;
}

export const initialPushState: PushState = {
  registrationToken: null,
  hasNotificationPermissionEnabled: null,
  hasSeenHardNotificationPermissionAsk: false,
  hasSeenInboxNotificationSoftPermissionAsk: false,
  error: null,
  channels: [],
  channelsLoaded: false,
  hasLoadFailed: false,
};

export const isMissing = (error: unknown) => error instanceof HttpErrorResponse && error.status === 404;

const switchOne =
  (code: string, enabled: boolean) =>
  <Channel extends SubChannelConfiguration>(channel: Channel): Channel =>
    channel.code === code ? { ...channel, enabled } : channel;

const switchChannel = (state: PushState, code: string, enabled: boolean): PushState => ({
  ...state,
  channels: state.channels
    .map(switchOne(code, enabled))
    .map(channel => ({ ...channel, subChannels: channel.subChannels.map(switchOne(code, enabled)) })),
});

const switchAll = (state: PushState, enabled: boolean): PushState => ({
  ...state,
  channels: state.channels.map(channel => ({
    ...channel,
    enabled,
    subChannels: channel.subChannels.map(subChannel => ({ ...subChannel, enabled })),
  })),
});

export const pushReducer = createReducer(
  initialPushState,
  on(Push.NotificationPermissionChecked, (state, { payload: { isEnabled } }) => ({
    ...state,
    hasNotificationPermissionEnabled: isEnabled,
  })),
  on(Push.RegistrationTokenReceived, (state, { payload: { registrationToken } }) => ({
    ...state,
    registrationToken,
    error: null,
  })),
  on(Push.EnableNotificationsSuccess, state => ({ ...state, hasSeenHardNotificationPermissionAsk: true })),
  on(Push.InboxNotificationSoftPermissionAskShown, state => ({
    ...state,
    hasSeenInboxNotificationSoftPermissionAsk: true,
  })),

  on(
    Push.PhoneRegistrationFail,
    Push.RegisterDeviceFail,
    Push.UpdateDeviceRegistrationTokenFail,
    (state, { payload: error }) => ({ ...state, error }),
  ),
  on(Push.GetRegisteredDeviceSuccess, Push.RegisterDeviceSuccess, Push.UpdateDeviceRegistrationTokenSuccess, state => ({
    ...state,
    error: null,
  })),

  on(Push.GetRegisteredDevice, Push.GetSubscribedChannels, state => ({
    ...state,
    hasLoadFailed: false,
    // Without a token, the phone is asked to register the app once more.
    error: state.registrationToken ? state.error : null,
  })),
  // 404 is an answer: the device is registered next.
  on(Push.GetRegisteredDeviceFail, (state, { payload }) => ({ ...state, hasLoadFailed: !isMissing(payload) })),
  on(Push.GetSubscribedChannelsFail, state => ({ ...state, hasLoadFailed: true })),
  on(Push.GetSubscribedChannelsSuccess, (state, { payload: { pushChannelConfigurations } }) => ({
    ...state,
    error: null,
    channels: pushChannelConfigurations,
    channelsLoaded: true,
  })),
  on(Push.SubscribeToNotificationsSuccess, state => switchAll(state, true)),
  on(Push.UnsubscribeFromNotificationsSuccess, state => switchAll(state, false)),
  on(Push.SubscribeToChannelSuccess, (state, { payload }) => switchChannel(state, payload.channelCode, true)),
  on(Push.UnsubscribeFromChannelSuccess, (state, { payload }) => switchChannel(state, payload.channelCode, false)),
);
