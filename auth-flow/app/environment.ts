/*
 * Fixes the settings for production: logs from `info` level up, and requests time out after 60,000
 * ms, one minute.
 */
import type { AppEnvironment } from '@frame/contracts';
import { APP_VERSION } from '@frame/contracts/versions';

export const environment: AppEnvironment = {
  appName: 'Tovira Sign-in',
  version: APP_VERSION,
  production: true,
  logging: { level: 'info', defaultUrl: '/logs' },
  mockBiometrics: false,
  enabledFeatureFlags: [],
  disabledFeatureFlags: [],
  defaultRequestTimeout: 60_000,
};
