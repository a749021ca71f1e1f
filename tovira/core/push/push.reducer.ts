import type { ChannelConfiguration } from '@frame/contracts';
import { createReducer } from '@ngrx/store';

export interface PushState {
  /** Null while this device has none. */
  registrationToken: string | null;
  /** Null until the phone has been asked. */
  hasNotificationPermissionEnabled: boolean | null;
  /** The phone's own permission prompt was shown. */
  hasSeenHardNotificationPermissionAsk: boolean;
  /** The app's own question before that prompt was shown. */
  hasSeenInboxNotificationSoftPermissionAsk: boolean;
  error: unknown;
  channels: ChannelConfiguration[];
}

export const initialPushState: PushState = {
  registrationToken: null,
  hasNotificationPermissionEnabled: null,
  hasSeenHardNotificationPermissionAsk: false,
  hasSeenInboxNotificationSoftPermissionAsk: false,
  error: null,
  channels: [],
};

export const pushReducer = createReducer(initialPushState);
