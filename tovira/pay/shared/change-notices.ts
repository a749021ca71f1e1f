import { HttpErrorResponse } from '@angular/common/http';
import { ShowToast, ShowToastLocalized, ToastType } from '@frame/contracts';
import { isUnanswered, toProblemDetail } from '@frame/http';
import { WorkflowCancelled } from '@tovira/core/workflow';
import type { Action } from '@ngrx/store';

export const savedNotice = (translationKey: string, translationParams?: Record<string, unknown>): Action =>
  ShowToastLocalized({ id: translationKey, type: ToastType.Success, translationKey, translationParams });

/** Tells why a change was refused, in the gateway's words where it has some for the user. */
export function refusalNotices(error: unknown): Action[] {
  if (error instanceof WorkflowCancelled) return [];
  const toast = { id: 'pay-change-refused', type: ToastType.Danger };
  const message = error instanceof HttpErrorResponse && error.status === 400 && toProblemDetail(error)?.title;
  if (typeof message === 'string') return [ShowToast({ ...toast, message })];
  const translationKey = isUnanswered(error) ? 'mobile.common.changeUnconfirmed' : 'mobile.pay.changeNotSaved';
  return [ShowToastLocalized({ ...toast, translationKey })];
}
