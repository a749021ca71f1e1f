import { NgModule, Pipe, inject, type PipeTransform } from '@angular/core';
import { TranslationService } from '@frame/language';
import moment, { type Moment } from 'moment-timezone';

@Pipe({ name: 'vaqTimeClockDateFormatter' })
export class VaqTimeClockDateFormatterPipe implements PipeTransform {
  private readonly translation = inject(TranslationService);

  transform(time: Moment): string {
    const clock = time.format('h:mm A');
    return time.format('YYYYMMDD') === moment().format('YYYYMMDD') ? clock : `${this.dayOf(time)}, ${clock}`;
  }

  /** Only English writes the day as an ordinal, and it is the only language that the date library here speaks. */
  private dayOf(time: Moment): string {
    const { currentLang } = this.translation;
    return !currentLang || currentLang.startsWith('en')
      ? time.format('MMM Do')
      : new Date(time.year(), time.month(), time.date()).toLocaleDateString(currentLang, {
          month: 'short',
          day: 'numeric',
        });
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
