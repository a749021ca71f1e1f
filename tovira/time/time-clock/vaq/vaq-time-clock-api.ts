/** The vaq clock. Plain data, shared with the server. */
import type { VaqLaborMetricConfig, VaqLaborMetricMap } from '../../vaq/labor-metrics/labor-metrics-api';
import type { VaqTimesheetPunch } from '../../vaq/timesheets/vaq-timesheets-api';
import type { VaqPunchType } from '../../vaq/vaq-values';

export const VaqTimeClockPath = {
  /** Returns `VaqTimeClockData`. */
  timeClock: '/api/v1/ta/personas/:personaId/time-clock',
  /** GET with `date`, `page` and `per_page` returns `VaqPunch[]`; POST takes a `VaqNewPunch`. */
  punches: '/api/v1/ta/personas/:personaId/punches',
} as const;

/** ACTIVE refuses a punch outside the fence, PASSIVE only marks it. */
export type VaqGeofenceEnforcement = 'ACTIVE' | 'PASSIVE' | 'NONE';

export interface VaqPunchButton {
  code: `${VaqPunchType}`;
  nameKey: string;
}

export interface VaqTimeClockData {
  timeClockConfigGroup?: { punchButtons?: VaqPunchButton[]; allowTransfer?: boolean };
  timesheetConfigGroup: VaqLaborMetricConfig;
  geofence?: { geofenceEnforcement?: VaqGeofenceEnforcement };
  /** What the employee's time is currently booked on. */
  lmMap?: VaqLaborMetricMap;
}

export interface VaqNewPunch {
  timestamp: string;
  type: `${VaqPunchType}`;
  timeZone: string | null;
  timestampUser: string | null;
  manuallyCreated: boolean;
  deleted: boolean;
  latitude: number | null;
  longitude: number | null;
  lmMap: VaqLaborMetricMap;
}

export type VaqPunch = VaqTimesheetPunch;
