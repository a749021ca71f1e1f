import type { PtaScheduleShift } from '@tovira/time/pta';
import moment, { type MomentInput } from 'moment';

/** True for nothing, and for a text, a list or a record with nothing in it. */
export const isEmpty = (value: string | object | null | undefined): boolean => !value || !Object.keys(value).length;

export const isFullDay = ({ startTime, endTime }: PtaScheduleShift): boolean => !startTime || !endTime;
export const isOffShift = (shift: PtaScheduleShift): boolean => !!shift.ltaDetail || isFullDay(shift);
export const offCode = ({ ltaDetail }: PtaScheduleShift) => ltaDetail?.timeCode?.locName;
export const hasMultipleDetails = ({ details }: PtaScheduleShift): boolean => (details?.length ?? 0) > 1;

/** A shift that has begun cannot be swapped. The wall clock alone tells that only on a device in the company's zone. */
export const hasBegun = ({ startTime, startInstant }: PtaScheduleShift): boolean =>
  !moment().isBefore(startInstant ?? moment.utc(startTime).local(true));

/**
 * A time of the server as "YYYY-MM-DD HH:mm". It does not pass through the device's zone, where the hour may not exist
 * on the night on which the clocks change.
 */
export const wallClockOf = (time: MomentInput): string => moment.utc(time).toISOString().slice(0, 16).replace('T', ' ');

/** "YYYY-MM-DD HH:mm" as the server reads it. */
export const forRequest = (wallClock: string): string => wallClock.replace(' ', 'T');

export const errorTokenOf = (error: unknown): string =>
  (error as Partial<Error> | null)?.name === 'TimeoutError'
    ? 'pta.mob_msgserver_timeout'
    : 'pta.mob_unknown_system_error';
