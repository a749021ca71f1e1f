/*
 * Puts `PzrLogger:` in front of each message and passes it to the app's `LoggerService` at the
 * same level. The options go along unchanged, so `filename` appears in the text and stays in the
 * options too.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService, type LogOptions } from '@frame/contracts';

type PzrLogOptions = LogOptions & { filename?: string };

@Injectable({ providedIn: 'root' })
export class PzrLogger {
  private readonly logger = inject(LoggerService);

  // For the workforce screens. So far, they only log errors.
  debug(message: string, options?: PzrLogOptions): void {
    this.logger.debug(this.constructMessage(message, options), options);
  }

  info(message: string, options?: PzrLogOptions): void {
    this.logger.info(this.constructMessage(message, options), options);
  }

  warn(message: string, options?: PzrLogOptions): void {
    this.logger.warn(this.constructMessage(message, options), options);
  }

  error(message: string, options?: PzrLogOptions): void {
    this.logger.error(this.constructMessage(message, options), options);
  }

  /**
   * "Failed" with the file name `start-bridge` becomes `PzrLogger: [start-bridge] Failed`. An
   * empty file name counts as none, so the brackets are never empty.
   */
  constructMessage(message: string, options?: PzrLogOptions): string {
    return options?.filename ? `PzrLogger: [${options.filename}] ${message}` : `PzrLogger: ${message}`;
  }
}
