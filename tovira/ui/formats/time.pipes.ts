import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import { LanguageService } from '@frame/language';
import { DateFormatterService } from '@frame/language/date-formatter.service';
import { PlaDatePipe, type DateFormat } from './date.pipe';
import { dateFormatter, numberFormatter, withUnits } from './formatters';
import { lastText } from './last-text';
import { timeOfDay, type MaybeDate } from './wall-clock';

function injectLanguage() {
  const languages = inject(LanguageService);
  return () => languages.normalizeToSupportedLanguage(languages.getCurrentLanguage());
}

/** The local time in a date-time text, without its offset, so that no time zone shifts it. */
export const withoutOffset = (dateTime: string): string => dateTime.slice(0, 19);

/** Whether the language's own short time has 24 hours. */
const has24Hours = (language: string) => !dateFormatter(language, { timeStyle: 'short' }).resolvedOptions().hour12;

/**
 * Angular's pattern for a time. All English-speaking countries see "2:05 PM", also the United Kingdom.
 *
 * @param pattern such as "HH:mm", if a company or user has set one. Only English follows it exactly. Other languages have
 *   their own short format, unless that has 12 hours and the pattern has 24.
 */
export const timePatternIn = (language: string, pattern = 'h:mm a'): string =>
  language.startsWith('en') || (pattern.startsWith('H') && !has24Hours(language)) ? pattern : 'shortTime';

/** A time of day: "2:05 PM", or the short format of other languages. Can be injected. */
@Pipe({ name: 'plaTime', pure: false })
@Injectable({ providedIn: 'root' })
export class PlaTimePipe implements PipeTransform {
  private readonly language = injectLanguage();
  private readonly dates = inject(DateFormatterService);
  private readonly remember = lastText();

  /**
   * @param timeZone a name such as "America/Toronto" or an offset; without one, the device's
   * @param wanted the pattern that a company or user has set
   */
  transform(time: MaybeDate, timeZone?: string | null, wanted?: string): string {
    const language = this.language();
    const pattern = timePatternIn(language, wanted);
    return this.remember([time, pattern, timeZone, language], () => {
      const date = timeOfDay(time, timeZone);
      if (!date) return '';
      const text = this.dates.format(date, pattern, null, language);
      // Keeps "14 h 05" on one line.
      return pattern === 'shortTime' ? text.replaceAll(' ', '\u00a0') : text;
    });
  }
}

/** "9:00 AM – 5:30 PM" for a start and an end, or a single time if the other is missing. Can be injected. */
@Pipe({ name: 'plaTimeRange', pure: false })
@Injectable({ providedIn: 'root' })
export class PlaTimeRangePipe implements PipeTransform {
  private readonly language = injectLanguage();
  private readonly times = inject(PlaTimePipe);

  transform(range: readonly [start: MaybeDate, end: MaybeDate], timeZone?: string | null, pattern?: string): string {
    return this.join(range.map(time => this.times.transform(time, timeZone, pattern)));
  }

  /** @param separator for English; other languages always have a dash */
  join(times: readonly string[], separator = ' – '): string {
    return times.filter(Boolean).join(this.language().startsWith('en') ? separator : ' – ');
  }
}

/** A date and time: "Mar 3, 2025, 2:05 PM". Can be injected. */
@Pipe({ name: 'plaDateTime', pure: false })
@Injectable({ providedIn: 'root' })
export class PlaDateTimePipe implements PipeTransform {
  private readonly dates = inject(PlaDatePipe);
  private readonly times = inject(PlaTimePipe);

  /** @param format of the date, as for `plaDate` */
  transform(value: MaybeDate, format?: DateFormat | null, timeZone?: string | null): string {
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

  /** @param style in English: "short" writes "1 hr 5 min". "long" has whole words in every language. */
  transform(
    duration: number | DurationParts | null | undefined,
    style: 'narrow' | 'short' | 'long' = 'narrow',
  ): string {
    if (duration == null) return '';
    if (typeof duration === 'number') {
      const minutes = Math.abs(duration);
      const text = this.transform({ hour: Math.floor(minutes / 60), minute: minutes % 60 }, style);
      return duration < 0 ? `-${text}` : text;
    }
    const language = this.language();
    const unitDisplay = language.startsWith('en') || style === 'long' ? style : 'short';
    const parts = Object.entries(duration).map(([unit, value]) =>
      numberFormatter(language, { style: 'unit', unit, unitDisplay }).format(value),
    );
    return withUnits(parts.join(' '), language);
  }
}
