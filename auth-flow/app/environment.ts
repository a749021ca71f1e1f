import type { AppEnvironment } from '@frame/contracts';

export const environment: AppEnvironment = {
  appName: 'Tovira Sign-in',
  version: '1.0.0',
  production: true,
  logging: { level: 'info', defaultUrl: '/logs' },
  mockBiometrics: false,
  enabledFeatureFlags: [],
  disabledFeatureFlags: [],
  defaultRequestTimeout: 60_000,
};
