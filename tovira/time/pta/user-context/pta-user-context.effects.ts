import { Injectable, inject } from '@angular/core';
import { AuthActions, LoggerService } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { catchError, exhaustMap, filter, map, mergeMap, of, takeUntil } from 'rxjs';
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
  private readonly logger = inject(LoggerService);
  private readonly context = inject(Store).selectSignal(Context.selectPtaUserContext);
  private readonly pageEntered$ = this.actions.pipe(ofType<Action>(...Object.keys(ptaPagesToAccessibleElementForms)));
  private readonly signedOut$ = this.actions.pipe(ofType(AuthActions.Logout));

  readonly loadUserContextOnPtaPages$ = createEffect(() =>
    this.pageEntered$.pipe(
      filter(() => !this.context().user || !this.context().userLocale),
      map(() => Context.LoadPtaUserContext()),
    ),
  );

  readonly loadUserContext$ = createEffect(() =>
    this.actions.pipe(
      ofType(Context.LoadPtaUserContext),
      mergeMap(() => [Context.LoadPtaUser(), Context.LoadPtaUserLocale()]),
    ),
  );

  readonly loadUser$ = createEffect(() =>
    this.actions.pipe(
      ofType(Context.LoadPtaUser),
      exhaustMap(() =>
        this.api.getCurrentUser(true).pipe(
          map(user => Context.LoadPtaUserSuccess({ user })),
          catchError((err: unknown) => {
            this.logger.info('PtaUserContextEffects: Error loading User', { error: err });
            return of(Context.LoadPtaUserFail({ err }));
          }),
          takeUntil(this.signedOut$),
        ),
      ),
    ),
  );

  readonly loadUserLocale$ = createEffect(() =>
    this.actions.pipe(
      ofType(Context.LoadPtaUserLocale),
      exhaustMap(() =>
        this.api.getUserLocale().pipe(
          map(userLocale => Context.LoadPtaUserLocaleSuccess({ userLocale })),
          catchError((err: unknown) => {
            this.logger.info('PtaUserContextEffects: Error loading User Locale', { error: err });
            return of(Context.LoadPtaUserLocaleFail({ err }));
          }),
          takeUntil(this.signedOut$),
        ),
      ),
    ),
  );

  /** Without its user no page of the product can work. The next page that is entered asks again. */
  readonly userMissing$ = createEffect(() =>
    this.actions.pipe(
      ofType(Context.LoadPtaUserFail),
      filter(() => !this.context().user),
      map(() => PtaErrorDetected()),
    ),
  );

  readonly userFound$ = createEffect(() =>
    this.actions.pipe(
      ofType(Context.LoadPtaUserSuccess),
      map(() => ResetPta()),
    ),
  );

  readonly initLoadAccessibleElements$ = createEffect(() =>
    this.pageEntered$.pipe(
      map(({ type }) => ptaPagesToAccessibleElementForms[type]),
      filter(formName => !this.context().accessibleElements[formName]),
      map(formName => Context.LoadPtaAccessibleElements({ formName })),
    ),
  );

  readonly loadAccessibleElements$ = createEffect(() =>
    this.actions.pipe(
      ofType(Context.LoadPtaAccessibleElements),
      mergeMap(({ payload: { formName } }) =>
        this.api.getAccessibleElementsForSingleForm(formName).pipe(
          map(({ mapOfAccessibleFormElements }) =>
            Context.LoadPtaAccessibleElementsSuccess({
              formName,
              accessibleElements: mapOfAccessibleFormElements[formName],
            }),
          ),
          catchError((error: unknown) => {
            this.logger.info('PtaUserContextEffects: Error loading Accessible Elements', { error });
            return of(Context.LoadPtaAccessibleElementsFail({ formName, error }));
          }),
          takeUntil(this.signedOut$),
        ),
      ),
    ),
  );

  /** Such a page lacks its buttons. The clock says so in their place. */
  readonly tellMissingElements$ = createEffect(() =>
    this.actions.pipe(
      ofType(Context.LoadPtaAccessibleElementsFail),
      filter(({ payload }) => payload.formName !== PtaFormName.HOME_CLOCKS),
      map(() => dangerToast()),
    ),
  );

  readonly logout$ = createEffect(() => this.signedOut$.pipe(map(() => Context.ResetPtaUserContext())));
}
