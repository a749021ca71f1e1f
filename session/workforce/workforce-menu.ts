import type { LocalizedString } from '@frame/contracts';
import type { FeatureFlagId } from '@frame/feature-flags';
import type { Observable } from 'rxjs';

/** An entry of the menu from the workforce product. */
export interface WorkforceMenuItem {
  symbolicId: string;
  text: string;
  /** Missing for groups. */
  uri?: string;
  menu?: WorkforceMenuItem[];
}

/** The same entry in the main product's app. */
export interface AppMenuItem {
  id: string;
  label: LocalizedString;
  level: number;
  /** Emits null for an entry without children. */
  children$: Observable<AppMenuItem[] | null>;
  isExternal: false;
  uri?: string;
  /** Opens the entry. Returns true if the app has handled it. */
  action?: () => boolean;
}

/** The fields that are read of an entry in the drawer's stored menu. */
export interface StoredMenuItem {
  id: string;
  automationid?: string;
  label: string;
  url?: string;
  [field: string]: unknown;
}

export interface EmbeddedMenuItem {
  id: string;
  name: string;
  embeddable: true;
  url?: string;
}

/** The top-level entry that holds the product's tiles. */
export const TILES = 'TILES';

/** Features of the product that the app's own pages open: the menu entry of each, and its feature flag. */
export const EMBEDDED_FEATURES: Record<string, { symbolicId: string; featureFlagKey: FeatureFlagId }> = {
  timeDashboard: { symbolicId: 'TIME_AND_ATTENDANCE', featureFlagKey: 'PZR_MYSELF_TIME_DASHBOARD_VIEW' },
  timecard: { symbolicId: 'MY_TIMECARD', featureFlagKey: 'PZR_MYSELF_TIMECARD_VIEW' },
  calendar: { symbolicId: 'MY_CALENDAR', featureFlagKey: 'PZR_MYSELF_CALENDAR_VIEW' },
  timeOff: { symbolicId: 'MY_TIME_OFF', featureFlagKey: 'PZR_MYSELF_TIME_OFF_VIEW' },
  teamTimecards: { symbolicId: 'TEAM_TIMECARDS', featureFlagKey: 'PZR_TEAM_TIMECARDS_VIEW' },
  teamSchedule: { symbolicId: 'TEAM_SCHEDULE', featureFlagKey: 'PZR_TEAM_SCHEDULE_VIEW' },
  attendance: { symbolicId: 'ATTENDANCE', featureFlagKey: 'PZR_ATTENDANCE_VIEW' },
  dataviewLibrary: { symbolicId: 'DATAVIEW_LIBRARY', featureFlagKey: 'PZR_DATAVIEW_LIBRARY_VIEW' },
};

export const QUICKLINK_FLAGS: readonly FeatureFlagId[] = [
  'PZR_MOBILE_ACCESS_VIEW',
  'PZR_MYSELF_TIME_DASHBOARD_VIEW',
  'PZR_MYSELF_PUNCH_VIEW',
  'PZR_MYSELF_TIME_OFF_VIEW',
  'PZR_MYSELF_TIMECARD_VIEW',
  'PZR_MYSELF_CALENDAR_VIEW',
  'PZR_TEAM_SCHEDULE_VIEW',
  'PZR_TEAM_TIMECARDS_VIEW',
  'PZR_DATAVIEW_LIBRARY_VIEW',
  'PZR_ATTENDANCE_VIEW',
];
