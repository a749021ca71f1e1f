import type { Action } from '@ngrx/store';

/** A week of the schedule screens, in epoch milliseconds. Its days are those of the device's calendar. */
export interface ScheduleRange {
  from: number;
  to: number;
}

export interface ScheduleTeamId {
  scheduleTeamId: string;
}

export interface ScheduleFailure {
  error: unknown;
}

/** The outcome of a change names the action that it answers. */
export interface ScheduleWrite {
  write: Action;
}
