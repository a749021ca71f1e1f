export const GivingPath = {
  campaigns: '/api/v1/giving/campaigns',
  campaign: '/api/v1/giving/campaigns/:campaignId',
  companies: '/api/v1/giving/employees/:eeid/companies',
  years: '/api/v1/giving/employees/:eeid/years',
  year: '/api/v1/giving/employees/:eeid/years/:year',
  campaignYear: '/api/v1/giving/employees/:eeid/years/:year/campaigns/:campaignId',
  donations: '/api/v1/giving/employees/:eeid/donations',
  donation: '/api/v1/giving/employees/:eeid/donations/:donationId',
  stop: '/api/v1/giving/employees/:eeid/campaigns/:campaignId/stop',
} as const;

/** The path of the problem type with which the gateway refuses a donation that can no longer be changed. */
export const EDIT_NOT_ALLOWED = '/error.giving.edit-donation-not-allowed';
export const MAX_DONATION_AMOUNT = 10_000;

/** US dollars, if a record doesn't say. */
interface Money {
  currencyCode?: string;
}

export interface Campaign extends Money {
  campaignId: string;
  name: string;
  imageUrl?: string | null;
  /** HTML from outside. */
  description?: string | null;
  isTaxDeductible?: boolean;
  /** Until when donations can be pledged. */
  campaignEndDate?: string | null;
  /** The last day on which deductions are taken; without one, recurring donations run until they are stopped. */
  deductionEndDate?: string | null;
  /** 0 or less for none. */
  goal: number;
  totalEmployeesPledged: number;
  /** In whole percent. */
  companyMatch?: number;
}

export interface CampaignsAnswer {
  campaigns: Campaign[];
  hasMore?: boolean;
}

export enum DonationStatus {
  PENDING = 'P',
  SUBMITTED = 'S',
  FINALIZED = 'F',
  CANCELLED = 'C',
}

export interface Donation extends Money {
  /** Shared by all deductions of a recurring donation. Without it, the donation can't be changed. */
  donationId?: string;
  campaignId: string;
  campaignName: string;
  /** From whose pay it is taken. */
  companyId?: string;
  amount: number;
  /** The pay date, read in UTC. */
  donationDate: string;
  isRecurring: boolean;
  status: DonationStatus;
}

export interface DonationYearTotal extends Money {
  year: number;
  total: number;
}

export type CampaignYearTotal = DonationYearTotal;

export interface CampaignTotal extends Money {
  campaignId: string;
  campaignName: string;
  total: number;
}

/** The processed donations of one year. */
export interface DonationYtdSummary {
  year: number;
  campaigns: CampaignTotal[];
}

export interface YearDonations {
  scheduled: Donation[];
  processing: Donation[];
  summary: DonationYtdSummary;
}

export interface CampaignDonations {
  scheduled: Donation[];
  processing: Donation[];
  /** Those of the year asked for. */
  processed: Donation[];
  yearTotal: CampaignYearTotal;
  donationsHaveEnded: boolean;
}

export interface DonationCompany extends Money {
  companyId: string;
  companyName: string;
  /** The pay dates on which a donation can start. */
  possibleDeductionDates: string[];
}

export interface DonationDetails {
  amount: number;
  companyId: string;
  deductionStartDate: string;
}

export interface NewDonation extends DonationDetails {
  campaignId: string;
  isRecurring: boolean;
}
