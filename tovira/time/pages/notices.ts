import { HttpErrorResponse } from '@angular/common/http';
import { ShowToast, ShowToastLocalized, ToastType } from '@frame/contracts';
import { randomUuid } from '@frame/device';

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
