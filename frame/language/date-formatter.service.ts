import { formatDate } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { registerFormatData } from './format-data';
import { LanguageService } from './language.service';

/** Formats dates. Not exported by `index.ts`, because the formats of all languages would be loaded at the start. */
@Injectable({ providedIn: 'root' })
export class DateFormatterService {
  private readonly languages = inject(LanguageService);

  constructor() {
    registerFormatData();
  }

  /**
   * @param pattern such as "MM/dd/yyyy"
   * @param timeZone an offset such as "+0200" or "UTC"; without one, the device's own
   * @param language a language code; without one, the app's current language
   */
  format(date: Date | string | number, pattern: string, timeZone?: string | null, language?: string | null): string {
    const locale = this.languages.normalizeToSupportedLanguage(language ?? this.languages.getCurrentLanguage());
    return formatDate(date, pattern, locale, timeZone ?? undefined);
  }
}
