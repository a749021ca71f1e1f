import { ShowToast, ShowToastLocalized, ToastType } from '@frame/contracts';
import { randomUuid } from '@frame/device';
import { changeFailureKey, refusalOf } from '@tovira/ui/forms/refusal';

export const successToast = (translationKey: string) =>
  ShowToastLocalized({ id: randomUuid(), type: ToastType.Success, translationKey });

export const dangerToast = (message?: string | null, translationKey = 'mobile.core.error') =>
  message
    ? ShowToast({ id: randomUuid(), type: ToastType.Danger, message })
    : ShowToastLocalized({ id: randomUuid(), type: ToastType.Danger, translationKey });

/** Says above the message what it is about: by the time it comes, the user may be looking at another record. */
export const withHeader = <Shown extends ReturnType<typeof ShowToast | typeof ShowToastLocalized>>(
  header: string | undefined,
  toast: Shown,
): Shown => ({ ...toast, payload: { ...toast.payload, header } });

export const changeFailedToast = (error: unknown, translationKey?: string, reason = refusalOf(error)) =>
  dangerToast(reason, changeFailureKey(error, translationKey));
