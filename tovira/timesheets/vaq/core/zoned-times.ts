import { timeOfPunch, type VaqTimeEdit, type VaqTimesheetDay } from '@tovira/time/vaq';
import moment from 'moment-timezone';
import { dateOfTime } from '../../night-shift';

const MINUTE = 60_000;

/** An instant without its seconds, as a time picker holds it: ISO text with the zone's offset. */
export const toPickerValue = (instant: string, zone: string) =>
  moment
    .tz(Math.floor(Date.parse(instant) / MINUTE) * MINUTE, zone)
    .locale('en')
    .format();

/** The time "HH:mm" of a picker's value. */
export const timeOfDay = (picked: string) => picked.slice(11, 16);

/** The instant at which the zone's clocks show a time ("HH:mm") on a day. */
export const instantOn = (date: string, time: string, zone: string) => moment.tz(`${date}T${time}`, zone).toISOString();

export const dayAfter = (date: string, days = 1) => moment.utc(date).add(days, 'day').toISOString().slice(0, 10);

/** The date of a time ("HH:mm") that was entered for a day, or for one of its entries. */
export function dateOn({ date, parts, timeZone }: VaqTimesheetDay, time: string, changed?: VaqTimeEdit): string {
  const entries = [changed, ...parts.flatMap(({ edits = [] }) => edits)];
  const known = [
    ...entries.flatMap(entry => [entry?.startTime, entry?.endTime]),
    ...parts.flatMap(part => [part.scheduleStartTime, part.scheduleEndTime, ...(part.punches ?? []).map(timeOfPunch)]),
  ].flatMap(instant => (instant ? toPickerValue(instant, timeZone) : []));
  const punches = parts.flatMap(part => part.punches ?? []);
  const last = punches.sort((one, other) => Date.parse(timeOfPunch(one)) - Date.parse(timeOfPunch(other))).at(-1);
  const isAtWork = last?.type === 'PUNCH' ? punches.length % 2 === 1 : !!last && !last.type.endsWith('_OUT');
  return dateOfTime(time, date, known, isAtWork);
}

/** An end that isn't after the start is on the next day, even if daylight saving time begins or ends in between. */
export function rangeOn(date: string, start: string, end: string, zone: string) {
  return {
    startTime: instantOn(date, start, zone),
    endTime: instantOn(end > start ? date : dayAfter(date), end, zone),
  };
}
