/*
 * Turns timestamps into short phrases relative to now, for check-ins and for other events. A
 * check-in is first cut to its calendar day, while an event keeps its exact time; both then take
 * one of two private paths, future or past. The clock is read again at each call, so a phrase
 * holds only for the moment it was made.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { PlaDatePipe } from '@tovira/ui/formats/date.pipe';
import moment, { type Moment } from 'moment';
import { safeGet } from './safe-get';

/**
 * The order matters: the past is described by the first unit that fits, so the largest must come
 * first.
 */
const AGO = {
  year: ['mobile.common.past.year', 'mobile.common.past.years'],
  month: ['mobile.common.past.month', 'mobile.common.past.months'],
  week: ['mobile.common.past.week', 'mobile.common.past.weeks'],
  day: ['mobile.common.past.day', 'mobile.common.past.days'],
  hour: ['mobile.common.past.hour', 'mobile.common.past.hours'],
} as const;

type Time = string | null | undefined;

/** Short texts such as "tomorrow" and "2 weeks ago", for use inside a sentence. */
@Injectable({ providedIn: 'root' })
export class TimeDisplayService {
  private readonly translate = inject(TranslationService);
  private readonly dates = inject(PlaDatePipe);
  private readonly logger = inject(LoggerService);

  /** "Last met 3 days ago", "Career talk tomorrow". Counts calendar days, whatever the hour. */
  getCheckInTimeDiff(checkIn: { title?: string | null; schedule?: { startAt?: Time } | null } | null): string | null {
    // The accessor throws for a missing check-in or schedule, which gives null here. An undefined
    // or empty start passes through and is caught by the next check.
    const startAt = safeGet(() => checkIn!.schedule!.startAt);
    if (!startAt) {
      this.logger.error('Could not get check-in time diff. No check-in start timestamp found.');
      return null;
    }
    // Without this, 23:59 seen at 00:01 would be two minutes old and read as "today" instead of "1
    // day ago".
    const day = moment(startAt).startOf('day');
    const title = checkIn?.title;
    return day.isBefore(moment(), 'day')
      ? `${title || this.text('mobile.perf.checkins.lastMet')} ${this.ago(day)}`
      : `${title || this.text('mobile.perf.checkins.upcomingMeeting')} ${this.upcoming(day)}`;
  }

  getEventTimeDiff(time: Time): string {
    // Moment reads undefined as now but null as invalid, hence the `?? null`. An invalid time is
    // never after now, so it takes the past path and ends as "today".
    const instant = moment(time ?? null, moment.ISO_8601);
    return instant.isAfter(moment()) ? this.upcoming(instant) : this.ago(instant);
  }

  isOverDue(time: Time): boolean {
    // Comparing with an invalid time gives false, so a missing due date is never overdue.
    return moment().isAfter(moment(time ?? null, moment.ISO_8601));
  }

  private upcoming(time: Moment): string {
    if (time.isSame(moment(), 'day')) return this.inside('mobile.common.today');
    if (time.isSame(moment().add(1, 'day'), 'day')) return this.inside('mobile.common.tomorrow');
    // An invalid check-in start arrives here, because `isBefore` is false for it too.
    if (!time.isValid()) return '';
    return `${this.text('mobile.common.on')} ${this.dates.transform(time.toDate(), 'MM/dd/yyyy')}`;
  }

  private ago(time: Moment): string {
    for (const [unit, [one, many]] of Object.entries(AGO)) {
      // `diff` drops the fraction: ten days are 0 months but 1 week, so the result is "1 week
      // ago". Under an hour, no unit reaches 1.
      const n = moment().diff(time, unit as keyof typeof AGO);
      if (n >= 1) return this.inside(n === 1 ? one : many, { n });
    }
    return this.inside('mobile.common.today');
  }

  /**
   * The text as it is written inside a sentence. Only the first letter changes, because German nouns keep their
   * capitals.
   */
  private inside(key: string, parameters?: Record<string, unknown>): string {
    const text = this.text(key, parameters);
    return text.charAt(0).toLowerCase() + text.slice(1);
  }

  private text(key: string, parameters?: Record<string, unknown>): string {
    return this.translate.instant(key, parameters);
  }
}
