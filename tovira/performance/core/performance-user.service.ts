import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { answersOf } from '@frame/graphql';
import { map, type Observable } from 'rxjs';
import type { CurrentPerformanceUser, PerformanceUser } from './performance-api';
import { PerformanceGraphQlClient, dataOf } from './performance-graphql-client';
import { currentUser, performancePersonById, userByEeidAndCoid, type UserByEeidAndCoid } from './performance.documents';

/** People at the performance gateway. They are only kept in the client's cache, which signing out clears. */
@Injectable({ providedIn: 'root' })
export class PerformanceUserService {
  private readonly client = inject(PerformanceGraphQlClient);

  /** Fails with status 404 for a user whom the gateway doesn't know yet, such as a new hire. */
  getCurrentUser(): Observable<CurrentPerformanceUser> {
    return this.client.query({ query: currentUser }).pipe(
      dataOf(),
      map(data => data.currentUser ?? this.notFound('currentUser')),
    );
  }

  getBusinessId(): Observable<string> {
    return this.getCurrentUser().pipe(map(user => user.businessId));
  }

  /** Emits again when the record changes. Without an `id`, the employee has no record at the performance gateway. */
  getUserByEeidAndCoid(eeid: string, coid: string): Observable<UserByEeidAndCoid> {
    return answersOf(
      this.client.watchQuery({ query: userByEeidAndCoid, variables: { eeid, coid }, fetchPolicy: 'network-only' }),
    ).pipe(map(({ data }) => data));
  }

  /** Fails for somebody whom the gateway doesn't know. */
  getPersonById(id: string): Observable<PerformanceUser> {
    return this.client.query({ query: performancePersonById, variables: { id } }).pipe(
      dataOf(),
      map(data => data.performancePersonById ?? this.notFound('performancePersonById', { id })),
    );
  }

  /** Forgets the response: otherwise, somebody who is added later would stay unknown until the app starts again. */
  private notFound(fieldName: string, args?: Record<string, unknown>): never {
    this.client.client.cache.evict({ id: 'ROOT_QUERY', fieldName, args });
    throw new HttpErrorResponse({ status: 404 });
  }
}
