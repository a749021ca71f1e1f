import { Injectable, inject } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, concat, exhaustMap, filter, groupBy, mergeMap, of, switchMap, timer, type Observable } from 'rxjs';
import { employeeDataFeature } from './employee-data.feature';
import * as People from './people.actions';
import { PLEmployeeService } from './pl-employee.service';
import { injectSettle } from '../state/settle';

/** Milliseconds without a new letter before the gateway is asked. */
const TYPING_REST = 200;

/** The first page, then one further page at a time. Starting anew drops both, so that no page joins the wrong list. */
function inPages<T>(first: Observable<T>, more$: Observable<unknown>, next: () => Observable<T>): Observable<T> {
  return concat(first, more$.pipe(exhaustMap(next)));
}

/** Loads the team and the results of searches. */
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
        return inPages(load(1), this.actions.pipe(ofType(People.TeamLoadMore)), () =>
          this.team().hasMore ? load(this.team().page + 1) : EMPTY,
        );
      }),
    ),
  );

  readonly search$ = createEffect(() =>
    this.actions.pipe(
      ofType(People.SearchPeople),
      groupBy(({ payload }) => payload.instanceId),
      mergeMap(instance => instance.pipe(switchMap(({ payload }) => (payload.query ? this.search(payload) : EMPTY)))),
    ),
  );

  private search({ instanceId, query }: { instanceId: string; query: string }) {
    const load = (page: number, rest$: Observable<unknown> = of(0)) =>
      this.settle(
        rest$.pipe(switchMap(() => this.employees.search({ query, page }))),
        response => People.SearchPeopleSuccess({ instanceId, response }),
        error => People.SearchPeopleFail({ instanceId, error }),
      );
    const more$ = this.actions.pipe(
      ofType(People.SearchPeopleLoadMore),
      filter(({ payload }) => payload.instanceId === instanceId),
    );
    return inPages(load(1, timer(TYPING_REST)), more$, () => {
      const search = this.searches()[instanceId];
      return search?.hasMore ? load(search.page + 1) : EMPTY;
    });
  }
}
