import { Injectable } from '@angular/core';
import type { VaqAvailabilityConfiguration, VaqAvailabilityDay, VaqTimeWindow } from '@tovira/time/vaq';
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

type Span = ReturnType<typeof spanOf>;

const windowOf = ({ start, end, preferred }: Span): VaqTimeWindow => ({
  startTime: timeAt(start),
  endTime: timeAt(end),
  preferred,
});

/** The new span merges with those of the same kind that it touches, and cuts those of the other kind. */
function withSpan(spans: Span[], wanted: Span): Span[] {
  const joined = spans.filter(
    ({ start, end, preferred }) => preferred === wanted.preferred && start <= wanted.end && end >= wanted.start,
  );
  const merged = {
    start: Math.min(wanted.start, ...joined.map(({ start }) => start)),
    end: Math.max(wanted.end, ...joined.map(({ end }) => end)),
    preferred: wanted.preferred,
  };
  const remains = spans
    .filter(span => !joined.includes(span))
    .flatMap(span => [
      { ...span, end: Math.min(span.end, merged.start) },
      { ...span, start: Math.max(span.start, merged.end) },
    ])
    .filter(({ start, end }) => start < end);
  return [merged, ...remains].sort((one, other) => one.start - other.start);
}

@Injectable({ providedIn: 'root' })
export class VaqAvailabilityHelper {
  /**
   * The weekday's windows without overlaps. What remains of an overnight window and begins after midnight belongs to the
   * next weekday: see `addWindow`.
   */
  adjustOverlappingAvailabilityPeriods(windows: readonly VaqTimeWindow[], added: VaqTimeWindow): VaqTimeWindow[] {
    return this.spansWith(windows, added)
      .filter(({ start }) => start < DAY)
      .map(windowOf);
  }

  /** Adds a window to a weekday. If it cuts an overnight window, the rest of that one moves to the next weekday. */
  addWindow(days: readonly VaqAvailabilityDay[], dayOfTheWeek: number, added: VaqTimeWindow): VaqAvailabilityDay[] {
    const windows = [...days[dayOfTheWeek - 1].details, added];
    const afterMidnight = this.spansWith(windows, added)
      .filter(({ start }) => start >= DAY)
      .map(span => ({ ...span, start: span.start - DAY, end: span.end - DAY }));
    return days.map(day => {
      if (day.dayOfTheWeek === dayOfTheWeek)
        return { ...day, details: this.adjustOverlappingAvailabilityPeriods(windows, added) };
      if (!afterMidnight.length || day.dayOfTheWeek !== (dayOfTheWeek % days.length) + 1) return day;
      // The next day's own windows keep their kind.
      return { ...day, details: day.details.map(spanOf).reduce(withSpan, afterMidnight).map(windowOf) };
    });
  }

  private spansWith(windows: readonly VaqTimeWindow[], added: VaqTimeWindow): Span[] {
    return withSpan(windows.filter(window => window !== added).map(spanOf), spanOf(added));
  }
}
