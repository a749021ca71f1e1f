/*
 * Gives the schedule effects their common dependencies and builds the toasts for changes that
 * succeeded or failed.
 */
import { inject } from '@angular/core';
import { AuthActions, ShowToastLocalized, ToastType } from '@frame/contracts';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { changeFailedToast } from '@tovira/time';
import { VaqTimeHelperService } from '@tovira/time/vaq';

export const toast = (translationKey: string, id: string) =>
  ShowToastLocalized({ id, translationKey, type: ToastType.Success });

/**
 * The fields call inject, so a subclass must be created in an injection context. They are set
 * before the subclass's own fields, which is why effects declared there can use actions and settle
 * right away.
 */
export abstract class ScheduleEffectsBase {
  protected readonly texts = inject(VaqTimeHelperService);
  protected readonly actions = inject(Actions);
  protected readonly store = inject(Store);
  protected readonly signedOut$ = this.actions.pipe(ofType(AuthActions.Logout));
  protected readonly settle = injectSettle();
  protected readonly loadOn = injectLoadOn();

  /** For changes without a form, which would show the error itself. */
  protected failureToast(error: unknown) {
    const reason = this.texts.getErrorMessageTranslated(error, 'sched');
    return changeFailedToast(error, 'vaq.sched.mobile.error.notSaved', reason);
  }
}
