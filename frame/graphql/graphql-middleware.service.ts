/*
 * Builds up the context of a GraphQL operation before it is sent: one link sets the
 * `Authorization` header, the next sets `uri`, and a link in front of both logs failures. The two
 * setters share `firstInTime`, which turns a stream into a promise, so that an operation is held
 * until each value is there.
 */
import { HttpHeaders } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { ApolloLink, CombinedGraphQLErrors } from '@apollo/client';
import { SetContextLink } from '@apollo/client/link/context';
import { ErrorLink } from '@apollo/client/link/error';
import { LoggerService, accessToken$, apiBaseUrl$, environment, tenantId$ } from '@frame/contracts';
import { joinUrl } from '@frame/http';
import { catchError, filter, firstValueFrom, map, switchMap, take, throwError, timeout, type Observable } from 'rxjs';
import { GraphQlClientError } from './graphql-client-error';

/** Adds the gateway's address and the user's token to every GraphQL operation, and waits for both. */
@Injectable({ providedIn: 'root' })
export class GraphQlMiddlewareService {
  private readonly logger = inject(LoggerService);
  private readonly defaultRequestTimeout = inject(environment).defaultRequestTimeout;
  private readonly tenantId$ = inject(tenantId$);
  private readonly accessToken$ = inject(accessToken$);
  private readonly apiBaseUrl$ = inject(apiBaseUrl$);

  readonly handleErrorLink: ApolloLink = new ErrorLink(({ error }) => {
    // Errors inside a GraphQL response aren't logged here. Others are, such as a network failure
    // or the timeout from `firstInTime`.
    if (!CombinedGraphQLErrors.is(error)) this.logger.error(error.message);
  });

  /**
   * The returned `headers` replace those in the context, so the token is added to the existing
   * ones. Without a token the operation waits, instead of sending "Bearer undefined".
   */
  readonly setAuthHeaderLink: ApolloLink = new SetContextLink(({ headers }) =>
    this.firstInTime(
      this.accessToken$.pipe(
        map(token => token?.value),
        filter(Boolean),
        map(token => ({ headers: headerSet(headers).set('Authorization', `Bearer ${token}`) })),
      ),
    ),
  );

  readonly setGatewayUrlLink: ApolloLink = new SetContextLink(() =>
    this.firstInTime(
      this.tenantId$.pipe(
        filter(Boolean),
        take(1),
        switchMap(() => this.apiBaseUrl$),
        filter(Boolean),
        map(apiBaseUrl => ({ uri: joinUrl(apiBaseUrl, 'graphql') })),
      ),
    ),
  );

  /**
   * The error link must come first, because it sees only failures of the links behind it.
   */
  readonly middlewares: ApolloLink = ApolloLink.from([
    this.handleErrorLink,
    this.setAuthHeaderLink,
    this.setGatewayUrlLink,
  ]);

  handleTimeoutError(): Observable<never> {
    return throwError(
      () => new GraphQlClientError('GraphQL client: could not resolve the dependencies of the client from the store.'),
    );
  }

  /**
   * Each call has its own limit, and the links run in turn, so an operation can wait for up to
   * twice `defaultRequestTimeout`. A source that fails ends in the same error as a slow one.
   */
  private firstInTime<T>(source: Observable<T>): Promise<T> {
    return firstValueFrom(
      source.pipe(
        timeout({ first: this.defaultRequestTimeout }),
        catchError(() => this.handleTimeoutError()),
      ),
    );
  }
}

/** Converts the operation's headers for Angular's `HttpClient`. */
function headerSet(headers: unknown): HttpHeaders {
  return headers instanceof HttpHeaders ? headers : new HttpHeaders((headers ?? {}) as Record<string, string>);
}
