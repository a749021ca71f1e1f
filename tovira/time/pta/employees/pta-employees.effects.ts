import { Injectable, inject } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Selector } from '@ngrx/store';
import { distinctUntilChanged, exhaustMap, filter, finalize, groupBy, map, mergeMap, takeUntil, tap } from 'rxjs';
import { PtaEmployeesApi } from './pta-employees-api.service';
import * as Employees from './pta-employees.slice';

/** Finds the names of the product's employees, and who they are in the main product. */
@Injectable()
export class PtaEmployeesEffects {
  private readonly store = inject<Store<object>>(Store);
  private readonly actions = inject(Actions);
  private readonly api = inject(PtaEmployeesApi);
  private readonly identities = this.store.selectSignal(Employees.selectPlaEmployeeIds);
  /** The ids that are being requested: employees and their lookups are often asked for at the same time. */
  private readonly askedIds = new Set<number>();
  private readonly logout$ = this.actions.pipe(ofType(AuthActions.Logout));

  readonly getEmpLookup$ = createEffect(() =>
    this.actions.pipe(
      ofType(Employees.LoadPtaEmployeeLookup),
      groupBy(({ payload }) => payload.empName),
      // An employee's picture and name both request the same lookup.
      mergeMap(
        exhaustMap(({ payload: { empName } }) =>
          this.api.getEmployeeLookup(empName).pipe(
            map(lookups =>
              lookups?.[empName]
                ? Employees.LoadPtaEmployeeLookupSuccess({ empName, employeeLookups: [lookups[empName]] })
                : Employees.LoadPtaEmployeeLookupFail({ empName, error: 'Could not retrieve employee lookup.' }),
            ),
            takeUntil(this.logout$),
          ),
        ),
      ),
    ),
  );

  readonly getEeidsForPtaEmployees$ = createEffect(() => this.askForUnknown(Employees.selectPtaEmployeeIds));

  readonly getEeidsForPtaEmployeeLookups$ = createEffect(() =>
    this.askForUnknown(Employees.selectPtaEmployeeLookupIds),
  );

  readonly getEeids$ = createEffect(() =>
    this.actions.pipe(
      ofType(Employees.LoadPtaEmployeeIds),
      mergeMap(({ payload: { ids } }) =>
        this.api.getEeidCoidForEmpIds(ids).pipe(
          map(response =>
            response
              ? Employees.LoadPtaEmployeeIdsSuccess({ ids, response })
              : Employees.LoadPtaEmployeeIdsFail({ ids, error: 'Could not retrieve eeid/coids.' }),
          ),
          takeUntil(this.logout$),
          finalize(() => ids.forEach(id => this.askedIds.delete(id))),
        ),
      ),
    ),
  );

  readonly onLogout = createEffect(() => this.logout$.pipe(map(() => Employees.ResetPtaEmployees())));

  private askForUnknown(selectIds: Selector<object, number[]>) {
    return this.store.select(selectIds).pipe(
      // Compared by content, or an id that the server doesn't know would be requested again and again.
      distinctUntilChanged((before, now) => before.join() === now.join()),
      map(ids => ids.filter(id => !Object.hasOwn(this.identities(), id) && !this.askedIds.has(id))),
      filter(ids => ids.length > 0),
      tap(ids => ids.forEach(id => this.askedIds.add(id))),
      map(ids => Employees.LoadPtaEmployeeIds({ ids })),
    );
  }
}
