import type { AppEnvironment } from '@frame/contracts';

export const environment: AppEnvironment = {
  appName: 'Tovira',
  version: '1.0.0',
  production: true,
  releaseType: 'prod',
  logging: { level: 'info', defaultUrl: '/logs' },
  logStoreToConsole: false,
  mockBiometrics: false,
  enabledFeatureFlags: [],
  disabledFeatureFlags: [],
  defaultRequestTimeout: 60_000,
  defaultPageSize: 30,
  defaultSummaryItemsCount: 3,
};
