/*
 * Keeps the languages on offer and how loading them went. A success replaces the list and clears
 * the error, while a failure keeps the earlier list beside its error.
 */
import { AuthActions, withPayload } from '@frame/contracts';
import { createAction, createReducer, on } from '@ngrx/store';

export const LoadUserPreferenceLanguagesSuccess = createAction(
  '[User Preference] Load Languages Success',
  withPayload<{ languages: string[] }>(),
);
export const LoadUserPreferenceLanguagesFail = createAction(
  '[User Preference] Load Languages Fail',
  withPayload<unknown>(),
);

/** The languages that the user can choose from, by the main product's codes. */
export interface UserPreferenceState {
  languages: string[];
  /**
   * The failure's payload as it came, null again after the next success.
   */
  error: unknown;
  /**
   * False after a failure too, even if `languages` still has an earlier answer.
   */
  isloaded: boolean;
  /**
   * No case of the reducer sets it back.
   */
  isLanguagePreferenceUpdated: boolean;
}

export const noUserPreference: UserPreferenceState = {
  languages: [],
  error: null,
  isloaded: false,
  isLanguagePreferenceUpdated: false,
};

export const userPreferenceReducer = createReducer(
  noUserPreference,
  on(LoadUserPreferenceLanguagesSuccess, (state, { payload: { languages } }) => ({
    ...state,
    languages,
    error: null,
    isloaded: true,
  })),
  on(LoadUserPreferenceLanguagesFail, (state, { payload: error }) => ({ ...state, error, isloaded: false })),
  on(AuthActions.UpdateLanguagePreference, state => ({ ...state, isLanguagePreferenceUpdated: true })),
);
