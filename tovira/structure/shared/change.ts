import { inject } from '@angular/core';
import { ToastType } from '@frame/contracts';
import { isNotSent } from '@frame/http/not-sent';
import { UnconfirmedError } from '@frame/http/explained-error';
import { injectPage } from '@frame/navigation';
import { refusalOf } from '@tovira/ui/forms/refusal';
import { ToastService } from '@tovira/ui/overlays/toast.service';
import { injectReasonOf } from './submission';

interface ChangeTexts {
  /** What is changed. The toasts have it as their header. */
  title: string;
  successKey: string;
  /** For a `successKey` whose text already says what has been changed: that toast has no header. */
  params?: Record<string, unknown>;
  /** For a page that can go on to other records: whether it still shows this one. */
  isShown?: () => boolean;
}

/**
 * For changes that are made on a page without a form, such as a removal. Returns a function that waits for the response
 * and resolves to it, so that the page can show the outcome. It resolves to undefined if the change failed, or if the user
 * has left the page or its record, who then sees the outcome in a toast.
 */
export function injectChange() {
  const page = injectPage();
  const toasts = inject(ToastService);
  const reasonOf = injectReasonOf();
  return async <Answer>(change: Promise<Answer>, texts: ChangeTexts): Promise<Answer | undefined> => {
    const { title, successKey, params } = texts;
    const isShown = () => page.isShown() && (texts.isShown?.() ?? true);
    try {
      const answer = await change;
      if (isShown()) return answer;
      toasts.showToastLocalized({
        header: params ? undefined : title,
        translationKey: successKey,
        translationParams: params,
        type: ToastType.Success,
      });
    } catch (error) {
      // The page only says that something has failed.
      if (!isShown() || refusalOf(error) || error instanceof UnconfirmedError || isNotSent(error))
        toasts.showToast({ header: title, message: reasonOf(error), type: ToastType.Danger });
    }
    return undefined;
  };
}
