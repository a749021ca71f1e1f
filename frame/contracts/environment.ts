/** Settings built into an app; read-only while it runs. */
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
  /** True: secure storage and biometrics report themselves available without asking the phone. */
  mockBiometrics: boolean;
  enabledFeatureFlags: string[];
  disabledFeatureFlags: string[];
  /** Milliseconds after which a request without a time-out of its own fails. */
  defaultRequestTimeout: number;
  defaultPageSize?: number;
  defaultSummaryItemsCount?: number;
}
