/*
 * Turns team and search actions into page requests and their answers into success or failure
 * actions. The reducer stores each answer together with the number of the next page, and the
 * effects read that number back from the store when more is asked for. So paging depends on the
 * reducer having handled the previous answer.
 */
import { Injectable, inject } from '@angular/core';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, concat, exhaustMap, filter, groupBy, mergeMap, of, switchMap, timer, type Observable } from 'rxjs';
import { employeeDataFeature } from './employee-data.slice';
import * as People from './people.actions';
import { PLEmployeeService } from './pl-employee.service';

/** Debounce time of the search, in ms. */
const SEARCH_DEBOUNCE = 200;

/**
 * Loads the first page, then one more each time. Starting over cancels requests for further pages, so that they aren't
 * added to the new list.
 */
function inPages<T>(
  load: (page: number) => Observable<T>,
  more$: Observable<unknown>,
  next: () => number | null | undefined,
): Observable<T> {
  // Reads the page number only when more is requested. Null, meaning the end of the list, makes no
  // request.
  const loadNext = () => {
    const page = next();
    return page ? load(page) : EMPTY;
  };
  // `concat` listens for further requests only once page 1 has completed, so `load` must complete.
  // `exhaustMap` ignores requests while a page is loading, which would otherwise fetch the same
  // page twice.
  return concat(load(1), more$.pipe(exhaustMap(loadNext)));
}

/** Loads the team and search results. */
@Injectable()
export class EmployeeListsEffects {
  private readonly actions = inject(Actions);
  private readonly employees = inject(PLEmployeeService);
  private readonly store = inject(Store);
  private readonly team = this.store.selectSignal(employeeDataFeature.selectTeam);
  private readonly searches = this.store.selectSignal(employeeDataFeature.selectSearches);
  private readonly settle = injectSettle();

  readonly loadTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(People.TeamRefresh),
      switchMap(({ payload: { noCache } }) => {
        const load = (page: number) =>
          this.settle(this.employees.getTeamMembers(page, noCache), People.TeamLoadSuccess, People.TeamLoadFail);
        return inPages(load, this.actions.pipe(ofType(People.TeamLoadMore)), () => this.team().next);
      }),
    ),
  );

  /**
   * Each instance has its own `switchMap`, so a new query cancels only the search of the same
   * instance. An empty query cancels it without starting another.
   */
  readonly search$ = createEffect(() =>
    this.actions.pipe(
      ofType(People.SearchPeople),
      groupBy(({ payload }) => payload.instanceId),
      mergeMap(instance => instance.pipe(switchMap(({ payload }) => (payload.query ? this.search(payload) : EMPTY)))),
    ),
  );

  private search({ instanceId, query }: { instanceId: string; query: string }) {
    // Only the first page waits, as it follows typing; further pages load at once.
    const load = (page: number) =>
      this.settle(
        (page === 1 ? timer(SEARCH_DEBOUNCE) : of(0)).pipe(switchMap(() => this.employees.search({ query, page }))),
        response => People.SearchPeopleSuccess({ instanceId, response }),
        error => People.SearchPeopleFail({ instanceId, error }),
      );
    const more$ = this.actions.pipe(
      ofType(People.SearchPeopleLoadMore),
      filter(({ payload }) => payload.instanceId === instanceId),
    );
    return inPages(load, more$, () => this.searches()[instanceId]?.next);
  }
}
