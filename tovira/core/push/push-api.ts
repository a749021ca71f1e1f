/**
 * The mobile gateway's endpoints for push notifications. Plain data, shared with the stand-in server: no framework
 * imports in this file.
 */
export const PUSH_DEVICES_PATH = '/api/v1/push/devices';
export const PUSH_CHANNELS_PATH = '/api/v1/push/channels';

/**
 * Requests to `PUSH_DEVICES_PATH`: GET with `deviceId` in the query returns the `PushDevice`, or 404 or nothing if the
 * device was never registered; POST registers a `PushDevice`; PUT with a `PushTokenChange` replaces its token.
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
 * Requests to `PUSH_CHANNELS_PATH`, each with `registrationToken` and `eeid` in the query: GET returns the list of
 * `ChannelAnswer`; PUT switches all channels on and DELETE switches them off. With "/" and a channel's code
 * appended to the path, they switch only that channel.
 */
export interface ChannelConfiguration extends SubChannelConfiguration {
  subChannels: SubChannelConfiguration[];
}

export interface ChannelAnswer extends SubChannelConfiguration {
  subChannels?: SubChannelConfiguration[] | null;
}

export interface SubChannelConfiguration {
  code: string;
  enabled: boolean;
}
