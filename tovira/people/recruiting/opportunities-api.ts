/** Paths and records of job opportunities. Plain data: the stand-in gateway imports this file. */

/** POST of an `OpportunitySearch` returns a list. */
export const OPPORTUNITIES_SEARCH_PATH = '/api/v1/recruiting/opportunities/search';

export enum OpportunityStatus {
  All = 0,
  Shared = 1,
  Mine = 2,
}

export const WITH_NEW_APPLICANTS = 'new-applicants';

export interface OpportunitySearch {
  search_locale: string;
  top: string;
  skip: string;
  'opportunity-search': string;
  'sharing-filter': OpportunityStatus;
  filters: string[];
}

export interface Opportunity {
  id?: string;
  title?: string;
  applicantCount: number;
  newApplicantCount: number;
  locations: { city: string; state: { name: string; code: string }; country: { name: string } }[];
}
