import type { PtaScheduleShift } from '@tovira/time/pta';
import moment, { type MomentInput } from 'moment';

/** True for null, undefined, and empty texts, lists and records. */
export const isEmpty = (value: string | object | null | undefined): boolean => !value || !Object.keys(value).length;

export const isFullDay = ({ startTime, endTime }: PtaScheduleShift): boolean => !startTime || !endTime;
export const isOffShift = (shift: PtaScheduleShift): boolean => !!shift.ltaDetail || isFullDay(shift);
export const offCode = ({ ltaDetail }: PtaScheduleShift) => ltaDetail?.timeCode?.locName;
export const hasMultipleDetails = ({ details }: PtaScheduleShift): boolean => (details?.length ?? 0) > 1;

/** Shifts that have begun can't be swapped. Only right on a device in the company's time zone. */
export const hasBegun = ({ startTime }: PtaScheduleShift): boolean =>
  !moment().isBefore(moment.utc(startTime).local(true));

/**
 * Formats a time from the server as "YYYY-MM-DD HH:mm". Doesn't convert it to the device's time zone, where that hour
 * may not exist when daylight saving time begins.
 */
export const wallClockOf = (time: MomentInput): string => moment.utc(time).toISOString().slice(0, 16).replace('T', ' ');

/** Converts "YYYY-MM-DD HH:mm" to the server's format. */
export const forRequest = (wallClock: string): string => wallClock.replace(' ', 'T');

export const errorTokenOf = (error: unknown): string =>
  (error as Partial<Error> | null)?.name === 'TimeoutError'
    ? 'pta.mob_msgserver_timeout'
    : 'pta.mob_unknown_system_error';
