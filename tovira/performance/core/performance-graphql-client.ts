import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, NgModule, inject } from '@angular/core';
import { CombinedGraphQLErrors, LinkError, ServerError } from '@apollo/client/errors';
import { GraphQlClient, isUsable } from '@frame/graphql';
import { LostChange } from '@frame/http/explained-error';
import { isNotSent } from '@frame/http/not-sent';
import { catchError, map, pipe, throwError, type OperatorFunction } from 'rxjs';
import { PerformanceGraphQlMiddlewareService } from './performance-graphql-middleware.service';

/** The client of the performance gateway. There is one for the app, so that a refetch by name reaches every page. */
@Injectable({ providedIn: 'root' })
export class PerformanceGraphQlClient extends GraphQlClient {
  constructor() {
    // It no longer knows some people who have left. Their errors must not hide everybody else's records.
    super(inject(PerformanceGraphQlMiddlewareService).middlewares, 'all');
  }
}

/** Has no providers: a second client wouldn't see the changes that the first one makes. */
@NgModule()
export class PerformanceGraphQlModule {}

interface Answer<Data> {
  data?: Data | null;
  error?: unknown;
}

const STATUS_OF_CODE: Record<string, number> = { FORBIDDEN: 403, NOT_FOUND: 404 };

/**
 * Creates the `HttpErrorResponse` that Apollo's link has dropped. Pages need its status to say that there is no such
 * record, or no permission to view it.
 */
export function httpFailureOf(error: unknown): unknown {
  if (CombinedGraphQLErrors.is(error)) {
    const status = error.errors.map(({ extensions }) => STATUS_OF_CODE[String(extensions?.['code'])]).find(Boolean);
    return status ? new HttpErrorResponse({ status, error: { errors: error.errors } }) : error;
  }
  if (ServerError.is(error)) {
    return new HttpErrorResponse({ status: error.statusCode, error: error.bodyText });
  }
  const isExplained = isNotSent(error) || error instanceof LostChange;
  return LinkError.is(error) && !isExplained ? new HttpErrorResponse({ status: 0 }) : error;
}

/** The data of a response to `query` or `mutate`. A response without what was asked for is an error. */
export const dataOf = <Data>(): OperatorFunction<Answer<Data>, Data> =>
  pipe(
    map(({ data, error }) => {
      if (!data || (error && !isUsable(data)))
        throw error ?? new Error('The performance gateway answered without data.');
      return data;
    }),
    catchError(error => throwError(() => httpFailureOf(error))),
  );
