/** Paths and records of an employee's personal data. Plain data: the stand-in gateway imports this file. */
import type { Address, EmailAddress, PhoneNumber } from '@tovira/core/people/employees-api';

/** GET returns a list of codes. */
export const PlacePath = { countries: '/api/v1/countries', states: '/api/v1/countries/:countryCode/states' } as const;

export const RecordPath = {
  /** GET returns a list of codes. */
  phoneTypes: '/api/v1/phone-types',
  /** POST, PUT and DELETE of an `AlternatePhoneChange` through the workflow, with the header "High-Risk-Feature". */
  alternatePhones: '/api/v1/employees/:eeid/alternate-phones',
  /** PUT of the parts "file" and "approvers", DELETE with `approvers`; both with the header "High-Risk-Feature". */
  photo: '/api/v1/employees/:eeid/photo',
  /** GET and PUT of a `NamePronunciation`. */
  pronunciation: '/api/v1/employees/:eeid/name-pronunciation',
} as const;

export const HIGH_RISK_HEADERS = { 'High-Risk-Feature': 'true' };

export interface AlternatePhoneChange {
  /** The stored number; undefined for a new one. */
  previous?: PhoneNumber;
  /** Undefined for a removal. */
  phone?: PhoneNumber;
}

/** The fields of the posted profile that the gateway saves. */
export interface ProfileChange {
  eeid: string;
  firstName: string;
  lastName: string;
  preferredName?: string | null;
  emails?: EmailAddress[];
  phoneNumbers?: PhoneNumber[];
  addresses?: Address[];
  /** 00:00 UTC of the day, in milliseconds. */
  effectiveDate: number;
}

/** For `changeRecord`: the field that tells the entries of each list apart. */
export const PROFILE_KEYS = { emails: 'type', phoneNumbers: 'type', addresses: 'type' };

export interface NamePronunciation {
  phoneticFirstName: string;
  phoneticLastName: string;
  /** A data URL of audio. */
  recording: string | null;
}
