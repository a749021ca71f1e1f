/** Paths and records of terminations. Plain data: the stand-in gateway imports this file. */
import type { Code } from '@tovira/core/people/employees-api';

export const TerminationPath = {
  /** GET returns a `Termination`; PUT of a `TerminationChange` goes through the workflow. */
  record: '/api/v1/employees/:eeid/termination',
  /** GET returns the `TerminationTypes` of a country. */
  types: '/api/v1/termination-types/:countryCode',
  /** GET returns a list of codes. */
  cobraReasons: '/api/v1/cobra-qualifying-reasons',
  roeReasons: '/api/v1/roe-reasons',
} as const;

export interface TerminationTypes {
  terminationReasons: (Code & { terminationReasonType: string })[];
  terminationTypes: Code[];
}

/** Days are the last millisecond of the day in UTC. Answers may also have them as "YYYY-MM-DD". */
export interface TerminationChange {
  terminationDate: number;
  lastDayWorked: number | null;
  paidThroughDate: number | null;
  terminationReasonCode: string;
  terminationTypeCode: string;
  issueRoeReason: boolean;
  roeIssueReason: string;
  deactivateAutopay: boolean;
  eligibleForSeverance: boolean;
  isDirectDepositInactive: boolean;
  isCobraQualifyingEvent: boolean;
  cobraReason: string;
  cobraDate: number | null;
  notes: string;
}

export interface Termination extends TerminationChange {
  reasonDescription?: string;
  typeDescription?: string;
}

type TerminationDate = 'terminationDate' | 'lastDayWorked' | 'paidThroughDate' | 'cobraDate';
export type TerminationAnswer = Omit<Termination, TerminationDate> &
  Partial<Record<TerminationDate, string | number | null>>;

/** The end of a calendar day in UTC. */
export const datesFromBeForPresentation = (day: string | null | undefined) =>
  day ? Date.parse(`${day.slice(0, 10)}T23:59:59.999Z`) : null;

export const utcDayOf = (instant: number | null | undefined) =>
  instant ? new Date(instant).toISOString().slice(0, 10) : null;
