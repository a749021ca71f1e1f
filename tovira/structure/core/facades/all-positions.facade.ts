import { Injectable, inject } from '@angular/core';
import { Store, createSelector } from '@ngrx/store';
import { filter, type Observable } from 'rxjs';
import type { PositionQuery, PositionRow, PositionsPage } from '../positions-api';
import { AllPositionsActions, allPositionsFeature, listLoad } from '../store/position-lists.slice';

/** The positions of a whole structure. */
@Injectable({ providedIn: 'root' })
export class AllPositionsFacade {
  private readonly store = inject(Store);

  getAllPositionsData$(
    structureId: string,
    query: PositionQuery,
    isDated: boolean,
    isLocalised: boolean,
  ): Observable<PositionsPage> {
    this.handleAllSearchablePositions({ ...query, structureId }, isDated, isLocalised);
    return this.store
      .select(
        createSelector(
          allPositionsFeature['selectAll-positionsState'],
          ({ queryInfo, allPositionsData }) => queryInfo?.structureId === structureId && allPositionsData,
        ),
      )
      .pipe(filter(Boolean));
  }

  handleAllSearchablePositions(query: PositionQuery, isDated: boolean, isLocalised: boolean): void {
    this.store.dispatch(AllPositionsActions.loadAllPositionsData(listLoad(query, isDated, isLocalised)));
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

  loadChildPositions(query: PositionQuery, parentPosition: PositionRow): void {
    this.store.dispatch(AllPositionsActions.loadChildPositionsData({ queryInfo: { ...query }, parentPosition }));
  }

  resetChildPositions(row: PositionRow): void {
    this.store.dispatch(AllPositionsActions.resettingChildPositionsStoreState({ payload: row }));
  }

  resetAllPositions(): void {
    this.store.dispatch(AllPositionsActions.resettingAllPositionsStoreState());
  }
}
