/*
 * Loads the user's languages on request and reports the result to the store, with the action
 * itself saying whether a failure is also shown to the user.
 */
import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType, withPayload } from '@frame/contracts';
import { injectLoadOn } from '@frame/state/settle';
import { createAction } from '@ngrx/store';
import { LoadUserPreferenceLanguagesFail, LoadUserPreferenceLanguagesSuccess } from '../state/user-preference.slice';
import { LanguagePreferenceService } from './language-preference.service';

export const LoadUserPreferenceData = createAction(
  '[User Preference] Load Data',
  withPayload<{ showError: boolean }>(),
);

@Injectable()
export class UserPreferenceEffects {
  private readonly languages = inject(LanguagePreferenceService);
  private readonly loadOn = injectLoadOn();

  readonly load$ = this.loadOn(
    LoadUserPreferenceData,
    () => this.languages.load(),
    ({ languages }) => LoadUserPreferenceLanguagesSuccess({ languages }),
    (error, { payload: { showError } }) => {
      // The store learns of the failure in both cases; the toast only comes on top. With
      // `showError: false`, as the settings page sends it, the failed action is all that is
      // dispatched.
      const failed = LoadUserPreferenceLanguagesFail(error);
      const notice = { id: 'USER_PREFERENCES', translationKey: 'mobile.core.error', type: ToastType.Danger };
      return showError ? [failed, ShowToastLocalized(notice)] : failed;
    },
  );
}
