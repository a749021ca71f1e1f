import { FullOrPartTimeCode } from '@tovira/core/people';

/** Translation keys for codes whose descriptions the gateway sends only in English. */
export const FULL_OR_PART_TIME_TEXTS: Record<string, string | undefined> = {
  [FullOrPartTimeCode.FULL_TIME]: 'pellora.FullTime',
  [FullOrPartTimeCode.PART_TIME]: 'pellora.PartTime',
};

export const PAY_FREQUENCY_TEXTS: Record<string, string | undefined> = {
  W: 'pellora.Weekly',
  B: 'mobile.people.payFrequency.biweekly',
  S: 'mobile.people.payFrequency.semimonthly',
  M: 'mobile.people.payFrequency.monthly',
};
