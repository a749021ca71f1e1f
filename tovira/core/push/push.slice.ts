import { isNotFound } from '@frame/http/problem-detail';
import { createReducer, on } from '@ngrx/store';
import * as Push from './push.actions';
import type { ChannelConfiguration, SubChannelConfiguration } from './push-api';

export interface PushState {
  /** Null until this device has a token. */
  registrationToken: string | null;
  /** Null until the permission has been checked. */
  hasNotificationPermissionEnabled: boolean | null;
  /** Why this device gets no notifications. Kept until a later registration succeeds. */
  error: unknown;
  channels: ChannelConfiguration[];
  channelsLoaded: boolean;
  /** Whether the last attempt to load the device or its channels failed. Unlike `error`, this doesn't block changes. */
  hasLoadFailed: boolean;
}

const initialPushState: PushState = {
  registrationToken: null,
  hasNotificationPermissionEnabled: null,
  error: null,
  channels: [],
  channelsLoaded: false,
  hasLoadFailed: false,
};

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
    // Without a token, the app asks the phone to register it again.
    error: state.registrationToken ? state.error : null,
  })),
  // 404 isn't a failure: the device is registered next.
  on(Push.GetRegisteredDeviceFail, (state, { payload }) => ({ ...state, hasLoadFailed: !isNotFound(payload) })),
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
