/**
 * Writes to the console under the name of an element. Methods without a caller are for elements that are being
 * debugged.
 */
export class KzrLogger {
  readonly debugMode: boolean = false;
  readonly env = 'prod';

  constructor(readonly namespace: string) {}

  getEnv(): string {
    return this.env;
  }

  isDebugMode(): boolean {
    return this.debugMode;
  }

  debug(message: string, data?: unknown): void {
    if (this.debugMode) this.log(message, ...(data ? [data] : []));
  }

  log(message: string, ...details: unknown[]): void {
    console.log(`${this.namespace} ${message}`, ...details);
  }

  warn(message: string, ...details: unknown[]): void {
    console.warn(`${this.namespace} ${message}`, ...details);
  }

  error(message: string, ...details: unknown[]): void {
    console.error(`${this.namespace} ${message}`, ...details);
  }

  deprecationMsg(message: string, ...details: unknown[]): void {
    this.warn(message, ...details);
  }

  /** Writes without the namespace. */
  terminal(message: string, ...details: unknown[]): void {
    console.log(message, ...details);
  }
}

export function createKzrLogger(name?: string): KzrLogger {
  return new KzrLogger(`[${name || 'KZR'}]`);
}
