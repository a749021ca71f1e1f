/** Paths and records of emergency contacts. Plain data: the stand-in gateway imports this file. */
import type { Code } from '@tovira/core/people/employees-api';

/** ":version" is "v1" or "v2". Writes go through the workflow; DELETE exists only in version 1. */
export const ContactPath = {
  list: '/api/:version/employees/:eeid/contacts',
  create: '/api/:version/employees/:eeid/emergency-contacts',
  one: '/api/:version/employees/:eeid/emergency-contacts/:contactId',
  formData: '/api/v1/employees/emergency-contacts/form-data',
} as const;

export enum PhoneType {
  HOME = 'H',
  WORK = 'W',
  OTHER = 'O',
}

export interface ContactPhone {
  number: string;
  country: { code: string };
}

interface ContactFields {
  contactId?: string | number;
  firstName: string;
  middleName?: string;
  lastName: string;
  suffix?: string;
  relationship: string;
  gender?: string;
  /** A `PhoneType`. */
  phonePreference: string;
  /** Only in answers, if at all, as is `cellPhoneDescription`. */
  relationshipDescription?: string;
  cellPhoneDescription?: string;
}

export interface EmergencyContact extends ContactFields {
  homePhone?: ContactPhone | null;
  workPhone?: (ContactPhone & { extension?: string }) | null;
  cellPhone?: (ContactPhone & { type?: { code: string } }) | null;
}

/** All of its numbers are US numbers. */
export interface EmergencyContactV1 extends ContactFields {
  homePhone?: string;
  workPhone?: string;
  workExtension?: string;
  cellPhone?: string;
  cellPhoneType?: string;
}

export type EmergencyContactFormData = Record<
  'suffixes' | 'relationships' | 'genders' | 'phonePreferences' | 'phoneTypes',
  Code[]
>;

// Fields that only the server knows stay as they are.

export const mapV2EmergencyContactToV1 = ({
  homePhone,
  workPhone,
  cellPhone,
  ...fields
}: EmergencyContact): EmergencyContactV1 => ({
  ...fields,
  homePhone: homePhone?.number ?? '',
  workPhone: workPhone?.number ?? '',
  workExtension: workPhone?.extension ?? '',
  cellPhone: cellPhone?.number ?? '',
  cellPhoneType: cellPhone?.type?.code ?? '',
});

export function mapV1EmergencyContactToV2({
  homePhone,
  workPhone,
  workExtension: extension,
  cellPhone,
  cellPhoneType,
  ...fields
}: EmergencyContactV1): EmergencyContact {
  const country = { code: 'USA' };
  return {
    ...fields,
    homePhone: homePhone ? { number: homePhone, country } : null,
    workPhone: workPhone ? { number: workPhone, country, extension } : null,
    cellPhone: cellPhone ? { number: cellPhone, country, type: { code: cellPhoneType ?? '' } } : null,
  };
}
