import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import { LanguageService } from '@frame/language';
import { DateFormatterService } from '@frame/language/date-formatter.service';
import { dateFormatter } from './formatters';
import { toDate, type DateValue } from './local-days';

type MaybeDate = DateValue | null | undefined;
export type DateRangeValue =
  { start?: MaybeDate; end?: MaybeDate; startDate?: MaybeDate; endDate?: MaybeDate } | readonly MaybeDate[];

const CLOCK = { hour: 'numeric', minute: '2-digit', second: '2-digit' } as const;
const MEDIUM = { year: 'numeric', month: 'short', day: 'numeric' } as const;

/** Formats whose parts are in a different order in each language. */
const IN_WORDS: Record<string, Intl.DateTimeFormatOptions | undefined> = {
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
  'MMMM, d hh:mm:ss': { month: 'long', day: 'numeric', ...CLOCK },
  'MMMM, d yyyy hh:mm:ss': { year: 'numeric', month: 'long', day: 'numeric', ...CLOCK },
  'MMMM y': { month: 'long', year: 'numeric' },
  'EEE MMM d': { weekday: 'short', month: 'short', day: 'numeric' },
  'EEE MMM d, yyyy': { weekday: 'short', ...MEDIUM },
  'EEE MMM dd, yyyy': { weekday: 'short', ...MEDIUM, day: '2-digit' },
  'EEE, MMM d, y': { weekday: 'short', ...MEDIUM },
  'EEEE, MMM d': { weekday: 'long', month: 'short', day: 'numeric' },
  'EEEE, MMMM d': { weekday: 'long', month: 'long', day: 'numeric' },
  'EEEE, MMMM d, y': { weekday: 'long', year: 'numeric', month: 'long', day: 'numeric' },
};

/** In English, these patterns are used literally, without a comma after the weekday. */
const AS_IN_ENGLISH = /^EEE MMM| do$|^MMMM,/;

const ordinals = new Intl.PluralRules('en', { type: 'ordinal' });
const ORDINAL_ENDINGS: Record<string, string | undefined> = { one: 'st', two: 'nd', few: 'rd' };

/**
 * A date whose local time on this device equals the time in the given zone. A text without an offset isn't converted.
 */
function wallClock(value: MaybeDate, timeZone?: string | null): Date | null {
  if (value == null || value === '') return null;
  const date = toDate(value);
  if (Number.isNaN(date.getTime())) return null;
  if (!timeZone || (typeof value === 'string' && !/T.*(Z|[+-]\d\d:?\d\d)$/.test(value))) return date;
  const [, sign, hours, minutes] = /^([+-])(\d\d):?(\d\d)$/.exec(timeZone) ?? [];
  if (sign) return wallClock(date.getTime() + Number(`${sign}1`) * (+hours * 60 + +minutes) * 60_000, 'UTC');
  try {
    // Swedish dates are in ISO format.
    const text = dateFormatter('sv-SE', { dateStyle: 'short', timeStyle: 'medium', timeZone }).format(date);
    return new Date(text.replace(' ', 'T'));
  } catch {
    // This device doesn't support the time zone.
    return date;
  }
}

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

/** Caches the last result: these pipes are impure, so that they follow the language. */
function lastText() {
  let last = { key: '', text: '' };
  return (inputs: unknown[], make: () => string) => {
    const key = JSON.stringify(inputs);
    if (key !== last.key) last = { key, text: make() };
    return last.text;
  };
}

/** A date in the user's language, or an empty text if there is none. Can be injected. */
@Pipe({ name: 'plaDate', pure: false })
@Injectable({ providedIn: 'root' })
export class PlaDatePipe implements PipeTransform {
  private readonly languages = inject(LanguageService);
  private readonly dates = inject(DateFormatterService);
  private readonly remember = lastText();

  /**
   * @param format "materialDate" ("Mon, Mar 3"), or a name or pattern of Angular's date pipe; without one "Mar 3, 2025".
   * "do" at its end is the ordinal day: "Mar 3rd".
   * @param timeZone a name such as "America/Toronto" or an offset; without one, the device's
   */
  transform(value: MaybeDate, format?: string | null, timeZone?: string | null): string {
    const language = this.languages.normalizeToSupportedLanguage(this.languages.getCurrentLanguage());
    return this.remember([value, format, timeZone, language], () => {
      const date = wallClock(value, timeZone);
      if (!date) return '';
      const isAsWritten = language.startsWith('en') && AS_IN_ENGLISH.test(format ?? '');
      const options = format ? IN_WORDS[format] : MEDIUM;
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
