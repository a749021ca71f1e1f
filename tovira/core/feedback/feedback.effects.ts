import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { ModalController } from '@frame/ui/overlays';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { catchError, concatMap, exhaustMap, map, of } from 'rxjs';
import { FeedbackDisplayModal, FeedbackSubmit, FeedbackSubmitFail, FeedbackSubmitSuccess } from '../state/app.actions';
import { FeedbackApiService } from './feedback-api.service';

@Injectable()
export class FeedbackEffects {
  private readonly actions = inject(Actions);
  private readonly api = inject(FeedbackApiService);
  private readonly modalController = inject(ModalController);

  readonly displayModal$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(FeedbackDisplayModal),
        exhaustMap(async () => {
          const { FeedbackModalComponent } = await import('./feedback-modal.component');
          // A tap beside it must not take away what was written.
          const modal = await this.modalController.create({
            component: FeedbackModalComponent,
            backdropDismiss: false,
          });
          await modal.present();
          await modal.onDidDismiss();
        }),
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

  readonly tellFailure$ = createEffect(() =>
    this.actions.pipe(
      ofType(FeedbackSubmitFail),
      map(() =>
        ShowToastLocalized({ id: 'FEEDBACK_FAILED', translationKey: 'mobile.core.error', type: ToastType.Danger }),
      ),
    ),
  );
}
