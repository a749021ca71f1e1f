import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, NgModule, inject } from '@angular/core';
import { LinkError, ServerError } from '@apollo/client/errors';
import { GraphQlClient, GraphQlClientError } from '@frame/graphql';
import { catchError, map, pipe, throwError, type OperatorFunction } from 'rxjs';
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

interface Answer<Data> {
  data?: Data | null;
  error?: unknown;
}

/** Apollo's link drops the HTTP failure, by which a form tells a lost answer from a refusal. */
function httpFailureOf(error: unknown): unknown {
  if (ServerError.is(error)) return new HttpErrorResponse({ status: error.statusCode });
  const isUnsent = error instanceof GraphQlClientError;
  return LinkError.is(error) && !isUnsent ? new HttpErrorResponse({ status: 0 }) : error;
}

/** The data of an answer to `query` or `mutate`. An answer without any is a failure. */
export const dataOf = <Data>(): OperatorFunction<Answer<Data>, Data> =>
  pipe(
    map(({ data, error }) => {
      if (!data) throw error ?? new Error('The performance gateway answered without data.');
      return data;
    }),
    catchError(error => throwError(() => httpFailureOf(error))),
  );
