import { createAction } from '@ngrx/store';
import { withPayload } from './action-payload';

export enum ToastType {
  Informational = 0,
  Success = 1,
  Danger = 2,
}

interface Toast {
  /** Unique for each toast. */
  id: string;
  type: ToastType;
  /** A line above the message, such as the record that it is about. */
  header?: string;
  /** How long it is shown, in milliseconds. */
  duration?: number;
}

export const ShowToast = createAction('[App Toast] Show Toast', withPayload<Toast & { message: string }>());
export const ShowToastLocalized = createAction(
  '[App Toast] Show Toast Localized',
  withPayload<Toast & { translationKey: string; translationParams?: Record<string, unknown> }>(),
);
export const ToastDismissedByUser = createAction('[App Toast] Toast Dismissed By User', withPayload<{ id: string }>());
export const ToastDismissedAutomatically = createAction(
  '[App Toast] Toast Dismissed Automatically',
  withPayload<{ id: string }>(),
);
