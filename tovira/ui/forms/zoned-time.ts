import { isoDay, toDate, type DateValue } from '../formats/local-days';

const MINUTE = 60_000;

/**
 * A time zone's offset from UTC at an instant, in minutes. Uses the device's time zone if none is given or it isn't
 * supported.
 */
function offsetAt(instant: number, zone?: string | null): number {
  const [, sign, hours, minutes] = /^([+-])(\d\d):?(\d\d)$/.exec(zone ?? '') ?? [];
  if (sign) return Number(`${sign}1`) * (+hours * 60 + +minutes);
  try {
    // Swedish dates are in ISO format.
    const wall = new Date(instant).toLocaleString('sv-SE', { timeZone: zone || undefined });
    return Math.round((Date.parse(`${wall.replace(' ', 'T')}Z`) - instant) / MINUTE);
  } catch {
    return -new Date(instant).getTimezoneOffset();
  }
}

/** The local time in the zone, as "YYYY-MM-DDTHH:mm". A text without an offset is already local. */
export function wallTimeOf(value: DateValue | null | undefined, zone?: string | null): string | null {
  if (value == null || value === '') return null;
  if (typeof value === 'string') {
    if (/^\d\d:\d\d/.test(value)) return `${isoDay()}T${value.slice(0, 5)}`;
    const [, day, time] = /^(\d{4}-\d\d-\d\d)(?:[T ](\d\d:\d\d)[\d:.]*)?$/.exec(value) ?? [];
    if (day) return `${day}T${time ?? '00:00'}`;
  }
  const instant = toDate(value).getTime();
  return Number.isNaN(instant) ? null : new Date(instant + offsetAt(instant, zone) * MINUTE).toISOString().slice(0, 16);
}

/** Converts a local time in the zone to ISO text with the zone's offset on that day. */
export function withOffset(wallTime: string, zone?: string | null): string {
  const asUtc = Date.parse(`${wallTime}:00Z`);
  const offset = offsetAt(asUtc - offsetAt(asUtc, zone) * MINUTE, zone);
  const [hours, minutes] = [Math.floor(Math.abs(offset) / 60), Math.abs(offset) % 60].map(part =>
    String(part).padStart(2, '0'),
  );
  return `${wallTime}:00${offset < 0 ? '-' : '+'}${hours}:${minutes}`;
}
