/*
 * Defines the fixed settings of the production build, which are compiled into the app, and the
 * address of its host page. `Readonly` protects only the top level at compile time: nested objects
 * such as `logging` can still be changed.
 */
import type { AppEnvironment } from '@frame/contracts';
import { APP_VERSION } from '@frame/contracts/versions';

/**
 * Used both by itself and within `appStoreUrl`, so the two can't drift apart.
 */
const APP_ID = '1482960357';

/** Build-time settings. */
export const environment: Readonly<AppEnvironment> = {
  appName: 'Tovira',
  version: APP_VERSION,
  production: true,
  releaseType: 'prod',
  logging: { level: 'info', defaultUrl: '/logs' },
  logStoreToConsole: false,
  hockeyApp: { iosAppId: '5b0d7c1e94f24a6c8e3d1f70a9b2c643', androidAppId: 'c27f3e9a15d84b60b7e21c8f4d6a9035' },
  appStores: {
    appId: APP_ID,
    appStoreUrl: `itms-apps://apps.apple.com/app/id${APP_ID}`,
    playStoreUrl: 'market://details?id=com.tovira.app',
  },
  mockBiometrics: false,
  enabledFeatureFlags: [],
  disabledFeatureFlags: [],
  defaultRequestTimeout: 60_000,
  defaultPageSize: 30,
  defaultSummaryItemsCount: 3,
};

/** URL of the app's page in the phone's web view. */
export const HOST_PAGE_URL = 'https://localhost/tovira/index.html';
