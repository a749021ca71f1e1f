import { formatDate } from '@angular/common';
import { Pipe, inject, type PipeTransform } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslationService } from '@frame/language';
import { PlaDatePipe, type DateFormat } from '@tovira/ui/formats/date.pipe';
import { daysBetween, endOfDay, isDay, isoDay, toDate } from '@tovira/ui/formats/local-days';
import { DEFAULT, type SanitizeConfig } from '@tovira/ui/formats/sanitize-html';
import { GivingPreferences } from './giving-preferences';

const DAY_MS = 24 * 60 * 60 * 1000;

export const GivingDateFormat = {
  ShortMonthWithDay: 'MMM d',
  ShortMonthWithDayAndYear: 'MMM d, yyyy',
} as const;

/** With a day of two digits: "Mar 03, 2025". */
export const DEDUCTION_END_FORMAT = 'MMM dd, yyyy';

export const SANITIZE_CONFIG: SanitizeConfig = {
  allowedTags: DEFAULT.allowedTags,
  allowedAttributes: { '*': ['class', 'style'], a: ['href', 'name', 'target', 'title'], img: ['src'] },
};

export const isSameDay = (one: string, other: string): boolean => isoDay(one) === isoDay(other);

/** The last day of a campaign, which servers may send as midnight. Null if the campaign ends at another time. */
function lastDayOf(end: string | Date): string | null {
  const day = typeof end === 'string' ? end.replace(/T00:00(:00(\.0+)?)?Z?$/, '') : null;
  return isDay(day) ? day : null;
}

/** When a campaign stops to accept donations. If its end has no time, it accepts them until that day is over. */
export function closingTimeOf(end: string | Date): Date {
  const lastDay = lastDayOf(end);
  return toDate(lastDay ? endOfDay(lastDay) : end);
}

/**
 * Without this, Angular would read a date-time without an offset as local time, and show the day before east of UTC.
 */
function asUtc(value: string | Date): Date {
  return new Date(typeof value === 'string' && /T[\d:.]+$/.test(value) ? `${value}Z` : value);
}

/** A pay date, in UTC and as the user prefers dates. Impure, so that it follows the language. */
@Pipe({ name: 'corePreferenceDate', pure: false })
export class CorePreferenceDatePipe implements PipeTransform {
  private readonly dates = inject(PlaDatePipe);
  private readonly preferences = toSignal(inject(GivingPreferences).getUserPreferences());

  /** @param pattern in either case: "mm/dd/yyyy" is month, day and year */
  static getPreferencesFormat(value: string | Date, pattern: string): string {
    const angularPattern = pattern.toUpperCase().replace(/[DY]/g, token => token.toLowerCase());
    return formatDate(asUtc(value), angularPattern, 'en-US', 'UTC');
  }

  transform(value: string | Date | null | undefined, format?: DateFormat): string {
    if (!value) return '';
    const dateFormat = this.preferences()?.dateFormat;
    return dateFormat
      ? CorePreferenceDatePipe.getPreferencesFormat(value, dateFormat)
      : this.dates.transform(asUtc(value), format, 'UTC');
  }
}

/** How much longer a campaign accepts donations, including today. */
@Pipe({ name: 'campaignDaysLeft' })
export class CampaignDaysLeftPipe implements PipeTransform {
  private readonly translation = inject(TranslationService);

  transform(endDate: string | Date | null | undefined): string {
    if (!endDate) return this.translation.instant('mobile.giving.noEndDate');
    const lastDay = lastDayOf(endDate);
    const wholeDays = lastDay
      ? daysBetween(new Date(), lastDay)
      : Math.trunc((toDate(endDate).getTime() - Date.now()) / DAY_MS);
    const daysRemaining = Math.max(0, wholeDays + 1);
    return daysRemaining === 1
      ? this.translation.instant('mobile.giving.lastDay')
      : this.translation.instant('mobile.giving.numberOfDaysLeft', { daysRemaining });
  }
}
