/*
 * Turns the entry of a page into requests for whatever the context still lacks, and reports each
 * outcome as an action that the slice stores. Effects see an action after the reducers have run,
 * so the `context` signal already holds the outcome when a filter reads it. Temporary failures are
 * counted and lead to another load after a wait; a success, a lasting failure or a reset sets the
 * user's count to 0 and drops a wait in progress. A user who can't be loaded puts the product into
 * its error state, and one who is found ends it.
 */
import { Injectable, inject } from '@angular/core';
import { AuthActions, pageWindow } from '@frame/contracts';
import { isTemporaryFailure } from '@frame/http/retry-strategy';
import { timeToRetry } from '@frame/http/time-to-retry';
import { injectLoadOn } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import {
  EMPTY,
  exhaustMap,
  filter,
  groupBy,
  ignoreElements,
  map,
  mergeMap,
  scan,
  startWith,
  switchMap,
  take,
} from 'rxjs';
import { dangerToast } from '../../pages/notices';
import { PtaErrorDetected, ResetPta } from '../error/pta-error.slice';
import { PtaFormName } from '../pta-api';
import { ptaPagesToAccessibleElementForms } from './pta-page-entered.actions';
import { PtaUserApi } from './pta-user-api.service';
import * as Context from './pta-user-context.slice';

/** Loads what every page of the product needs: the user, the locale and the permissions of the page's form. */
@Injectable()
export class PtaUserContextEffects {
  private readonly actions = inject(Actions);
  private readonly api = inject(PtaUserApi);
  private readonly page = inject(pageWindow);
  /**
   * For permissions: loads of different forms run side by side. With `exhaustMap`, entering a
   * schedule page while the timesheet's permissions are loading would lose the schedule's request.
   */
  private readonly loadEachOn = injectLoadOn(run => mergeMap(run));
  /**
   * For the user and the locale: a trigger is ignored while its request is still running. Two
   * pages entered in quick succession both find no user and both ask for one, but only one request
   * is sent.
   */
  private readonly loadOnceOn = injectLoadOn(run => exhaustMap(run));
  private readonly context = inject(Store).selectSignal(Context.selectPtaUserContext);
  /**
   * Listens to the keys of the table, so a page added there is picked up here without a change.
   */
  private readonly pageEntered$ = this.actions.pipe(ofType<Action>(...Object.keys(ptaPagesToAccessibleElementForms)));

  /**
   * If either the user or the locale is missing, both are loaded again. Once both are there,
   * entering a page requests neither.
   */
  readonly loadUserContextOnPtaPages$ = createEffect(() =>
    this.pageEntered$.pipe(
      filter(() => !this.context().user || !this.context().userLocale),
      map(() => Context.LoadPtaUserContext()),
    ),
  );

  /**
   * Split in two so that the user and the locale succeed or fail independently of each other.
   */
  readonly loadUserContext$ = createEffect(() =>
    this.actions.pipe(
      ofType(Context.LoadPtaUserContext),
      mergeMap(() => [Context.LoadPtaUser(), Context.LoadPtaUserLocale()]),
    ),
  );

  /**
   * Passes true to go past the gateway's cache, so a repeated load gets a fresh answer.
   */
  readonly loadUser$ = this.loadOnceOn(
    Context.LoadPtaUser,
    () => this.api.getCurrentUser(true),
    user => Context.LoadPtaUserSuccess({ user }),
    err => Context.LoadPtaUserFail({ err }),
    'PtaUserContextEffects: Error loading User',
  );

  readonly loadUserLocale$ = this.loadOnceOn(
    Context.LoadPtaUserLocale,
    () => this.api.getUserLocale(),
    userLocale => Context.LoadPtaUserLocaleSuccess({ userLocale }),
    err => Context.LoadPtaUserLocaleFail({ err }),
    'PtaUserContextEffects: Error loading User Locale',
  );

  /** No page of the product works without the user. The next page that is opened loads them again. */
  readonly userMissing$ = createEffect(() =>
    this.actions.pipe(
      ofType(Context.LoadPtaUserFail),
      filter(() => !this.context().user),
      map(() => PtaErrorDetected()),
    ),
  );

