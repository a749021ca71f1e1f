import { Injectable, inject } from '@angular/core';
import { gql } from 'apollo-angular';
import { map, type Observable } from 'rxjs';
import {
  PERFORMANCE_USER,
  PerformanceGraphQlClient,
  dataOf,
  type PerformanceUser,
  type PermissionFilter,
} from '../../core';

const RESULT_COUNT = 50;

const searchPeople = gql<
  { searchPeople: PerformanceUser[] },
  { query: string; size: number } & Partial<PermissionFilter>
>`
  query searchPeople($query: String!, $size: Int!, $feature: PerformanceFeature, $permission: PerformancePermission) {
    searchPeople(query: $query, size: $size, feature: $feature, permission: $permission) {
      ${PERFORMANCE_USER}
    }
  }
`;

@Injectable({ providedIn: 'root' })
export class PersonSearchService {
  private readonly client = inject(PerformanceGraphQlClient);

  /** With a filter, only the people who have that right. */
  search(query: string, filter?: PermissionFilter | null): Observable<PerformanceUser[]> {
    return this.client
      .query({ query: searchPeople, variables: { query, size: RESULT_COUNT, ...filter }, fetchPolicy: 'no-cache' })
      .pipe(
        dataOf(),
        map(data => data.searchPeople),
      );
  }
}
