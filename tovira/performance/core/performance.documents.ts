import { gql } from 'apollo-angular';
import type { CurrentPerformanceUser, PerformanceUser, PermissionFilter } from './performance-api';

/** Use this fragment for people, so that the cache never replaces a complete name with a part of it. */
export const performanceUser = gql`
  fragment performanceUser on PerformanceUser {
    id
    name {
      firstName
      lastName
      preferredName
    }
    customFields {
      ORVENTA_DIRECTORY_FIELD {
        email
        job_title
      }
    }
  }
`;

export interface UserByEeidAndCoid {
  userByEeidAndCoid?: PerformanceUser | null;
}

export const userByEeidAndCoid = gql<UserByEeidAndCoid, { eeid: string; coid: string }>`
  query userByEeidAndCoid($eeid: String!, $coid: String!) {
    userByEeidAndCoid(eeid: $eeid, coid: $coid) {
      id
      name {
        firstName
        lastName
        preferredName
      }
    }
  }
`;

export const currentUser = gql<{ currentUser: CurrentPerformanceUser }, Record<string, never>>`
  query currentUser {
    currentUser {
      ...performanceUser
      businessId
    }
  }
  ${performanceUser}
`;

export const performancePersonById = gql<{ performancePersonById?: PerformanceUser | null }, { id: string }>`
  query performancePersonById($id: String!) {
    performancePersonById(id: $id) {
      ...performanceUser
    }
  }
  ${performanceUser}
`;

export const peopleWithPermission = gql<{ peopleWithPermission: string[] }, PermissionFilter & { ids: string[] }>`
  query peopleWithPermission($ids: [String!]!, $feature: PerformanceFeature!, $permission: PerformancePermission!) {
    peopleWithPermission(ids: $ids, feature: $feature, permission: $permission)
  }
`;
