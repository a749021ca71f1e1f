import { Injectable, NgZone, inject } from '@angular/core';
import {
  ApolloLink,
  CombinedGraphQLErrors,
  InMemoryCache,
  type ErrorLike,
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
 * A GraphQL client for one gateway. Make one in root for each: a mutation that names queries to fetch again reaches
 * only those of its own client. Read watched queries through `answersOf`.
 */
export abstract class GraphQlClient extends Apollo {
  constructor(middlewares: ApolloLink) {
    const { production } = inject(environment);
    super(inject(NgZone), {
      // Answers carry "__typename"; sent back within a variable, a strict gateway would refuse it.
      link: ApolloLink.from([middlewares, new RemoveTypenameFromVariablesLink(), inject(HttpLink).create({})]),
      cache: new InMemoryCache(),
      devtools: { enabled: !production },
      defaultOptions: { watchQuery: { notifyOnNetworkStatusChange: false } },
    });
    inject(GraphQlStores).add(this.client);
  }
}

/** The client of the company's mobile gateway. */
@Injectable({ providedIn: 'root' })
export class GatewayGraphQlClient extends GraphQlClient {
  constructor() {
    super(inject(GraphQlMiddlewareService).middlewares);
  }
}

export interface GraphQlAnswer<TData> {
  data: TData;
  /** What the gateway could not answer; only for queries with the error policy "all". */
  error?: ErrorLike;
}

/**
 * The answers of a watched query, the first and each change. Without the empty result that stands for "loading", and
 * with failures as failures: the query itself gives them as values.
 */
export function answersOf<TData, TVariables extends OperationVariables>(
  query: QueryRef<TData, TVariables>,
): Observable<GraphQlAnswer<TData>> {
  return query.valueChanges.pipe(
    filter(({ loading }) => !loading),
    map(({ data, error }) => {
      const comesWithData = query.options.errorPolicy === 'all' && CombinedGraphQLErrors.is(error);
      if (error && !comesWithData) throw error;
      return { data: data as TData, ...(error && { error }) };
    }),
  );
}
