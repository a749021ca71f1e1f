/** What the app and the gateway agree on about licences and certifications. Plain data, shared with the server. */
import type { Code } from '@tovira/core/people/employees-api';

/** Writes carry a `LicenseChange` through the workflow. */
export const LicensePath = {
  /** GET and POST. */
  list: '/api/v1/employees/:eeid/licenses',
  /** PUT and DELETE. */
  one: '/api/v1/employees/:eeid/licenses/:recordId',
  /** GET answers a list of codes. */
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
