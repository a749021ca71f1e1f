import { callNative, type HandOffResult } from './bridge';
import { MOBILE_LOG_EVENT_RESULTS } from './constants';
import type { NativeObjects } from './types';

export enum LumenoLogLevel {
  OFF,
  ERROR,
  WARN,
  INFO,
  DEBUG,
  VERBOSE,
}

export interface LogPayload {
  message?: unknown;
  correlationCode?: unknown;
  supportCode?: unknown;
  logContext?: unknown;
}

/** Passes a record to the shell's own log at once. Records from before the bridge is ready are lost. */
export async function logNatively(
  page: NativeObjects,
  level: LumenoLogLevel,
  payload?: LogPayload,
): Promise<HandOffResult> {
  const { message = null, correlationCode = null, supportCode = null, logContext = null } = payload ?? {};
  const text = JSON.stringify({ message, level, correlationCode, supportCode, logContext });
  try {
    callNative(page, 'ZUVMobileLog', text);
  } catch {
    throw { ...MOBILE_LOG_EVENT_RESULTS.FAIL, data: text };
  }
  return { ...MOBILE_LOG_EVENT_RESULTS.SUCCESS, data: text };
}
