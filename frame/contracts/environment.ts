/** Settings that are built into an app. */
export interface AppEnvironment {
  appName: string;
  version: string;
  production: boolean;
  releaseType?: string;
  logging: {
    /** Name of an `AppLogLevel`. */
    level: string;
    /** Address of the log service. */
    defaultUrl: string;
  };
  logStoreToConsole?: boolean;
  hockeyApp?: { iosAppId: string; androidAppId: string };
  appStores?: { appId: string; appStoreUrl: string; playStoreUrl: string };
  /** True: secure storage and biometrics are reported as available without asking the phone. */
  mockBiometrics: boolean;
  enabledFeatureFlags: string[];
  disabledFeatureFlags: string[];
  /** The default timeout of requests, in milliseconds. */
  defaultRequestTimeout: number;
  defaultPageSize?: number;
  defaultSummaryItemsCount?: number;
}
