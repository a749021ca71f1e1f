import { gql } from 'apollo-angular';
import { argumentsOf, namesOf, variablesOf } from '../core/input-types';
import { PAGE_INFO } from '../core/performance.documents';
import {
  CHECKIN_TOPIC_TYPES,
  CHECKIN_VALUE_TYPES,
  type Checkin,
  type CheckinInput,
  type CheckinList,
  type CheckinLock,
  type CheckinSaveResult,
  type CheckinValues,
  type CheckinsViewType,
} from './checkins-api';

const VALUE_VARIABLES = variablesOf(CHECKIN_VALUE_TYPES);
const VALUE_ARGUMENTS = argumentsOf(CHECKIN_VALUE_TYPES);

const VALUES: Record<keyof CheckinValues, string> = {
  title: 'title',
  participants: 'participants',
  schedule: 'schedule { startAt endAt }',
  topics: `topics { ${namesOf(CHECKIN_TOPIC_TYPES)} }`,
};

const CHECK_IN = `
  applicationId businessId createdAt createdBy id ${Object.values(VALUES).join(' ')} updatedAt updatedBy
`;

const CHECK_IN_PAGE = `
  _embedded {
    checkInList { ${CHECK_IN} erasure { type category } templateId }
    people { first_name last_name name preferred_name uuid }
    activeCheckinLocks
  }
  page { ${PAGE_INFO} }
`;

export interface CheckinsVariables {
  participant?: string;
  page?: number;
  size?: number;
  sort?: string;
}

export const checkIns = gql<{ checkIns?: CheckinList | null }, CheckinsVariables>`
  query checkIns($participant: String, $page: Int, $size: Int, $sort: String) {
    checkIns(participant: $participant, page: $page, size: $size, sort: $sort) {
      ${CHECK_IN_PAGE}
    }
  }
`;

/** A page of people, with the latest meeting with each. */
export const myCheckIns = gql<
  { myCheckIns?: CheckinList | null },
  { view: CheckinsViewType; page: number; size: number }
>`
  query myCheckIns($view: CheckInView!, $page: Int, $size: Int) {
    myCheckIns(view: $view, page: $page, size: $size) {
      ${CHECK_IN_PAGE}
    }
  }
`;

export const checkIn = gql<{ checkIn: Checkin }, { id: string }>`
  query checkIn($id: String!) {
    checkIn(id: $id) {
      ${CHECK_IN}
      views {
        hasViewedLatest
        viewedAt
        viewer
      }
    }
  }
`;

export const createCheckInV2 = gql<{ createCheckInV2: CheckinSaveResult }, CheckinInput>`
  mutation createCheckInV2(${VALUE_VARIABLES}, $templateId: String) {
    createCheckInV2(${VALUE_ARGUMENTS}, templateId: $templateId) {
      id
      lockUntil
      createdAt
      updatedAt
      available
    }
  }
`;

export const updateCheckInV2 = gql<{ updateCheckInV2: CheckinSaveResult }, CheckinInput>`
  mutation updateCheckInV2($id: String!, ${VALUE_VARIABLES}, $updatedAtOrBefore: String!) {
    updateCheckInV2(id: $id, ${VALUE_ARGUMENTS}, updatedAtOrBefore: $updatedAtOrBefore) {
      id
      available
      lockUntil
      createdAt
      updatedAt
    }
  }
`;

export const deleteCheckIn = gql<{ deleteCheckIn: { id: string } }, { id: string }>`
  mutation deleteCheckIn($id: String!) {
    deleteCheckIn(id: $id) {
      id
    }
  }
`;

export const getCheckinLock = gql<{ getCheckinLock?: CheckinLock | null }, { checkinId: string }>`
  query getCheckinLock($checkinId: String!) {
    getCheckinLock(checkinId: $checkinId) {
      available
      lockUntil
    }
  }
`;

export const updateCheckinLock = gql<{ updateCheckinLock: CheckinLock }, { checkinId: string }>`
  mutation updateCheckinLock($checkinId: String!) {
    updateCheckinLock(checkinId: $checkinId) {
      id
      available
      lockUntil
    }
  }
`;

export const deleteCheckinLock = gql<{ deleteCheckinLock?: { id: string } | null }, { checkinId: string }>`
  mutation deleteCheckinLock($checkinId: String!) {
    deleteCheckinLock(checkinId: $checkinId) {
      id
    }
  }
`;
