import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, type ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';

/** An error as the stores keep it: what the server says of it, in its own words. */
export interface ErrorRecord {
  defaultError?: { type?: string | null } | null;
}

/** Makes notices of the problems that servers describe. */
@Injectable({ providedIn: 'root' })
export class ProblemToastService {
  private readonly translation = inject(TranslationService);

  createToastFromError(error: ErrorRecord | null | undefined, id: string, type: ToastType) {
    return ShowToastLocalized({ id, translationKey: this.getValidTranslationKey(error?.defaultError?.type), type });
  }

  /** The key itself when it has a text, else that of the general notice. */
  getValidTranslationKey(key: string | null | undefined): string {
    return key && this.translation.instant(key) !== key ? key : 'mobile.core.error';
  }
}
