import { PtaService, ptaPath, type PtaEmployeeLookup } from '../pta/pta-api';

export const PtaMyStaffPath = {
  summary: ptaPath(PtaService.EMPLOYEES, 'staff/summary'),
  /** Query `status`, `index`, `max`; returns a `PtaPageAnswer`. */
  employees: ptaPath(PtaService.EMPLOYEES, 'staff'),
  lastClock: ptaPath(PtaService.EMPLOYEES, 'staff/:empName/last-clock'),
  schedules: ptaPath(PtaService.EMPLOYEES, 'staff/:empName/schedules'),
} as const;

export type PtaStaffStatus = 'NotClocked' | 'AtWork' | 'Scheduled';

export interface PtaAttendanceSummary {
  absent: number;
  present: number;
  scheduled: number;
  /** What the manager may not see is false. */
  canView?: Partial<Record<PtaStaffStatus | 'lastClock' | 'schedule', boolean>>;
}

export interface PtaStaffEmployee extends PtaEmployeeLookup {
  workPhone?: string;
  primaryEmail?: string;
}

export interface PtaLastClock {
  lastClock: { time: string; type: { locName: string } } | null;
}

export interface PtaComingShift {
  workDate: string;
  startTime: string;
  endTime: string;
  /** The text "null" if there is none. */
  shiftLabel?: string | null;
}
