import { Injectable, inject } from '@angular/core';
import { AuthActions, isLoggedIn$, pageWindow } from '@frame/contracts';
import { timeToRetry } from '@frame/http';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import {
  distinctUntilChanged,
  exhaustMap,
  filter,
  forkJoin,
  map,
  mergeMap,
  switchMap,
  takeUntil,
  throwIfEmpty,
  withLatestFrom,
} from 'rxjs';
import { AppSetOffline, AppVisitToHomePageSuccess } from '../state/app.actions';
import { MYSELF, makeUniqueId } from './employee-id';
import { MyselfDataService } from './myself-data.service';
import * as People from './people.actions';
import { PLEmployeeService } from './pl-employee.service';

/** Loads the signed-in employee and their companies. */
@Injectable()
export class MyselfEffects {
  private readonly actions = inject(Actions);
  private readonly employees = inject(PLEmployeeService);
  private readonly isLoggedIn$ = inject(isLoggedIn$);
  private readonly myId$ = inject(MyselfDataService).getMyDefaultId();
  private readonly settle = injectSettle();
  private readonly page = inject(pageWindow);

  readonly loadAfterSignIn$ = createEffect(() =>
    this.isLoggedIn$.pipe(
      distinctUntilChanged(),
      filter(Boolean),
      map(() => People.PostLoginLoadMyself()),
    ),
  );

  /** The request at the app's start may have failed: it is sent again when there is a connection, and on the home page. */
  readonly loadIfMissing$ = createEffect(() =>
    this.actions.pipe(
      ofType(AppSetOffline, AppVisitToHomePageSuccess),
      withLatestFrom(this.isLoggedIn$, this.myId$),
      filter(([action, isLoggedIn, myId]) => !('payload' in action && action.payload.isOffline) && isLoggedIn && !myId),
      map(() => People.LoadMyself()),
    ),
  );

  readonly retry$ = createEffect(() =>
    this.actions.pipe(
      ofType(People.LoadMyselfFail),
      switchMap((_, failures) => {
        const isSettled$ = this.actions.pipe(ofType(People.LoadMyselfSuccess, AuthActions.Logout));
        return timeToRetry(this.page, failures).pipe(takeUntil(isSettled$));
      }),
      map(() => People.LoadMyself()),
    ),
  );

  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(People.LoadMyself, People.PostLoginLoadMyself),
      exhaustMap(() =>
        this.settle(
          // The home page greets the user as soon as their name is known.
          this.employees.getEmployeeBeforePhoto(MYSELF).pipe(throwIfEmpty()),
          People.LoadMyselfSuccess,
          People.LoadMyselfFail,
        ),
      ),
    ),
  );

  readonly loadMyCompanies$ = createEffect(() =>
    this.actions.pipe(
      ofType(People.LoadMyselfSuccess),
      map(({ payload }) => People.LoadCompanies({ coids: payload.profile.companies })),
    ),
  );

  readonly loadCompanies$ = createEffect(() =>
    this.actions.pipe(
      ofType(People.LoadCompanies),
      map(({ payload }) => payload.coids.map(coid => this.employees.getCompanyForEmployee(makeUniqueId(MYSELF, coid)))),
      switchMap(requests => this.settle(forkJoin(requests), People.LoadCompaniesSuccess, People.LoadCompaniesFail)),
    ),
  );

  readonly loadCompany$ = createEffect(() =>
    this.actions.pipe(
      ofType(People.LoadCompany),
      mergeMap(({ payload: { id } }) =>
        this.settle(this.employees.getCompanyForEmployee(id), People.LoadCompanySuccess, error =>
          People.LoadCompanyFail({ id, error }),
        ),
      ),
    ),
  );

  readonly clearOnSignOut$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.Logout),
      mergeMap(() => [People.ClearMyselfInfo(), People.PeopleReinitialize()]),
    ),
  );
}
