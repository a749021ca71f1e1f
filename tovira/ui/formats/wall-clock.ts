import { dateFormatter } from './formatters';
import { toDate, type DateValue } from './local-days';

export type MaybeDate = DateValue | null | undefined;

/** No clocks change on this day, anywhere. */
const ORDINARY_DAY = '2001-01-03';

/**
 * A date whose local time on this device equals the time in the given zone. A text without an offset isn't converted.
 */
export function wallClock(value: MaybeDate, timeZone?: string | null): Date | null {
  if (value == null || value === '') return null;
  const date = toDate(value);
  if (Number.isNaN(date.getTime())) return null;
  const text = wallText(value, date, timeZone);
  return text ? new Date(text) : date;
}

/**
 * The same, but only for the time of day: in the night when this device's clocks go forward, the times from 2:00 to 2:59
 * don't exist here, though they may in the other zone.
 */
export function timeOfDay(value: MaybeDate, timeZone?: string | null): Date | null {
  const date = wallClock(value, timeZone);
  const text = date && wallText(value!, toDate(value!), timeZone);
  return text ? new Date(ORDINARY_DAY + text.slice(ORDINARY_DAY.length)) : date;
}

/** The local time in the zone, as "YYYY-MM-DDTHH:mm:ss". Null if it is this device's. */
function wallText(value: DateValue, date: Date, timeZone?: string | null): string | null {
  const [local] = (typeof value === 'string' && /^\d{4}-\d\d-\d\dT\d\d:\d\d(:\d\d)?(?=[.\d]*$)/.exec(value)) || [];
  if (local) return local;
  if (!timeZone || (typeof value === 'string' && !value.includes('T'))) return null;
  const [, sign, hours, minutes] = /^([+-])(\d\d):?(\d\d)$/.exec(timeZone) ?? [];
  if (sign) {
    const offset = Number(`${sign}1`) * (+hours * 60 + +minutes) * 60_000;
    return new Date(date.getTime() + offset).toISOString().slice(0, 19);
  }
  try {
    // Swedish dates are in ISO format.
    const format = dateFormatter('sv-SE', { dateStyle: 'short', timeStyle: 'medium', timeZone });
    return format.format(date).replace(' ', 'T');
  } catch {
    // This device doesn't support the time zone.
    return null;
  }
}
