/*
 * Builds the chain of Apollo links that an operation passes on its way to the performance gateway.
 * The request runs through `middlewares` from first to last and gathers token, tenant and address
 * in its context; the response comes back in reverse order. The links that need a value are made
 * by `linkWaitingFor`, which holds the operation until the value is there. The address is also
 * kept in `url` for the log, so `logLink` must follow the link that sets it.
 */
import { HttpHeaders } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { ApolloLink, CombinedGraphQLErrors } from '@apollo/client';
import { ErrorLink } from '@apollo/client/link/error';
import { print } from '@apollo/client/utilities';
import { LoggerService, accessToken$, environment, tenantId$ } from '@frame/contracts';
import { GraphQlClientError } from '@frame/graphql';
import { joinUrl } from '@frame/http';
import { TenantDataService } from '@session/tenant/tenant-data.service';
import { catchError, filter, first, map, switchMap, tap, throwError, timeout, type Observable } from 'rxjs';

const NAME = 'PerformanceGraphQlMiddlewareService';

/** In a list, GraphQL returns null for each entry that failed, such as a colleague whom the gateway no longer knows. */
const withoutFailedEntries = <Data>(data: Data): Data =>
  JSON.parse(JSON.stringify(data), (_key, value: unknown) =>
    Array.isArray(value) ? value.filter(entry => entry !== null) : value,
  );

/**
 * `setContext` replaces `headers` as a whole, so each link has to start from those that an earlier
 * one has set.
 */
const headersOf = ({ headers }: ApolloLink.OperationContext): HttpHeaders =>
  headers instanceof HttpHeaders ? headers : new HttpHeaders();

/** Gives every operation of the performance gateway its address, the user's token and the company, and logs it. */
@Injectable({ providedIn: 'root' })
export class PerformanceGraphQlMiddlewareService {
  static readonly PERFORMANCE_APPLICATION_ID = 'PERF';

  private readonly logger = inject(LoggerService);
  private readonly defaultRequestTimeout = inject(environment).defaultRequestTimeout;
  /** The endpoint of the latest operation, for the log. */
  private url = '';

  /**
   * The handler returns nothing, so the error still reaches the caller. As the first link, it also
   * sees the failures of the links that wait.
   */
  readonly handleErrorLink: ApolloLink = new ErrorLink(({ error, operation: { operationName, query } }) => {
    if (CombinedGraphQLErrors.is(error)) {
      // Not their messages, which may quote what the user has typed.
      const context = error.errors.map(({ path, extensions }) => ({ operationName, path, code: extensions?.['code'] }));
      this.logger.error(`${NAME}: GraphQL errors`, { context });
    } else
      this.logger.error(`${NAME}: error: ${error.message}`, { error, context: { operationName, query: print(query) } });
  });

  readonly setAuthHeaderLink = this.linkWaitingFor(
    inject(accessToken$).pipe(
      map(token => token?.value),
      filter(Boolean),
    ),
    'Unable to get access token',
    (token, context) => ({ headers: headersOf(context).append('Authorization', `Bearer ${token}`) }),
  );

  /**
   * Only null and undefined are waited out here: an empty ID goes through, unlike an empty token
   * or address.
   */
  readonly setTenantHeaderLink = this.linkWaitingFor(
    inject(tenantId$).pipe(filter(id => id != null)),
    'Unable to get tenant ID',
    (id, context) => ({
      headers: headersOf(context)
        .append('X-Tenant', id)
        .append('X-Application', PerformanceGraphQlMiddlewareService.PERFORMANCE_APPLICATION_ID),
    }),
  );

  readonly setPerformanceGatewayUrlLink = this.linkWaitingFor(
    inject(TenantDataService).getPerformanceGatewayUrl().pipe(filter(Boolean)),
    'Unable to get Performance Gateway URL',
    gateway => ({ uri: (this.url = joinUrl(gateway, 'graphql')) }),
  );

  /**
   * `sentAt` is taken once token, tenant and address are there, so `elapsed` leaves out that wait.
   */
  readonly logLink = new ApolloLink((operation, forward) => {
    const { operationName, query } = operation;
    const sentAt = Date.now();
    this.logger.debug(`${NAME}: request`, { context: { operationName, query: print(query), url: this.url } });
    return forward(operation).pipe(
      tap(() =>
        this.logger.info(`${NAME}: response`, {
          context: { elapsed: Date.now() - sentAt, operationName, url: this.url },
        }),
      ),
    );
  });

  /**
   * The spread keeps `errors` for `handleErrorLink`. Missing data becomes null, because
   * `JSON.parse` would throw on the undefined that `JSON.stringify` returns for it.
   */
  readonly dropFailedEntriesLink = new ApolloLink((operation, forward) =>
    forward(operation).pipe(map(result => ({ ...result, data: withoutFailedEntries(result.data ?? null) }))),
  );

  /**
   * Fields are initialised from top to bottom, so this has to stay below the links.
   */
  readonly middlewares = ApolloLink.from([
    this.handleErrorLink,
    this.setAuthHeaderLink,
    this.setTenantHeaderLink,
    this.setPerformanceGatewayUrlLink,
    this.logLink,
    this.dropFailedEntriesLink,
  ]);

  handleError(message: string): Observable<never> {
    return throwError(() => new GraphQlClientError(message));
  }

  private linkWaitingFor(
    value$: Observable<string>,
    failure: string,
    change: (value: string, context: ApolloLink.OperationContext) => object,
  ): ApolloLink {
    // `first` takes a single value, so a renewed token doesn't send the operation again. A stream
    // that ends without a value fails like one that is too late. `timeout` and `catchError` come
    // before `switchMap` so that they cover the wait alone, not the gateway's answer.
    return new ApolloLink((operation, forward) =>
      value$.pipe(
        first(),
        timeout({ first: this.defaultRequestTimeout }),
        catchError(() => this.handleError(failure)),
        switchMap(value => {
          operation.setContext(change(value, operation.getContext()));
          return forward(operation);
        }),
      ),
    );
  }
}
