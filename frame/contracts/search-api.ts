/**
 * What the global search asks the mobile gateway.
 * Plain data, shared with the server that answers it: no framework imports in this file.
 */
export const EMPLOYEES_PATH = '/api/v2/employees';
/** Answers the people search instead while the flag `ENABLE_TERMINATION_FILER` is on. */
export const EMPLOYEES_WITH_TERMINATED_PATH = '/api/v2/employees/all';

/** Under `EMPLOYEES_PATH`: GET with the company as `coid` answers the employee's picture. */
export const employeePhotoPath = (eeid: string) => `/${eeid}/photo`;

/** GET "<employees path>/search" with `query`, `page` (from 1) and `limit` answers an `EmployeePage`. */
export interface EmployeePage {
  employees: EmployeeSummary[];
  page: number;
  totalCount: number;
  hasMore: boolean;
}

export interface EmployeeSummary {
  eeid: string;
  coid: string;
  fullName: string;
  firstName: string;
  lastName: string;
  preferredName: string | null;
  jobTitle: string;
  directReports: number;
  /** Null for those without a picture. */
  photoId: string | null;
  /** "A" for active; "T" for terminated. */
  employmentStatus: string;
  terminationInfo: { terminationDate: string } | null;
}

/** GET with `query` answers a list of `ContentHit`. */
export const CONTENT_SEARCH_PATH = '/api/v1/news/search';

export interface ContentHit {
  id: string;
  type: 'CONTENTBOX' | 'ITEM';
  title: string;
}
