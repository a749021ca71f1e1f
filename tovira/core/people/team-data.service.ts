import { Injectable, inject } from '@angular/core';
import { Store, createSelector } from '@ngrx/store';
import { filter, first, map, of, switchMap, take, tap, type Observable } from 'rxjs';
import { employeeDataFeature, type EmployeeDataState } from './employee-data.slice';
import * as Select from './employee-data.selectors';
import type { EmployeeId } from './employee-id';
import type { EmployeeRecord } from './employee-records';
import type { TeamAssociation } from './employees-api';
import { LoadManagerRelation, TeamLoadMore, TeamRefresh } from './people.actions';

/** The direct reports of the signed-in manager. Empty until somebody calls `refresh`. */
@Injectable({ providedIn: 'root' })
export class TeamDataService {
  private readonly store = inject(Store);

  getTeamMembers(): Observable<EmployeeRecord[]> {
    return this.store.select(Select.selectTeamMembers);
  }

  getTeamMemberCount(): Observable<number> {
    return this.team(({ totalCount }) => totalCount);
  }

  /** Null if the employee isn't on a page that has loaded. */
  getTeamMemberEmployeeId(eeid: string): Observable<EmployeeId | null> {
    return this.store.select(Select.selectTeamMemberId(eeid));
  }

  /** Loads as much of the team as it takes to find the employee. Emits null if they aren't in it, or it doesn't load. */
  findTeamMember(eeid: string): Observable<EmployeeId | null> {
    const known$ = this.getTeamMemberEmployeeId(eeid).pipe(take(1));
    const loaded$ = this.team(team => team).pipe(
      filter(({ loading }) => !loading),
      switchMap(({ next, error }) => known$.pipe(map(id => ({ id, isEnd: !!error || next === null })))),
      tap(({ id, isEnd }) => id || isEnd || queueMicrotask(() => this.loadMore())),
      first(({ id, isEnd }) => !!id || isEnd),
      map(({ id }) => id),
    );
    return known$.pipe(
      switchMap(id => {
        if (id) return of(id);
        this.refresh();
        return loaded$;
      }),
    );
  }

  getTeamMembersAreLoading(): Observable<boolean> {
    return this.team(({ loading }) => loading);
  }

  hasMore(): Observable<boolean> {
    return this.team(({ next }) => next !== null);
  }

  getTeamMemberLoadError(): Observable<unknown> {
    return this.team(({ error }) => error);
  }

  /** How the user manages the person. Null until the person's hub has been opened. @public */
  getTeamAssociationsForEmployee(id: EmployeeId): Observable<TeamAssociation | null> {
    return this.store.select(Select.selectTeamAssociationById(id));
  }

  getTeamAssociationError(id: EmployeeId): Observable<unknown> {
    return this.store.select(Select.selectTeamAssociationErrorById(id));
  }

  loadTeamAssociation(id: EmployeeId): void {
    this.store.dispatch(LoadManagerRelation({ id }));
  }

  loadMore(): void {
    this.store.dispatch(TeamLoadMore());
  }

  refresh(noCache = false): void {
    this.store.dispatch(TeamRefresh({ noCache }));
  }

  private team<Value>(read: (team: EmployeeDataState['team']) => Value): Observable<Value> {
    return this.store.select(createSelector(employeeDataFeature.selectTeam, read));
  }
}
