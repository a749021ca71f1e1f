import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { catchError, concatMap, map, of } from 'rxjs';
import { FeedbackSubmit, FeedbackSubmitFail, FeedbackSubmitSuccess } from '../state/app.actions';
import { FeedbackApiService } from './feedback-api.service';

@Injectable()
export class FeedbackEffects {
  private readonly actions = inject(Actions);
  private readonly api = inject(FeedbackApiService);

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

  readonly tellFailure$ = createEffect(() =>
    this.actions.pipe(
      ofType(FeedbackSubmitFail),
      map(() =>
        ShowToastLocalized({ id: 'FEEDBACK_FAILED', translationKey: 'mobile.core.error', type: ToastType.Danger }),
      ),
    ),
  );
}
