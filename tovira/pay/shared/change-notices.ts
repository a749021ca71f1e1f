import { ShowToast, ShowToastLocalized, ToastType } from '@frame/contracts';
import { WorkflowCancelled } from '@tovira/core/workflow';
import type { Action } from '@ngrx/store';
import { changeFailureKey, refusalOf } from '@tovira/ui/forms/refusal';

export const savedNotice = (translationKey: string, translationParams?: Record<string, unknown>): Action =>
  ShowToastLocalized({ id: translationKey, type: ToastType.Success, translationKey, translationParams });

/** For a `FormSubmission`: no error text if the user has cancelled the change. */
export const textOfRefusal = (error: unknown) => (error instanceof WorkflowCancelled ? '' : null);

/**
 * Shows why a change was refused, for changes that aren't sent by a form.
 *
 * @param header what it was about: the user may be looking at something else by then
 */
export function refusalNotices(error: unknown, header: string): Action[] {
  if (error instanceof WorkflowCancelled) return [];
  const toast = { id: 'pay-change-refused', header, type: ToastType.Danger };
  const message = refusalOf(error);
  if (message) return [ShowToast({ ...toast, message })];
  return [ShowToastLocalized({ ...toast, translationKey: changeFailureKey(error, 'mobile.pay.changeNotSaved') })];
}
