export { devicePlatform, getProvider, isAndroid, isIos, providerReady } from './bridge';
export * from './constants';
export { type EventBusRequests, getRequestArray, setTestingTimeout } from './event-bus-requests';
export { LumenoCommon } from './lumeno-common';
export { type LogPayload, LumenoLogLevel } from './native-log';
export type * from './types';
export * from './utilities';
