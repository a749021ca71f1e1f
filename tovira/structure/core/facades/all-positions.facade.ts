import { Injectable, inject } from '@angular/core';
import { Store, createSelector } from '@ngrx/store';
import { filter, type Observable } from 'rxjs';
import type { PositionQuery, PositionRow, PositionsPage } from '../positions-api';
import { AllPositionsActions, allPositionsFeature } from '../store/position-lists.slice';

/** The positions of a whole structure, or of one of its nodes if the query names it. */
@Injectable({ providedIn: 'root' })
export class AllPositionsFacade {
  private readonly store = inject(Store);

  getAllPositionsData$(
    structureId: string,
    query: PositionQuery,
    isDated: boolean,
    isLocalised: boolean,
  ): Observable<PositionsPage> {
    const wanted = { ...query, structureId };
    this.handleAllSearchablePositions(wanted, isDated, isLocalised);
    return this.positionsOf(wanted);
  }

  handleAllSearchablePositions(query: PositionQuery, isDated: boolean, isLocalised: boolean): void {
    this.store.dispatch(
      AllPositionsActions.loadAllPositionsData({
        // A copy, because the reducers recognise the response to the last load by the identity of its query.
        queryInfo: { ...query },
        canEnableEffectiveDatingFeature: isDated,
        canEnableLocalizationFeature: isLocalised,
      }),
    );
  }

  getAllPositionsDataLoading$(): Observable<boolean> {
    return this.store.select(allPositionsFeature.selectAllPositionsDataLoading);
  }

  getPositionsErrors$(): Observable<boolean> {
    return this.store.select(createSelector(allPositionsFeature.selectAllPositionsDataError, error => !!error));
  }

  /** Unlike the error above, false if only the versions of a row couldn't be loaded. */
  lacksPositions$(): Observable<boolean> {
    return this.store.select(
      createSelector(
        allPositionsFeature['selectAll-positionsState'],
        ({ allPositionsData, allPositionsDataError }) => !!allPositionsDataError && !allPositionsData,
      ),
    );
  }

  /** Loads the row's versions into its `children`. */
  loadChildPositions(query: PositionQuery, parentPosition: PositionRow): Observable<PositionsPage> {
    this.store.dispatch(AllPositionsActions.loadChildPositionsData({ queryInfo: { ...query }, parentPosition }));
    return this.positionsOf(query);
  }

  resetChildPositions(row: PositionRow): void {
    this.store.dispatch(AllPositionsActions.resettingChildPositionsStoreState({ payload: row }));
  }

  resetAllPositions(): void {
    this.store.dispatch(AllPositionsActions.resettingAllPositionsStoreState());
  }

  private positionsOf({ structureId, structureNodeId }: PositionQuery): Observable<PositionsPage> {
    return this.store
      .select(
        createSelector(
          allPositionsFeature['selectAll-positionsState'],
          ({ queryInfo, allPositionsData }) =>
            queryInfo?.structureId === structureId && queryInfo.structureNodeId === structureNodeId && allPositionsData,
        ),
      )
      .pipe(filter(Boolean));
  }
}
