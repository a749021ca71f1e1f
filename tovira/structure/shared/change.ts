import { inject } from '@angular/core';
import { ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { injectPage } from '@frame/navigation';
import { ToastService } from '@tovira/ui/overlays/toast.service';
import { injectReasonOf } from './submission';

interface ChangeTexts {
  /** What is changed, for the message about a failure. */
  title: string;
  successKey: string;
  /** For a `successKey` whose text says by itself what has been changed. */
  params?: Record<string, unknown>;
}

/**
 * For changes that are made on a page without a form, such as a removal. Returns a function that waits for the response
 * and resolves to it, so that the page can show the outcome. It resolves to undefined if the change failed, or if the user
 * has left the page, who then sees the outcome in a toast.
 */
export function injectChange() {
  const page = injectPage();
  const toasts = inject(ToastService);
  const translation = inject(TranslationService);
  const reasonOf = injectReasonOf();
  return async <Answer>(change: Promise<Answer>, texts: ChangeTexts): Promise<Answer | undefined> => {
    const { title, successKey, params } = texts;
    // The user may be looking at another structure by now.
    const tell = (type: ToastType, reason: string) =>
      toasts.showToastLocalized({
        translationKey: 'mobile.form.sending.refused',
        translationParams: { title, reason },
        type,
      });
    try {
      const answer = await change;
      if (page.isShown()) return answer;
      if (params)
        toasts.showToastLocalized({ translationKey: successKey, translationParams: params, type: ToastType.Success });
      else tell(ToastType.Success, translation.instant(successKey));
    } catch (error) {
      if (!page.isShown()) tell(ToastType.Danger, reasonOf(error));
    }
    return undefined;
  };
}
