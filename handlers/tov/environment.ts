import type { AppEnvironment } from '@frame/contracts';
import { HANDLER_VERSION } from '@frame/contracts/versions';

/** Settings of the build. */
export const environment = {
  production: true,
  appName: 'lumeno-tovira-handler',
  appVersion: HANDLER_VERSION,
  enabledFeatureFlags: [] as string[],
  disabledFeatureFlags: [] as string[],
  baseHref: '/',
};

/** The same settings for the frame, with its usual values for the rest. */
export const frameEnvironment: Readonly<AppEnvironment> = {
  appName: environment.appName,
  version: environment.appVersion,
  production: environment.production,
  enabledFeatureFlags: environment.enabledFeatureFlags,
  disabledFeatureFlags: environment.disabledFeatureFlags,
  logging: { level: 'info', defaultUrl: '' },
  defaultRequestTimeout: 60_000,
  mockBiometrics: false,
};
