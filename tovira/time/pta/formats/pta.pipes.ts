import { Pipe, inject, type PipeTransform } from '@angular/core';
import { valueAt } from '@frame/state';
import { Store } from '@ngrx/store';
import { PlaTimePipe, PlaTimeRangePipe } from '@tovira/ui/formats/time.pipes';
import { selectPtaTime12h } from '../user-context/pta-user-context.slice';

/** The `locName` of the record at a dotted path: `summary | ptaLocalizationName: 'timecode'`. */
@Pipe({ name: 'ptaLocalizationName' })
export class PtaLocalizationNamePipe implements PipeTransform {
  transform(value: unknown, path: string): string | 0 | false {
    const record = valueAt(value, path.split('.')) as { locName?: string | null } | '' | 0 | false | null | undefined;
    return (record && record.locName) ?? '';
  }
}

/** "PENDING" becomes "Pending". */
@Pipe({ name: 'ptaNormalizeCase' })
export class PtaNormalizeCasePipe implements PipeTransform {
  transform<T>(value: T): T | string {
    const text = String(value ?? '');
    return text.length <= 1 ? value : text[0].toUpperCase() + text.slice(1).toLowerCase();
  }
}

interface PtaTimeInput {
  date: Date | string | number | null | undefined;
  /** In the device's zone instead of UTC. */
  useLocal?: boolean;
  withMeridiem?: boolean;
}

/** A time of day by the user's 12 or 24 hour clock. Impure: it follows the locale and the language. */
@Pipe({ name: 'ptaTime', pure: false })
export class PtaTimePipe implements PipeTransform {
  private readonly times = inject(PlaTimePipe);
  private readonly time12h = inject(Store).selectSignal(selectPtaTime12h);

  transform({ date, useLocal, withMeridiem }: PtaTimeInput): string {
    const twelveHours = withMeridiem ? 'h:mm a' : 'h:mm';
    return this.times.transform(date, useLocal ? null : 'UTC', this.time12h() ? twelveHours : 'H:mm');
  }
}

/** "9:00 AM – 5:30 PM" by the same clock. */
@Pipe({ name: 'ptaTimeRange', pure: false })
export class PtaTimeRangePipe implements PipeTransform {
  private readonly ranges = inject(PlaTimeRangePipe);
  private readonly time12h = inject(Store).selectSignal(selectPtaTime12h);

  transform({ startTime, endTime }: { startTime?: string | null; endTime?: string | null }): string {
    return this.ranges.transform([startTime, endTime], 'UTC', this.time12h() ? 'h:mm a' : 'H:mm');
  }
}
