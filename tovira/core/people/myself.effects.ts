/*
 * Keeps the signed-in employee and their companies loaded from sign-in to sign-out. Sign-in, a
 * restored connection, a visit to the home page and a timed retry all lead to the same load
 * effect. Its success requests the companies, and those that fail for a passing reason are retried
 * one by one. Signing out ends the waiting retries and clears the data.
 */
import { Injectable, inject } from '@angular/core';
import { AuthActions, isLoggedIn$, pageWindow } from '@frame/contracts';
import { isTemporaryFailure, timeToRetry } from '@frame/http';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import {
  catchError,
  distinctUntilChanged,
  exhaustMap,
  filter,
  forkJoin,
  groupBy,
  map,
  mergeMap,
  of,
  switchMap,
  takeUntil,
  throwIfEmpty,
  withLatestFrom,
} from 'rxjs';
import { AppSetOffline, AppVisitToHomePageSuccess } from '../state/app.actions';
import { MYSELF, makeUniqueId, type EmployeeId } from './employee-id';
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
  private readonly loadEachOn = injectLoadOn(run => mergeMap(run));
  private readonly loadOn = injectLoadOn();
  private readonly page = inject(pageWindow);

  /**
   * A repeated true starts nothing; a false in between does: true, true, false, true gives two
   * loads.
   */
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

  /**
   * `failures` is the index `switchMap` counts from 0, so the first failure passes 0 and the
   * second 1. A new failure replaces a wait still running.
   */
  readonly retry$ = createEffect(() =>
    this.actions.pipe(
      ofType(People.LoadMyselfFail),
      switchMap((_, failures) => {
        // Another trigger may have loaded the employee during the wait, or the user may have
        // signed out; either way the planned request is dropped.
        const isSettled$ = this.actions.pipe(ofType(People.LoadMyselfSuccess, AuthActions.Logout));
        return timeToRetry(this.page, failures).pipe(takeUntil(isSettled$));
      }),
      map(() => People.LoadMyself()),
    ),
  );

  /**
   * Several triggers can fire close together. `exhaustMap` ignores those that come while a load is
   * running.
   */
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

  /**
   * `forkJoin` would fail as a whole with its first error, so each part goes through
   * `loadCompany`, which turns an error into a value.
   */
  readonly loadCompanies$ = this.loadOn(
    People.LoadCompanies,
    ({ payload }) => forkJoin(payload.coids.map(coid => this.loadCompany(makeUniqueId(MYSELF, coid)))),
    answers => {
      // With three companies and one refused, this gives a success with two and one
      // `LoadCompanyFail`. If all three are refused, it gives `LoadCompaniesFail` with the first
      // error and three `LoadCompanyFail`, which `retryCompany$` picks up.
      const companies = answers.flatMap(answer => ('company' in answer ? answer.company : []));
      const failures = answers.filter(answer => 'error' in answer);
      return [
        companies.length || !failures.length
          ? People.LoadCompaniesSuccess(companies)
          : People.LoadCompaniesFail(failures[0].error),
        ...failures.map(People.LoadCompanyFail),
      ];
    },
    People.LoadCompaniesFail,
  );

  readonly loadCompany$ = this.loadEachOn(
    People.LoadCompany,
    ({ payload: { id } }) => this.employees.getCompanyForEmployee(id),
    People.LoadCompanySuccess,
    (error, { payload: { id } }) => People.LoadCompanyFail({ id, error }),
  );

  /**
   * Grouping by id gives each company its own `switchMap` and its own count from 0, so a failure
   * of one doesn't cancel the wait of another.
   */
  readonly retryCompany$ = createEffect(() =>
    this.actions.pipe(
      ofType(People.LoadCompanyFail),
      filter(({ payload }) => isTemporaryFailure(payload.error)),
      groupBy(({ payload }) => payload.id),
      mergeMap(
        switchMap(({ payload: { id } }, failures) =>
          timeToRetry(this.page, failures).pipe(
            takeUntil(this.actions.pipe(ofType(AuthActions.Logout))),
            map(() => People.LoadCompany({ id })),
          ),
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

  /** Never fails: the gateway may refuse one company, such as a former one, and the others are needed all the same. */
  private loadCompany(id: EmployeeId) {
    // `loadCompanies$` tells the two outcomes apart by their key, `company` or `error`. The id
    // travels with the error because the retry needs it.
    return this.employees.getCompanyForEmployee(id).pipe(
      map(company => ({ company })),
      catchError((error: unknown) => of({ id, error })),
    );
  }
}
