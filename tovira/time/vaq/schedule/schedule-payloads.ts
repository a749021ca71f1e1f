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
