import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, type ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';

/** An error as the stores keep it, with the server's own description. */
interface ErrorRecord {
  defaultError?: { type?: string | null } | null;
}

/** Shows a toast for a problem that a server describes. For screens that stay usable after a failed request. */
@Injectable({ providedIn: 'root' })
export class ProblemToastService {
  private readonly translation = inject(TranslationService);

  /** The action that shows a toast with the text for this error. @public */
  createToastFromError(error: ErrorRecord | null | undefined, id: string, type: ToastType) {
    return ShowToastLocalized({ id, translationKey: this.getValidTranslationKey(error?.defaultError?.type), type });
  }

  /** The given key if it has a text, otherwise the key of the generic message. */
  getValidTranslationKey(key: string | null | undefined): string {
    return key && this.translation.instant(key) !== key ? key : 'mobile.core.error';
  }
}
