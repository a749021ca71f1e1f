/*
 * Wraps the callbacks of the phone's barcode scanner plugin in a promise.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService, pageWindow } from '@frame/contracts';
import type { PhoneWindow } from '@plugins/phone-plugins';

export interface ScannedCode {
  /** Empty if the user has cancelled. */
  text: string;
}

const NOT_AVAILABLE = 'Barcode scanner plugin not available';

/** Reads one QR code with the phone's scanner. */
@Injectable({ providedIn: 'root' })
export class QrcodeScannerService {
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private readonly logger = inject(LoggerService);

  /**
   * Rejects with a plain string if there is no plugin, and with whatever the plugin reports if
   * scanning fails, so callers can't count on an Error.
   */
  scan(): Promise<ScannedCode> {
    // In an ordinary browser cordova is missing, and the chain gives undefined.
    const scanner = this.page.cordova?.plugins?.barcodeScanner;
    if (!scanner) {
      this.logger.error(NOT_AVAILABLE);
      return Promise.reject(NOT_AVAILABLE);
    }
    return new Promise((resolve, reject) => scanner.scan(resolve, reject, { formats: 'QR_CODE', prompt: '' }));
  }
}
