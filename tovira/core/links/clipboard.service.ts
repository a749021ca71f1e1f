import { Injectable, inject } from '@angular/core';
import { LoggerService, pageWindow } from '@frame/contracts';

/** Copies texts for the user. */
@Injectable({ providedIn: 'root' })
export class ClipboardService {
  private readonly clipboard = inject(pageWindow).navigator.clipboard as Clipboard | undefined;
  private readonly logger = inject(LoggerService);
  private user = '';

  /** @param user who copies, for the log */
  initClipboard(user: string): void {
    this.user = user;
  }

  isSupported(): boolean {
    return typeof this.clipboard?.writeText === 'function';
  }

  /** False when nothing was copied. */
  async copyText(text: string): Promise<boolean> {
    try {
      await this.clipboard?.writeText(text);
      return this.isSupported();
    } catch (error) {
      this.logger.warn(`ClipboardService: nothing copied for "${this.user}"`, { error });
      return false;
    }
  }
}
