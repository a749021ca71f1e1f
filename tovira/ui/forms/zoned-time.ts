import { isoDay, toDate, type DateValue } from '../formats/local-days';

const MINUTE = 60_000;

/** Minutes that a zone's clocks are ahead of UTC at an instant; of the device without a zone, or with one it doesn't know. */
function offsetAt(instant: number, zone?: string | null): number {
  const [, sign, hours, minutes] = /^([+-])(\d\d):?(\d\d)$/.exec(zone ?? '') ?? [];
  if (sign) return Number(`${sign}1`) * (+hours * 60 + +minutes);
  try {
    // Swedish writes dates as ISO does.
    const wall = new Date(instant).toLocaleString('sv-SE', { timeZone: zone || undefined });
    return Math.round((Date.parse(`${wall.replace(' ', 'T')}Z`) - instant) / MINUTE);
  } catch {
    return -new Date(instant).getTimezoneOffset();
  }
}

/** What the zone's clocks show, as "YYYY-MM-DDTHH:mm". A text without an offset shows that already. */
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

/** The ISO text, with the zone's offset on that day, of what its clocks show. */
export function withOffset(wallTime: string, zone?: string | null): string {
  const asUtc = Date.parse(`${wallTime}:00Z`);
  const offset = offsetAt(asUtc - offsetAt(asUtc, zone) * MINUTE, zone);
  const [hours, minutes] = [Math.floor(Math.abs(offset) / 60), Math.abs(offset) % 60].map(part =>
    String(part).padStart(2, '0'),
  );
  return `${wallTime}:00${offset < 0 ? '-' : '+'}${hours}:${minutes}`;
}
