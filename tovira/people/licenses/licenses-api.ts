/** Paths and records of licences and certifications. Plain data: the stand-in gateway imports this file. */
import type { Code } from '@tovira/core/people/employees-api';

/** Writes carry a `LicenseChange` through the workflow. */
export const LicensePath = {
  /** GET and POST. */
  list: '/api/v1/employees/:eeid/licenses',
  /** PUT and DELETE. */
  one: '/api/v1/employees/:eeid/licenses/:recordId',
  /** GET returns a list of codes. */
  types: '/api/v1/license-types',
} as const;

export interface LicenseChange {
  typeCode: string;
  number: string;
  provider: string;
  dateReceived: string | null;
  /** Its last valid day; null for one that does not expire. */
  dateRenewal: string | null;
}

export interface License extends Omit<LicenseChange, 'typeCode'> {
  recordId: string;
  type: Code;
}
