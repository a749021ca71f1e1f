import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import { LanguageService } from '@frame/language';
import { DateFormatterService } from '@frame/language/date-formatter.service';
import { dateFormatter } from './formatters';
import { lastText } from './last-text';
import { wallClock, type MaybeDate } from './wall-clock';

export type DateRangeValue =
  { start?: MaybeDate; end?: MaybeDate; startDate?: MaybeDate; endDate?: MaybeDate } | readonly MaybeDate[];

const CLOCK = { hour: 'numeric', minute: '2-digit', second: '2-digit' } as const;
const MEDIUM = { year: 'numeric', month: 'short', day: 'numeric' } as const;

/**
 * The patterns for `plaDate`, as English has them, and what they contain: other languages have their own order and
 * punctuation. Add a new pattern here.
 */
const PATTERNS = {
  materialDate: { weekday: 'short', month: 'short', day: 'numeric' },
  'MM/dd/yyyy': { year: 'numeric', month: '2-digit', day: '2-digit' },
  'MMM d, y': MEDIUM,
  'MMM d, yyyy': MEDIUM,
  'MMM dd, yyyy': { ...MEDIUM, day: '2-digit' },
  'MMM d': { month: 'short', day: 'numeric' },
  'MMM do': { month: 'short', day: 'numeric' },
  'EEEE do': { weekday: 'long', day: 'numeric' },
  'MMMM d': { month: 'long', day: 'numeric' },
  'MMMM, d': { month: 'long', day: 'numeric' },
  'MMMM, d h:mm:ss a': { month: 'long', day: 'numeric', ...CLOCK },
  'MMMM, d yyyy h:mm:ss a': { year: 'numeric', month: 'long', day: 'numeric', ...CLOCK },
  'MMMM y': { month: 'long', year: 'numeric' },
  'EEE MMM d': { weekday: 'short', month: 'short', day: 'numeric' },
  'EEE MMM d, yyyy': { weekday: 'short', ...MEDIUM },
  'EEE MMM dd, yyyy': { weekday: 'short', ...MEDIUM, day: '2-digit' },
  'EEE, MMM d, y': { weekday: 'short', ...MEDIUM },
  'EEEE, MMM d': { weekday: 'long', month: 'short', day: 'numeric' },
  'EEEE, MMMM d': { weekday: 'long', month: 'long', day: 'numeric' },
  'EEEE, MMMM d, y': { weekday: 'long', year: 'numeric', month: 'long', day: 'numeric' },
} satisfies Record<string, Intl.DateTimeFormatOptions>;

/** What `plaDate` accepts. For the names and single parts, Angular has the form of each language. */
export type DateFormat = keyof typeof PATTERNS | 'shortDate' | 'longDate' | 'fullDate' | 'd' | 'EEE';

const OPTIONS: Partial<Record<DateFormat, Intl.DateTimeFormatOptions>> = PATTERNS;

/** In English, these patterns are used literally, without a comma after the weekday. */
const AS_IN_ENGLISH = /^EEE MMM| do$|^MMMM,/;

const ordinals = new Intl.PluralRules('en', { type: 'ordinal' });
const ORDINAL_ENDINGS: Record<string, string | undefined> = { one: 'st', two: 'nd', few: 'rd' };

/** "Mar 3 – 16, 2025" in the given language. In an open range, one side of the dash is empty. */
export function formatRangeFromMomentDate(
  start: MaybeDate,
  end: MaybeDate,
  language: string,
  timeZone?: string | null,
): string {
  const [from, to] = [wallClock(start, timeZone), wallClock(end, timeZone)];
  const format = dateFormatter(language, MEDIUM);
  if (from && to && from <= to) return format.formatRange(from, to);
  if (!from && !to) return '';
  return `${from ? format.format(from) : ''} – ${to ? format.format(to) : ''}`.trim();
}

/** A date in the user's language, or an empty text if there is none. Can be injected. */
@Pipe({ name: 'plaDate', pure: false })
@Injectable({ providedIn: 'root' })
export class PlaDatePipe implements PipeTransform {
  private readonly languages = inject(LanguageService);
  private readonly dates = inject(DateFormatterService);
  private readonly remember = lastText();

  /**
   * @param format such as "materialDate" ("Mon, Mar 3") or "MMM do" ("Mar 3rd"); without one "Mar 3, 2025"
   * @param timeZone a name such as "America/Toronto" or an offset; without one, the device's
   */
  transform(value: MaybeDate, format?: DateFormat | null, timeZone?: string | null): string {
    const language = this.languages.normalizeToSupportedLanguage(this.languages.getCurrentLanguage());
    return this.remember([value, format, timeZone, language], () => {
      const date = wallClock(value, timeZone);
      if (!date) return '';
      const isAsWritten = language.startsWith('en') && AS_IN_ENGLISH.test(format ?? '');
      const options = format ? OPTIONS[format] : MEDIUM;
      if (options && !isAsWritten) return dateFormatter(language, options).format(date);
      const text = this.dates.format(date, format!.replace(/ do$/, ' d'), null, language);
      return format!.endsWith(' do') ? text + (ORDINAL_ENDINGS[ordinals.select(date.getDate())] ?? 'th') : text;
    });
  }
}

export const endsOf = (range: DateRangeValue): readonly MaybeDate[] =>
  'length' in range ? range : [range.start ?? range.startDate, range.end ?? range.endDate];

/** A date range as text: {`start`, `end`}, {`startDate`, `endDate`} or a pair. Can be injected. */
@Pipe({ name: 'plaDateRange', pure: false })
@Injectable({ providedIn: 'root' })
export class DateRangePipe implements PipeTransform {
  private readonly languages = inject(LanguageService);
  private readonly remember = lastText();

  transform(range: DateRangeValue | null | undefined, timeZone?: string | null): string {
    if (!range) return '';
    const [start, end] = endsOf(range);
    const language = this.languages.normalizeToSupportedLanguage(this.languages.getCurrentLanguage());
    return this.remember([start, end, timeZone, language], () =>
      formatRangeFromMomentDate(start, end, language, timeZone),
    );
  }
}
