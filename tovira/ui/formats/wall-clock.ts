import { dateFormatter } from './formatters';
import { toDate, type DateValue } from './local-days';

export type MaybeDate = DateValue | null | undefined;

/**
 * A date whose local time on this device equals the time in the given zone. A text without an offset isn't converted.
 */
export function wallClock(value: MaybeDate, timeZone?: string | null): Date | null {
  if (value == null || value === '') return null;
  const date = toDate(value);
  if (Number.isNaN(date.getTime())) return null;
  if (!timeZone || (typeof value === 'string' && !/T.*(Z|[+-]\d\d:?\d\d)$/.test(value))) return date;
  const [, sign, hours, minutes] = /^([+-])(\d\d):?(\d\d)$/.exec(timeZone) ?? [];
  if (sign) return wallClock(date.getTime() + Number(`${sign}1`) * (+hours * 60 + +minutes) * 60_000, 'UTC');
  try {
    // Swedish dates are in ISO format.
    const text = dateFormatter('sv-SE', { dateStyle: 'short', timeStyle: 'medium', timeZone }).format(date);
    return new Date(text.replace(' ', 'T'));
  } catch {
    // This device doesn't support the time zone.
    return date;
  }
}
