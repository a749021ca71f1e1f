/*
 * Requests a position's years and its history through two separate slices, and reports whether the
 * history is loading and whether either request has failed. These flags are plain booleans, so
 * they don't tell which position or query they belong to.
 */
import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import type { PositionHistory, PositionHistoryQuery } from '../positions-api';
import { Requests } from '../store/requests';
import * as slices from '../store/requests.slice';

@Injectable({ providedIn: 'root' })
export class PositionHistoryFacade {
  private readonly requests = inject(Requests);

  getPositionYears$(positionId: string): Observable<number[]> {
    return this.requests.load(slices.positionYears, { positionId });
  }

  getPositionYearsError$(): Observable<boolean> {
    return this.requests.failed$(slices.positionYears);
  }

  getPositionHistory$(query: PositionHistoryQuery, isDated: boolean): Observable<PositionHistory> {
    // The deep copy keeps later changes to the caller's query, nested ones included, out of the
    // request.
    return this.requests.load(slices.positionHistory, {
      queryInfo: structuredClone(query),
      canEnableEffectiveDatingFeature: isDated,
    });
  }

  getPositionHistoryLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.positionHistory);
  }

  getPositionHistoryError$(): Observable<boolean> {
    return this.requests.failed$(slices.positionHistory);
  }
}
