import { Injectable } from '@angular/core';
import type { VaqAvailabilityConfiguration, VaqTimeWindow } from '@tovira/time/vaq';
import { daysBetween } from '@tovira/ui/formats/local-days';

const DAY = 24 * 60;
/** Any day on which daylight saving time doesn't change anywhere. */
const WINDOW_DAY = Date.UTC(2000, 5, 14);

export const clockTimeOf = (time: string): string => time.slice(11, 16);
const minutesOf = (clockTime: string) => Number(clockTime.slice(0, 2)) * 60 + Number(clockTime.slice(3, 5));
const timeAt = (minutes: number) => new Date(WINDOW_DAY + minutes * 60_000).toISOString().replace('Z', '0');

/** In minutes from the start of the window's weekday. */
function spanOf({ startTime, endTime, preferred }: VaqTimeWindow) {
  return {
    start: minutesOf(clockTimeOf(startTime)),
    end: minutesOf(clockTimeOf(endTime)) + DAY * daysBetween(startTime, endTime),
    preferred,
  };
}

/** Creates a window from two times "HH:mm". An end that isn't after the start is on the next day. */
export function timeWindowOf(start: string, end: string, preferred: boolean): VaqTimeWindow {
  return { startTime: timeAt(minutesOf(start)), endTime: timeAt(minutesOf(end) + (end > start ? 0 : DAY)), preferred };
}

export const lockDaysOf = (config?: VaqAvailabilityConfiguration): number =>
  (config?.lockAvailabilityEnabled && config.lockAvailabilityBeforeDays) || 0;

@Injectable({ providedIn: 'root' })
export class VaqAvailabilityHelper {
  /** The new window merges with those of the same kind that it touches, and cuts those of the other kind. */
  adjustOverlappingAvailabilityPeriods(windows: readonly VaqTimeWindow[], added: VaqTimeWindow): VaqTimeWindow[] {
    const others = windows.filter(window => window !== added).map(spanOf);
    const wanted = spanOf(added);
    const joined = others.filter(
      ({ start, end, preferred }) => preferred === wanted.preferred && start <= wanted.end && end >= wanted.start,
    );
    const merged = {
      start: Math.min(wanted.start, ...joined.map(({ start }) => start)),
      end: Math.max(wanted.end, ...joined.map(({ end }) => end)),
      preferred: wanted.preferred,
    };
    const remains = others
      .filter(span => !joined.includes(span))
      .flatMap(span => [
        { ...span, end: Math.min(span.end, merged.start) },
        { ...span, start: Math.max(span.start, merged.end) },
      ])
      // A remainder that begins after midnight would be shown in the morning of this weekday.
      .filter(({ start, end }) => start < end && start < DAY);
    return [merged, ...remains]
      .sort((one, other) => one.start - other.start)
      .map(({ start, end, preferred }) => ({ startTime: timeAt(start), endTime: timeAt(end), preferred }));
  }
}
