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
  /** Details of the message. Never tokens, passwords or personal data. */
  context?: unknown;
  error?: unknown;
  /** The id of the request that the message is about. */
  correlationId?: string;
}

/**
 * The app's logger. Inject this class. Begin messages with the name of the class that logs them. The methods never
 * throw.
 */
export abstract class LoggerService {
  abstract debug(message: string, options?: LogOptions): void;
  abstract info(message: string, options?: LogOptions): void;
  abstract warn(message: string, options?: LogOptions): void;
  abstract error(message: string, options?: LogOptions): void;
  /** Logs at the given level, or at debug if it isn't an `AppLogLevel`. */
  abstract message(level: AppLogLevel, message: string, options?: LogOptions): void;
}
