// What all of the performance gateway's features share. Plain data: the stand-in server reads it too.

export const PerformanceFeature = {
  NU_PERFORMANCE_CHECK_IN: 'NU_PERFORMANCE_CHECK_IN',
  NU_PERFORMANCE_FEEDBACK: 'NU_PERFORMANCE_FEEDBACK',
} as const;
export type PerformanceFeature = keyof typeof PerformanceFeature;

/** Either read, or write and read. */
export type PerformancePermission = 'RD' | 'WR';

export interface PermissionFilter {
  feature: PerformanceFeature;
  permission: PerformancePermission;
}

export const CHECK_IN_PERMISSION: PermissionFilter = { feature: 'NU_PERFORMANCE_CHECK_IN', permission: 'WR' };
export const FEEDBACK_PERMISSION: PermissionFilter = { feature: 'NU_PERFORMANCE_FEEDBACK', permission: 'WR' };

interface PerformanceUserName {
  firstName?: string | null;
  lastName?: string | null;
  preferredName?: string | null;
}

export interface PerformanceUser {
  /** The performance product's own id of the person. */
  id: string;
  name?: PerformanceUserName | null;
  customFields?: { ORVENTA_DIRECTORY_FIELD?: { email?: string | null; job_title?: string | null } | null } | null;
}

export interface CurrentPerformanceUser extends PerformanceUser {
  businessId: string;
}

/** A person in the lists of meetings and action items. */
export interface ListedPerson {
  uuid: string;
  name?: string | null;
  first_name?: string | null;
  last_name?: string | null;
  preferred_name?: string | null;
  email?: string | null;
  job_title?: string | null;
}

export interface PageInfo {
  /** From 0. */
  number: number;
  size: number;
  totalElements: number;
  totalPages: number;
}
