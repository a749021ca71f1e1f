import { Injectable, NgModule, inject } from '@angular/core';
import { GraphQlClient } from '@frame/graphql';
import { map, type OperatorFunction } from 'rxjs';
import { PerformanceGraphQlMiddlewareService } from './performance-graphql-middleware.service';

/** The client of the performance gateway. There is one for the app, so that a refetch by name reaches every page. */
@Injectable({ providedIn: 'root' })
export class PerformanceGraphQlClient extends GraphQlClient {
  constructor() {
    super(inject(PerformanceGraphQlMiddlewareService).middlewares);
  }
}

/** Lists no provider: a second client would not hear of the first one's writes. */
@NgModule()
export class PerformanceGraphQlModule {}

/** The data of an answer to `query` or `mutate`. An answer without any is a failure. */
export const dataOf = <Data>(): OperatorFunction<{ data?: Data | null }, Data> =>
  map(({ data }) => {
    if (!data) throw new Error('The performance gateway answered without data.');
    return data;
  });
