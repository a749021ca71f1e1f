import { gql } from 'apollo-angular';
import type { CurrentPerformanceUser, PerformanceUser, PermissionFilter } from './performance-api';

// Fields that several queries share are texts, not fragments: those need the names of the gateway's types.

/** Always ask for the whole name, so that the cache never replaces it with a part of it. */
const NAME = 'name { firstName lastName preferredName }';

export const PERFORMANCE_USER = `id ${NAME} customFields { ORVENTA_DIRECTORY_FIELD { email job_title } }`;

export const PAGE_INFO = 'number size totalElements totalPages';

export interface UserByEeidAndCoid {
  userByEeidAndCoid?: PerformanceUser | null;
}

export const userByEeidAndCoid = gql<UserByEeidAndCoid, { eeid: string; coid: string }>`
  query userByEeidAndCoid($eeid: String!, $coid: String!) {
    userByEeidAndCoid(eeid: $eeid, coid: $coid) {
      id
      ${NAME}
    }
  }
`;

export const currentUser = gql<{ currentUser?: CurrentPerformanceUser | null }, Record<string, never>>`
  query currentUser {
    currentUser {
      id
      ${NAME}
      businessId
    }
  }
`;

export const performancePersonById = gql<{ performancePersonById?: PerformanceUser | null }, { id: string }>`
  query performancePersonById($id: String!) {
    performancePersonById(id: $id) {
      ${PERFORMANCE_USER}
    }
  }
`;

export const peopleWithPermission = gql<{ peopleWithPermission: string[] }, PermissionFilter & { ids: string[] }>`
  query peopleWithPermission($ids: [String!]!, $feature: PerformanceFeature!, $permission: PerformancePermission!) {
    peopleWithPermission(ids: $ids, feature: $feature, permission: $permission)
  }
`;
