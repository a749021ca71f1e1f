import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType, withPayload } from '@frame/contracts';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { createAction } from '@ngrx/store';
import { switchMap } from 'rxjs';
import { LoadUserPreferenceLanguagesFail, LoadUserPreferenceLanguagesSuccess } from '../state/user-preference.slice';
import { LanguagePreferenceService } from './language-preference.service';

export const LoadUserPreferenceData = createAction(
  '[User Preference] Load Data',
  withPayload<{ showError: boolean }>(),
);

@Injectable()
export class UserPreferenceEffects {
  private readonly actions = inject(Actions);
  private readonly languages = inject(LanguagePreferenceService);
  private readonly settle = injectSettle();

  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadUserPreferenceData),
      switchMap(({ payload: { showError } }) =>
        this.settle(
          this.languages.load(),
          ({ languages }) => LoadUserPreferenceLanguagesSuccess({ languages }),
          error => {
            const failed = LoadUserPreferenceLanguagesFail(error);
            const notice = { id: 'USER_PREFERENCES', translationKey: 'mobile.core.error', type: ToastType.Danger };
            return showError ? [failed, ShowToastLocalized(notice)] : failed;
          },
        ),
      ),
    ),
  );
}
