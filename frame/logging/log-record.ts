import type { AppLogLevel, LogOptions } from '@frame/contracts';
import type { DeviceDetails } from '@frame/device';

/** What the logger hands on for the record. */
export interface HandedOnRecord {
  level: AppLogLevel;
  message: string;
  options?: LogOptions;
  /** Whether the level is at or above the current one. */
  withinLevel: boolean;
}

/** One line of the log as the log service takes it. */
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

/** The app that draws the web view, as the phone reports it. */
export interface WebViewPackageInfo {
  packageName: string;
  versionName: string;
}

export interface AppVersion {
  version?: string;
  build?: string;
}
