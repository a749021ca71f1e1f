import type { FeatureFlagId } from '@frame/feature-flags';

export enum EmploymentStatusCode {
  ACTIVE = 'A',
  TERMINATED = 'T',
  LEAVE = 'L',
  RELEASED = 'R',
  SUSPENDED = 'S',
  ON_STRIKE = 'O',
}

export enum FullOrPartTimeCode {
  FULL_TIME = 'F',
  PART_TIME = 'P',
}

export enum ContactPriority {
  PRIMARY = 'Primary',
  ALTERNATE = 'Alternate',
}

export enum PersonHubViewMode {
  PROFILE = 'profile',
  MANAGER = 'manager',
}

export { PayTypeCode } from '../../ui/formats/pay-type-code';

/** By product, the flag that lets a manager see team members in it. */
export const TeamProductViewFlags = {
  CORE: 'CORE_TEAM_VIEW',
  TIME: 'VAQ_TEAM_EMPLOYEE_TIMESHEET_VIEW',
  SCHEDULING: 'VAQ_TEAM_EMPLOYEE_SCHEDULE_VIEW',
  TOA: 'VAQ_TEAM_EMPLOYEE_TIME_OFF_VIEW',
  PTM: 'PTM_TEAM_VIEW',
  PTA: 'PTA_TEAM_VIEW',
  TALENT: 'TALENT_TEAM_NEWS_VIEW',
} as const satisfies Record<string, FeatureFlagId>;

/** Users with any of these flags may open their own profile. */
export const MYSELF_PROFILE_FLAGS: readonly FeatureFlagId[] = [
  'CORE_MYSELF_PROFILE_VIEW',
  'CORE_MYSELF_PROFILE_EDIT',
  'CORE_MYSELF_NAME_PRONUNCIATION_PHONETICS_EDIT',
  'CORE_MYSELF_PROFILE_CHILD_EDIT',
  'CORE_MYSELF_PROFILE_CHILD_VIEW',
];
