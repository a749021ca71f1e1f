/** The ptm clock. Plain data, shared with the server. Responses are wrapped in a `PtmAnswer`. */
import { PTM_BASE_PATH } from '../../ptm/ptm-api';

export const PtmTimeClockPath = {
  activeEmployee: `${PTM_BASE_PATH}/time-clock/active-employee`,
  /** Today's shift, or null. */
  schedule: `${PTM_BASE_PATH}/time-clock/schedule`,
  setupSummary: `${PTM_BASE_PATH}/time-clock/setup-summary`,
  /** The newest first. */
  recentActivity: `${PTM_BASE_PATH}/time-clock/recent-activity`,
  /** POST `PtmPunchRequest`; returns the punch as a `PtmRecentActivity`, or nothing. */
  punch: `${PTM_BASE_PATH}/time-clock/punch`,
} as const;

export interface PtmActiveEmployee {
  empId: number;
  isPunchEnabled: boolean;
  /** Minutes by which the clock at the employee's place of work is ahead of UTC. By default, that of the device. */
  utcOffset?: number;
}

export interface PtmEmployeeSchedule {
  /** With the offset of the place of work. */
  startTime: string;
  endTime: string;
}

export interface PtmSetupSummary {
  isDevicePunchAllowed: boolean;
  isTransferAllowed?: boolean;
  /** Such as "h:mm tt"; see `ptmTimeClockTimeFormat`. */
  timePattern?: string;
}

export interface PtmRecentActivity {
  id: number;
  /** "In", "Out", or something else while the punch is being processed. */
  direction: string | null;
  isTransfer?: boolean;
  /** With the offset of the place of work. */
  punchTime: string;
  laborMetrics: { type: string; value: string }[];
  gpsCoordinates?: string;
}

export interface PtmPunchRequest {
  /** Makes the punch a transfer: option ids by group id. */
  transfer?: Record<number, number>;
}
