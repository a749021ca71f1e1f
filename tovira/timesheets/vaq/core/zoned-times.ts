import { dayAfter } from '@tovira/ui/formats/local-days';
import moment from 'moment-timezone';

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

/** An end that isn't after the start is on the next day, even if daylight saving time begins or ends in between. */
export function rangeOn(date: string, start: string, end: string, zone: string) {
  return {
    startTime: instantOn(date, start, zone),
    endTime: instantOn(end > start ? date : dayAfter(date), end, zone),
  };
}
