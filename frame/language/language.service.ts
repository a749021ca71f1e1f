/*
 * Maps language codes from outside to the codes the app supports, and tells the current and the
 * device's language. Lookups go from the exact code to an alias, then to the part before the
 * hyphen, and end at the default, so normalizing always gives a code with formats.
 */
import { inject, Injectable } from '@angular/core';
import { pageWindow } from '@frame/contracts/injection-tokens';
import {
  DEFAULT_LANGUAGE,
  isSupportedLanguage,
  pelloraLanguageAliases,
  pelloraToIsoCultureCodes,
  type SupportedLanguage,
} from './supported-languages';
import { TranslationService } from './translation.service';

@Injectable({ providedIn: 'root' })
export class LanguageService {
  private readonly translation = inject(TranslationService);
  private readonly window = inject(pageWindow);

  /** The supported code for a language, or the default one. Case-sensitive. */
  normalizeToSupportedLanguage(code: string | null | undefined): SupportedLanguage {
    if (!code) return DEFAULT_LANGUAGE;
    if (isSupportedLanguage(code)) return code;
    // `hasOwn` keeps inherited names such as "constructor" from counting as aliases.
    if (Object.hasOwn(pelloraLanguageAliases, code)) return pelloraLanguageAliases[code];
    const parts = code.split('-');
    // "en-AU" gives "en", but "zh-Hant-TW" has three parts and gives the default. Aliases aren't
    // tried for the first part.
    return parts.length === 2 && isSupportedLanguage(parts[0]) ? parts[0] : DEFAULT_LANGUAGE;
  }

  /** Angular's formats of dates and numbers for a language. @public */
  async getLocaleFormatData(code: string | null | undefined): Promise<unknown> {
    // Imported on demand, so that this service doesn't pull the formats of all languages into the
    // app's start.
    const { formatDataOf } = await import('./format-data');
    return formatDataOf(this.normalizeToSupportedLanguage(code));
  }

  /**
   * Rejects, rather than throws, if the browser names no language.
   */
  async getDeviceLanguage(): Promise<string> {
    const navigator = this.window.navigator as Navigator & { userLanguage?: string };
    const language = navigator.language || navigator.userLanguage;
    if (!language) throw new Error("Couldn't detect device language");
    return language;
  }

  getCurrentLanguage(): string {
    // Before the first language is in use, this is the default.
    return this.translation.currentLang ?? DEFAULT_LANGUAGE;
  }

  /** The ISO code for one of the main product's culture codes. @public */
  getPelloraToIsoCultureCode(code: string): string | undefined {
    return Object.hasOwn(pelloraToIsoCultureCodes, code) ? pelloraToIsoCultureCodes[code] : undefined;
  }
}
