import type { Action } from '@ngrx/store';
import { daysBetween, isoDay, localDay } from '@tovira/ui/formats/local-days';

/** In milliseconds. Added to a `ScheduleRange`, it makes the next one. */
export const ONE_WEEK = 7 * 24 * 60 * 60 * 1000;

/**
 * A week of the schedule screens, in epoch milliseconds. Its days are those of the device's calendar. Both
 * ends are at noon, so that a change of daylight saving time can't move them to another day.
 */
export interface ScheduleRange {
  from: number;
  to: number;
}

/** Whether the range, if there is one, contains the day. Without a day, it is today. */
export const hasDay = (range: Partial<ScheduleRange>, day = isoDay()): boolean =>
  !!range.from && !!range.to && isoDay(range.from) <= day && day <= isoDay(range.to);

/** Stands for the week that contains the day, while the first weekday of the team isn't known. */
export const rangeOfDay = (day = isoDay()): ScheduleRange => {
  const noon = localDay(day).setHours(12);
  return { from: noon, to: noon };
};

/** How far the week that contains the day is from the one that begins at `weekStart`, in milliseconds. */
export const weekOffset = (weekStart?: number, day?: number): number =>
  weekStart && day ? Math.floor(daysBetween(isoDay(weekStart), isoDay(day)) / 7) * ONE_WEEK : 0;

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
