/*
 * Defines the actions that connect the push effects, the reducer and `PushNotificationService`. A
 * request goes out first, and a second action reports its outcome, on which the reducer updates
 * most of its state. The prefix `[Push API]` marks outcomes from the gateway, `[Push]` the rest.
 * NgRx tells actions apart by these strings, so they must stay unique.
 */
import { withPayload } from '@frame/contracts';
import { createAction } from '@ngrx/store';
import { type ChannelConfiguration, type PushDevice } from './push-api';

/**
 * The code may be that of a channel or of a sub-channel, since the reducer looks for it on both
 * levels.
 */
const withChannel = withPayload<{ channelCode: string }>();
const withChannelError = withPayload<{ channelCode: string; error: unknown }>();
/**
 * The payload is the error itself, in no fixed form: the phone's failure is a message string,
 * while the gateway's may be an `HttpErrorResponse`.
 */
const withError = withPayload<unknown>();

// The phone
export const InitializePushNotifications = createAction('[Push] Initialize');
/**
 * Leads to `init`, unless the phone's own question is already known to have been shown.
 */
export const EnableNotifications = createAction('[Push] Enable Notifications');
/**
 * Says that the phone's question counts as shown, not that the user agreed. It follows directly
 * after `init`, without waiting for a token, and also when `init` was left out.
 */
export const EnableNotificationsSuccess = createAction('[Push] Enable Notifications Success');
/**
 * Has no effect before the app is ready or outside Cordova.
 */
export const ShowApplicationDetailsNativeSettings = createAction('[Push] Show Application Details Native Settings');
/** The app has checked whether the phone allows notifications. */
export const NotificationPermissionChecked = createAction(
  '[Push] Notification Permission Checked',
  withPayload<{ isEnabled: boolean }>(),
);
/**
 * Also clears `error`. The same token may arrive again, when `init` runs after a sign-out.
 */
export const RegistrationTokenReceived = createAction(
  '[Push] Registration Token Received',
  withPayload<{ registrationToken: string }>(),
);
export const PhoneRegistrationFail = createAction('[Push] Phone Registration Fail', withError);
/**
 * Only a request: the effect drops it unless the app runs in Cordova on iOS and neither the
 * permission nor one of the two questions is recorded as true. Null, for a permission not yet
 * checked, doesn't stop it.
 */
export const ShowInboxNotificationSoftPermissionAsk = createAction(
  '[Push] Show Inbox Notification Soft Permission Ask',
);
/**
 * Sets the flag that keeps the question from being shown again. Inside the shell, it is also
 * written to the global data.
 */
export const InboxNotificationSoftPermissionAskShown = createAction(
  '[Push] Inbox Notification Soft Permission Ask Shown',
);
/** The user has tapped a notification. */
export const PushNotificationNavigateToInboxItemDetail = createAction(
  '[Push] Navigate To Inbox Item Detail',
  withPayload<{ source?: string; selfHref: string }>(),
);

// This device at the gateway
export const GetRegisteredDevice = createAction('[Push] Get Registered Device');
export const GetRegisteredDeviceSuccess = createAction(
  '[Push API] Get Registered Device Success',
  withPayload<{ device: Partial<PushDevice> }>(),
);
/**
 * With a 404, `hasLoadFailed` stays false, because the device is simply not registered yet; with a
 * 500 it becomes true.
 */
export const GetRegisteredDeviceFail = createAction('[Push API] Get Registered Device Fail', withError);
export const RegisterDevice = createAction('[Push] Register Device');
export const RegisterDeviceSuccess = createAction('[Push API] Register Device Success');
export const RegisterDeviceFail = createAction('[Push API] Register Device Fail', withError);
/**
 * Carries only the token to be replaced; the new one reaches the state through
 * `RegistrationTokenReceived`.
 */
export const UpdateDeviceRegistrationToken = createAction(
  '[Push] Update Device Registration Token',
  withPayload<{ oldRegistrationToken: string }>(),
);
export const UpdateDeviceRegistrationTokenSuccess = createAction('[Push API] Update Device Registration Token Success');
export const UpdateDeviceRegistrationTokenFail = createAction(
  '[Push API] Update Device Registration Token Fail',
  withError,
);

// What the user is notified of
export const GetSubscribedChannels = createAction('[Push] Get Subscribed Channels');
/**
 * Replaces the whole list of channels, so it must be complete, and marks it as loaded.
 */
export const GetSubscribedChannelsSuccess = createAction(
  '[Push API] Get Subscribed Channels Success',
  withPayload<{ pushChannelConfigurations: ChannelConfiguration[] }>(),
);
/**
 * Unlike for the device, a 404 counts as a failed load here too.
 */
export const GetSubscribedChannelsFail = createAction('[Push API] Get Subscribed Channels Fail', withError);

export const SubscribeToNotifications = createAction('[Push] Subscribe To Notifications');
/**
 * Switches on the loaded channels and their sub-channels without reading them again. With an empty
 * list, nothing changes.
 */
export const SubscribeToNotificationsSuccess = createAction('[Push API] Subscribe To Notifications Success');
export const SubscribeToNotificationsFail = createAction('[Push API] Subscribe To Notifications Fail', withError);
/**
 * The reducer doesn't react to the skipped outcomes, so the channels stay as they were.
 */
export const SubscribeToNotificationsSkipped = createAction('[Push] Subscribe To Notifications Skipped');
export const UnsubscribeFromNotifications = createAction('[Push] Unsubscribe From Notifications');
export const UnsubscribeFromNotificationsSuccess = createAction('[Push API] Unsubscribe From Notifications Success');
export const UnsubscribeFromNotificationsFail = createAction(
  '[Push API] Unsubscribe From Notifications Fail',
  withError,
);
export const UnsubscribeFromNotificationsSkipped = createAction('[Push] Unsubscribe From Notifications Skipped');

export const SubscribeToChannel = createAction('[Push] Subscribe To Channel', withChannel);
/**
 * Changes only the entry with this code: if sub-channel `b` of channel `a` is switched on, `a`
 * keeps its own `enabled`.
 */
export const SubscribeToChannelSuccess = createAction('[Push API] Subscribe To Channel Success', withChannel);
/**
 * The reducer leaves the channel at its last confirmed value, so there is nothing to roll back.
 */
export const SubscribeToChannelFail = createAction('[Push API] Subscribe To Channel Fail', withChannelError);
export const SubscribeToChannelSkipped = createAction('[Push] Subscribe To Channel Skipped', withChannel);
export const UnsubscribeFromChannel = createAction('[Push] Unsubscribe From Channel', withChannel);
export const UnsubscribeFromChannelSuccess = createAction('[Push API] Unsubscribe From Channel Success', withChannel);
export const UnsubscribeFromChannelFail = createAction('[Push API] Unsubscribe From Channel Fail', withChannelError);
export const UnsubscribeFromChannelSkipped = createAction('[Push] Unsubscribe From Channel Skipped', withChannel);
