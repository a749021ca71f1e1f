/*
 * Holds the signed-in user, the locale and the permissions by form, with the actions that change
 * them and the selectors that read them. The actions named Load mostly just trigger effects; the
 * state changes when their Success or Fail action arrives. A reset returns everything to the
 * initial state.
 */
import { withPayload } from '@frame/contracts';
import { createAction, createReducer, createSelector, on } from '@ngrx/store';
import { selectPtaState } from '../../store/time.selectors';
import type { PtaAccessibleElements, PtaFormName, PtaUser, PtaUserLocale } from '../pta-api';

/**
 * No reducer handles this one; the effects turn it into `LoadPtaUser` and `LoadPtaUserLocale`.
 */
export const LoadPtaUserContext = createAction('[PTA User Context] Load');
export const LoadPtaUser = createAction('[PTA User Context] Load User');
export const LoadPtaUserSuccess = createAction(
  '[PTA User Context] Load User Success',
  withPayload<{ user: PtaUser }>(),
);
export const LoadPtaUserFail = createAction('[PTA User Context] Load User Fail', withPayload<{ err: unknown }>());
export const LoadPtaUserLocale = createAction('[PTA User Context] Load User Locale');
export const LoadPtaUserLocaleSuccess = createAction(
  '[PTA User Context] Load User Locale Success',
  withPayload<{ userLocale: PtaUserLocale }>(),
);
/**
 * Leaves the state as it is. While `userLocale` is null, the next page entered asks for it again.
 */
export const LoadPtaUserLocaleFail = createAction(
  '[PTA User Context] Load User Locale Fail',
  withPayload<{ err: unknown }>(),
);
export const LoadPtaAccessibleElements = createAction(
  '[PTA User Context] Load Accessible Elements',
  withPayload<{ formName: PtaFormName }>(),
);
/**
 * `accessibleElements` is undefined if the server's answer has no entry for the form.
 */
export const LoadPtaAccessibleElementsSuccess = createAction(
  '[PTA User Context] Load Accessible Elements Success',
  withPayload<{ formName: PtaFormName; accessibleElements: PtaAccessibleElements | undefined }>(),
);
export const LoadPtaAccessibleElementsFail = createAction(
  '[PTA User Context] Load Accessible Elements Fail',
  withPayload<{ formName: PtaFormName; error: unknown }>(),
);
export const ResetPtaUserContext = createAction('[PTA User Context] Reset');

export interface PtaUserContext {
  user: PtaUser | null;
  /** Why the user couldn't be loaded. */
  userError: unknown;
  userLocale: PtaUserLocale | null;
  /**
   * A form without a value here hasn't been loaded, has failed, or was absent from the answer;
   * `failedForms` tells a failure from the other two.
   */
  accessibleElements: Partial<Record<PtaFormName, PtaAccessibleElements>>;
  /** Forms whose permissions failed to load, so nothing is allowed on them. */
  failedForms: PtaFormName[];
}

const initialState: PtaUserContext = {
  user: null,
  userError: null,
  userLocale: null,
  accessibleElements: {},
  failedForms: [],
};

/**
 * The payloads of the user and the locale are spread straight into the state, so their keys must
 * stay equal to the field names `user` and `userLocale`. Starting a load takes the form out of
 * `failedForms` and a failure puts it back, so a form being retried doesn't count as failed while
 * its request runs. The effects rely on this to skip a retry that is no longer needed. Permissions
 * loaded for one form leave those of the others in place.
 */
export const ptaUserContextReducer = createReducer(
  initialState,
  on(LoadPtaUserSuccess, LoadPtaUserLocaleSuccess, (state, { payload }) => ({ ...state, ...payload })),
  on(LoadPtaUserFail, (state, { payload }) => ({ ...state, userError: payload.err })),
  on(LoadPtaAccessibleElements, (state, { payload }) => ({
    ...state,
    failedForms: state.failedForms.filter(form => form !== payload.formName),
  })),
  on(LoadPtaAccessibleElementsFail, (state, { payload }) => ({
    ...state,
    failedForms: [...state.failedForms, payload.formName],
  })),
  on(LoadPtaAccessibleElementsSuccess, (state, { payload: { formName, accessibleElements } }) => ({
    ...state,
    accessibleElements: { ...state.accessibleElements, [formName]: accessibleElements },
  })),
  on(ResetPtaUserContext, () => initialState),
);

export const selectPtaUserContext = createSelector(selectPtaState, ({ userContext }) => userContext);
/**
 * Null until the user has loaded, and again after a reset.
 */
export const selectPtaUser = createSelector(selectPtaUserContext, ({ user }) => user);
/** The `empName` of the signed-in employee. */
export const selectPtaUserName = createSelector(selectPtaUser, user => user?.employee.name);
export const selectPtaUserLocale = createSelector(selectPtaUserContext, ({ userLocale }) => userLocale);
/**
 * Undefined until the locale is known; unlike `selectPtaTime12h`, it has no default, so callers
 * must handle that.
 */
export const selectPtaFirstDayOfTheWeekName = createSelector(
  selectPtaUserLocale,
  locale => locale?.firstDayOfTheWeekName,
);
/** True until the locale is known. */
export const selectPtaTime12h = createSelector(selectPtaUserLocale, locale => locale?.time12h ?? true);
export const selectPtaFailedForms = createSelector(selectPtaUserContext, ({ failedForms }) => failedForms);
export const selectPtaAccessibleElements = createSelector(selectPtaUserContext, context => context.accessibleElements);