  /** After a temporary failure, such as without a network, but not if the product refuses the user. */
  readonly retryUser$ = createEffect(() =>
    this.actions.pipe(
      ofType(Context.LoadPtaUserFail, Context.LoadPtaUserSuccess, Context.ResetPtaUserContext),
      scan(
        (failures, action) =>
          action.type === Context.LoadPtaUserFail.type && isTemporaryFailure(action.payload.err) ? failures + 1 : 0,
        0,
      ),
      switchMap(failures => (failures && !this.context().user ? timeToRetry(this.page, failures - 1) : EMPTY)),
      map(() => Context.LoadPtaUserContext()),
    ),
  );

  /**
   * Counterpart of `userMissing$`: takes back the error state once a later attempt has brought the
   * user.
   */
  readonly userFound$ = createEffect(() =>
    this.actions.pipe(
      ofType(Context.LoadPtaUserSuccess),
      map(() => ResetPta()),
    ),
  );

  /**
   * A form whose permissions are already in the state isn't requested again. One that failed, or
   * that the answer didn't contain, has no entry and is therefore requested on the next entry.
   */
  readonly initLoadAccessibleElements$ = createEffect(() =>
    this.pageEntered$.pipe(
      map(({ type }) => ptaPagesToAccessibleElementForms[type]),
      filter(formName => !this.context().accessibleElements[formName]),
      map(formName => Context.LoadPtaAccessibleElements({ formName })),
    ),
  );

  /**
   * The answer is a map by form name, from which only the requested form is kept. If the map lacks
   * it, the success action carries undefined.
   */
  readonly loadAccessibleElements$ = this.loadEachOn(
    Context.LoadPtaAccessibleElements,
    ({ payload: { formName } }) => this.api.getAccessibleElementsForSingleForm(formName),
    ({ mapOfAccessibleFormElements }, { payload: { formName } }) =>
      Context.LoadPtaAccessibleElementsSuccess({
        formName,
        accessibleElements: mapOfAccessibleFormElements[formName],
      }),
    (error, { payload: { formName } }) => Context.LoadPtaAccessibleElementsFail({ formName, error }),
    'PtaUserContextEffects: Error loading Accessible Elements',
  );

  /**
   * The page has no buttons then, and says so once, however often this is tried again. The clock shows a text in their
   * place instead.
   */
  readonly tellMissingElements$ = createEffect(() =>
    this.actions.pipe(
      ofType(Context.LoadPtaAccessibleElementsFail),
      filter(({ payload }) => payload.formName !== PtaFormName.HOME_CLOCKS),
      exhaustMap(() => this.pageEntered$.pipe(take(1), ignoreElements(), startWith(dangerToast()))),
    ),
  );

  /**
   * Each form has its own count and its own wait, because without `groupBy` the outcome of one
   * form would cancel the wait of another. The first temporary failure waits with attempt number
   * 0, the second in a row with 1; a success or a lasting failure starts again from 0. After the
   * wait, the form must still be in `failedForms`: a load started meanwhile by entering a page has
   * removed it, and so has a reset, and then nothing more is sent.
   */
  readonly retryAccessibleElements$ = createEffect(() =>
    this.actions.pipe(
      ofType(Context.LoadPtaAccessibleElementsFail, Context.LoadPtaAccessibleElementsSuccess),
      groupBy(({ payload }) => payload.formName),
      mergeMap(outcomes$ =>
        outcomes$.pipe(
          scan(
            (failures, { payload }) => ('error' in payload && isTemporaryFailure(payload.error) ? failures + 1 : 0),
            0,
          ),
          switchMap(failures => (failures ? timeToRetry(this.page, failures - 1) : EMPTY)),
          map(() => outcomes$.key),
        ),
      ),
      filter(formName => this.context().failedForms.includes(formName)),
      map(formName => Context.LoadPtaAccessibleElements({ formName })),
    ),
  );

  /**
   * The reset empties the context, so the next page entered loads everything afresh. It also makes
   * `retryUser$` drop a waiting attempt, which would otherwise load the user after the logout.
   */
  readonly logout$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.Logout),
      map(() => Context.ResetPtaUserContext()),
    ),
  );
}
