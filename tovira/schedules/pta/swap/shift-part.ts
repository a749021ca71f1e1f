import { computed, signal } from '@angular/core';
import type { PtaScheduleShift, PtaTimeSpan } from '@tovira/time/pta';
import { dayAfter } from '@tovira/ui/formats/local-days';
import { forRequest, isOffShift, wallClockOf } from '../schedule-entries';

export const END_TIME_NOT_LATER = 'pta.pto.request_end_time_not_later';

/** The start or the end of the part: a time field, and the date that its time belongs to. */
class Boundary {
  /** "HH:mm" */
  readonly time = signal('');
  /** The translation key of the error message. */
  readonly error = signal<string | undefined>(undefined);
  /** "YYYY-MM-DD" */
  date = '';
  /** The start or end of the whole shift. */
  scheduled = '';

  /** "YYYY-MM-DD HH:mm", so that comparing texts compares times. */
  get dateTime(): string {
    return `${this.date} ${this.time()}`;
  }

  reset(scheduled: string | undefined): void {
    this.scheduled = wallClockOf(scheduled);
    this.date = this.scheduled.slice(0, 10);
    this.time.set(this.scheduled.slice(11));
    this.error.set(undefined);
  }
}

/**
 * The part of a shift that is swapped, at first the whole shift. Both the user's and the co-worker's shift have one.
 */
export class ShiftPart {
  readonly start = new Boundary();
  readonly end = new Boundary();
  readonly hasError = computed(() => !!this.start.error() || !!this.end.error());

  resetTimes(shift: PtaScheduleShift): void {
    if (isOffShift(shift)) return;
    this.start.reset(shift.startTime);
    this.end.reset(shift.endTime);
  }

  timeChange(time: string, isStart: boolean): void {
    const [changed, other] = isStart ? [this.start, this.end] : [this.end, this.start];
    changed.time.set(time);
    if (!this.isWithinShift(time, isStart)) {
      changed.error.set(isStart ? 'pta.schedule.shift_start_time_error' : 'pta.schedule.shift_end_time_error');
    } else if (this.isStartAfterEnd()) {
      changed.error.set(END_TIME_NOT_LATER);
    } else {
      changed.error.set(undefined);
      if (other.error() === END_TIME_NOT_LATER) other.error.set(undefined);
    }
  }

  toTimeSpan(): PtaTimeSpan {
    return { startTime: forRequest(this.start.dateTime), endTime: forRequest(this.end.dateTime) };
  }

  /**
   * In a shift over midnight, the start may be on the second day and the end on the first: sets the date accordingly.
   */
  private isWithinShift(time: string, isStart: boolean): boolean {
    const changed = isStart ? this.start : this.end;
    const date = [0, isStart ? 1 : -1]
      .map(days => dayAfter(changed.scheduled, days))
      .find(day => /^\d\d:\d\d$/.test(time) && !this.isOutsideRange(`${day} ${time}`));
    changed.date = date ?? changed.date;
    return !!date;
  }

  private isOutsideRange(dateTime: string): boolean {
    return dateTime < this.start.scheduled || dateTime > this.end.scheduled;
  }

  private isStartAfterEnd(): boolean {
    return this.start.dateTime >= this.end.dateTime;
  }
}
