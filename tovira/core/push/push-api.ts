/**
 * What the product app and the mobile gateway agree on for push notifications.
 * Plain data, shared with the server that answers it: no framework imports in this file.
 */
export const PUSH_DEVICES_PATH = '/api/v1/push/devices';
export const PUSH_CHANNELS_PATH = '/api/v1/push/channels';

/**
 * Requests on `PUSH_DEVICES_PATH`: GET with `deviceId` in the query answers the `PushDevice`, or 404 for a device never
 * registered; POST registers a `PushDevice`; PUT with a `PushTokenChange` replaces its token.
 */
export interface PushDevice {
  tenantId: string;
  eeid: string;
  registrationToken: string;
  deviceId: string;
  /** Language of the notifications, such as "en-US". */
  languageTag: string;
}

export interface PushTokenChange extends PushDevice {
  oldRegistrationToken: string;
}

/**
 * Requests on `PUSH_CHANNELS_PATH`, each with `registrationToken` and `eeid` in the query: GET answers the list of
 * `ChannelConfiguration`; PUT switches every channel on and DELETE off; with "/" and a channel's code behind the path
 * they switch that channel alone.
 */
export interface ChannelConfiguration extends SubChannelConfiguration {
  subChannels: SubChannelConfiguration[];
}

export interface SubChannelConfiguration {
  code: string;
  enabled: boolean;
}
