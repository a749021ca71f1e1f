import { Injectable, inject } from '@angular/core';
import { LoggerService, ShowToastLocalized, ToastType, pageWindow } from '@frame/contracts';
import { Store } from '@ngrx/store';

/** Copies texts to the clipboard. */
@Injectable({ providedIn: 'root' })
export class ClipboardService {
  private readonly clipboard = inject(pageWindow).navigator.clipboard as Clipboard | undefined;
  private readonly logger = inject(LoggerService);
  private readonly store = inject(Store);
  private user = '';

  /** @param user the name of the caller in the log */
  initClipboard(user: string): void {
    this.user = user;
  }

  isSupported(): boolean {
    return typeof this.clipboard?.writeText === 'function';
  }

  /** Resolves to false if copying failed. */
  async copyText(text: string): Promise<boolean> {
    try {
      await this.clipboard?.writeText(text);
      return this.isSupported();
    } catch (error) {
      this.logger.warn(`ClipboardService: nothing copied for "${this.user}"`, { error });
      return false;
    }
  }

  /** Copies the text, and tells the user whether it worked. */
  async copyAndTell(text: string): Promise<void> {
    const isCopied = await this.copyText(text);
    this.store.dispatch(
      ShowToastLocalized({
        id: 'COPY_TO_CLIPBOARD',
        translationKey: isCopied ? 'mobile.support.copied' : 'mobile.support.notCopied',
        type: isCopied ? ToastType.Success : ToastType.Danger,
      }),
    );
  }
}
