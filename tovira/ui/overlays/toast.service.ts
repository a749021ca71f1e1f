/*
 * Completes a toast request and hands it to the store as an action. Both methods go through
 * `complete`, so a caller may leave out `id` and `type`; neither draws the toast nor waits for it.
 */
import { Injectable, inject } from '@angular/core';
import { ShowToast, ShowToastLocalized, ToastType } from '@frame/contracts';
import { randomUuid } from '@frame/device/random-uuid';
import { Store } from '@ngrx/store';

type Request<Payload> = Omit<Payload, 'id' | 'type'> & { id?: string; type?: ToastType };

/** Shows toasts. By default, a toast has a random `id`, and its `type` is informational. */
@Injectable({ providedIn: 'root' })
export class ToastService {
  private readonly store = inject(Store);

  showToast(toast: Request<Parameters<typeof ShowToast>[0]>): void {
    this.store.dispatch(ShowToast(complete(toast)));
  }

  showToastLocalized(toast: Request<Parameters<typeof ShowToastLocalized>[0]>): void {
    this.store.dispatch(ShowToastLocalized(complete(toast)));
  }
}

/**
 * The defaults follow the spread, so an explicit undefined is replaced too; an empty `id` is kept.
 */
const complete = <Toast extends { id?: string; type?: ToastType }>(toast: Toast) => ({
  ...toast,
  id: toast.id ?? randomUuid(),
  type: toast.type ?? ToastType.Informational,
});
