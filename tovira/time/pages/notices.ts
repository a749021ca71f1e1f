import { HttpErrorResponse } from '@angular/common/http';
import { ShowToast, ShowToastLocalized, ToastType } from '@frame/contracts';
import { randomUuid } from '@frame/device';
import { isUnanswered } from '@frame/http';

export const successToast = (translationKey: string) =>
  ShowToastLocalized({ id: randomUuid(), type: ToastType.Success, translationKey });

export const dangerToast = (message?: string | null, translationKey = 'mobile.core.error') =>
  message
    ? ShowToast({ id: randomUuid(), type: ToastType.Danger, message })
    : ShowToastLocalized({ id: randomUuid(), type: ToastType.Danger, translationKey });

/** Why the server has refused a request, in its words. Other failures say nothing that a user could act on. */
export function refusalOf(error: unknown): string | undefined {
  const isRefusal = error instanceof HttpErrorResponse && [400, 403, 409, 422].includes(error.status);
  return isRefusal ? (error.error as { title?: string } | null)?.title : undefined;
}

/** What to say of a change that the server gives no reason to refuse: without its answer, it may have been made. */
export const changeFailureKey = (error: unknown, translationKey = 'mobile.core.error') =>
  isUnanswered(error) ? 'mobile.common.changeUnconfirmed' : translationKey;

export const changeFailedToast = (error: unknown, translationKey?: string, reason = refusalOf(error)) =>
  dangerToast(reason, changeFailureKey(error, translationKey));
