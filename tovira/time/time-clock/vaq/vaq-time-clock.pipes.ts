import { NgModule, Pipe, type PipeTransform } from '@angular/core';
import moment, { type Moment } from 'moment-timezone';

@Pipe({ name: 'vaqTimeClockDateFormatter' })
export class VaqTimeClockDateFormatterPipe implements PipeTransform {
  transform(time: Moment): string {
    const isToday = time.format('YYYYMMDD') === moment().format('YYYYMMDD');
    return time.format(isToday ? 'h:mm A' : 'MMM Do, h:mm A');
  }
}

/** Whole days are not shown. */
@Pipe({ name: 'vaqTimeClockDurationFormatter' })
export class VaqTimeClockDurationFormatterPipe implements PipeTransform {
  transform(milliseconds: number | null | undefined): string {
    return milliseconds ? moment.utc(milliseconds).format('H[h] m[m] s[s]') : '';
  }
}

const PIPES = [VaqTimeClockDateFormatterPipe, VaqTimeClockDurationFormatterPipe];

@NgModule({ imports: PIPES, exports: PIPES })
export class VaqTimeClockPipesModule {}
