import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import { LanguageService } from '@frame/language';
import { PlaDatePipe } from './date.pipe';
import { dateFormatter, numberFormatter } from './formatters';
import type { DateValue } from './local-days';

type MaybeTime = DateValue | null | undefined;

function injectLanguage() {
  const languages = inject(LanguageService);
  return () => languages.normalizeToSupportedLanguage(languages.getCurrentLanguage());
}

/** The local time in a date-time text, without its offset, so that no time zone shifts it. */
export const withoutOffset = (dateTime: string): string => dateTime.slice(0, 19);

/** Whether the language's own short time has 24 hours. */
const has24Hours = (language: string) => !dateFormatter(language, { timeStyle: 'short' }).resolvedOptions().hour12;

/** Angular's pattern for a time. All English-speaking countries see "2:05 PM", also the United Kingdom. */
export const shortTimeIn = (language: string): string => (language.startsWith('en') ? 'h:mm a' : 'shortTime');

/** A time of day: "2:05 PM", or the short format of other languages. Can be injected. */
@Pipe({ name: 'plaTime', pure: false })
@Injectable({ providedIn: 'root' })
export class PlaTimePipe implements PipeTransform {
  private readonly language = injectLanguage();
  private readonly dates = inject(PlaDatePipe);

  /**
   * @param timeZone a name such as "America/Toronto" or an offset; without one, the device's
   * @param english a pattern of Angular's date pipe that a setting asks for. Other languages have their own
   *   short format, unless the setting asks for 24 hours and that format has 12.
   */
  transform(time: MaybeTime, timeZone?: string | null, english = 'h:mm a'): string {
    const language = this.language();
    const keepsPattern = language.startsWith('en') || (english.startsWith('H') && !has24Hours(language));
    return this.dates.transform(time, keepsPattern ? english : 'shortTime', timeZone);
  }
}

/** "9:00 AM – 5:30 PM" for a start and an end, or a single time if the other is missing. Can be injected. */
@Pipe({ name: 'plaTimeRange', pure: false })
@Injectable({ providedIn: 'root' })
export class PlaTimeRangePipe implements PipeTransform {
  private readonly language = injectLanguage();
  private readonly times = inject(PlaTimePipe);

  transform(range: readonly [start: MaybeTime, end: MaybeTime], timeZone?: string | null, english?: string): string {
    return this.join(range.map(time => this.times.transform(time, timeZone, english)));
  }

  /** @param english what the product puts between two times in English */
  join(times: readonly string[], english = ' – '): string {
    return times.filter(Boolean).join(this.language().startsWith('en') ? english : ' – ');
  }
}

/** A date and time: "Mar 3, 2025, 2:05 PM". Can be injected. */
@Pipe({ name: 'plaDateTime', pure: false })
@Injectable({ providedIn: 'root' })
export class PlaDateTimePipe implements PipeTransform {
  private readonly dates = inject(PlaDatePipe);
  private readonly times = inject(PlaTimePipe);

  /** @param format date format, as for `plaDate` */
  transform(value: MaybeTime, format?: string | null, timeZone?: string | null): string {
    const day = this.dates.transform(value, format, timeZone);
    return day && `${day}, ${this.times.transform(value, timeZone)}`;
  }
}

type DurationParts = Partial<Record<'year' | 'month' | 'hour' | 'minute' | 'second', number>>;

/** Minutes as "1h 5m", in German "1 Std. 5 Min.". Can be injected. */
@Pipe({ name: 'plaDuration', pure: false })
@Injectable({ providedIn: 'root' })
export class PlaDurationPipe implements PipeTransform {
  private readonly language = injectLanguage();

  /** @param english "short" writes "1 hr 5 min"; "long" has whole words in every language */
  transform(
    duration: number | DurationParts | null | undefined,
    english: 'narrow' | 'short' | 'long' = 'narrow',
  ): string {
    if (duration == null) return '';
    if (typeof duration === 'number') {
      const minutes = Math.abs(duration);
      const text = this.transform({ hour: Math.floor(minutes / 60), minute: minutes % 60 }, english);
      return duration < 0 ? `-${text}` : text;
    }
    const language = this.language();
    const style = language.startsWith('en') || english === 'long' ? english : 'short';
    return Object.entries(duration)
      .map(([unit, value]) => numberFormatter(language, { style: 'unit', unit, unitDisplay: style }).format(value))
      .join(' ');
  }
}
