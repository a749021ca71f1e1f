import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { catchError, concatMap, map, of, tap } from 'rxjs';
import { FormOpener } from '../../ui/forms/form-opener.service';
import { FeedbackDisplayModal, FeedbackSubmit, FeedbackSubmitFail, FeedbackSubmitSuccess } from '../state/app.actions';
import { FeedbackApiService } from './feedback-api.service';

@Injectable()
export class FeedbackEffects {
  private readonly actions = inject(Actions);
  private readonly api = inject(FeedbackApiService);
  private readonly forms = inject(FormOpener);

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

  readonly submit$ = createEffect(() =>
    this.actions.pipe(
      ofType(FeedbackSubmit),
      concatMap(({ payload }) =>
        this.api.submitFeedback(payload).pipe(
          map(() => FeedbackSubmitSuccess()),
          catchError((error: unknown) => of(FeedbackSubmitFail(error))),
        ),
      ),
    ),
  );

  readonly thank$ = createEffect(() =>
    this.actions.pipe(
      ofType(FeedbackSubmitSuccess),
      map(() =>
        ShowToastLocalized({ id: 'FEEDBACK_SENT', translationKey: 'mobile.feedback.sent', type: ToastType.Success }),
      ),
    ),
  );
}
