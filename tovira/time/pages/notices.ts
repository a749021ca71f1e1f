import { ShowToast, ShowToastLocalized, ToastType } from '@frame/contracts';
import { randomUuid } from '@frame/device';
import { isNotSent } from '@frame/http/not-sent';
import { UnconfirmedError } from '@frame/http/explained-error';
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

/** The text for a punch that failed. If only its response was lost, users find the punch in their recent activity. */
export function punchFailureKey(error: unknown, refusedKey = 'mobile.punch.failed'): string {
  if (isNotSent(error)) return changeFailureKey(error, refusedKey);
  return error instanceof UnconfirmedError ? 'mobile.punch.failed' : refusedKey;
}
