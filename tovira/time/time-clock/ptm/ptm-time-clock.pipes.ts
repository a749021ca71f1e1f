import { NgModule, Pipe, type PipeTransform } from '@angular/core';

const DAY = 24 * 60 * 60 * 1000;

export function directionKey(direction: string | null | undefined): string {
  if (direction === 'In') return 'mobile.punch.clockedIn';
  return direction === 'Out' ? 'mobile.punch.clockedOut' : 'mobile.punch.processing';
}

@Pipe({ name: 'ptmTimeClockDirection' })
export class PtmTimeClockDirectionPipe implements PipeTransform {
  transform(direction: string | null | undefined): string {
    return directionKey(direction);
  }
}

/**
 * The translation key of "today" or "yesterday", otherwise the value itself. Counts periods of 24 hours, not calendar
 * days.
 */
@Pipe({ name: 'ptmTimeClockFriendlyDate' })
export class PtmTimeClockFriendlyDatePipe implements PipeTransform {
  transform<T extends string | number | Date>(date: T): T | string {
    const days = Math.floor((Date.now() - new Date(date).getTime()) / DAY);
    return ['mobile.ptm.timeClock.today', 'mobile.ptm.timeClock.yesterday'][days] ?? date;
  }
}

/** Converts the server's time pattern ("h:mm tt", literal text in single quotes) to one that the screens can use. */
@Pipe({ name: 'ptmTimeClockTimeFormat' })
export class PtmTimeClockTimeFormatPipe implements PipeTransform {
  transform(pattern: string): string {
    let quotes = 0;
    return pattern
      .replace(/\\?'/g, quote => (quote === "'" ? '[]'[quotes++ % 2] : quote))
      .split(/(\[[^\]]*\])/)
      .map((stretch, position) => (position % 2 ? stretch : stretch.replace(/^(.*)tt/s, '$1a')))
      .join('')
      .replace(/[^\p{L}\d :]/gu, '');
  }
}

const PIPES = [PtmTimeClockDirectionPipe, PtmTimeClockFriendlyDatePipe, PtmTimeClockTimeFormatPipe];

@NgModule({ imports: PIPES, exports: PIPES })
export class PtmTimeClockPipesModule {}
