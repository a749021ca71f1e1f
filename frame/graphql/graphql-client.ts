import { Injectable, NgZone, inject } from '@angular/core';
import {
  ApolloLink,
  CombinedGraphQLErrors,
  InMemoryCache,
  type ErrorLike,
  type ErrorPolicy,
  type OperationVariables,
} from '@apollo/client';
import { RemoveTypenameFromVariablesLink } from '@apollo/client/link/remove-typename';
import { environment } from '@frame/contracts';
import { Apollo, type QueryRef } from 'apollo-angular';
import { HttpLink } from 'apollo-angular/http';
import { filter, map, type Observable } from 'rxjs';
import { GraphQlMiddlewareService } from './graphql-middleware.service';
import { GraphQlStores } from '@frame/http';

/**
 * A GraphQL client for one gateway. Provide one in root for each gateway, because `refetchQueries` reaches only queries
 * of the same client. Read watched queries through `answersOf`.
 */
export abstract class GraphQlClient extends Apollo {
  constructor(middlewares: ApolloLink, errorPolicy: ErrorPolicy = 'none') {
    const { production } = inject(environment);
    // Apollo would have the default declared for all clients, but it differs.
    const policy = errorPolicy as never;
    super(inject(NgZone), {
      // A strict gateway refuses variables with "__typename", which comes with every response.
      link: ApolloLink.from([middlewares, new RemoveTypenameFromVariablesLink(), inject(HttpLink).create({})]),
      cache: new InMemoryCache(),
      devtools: { enabled: !production },
      defaultOptions: {
        watchQuery: { notifyOnNetworkStatusChange: false, errorPolicy: policy },
        query: { errorPolicy: policy },
      },
    });
    inject(GraphQlStores).add(this.client);
  }
}

/** The GraphQL client of the company's mobile gateway. @public */
@Injectable({ providedIn: 'root' })
export class GatewayGraphQlClient extends GraphQlClient {
  constructor() {
    super(inject(GraphQlMiddlewareService).middlewares);
  }
}

interface GraphQlAnswer<TData> {
  data: TData;
  /** Errors of a partial response. Only for queries with the error policy "all". */
  error?: ErrorLike;
}

/**
 * Whether a response can be used although it has errors: a single field of a record may have failed, but not one of those
 * that were asked for.
 */
export const isUsable = (data: unknown): boolean => !!data && !Object.values(data).includes(null);

/**
 * Emits the results of a watched query, without the empty one that means "loading". Errors are thrown: the query itself
 * emits them as values.
 */
export function answersOf<TData, TVariables extends OperationVariables>(
  query: QueryRef<TData, TVariables>,
): Observable<GraphQlAnswer<TData>> {
  return query.valueChanges.pipe(
    filter(({ loading }) => !loading),
    map(({ data, error }) => {
      const comesWithData = query.options.errorPolicy === 'all' && CombinedGraphQLErrors.is(error) && isUsable(data);
      if (error && !comesWithData) throw error;
      return { data: data as TData, ...(error && { error }) };
    }),
  );
}
