/*
 * Turns the times and durations of the time clock into short texts, leaving the wording to the
 * general date, time and duration pipes.
 */
import { NgModule, Pipe, inject, type PipeTransform } from '@angular/core';
import { PlaDatePipe } from '@tovira/ui/formats/date.pipe';
import { PlaDurationPipe, PlaTimePipe } from '@tovira/ui/formats/time.pipes';
import moment, { type Moment } from 'moment-timezone';

/** "2:05 PM" today, else "Mar 5th, 2:05 PM", both in the time zone of the value. */
@Pipe({ name: 'vaqTimeClockDateFormatter' })
export class VaqTimeClockDateFormatterPipe implements PipeTransform {
  private readonly dates = inject(PlaDatePipe);
  private readonly times = inject(PlaTimePipe);

  transform(time: Moment, now = new Date()): string {
    // Formatted without an offset, so the time pipe gets the wall clock of the value's own zone.
    const [day, clock] = [time.format('YYYY-MM-DD'), this.times.transform(time.format('YYYY-MM-DDTHH:mm'))];
    // Undefined for a moment without a named zone; "today" is then the day in the local zone.
    const zone = time.tz();
    return day === (zone ? moment.tz(now, zone) : moment(now)).format('YYYY-MM-DD')
      ? clock
      : `${this.dates.transform(day, 'MMM do')}, ${clock}`;
  }
}

/** "1h 2m 3s". Whole days are not shown. */
@Pipe({ name: 'vaqTimeClockDurationFormatter' })
export class VaqTimeClockDurationFormatterPipe implements PipeTransform {
  private readonly durations = inject(PlaDurationPipe);

  transform(milliseconds: number | null | undefined): string {
    if (!milliseconds) return '';
    // Reads the duration as a time of day after midnight UTC, so no local offset is added.
    // 90,061,000 ms is 25:01:01, which gives 1 hour, 1 minute and 1 second.
    const time = moment.utc(milliseconds);
    return this.durations.transform({ hour: time.hours(), minute: time.minutes(), second: time.seconds() });
  }
}

const PIPES = [VaqTimeClockDateFormatterPipe, VaqTimeClockDurationFormatterPipe];

@NgModule({ imports: PIPES, exports: PIPES })
export class VaqTimeClockPipesModule {}
