import { NgModule, Pipe, type PipeTransform } from '@angular/core';

const DAY = 24 * 60 * 60 * 1000;

export function directionKey(direction: string | null | undefined): string {
  const known = direction?.toLowerCase();
  if (known === 'in') return 'mobile.punch.clockedIn';
  return known === 'out' ? 'mobile.punch.clockedOut' : 'mobile.punch.processing';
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

/**
 * Converts the server's time pattern ("h:mm tt") to one that the screens can use. Literal text stays in its single quotes,
 * as in "HH 'h' mm": without them, it would be replaced by the hour.
 */
@Pipe({ name: 'ptmTimeClockTimeFormat' })
export class PtmTimeClockTimeFormatPipe implements PipeTransform {
  transform(pattern: string): string {
    return pattern
      .split(/('[^']*')/)
      .map((stretch, position) => (position % 2 ? stretch : stretch.replaceAll('tt', 'a')))
      .join('');
  }
}

const PIPES = [PtmTimeClockDirectionPipe, PtmTimeClockFriendlyDatePipe, PtmTimeClockTimeFormatPipe];

@NgModule({ imports: PIPES, exports: PIPES })
export class PtmTimeClockPipesModule {}
