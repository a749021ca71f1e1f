/*
 * Constant data for the workforce product: a menu made of two fixed groups and chosen by role,
 * titles of pages by their path, and a list of locales. Nothing is computed or stored between
 * calls; the role passed to `workforceMenu` is the only input.
 */
import type { Role } from './types';

interface WorkforceMenuGroup {
  symbolicId: string;
  text: string;
  menu: WorkforceMenuEntry[];
}

interface WorkforceMenuEntry {
  symbolicId: string;
  text: string;
  /** Path relative to the company's workforce URL. */
  uri: string;
}

const entry = (symbolicId: string, text: string, uri: string): WorkforceMenuEntry => ({ symbolicId, text, uri });

const TILES: WorkforceMenuGroup = {
  symbolicId: 'TILES',
  text: 'Home',
  menu: [
    entry('TIME_AND_ATTENDANCE', 'Time & Attendance', 'pzr/home'),
    entry('MY_TIMECARD', 'My Timecard', 'timekeeping/timecard'),
    entry('MY_CALENDAR', 'My Calendar', 'scheduling/calendar'),
    entry('MY_TIME_OFF', 'My Time Off', 'timeoff/requests'),
  ],
};

const TEAM: WorkforceMenuGroup = {
  symbolicId: 'MY_TEAM',
  text: 'My Team',
  menu: [
    entry('TEAM_TIMECARDS', 'Timecards', 'timekeeping/team'),
    entry('TEAM_SCHEDULE', 'Schedule', 'scheduling/team'),
    entry('ATTENDANCE', 'Attendance', 'attendance/team'),
    entry('DATAVIEW_LIBRARY', 'Dataview Library', 'dataview/library'),
  ],
};

export function workforceMenu(role: Role): WorkforceMenuGroup[] {
  // Managers and administrators get the same menu, [TILES, TEAM]; only employees go without the
  // team group. The array is new on each call, but the groups in it are the shared constants, so a
  // caller must copy a group before changing it.
  return role === 'employee' ? [TILES] : [TILES, TEAM];
}

/** Pages without a menu entry. */
export const WORKFORCE_PAGES: Record<string, string> = {
  'pzr/home': 'Home',
  controlCenter: 'Control Center',
  'userProfile/change-picture': 'Change Profile Photo',
  'userProfile/location-preferences': 'Location and Job Preferences',
  'userProfile/work-preferences': 'Work Preferences',
  'userProfile/sync-calendar': 'Sync My Schedule',
};

export const WORKFORCE_LOCALES = [
  { id: 1, name: 'English (United States)' },
  { id: 2, name: 'English (United Kingdom)' },
  { id: 3, name: 'Français (Canada)' },
  { id: 4, name: 'Español (México)' },
  { id: 5, name: 'Deutsch' },
];
