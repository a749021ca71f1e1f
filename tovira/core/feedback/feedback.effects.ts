/*
 * Opens the feedback form and sends what the user enters, each in response to an action. A
 * submission passes through the write queue to the API, and ends in an action that carries the
 * same `write`, so that the result can be matched to its submission.
 */
import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { tap } from 'rxjs';
import { FormOpener } from '../../ui/forms/form-opener.service';
import { FeedbackDisplayModal, FeedbackSubmit, FeedbackSubmitFail, FeedbackSubmitSuccess } from '../state/app.actions';
import { injectWriteQueue } from '../state/write-queue';
import { FeedbackApiService } from './feedback-api.service';

@Injectable()
export class FeedbackEffects {
  private readonly actions = inject(Actions);
  private readonly api = inject(FeedbackApiService);
  private readonly forms = inject(FormOpener);
  private readonly settle = injectSettle();
  private readonly queueWrites = injectWriteQueue();

  /**
   * The stream still emits the action that opened the form. Without `dispatch: false`, NgRx would
   * dispatch it again, in an endless loop. The dynamic import keeps the form's code out of the
   * initial bundle as far as this file is concerned.
   */
  readonly displayModal$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(FeedbackDisplayModal),
        tap(
          () =>
            void this.forms.open(() => import('./feedback-modal.component').then(file => file.FeedbackModalComponent)),
        ),
      ),
    { dispatch: false },
  );

  /**
   * Success yields two actions, the result and a toast. Failure yields only `FeedbackSubmitFail`,
   * without a toast from here.
   */
  readonly submit$ = createEffect(() =>
    this.actions.pipe(
      ofType(FeedbackSubmit),
      this.queueWrites(write =>
        this.settle(
          this.api.submitFeedback(write.payload),
          () => [
            FeedbackSubmitSuccess({ write }),
            ShowToastLocalized({
              id: 'FEEDBACK_SENT',
              translationKey: 'mobile.feedback.sent',
              type: ToastType.Success,
            }),
          ],
          error => FeedbackSubmitFail({ write, error }),
        ),
      ),
    ),
  );
}
