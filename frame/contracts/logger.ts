/** Levels in increasing order of severity. */
export enum AppLogLevel {
  trace,
  debug,
  info,
  warn,
  error,
  silent,
}

export interface LogOptions {
  /** Whatever explains the message. Never a token, a password or personal data. */
  context?: unknown;
  error?: unknown;
  /** Ties the message to a request. */
  correlationId?: string;
}

/**
 * The one logger of an app: inject this class. A message begins with the name of the class that writes it.
 * No call fails towards its caller.
 */
export abstract class LoggerService {
  abstract debug(message: string, options?: LogOptions): void;
  abstract info(message: string, options?: LogOptions): void;
  abstract warn(message: string, options?: LogOptions): void;
  abstract error(message: string, options?: LogOptions): void;
  /** Logs at the given level; anything but an `AppLogLevel` logs at debug. */
  abstract message(level: AppLogLevel, message: string, options?: LogOptions): void;
}
