import { Injectable, inject } from '@angular/core';
import { isNotFound } from '@frame/http/problem-detail';
import { catchError, map, of, switchMap, throwError, type Observable } from 'rxjs';
import type { PermissionFilter } from './performance-api';
import { PerformanceGraphQlClient, dataOf } from './performance-graphql-client';
import { PerformanceUserService } from './performance-user.service';
import { peopleWithPermission } from './performance.documents';

/** Tells who may take part in check-ins or feedback. If the request fails, the stream fails too: that is not a "no". */
@Injectable({ providedIn: 'root' })
export class PerformancePermissionService {
  private readonly client = inject(PerformanceGraphQlClient);
  private readonly userService = inject(PerformanceUserService);

  /** Emits those of the given performance ids that have the permission. */
  getPeopleWithPermission(ids: readonly string[], filter: PermissionFilter): Observable<string[]> {
    if (!ids.length) return of([]);
    return this.client
      .query({ query: peopleWithPermission, variables: { ids: [...ids], ...filter }, fetchPolicy: 'no-cache' })
      .pipe(
        dataOf(),
        map(data => data.peopleWithPermission),
      );
  }

  personHasPermission(id: string, filter: PermissionFilter): Observable<boolean> {
    return this.getPeopleWithPermission([id], filter).pipe(map(ids => ids.includes(id)));
  }

  currentUserHasPermission(filter: PermissionFilter): Observable<boolean> {
    return this.userService.getCurrentUser().pipe(
      switchMap(({ id }) => this.personHasPermission(id, filter)),
      catchError((error: unknown) => (isNotFound(error) ? of(false) : throwError(() => error))),
    );
  }
}
