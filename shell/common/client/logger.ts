/** What the clients in this folder need of the app's logger. */
export interface ClientLogger {
  debug(message: string, options?: ClientLogOptions): void;
  info(message: string, options?: ClientLogOptions): void;
  warn(message: string, options?: ClientLogOptions): void;
  error(message: string, options?: ClientLogOptions): void;
}

interface ClientLogOptions {
  context?: unknown;
  error?: unknown;
}
