import { PtaService, ptaPath, type PtaTransactionType } from '../../pta/pta-api';

export const PtaTimeClockPath = {
  status: ptaPath(PtaService.CLOCK, 'status'),
  /** GET returns the processed clocks, the newest first. POST takes a `PtaClockRequest` and returns validation messages. */
  clocks: ptaPath(PtaService.CLOCK, 'clocks'),
  /** The newest first. */
  pendingClocks: ptaPath(PtaService.CLOCK, 'pending-clocks'),
} as const;

/** The field of a request that holds what the employee transfers to. */
export const FIELD_NAMES = {
  JOB: 'jobName',
  DEPARTMENT: 'deptName',
  DOCKET: 'docketName',
  PROJECT: 'projectName',
  TIMECODE: 'timecodeName',
} as const;
export type PtaTransferType = keyof typeof FIELD_NAMES;

export interface PtaClockRequest extends Partial<Record<(typeof FIELD_NAMES)[PtaTransferType], string>> {
  timeZone: string;
  type: PtaTransactionType;
  /** "47.1,-122.3" */
  location?: string;
}

export interface PtaClockState {
  status: string;
  /** Of the last clock. */
  time: string | null;
  timeZone: string;
  isLocationEnforced?: boolean;
}

export interface PtaClockTransaction {
  time: string;
  type: { name: string; locName: string };
}
