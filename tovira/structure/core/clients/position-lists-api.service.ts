/*
 * Reads positions, their versions and their history from the server, and exports them as a file.
 * Both services turn a query object into path parameters and query values, and leave the request
 * itself to `StructureClient`. Dates of effect are sent just when the caller says that the tenant
 * is dated. Rows of positions get defaults before they are handed on, so that lists can rely on a
 * title and a period.
 */
import { Injectable } from '@angular/core';
import type { QueryValues } from '@frame/http';
import { map, type Observable } from 'rxjs';
import {
  PositionPath,
  type PositionHistory,
  type PositionHistoryQuery,
  type PositionQuery,
  type PositionRecord,
  type PositionsPage,
} from '../positions-api';
import { StructureClient } from './structure-client';

/**
 * Drops empty strings and nothing else: 0 and false are real values, such as an `fte-from` of 0,
 * and stay.
 */
const withoutEmpty = (values: QueryValues): QueryValues =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value !== ''));

/** Positions may have no name in the user's language, and without effective dating no period. */
const withDefaults = <Row extends PositionRecord>(row: Row): Row => ({
  ...row,
  title: row.title || row.positionNumber,
  effectivePeriod: row.effectivePeriod ?? { start: '' },
});

/**
 * Shared by the list and its export, so that both apply the same filters. The sort direction and
 * field are joined into one value without a separator. When `isDated` is false, the spread adds
 * nothing and the two effective dates are left out, even if the query holds some.
 */
const filtersOf = (query: PositionQuery, isDated: boolean) =>
  withoutEmpty({
    'structure-node-id': query.structureNodeId,
    search: query.searchValue,
    sort: query.sortOrder.apiValue + query.sortField,
    status: query.statusFilter,
    'org-level': query.orgLevelFilter,
    'fte-from': query.fteStart,
    'fte-to': query.fteEnd,
    ...(isDated && { 'effective-from': query.fromEffectiveDate, 'effective-to': query.toEffectiveDate }),
  });

@Injectable({ providedIn: 'root' })
export class AllPositionsApiService extends StructureClient {
  /**
   * Page number, page size and `localized` are added here and not in `filtersOf`, because the
   * export doesn't send them.
   */
  getAllPositions(
    query: PositionQuery,
    isDated: boolean,
    isLocalised: boolean,
  ): Observable<PositionsPage<PositionRecord>> {
    return this.getPage<PositionRecord>('AllPositionsApiService.getAllPositions', PositionPath.list, {
      params: { structureId: query.structureId },
      query: {
        ...filtersOf(query, isDated),
        page: query.pageNumber,
        pageSize: query.perPageCount,
        localized: isLocalised,
      },
    }).pipe(map(page => ({ ...page, list: page.list.map(withDefaults) })));
  }

  /**
   * The rows come from the path for versions and get the same defaults as those of the list: one
   * without a title shows its position number.
   */
  getChildPositionsListByParentId(positionId: string): Observable<PositionRecord[]> {
    return this.getList<PositionRecord>(
      'AllPositionsApiService.getChildPositionsListByParentId',
      PositionPath.versions,
      { params: { positionId } },
    ).pipe(map(versions => versions.map(withDefaults)));
  }

  /** A CSV file. */
  downloadAndExportAllPositionsData(query: PositionQuery, isDated: boolean): Observable<Blob> {
    // Sends no page, so the request isn't tied to the page that the list is showing.
    return this.getFile('AllPositionsApiService.downloadAndExportAllPositionsData', PositionPath.download, {
      params: { structureId: query.structureId },
      query: filtersOf(query, isDated),
    });
  }
}

@Injectable({ providedIn: 'root' })
export class PositionHistoryApiService extends StructureClient {
  getPositionYears(positionId: string): Observable<number[]> {
    return this.getList('PositionHistoryApiService.getPositionYears', PositionPath.historyYears, {
      params: { positionId },
    });
  }

  /**
   * Event types travel as one value: ["A", "B"] becomes "A,B". An empty selection joins to an
   * empty string, which `withoutEmpty` removes, so it doesn't filter by event at all.
   */
  getPositionHistoryData(query: PositionHistoryQuery, isDated: boolean): Observable<PositionHistory> {
    return this.getIfAny<PositionHistory>(
      'PositionHistoryApiService.getPositionHistoryData',
      PositionPath.history,
      {},
      {
        params: { positionId: query.positionId },
        query: withoutEmpty({
          year: query.year,
          events: query.changeEventTypes?.join(','),
          from: query.fromDate,
          to: query.toDate,
          ...(isDated && { 'effective-from': query.fromEffectiveDate, 'effective-to': query.toEffectiveDate }),
        }),
      },
    );
  }
}
