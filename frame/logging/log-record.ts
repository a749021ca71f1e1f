import type { AppLogLevel, LogOptions } from '@frame/contracts';
import type { DeviceDetails } from '@frame/device';

/** What the logger passes on to the log service. */
export interface HandedOnRecord {
  level: AppLogLevel;
  message: string;
  options?: LogOptions;
  /** Whether the level is at or above the current one. */
  withinLevel: boolean;
}

/** One line of the log, in the log service's format. */
export interface LogRecord {
  supportCode: string | null;
  tenantId: string | null;
  version: string;
  build: string;
  device: DeviceDetails | null;
  webView: WebViewPackageInfo | null;
  msg: string;
  type: 'msg';
  lvl: string;
  correlationId?: string;
  log_context: { context?: string; error?: string };
  app: string;
  ts: Date;
  timestamp: string;
}

/** The phone's app that provides the web view. */
export interface WebViewPackageInfo {
  packageName: string;
  versionName: string;
}

export interface AppVersion {
  version?: string;
  build?: string;
}
