import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import { LanguageService } from '@frame/language';
import { numberFormatter, pluralRules } from './formatters';

/**
 * Formats a number in the user's language. Angular's own pipe would add its locale data to the initial bundle. Can be
 * injected.
 */
@Pipe({ name: 'plaNumber', pure: false })
@Injectable({ providedIn: 'root' })
export class PlaNumberPipe implements PipeTransform {
  private readonly languages = inject(LanguageService);

  /** @param digits minimum number of integer digits, then minimum and maximum number of decimals, as in "1.0-3" */
  transform(value: number | null | undefined, digits = '1.0-3', options?: Intl.NumberFormatOptions): string {
    if (value == null) return '';
    const [minimumIntegerDigits, minimumFractionDigits, maximumFractionDigits] = digits.split(/[.-]/).map(Number);
    const language = this.languages.normalizeToSupportedLanguage(this.languages.getCurrentLanguage());
    const digitOptions = { minimumIntegerDigits, minimumFractionDigits, maximumFractionDigits };
    return numberFormatter(language, { ...digitOptions, ...options }).format(value);
  }

  /**
   * Whether an amount takes the singular: "0.25 days" in English, but "0,25 jour" in French.
   *
   * @param decimals that are always shown: "1 hour", but "1.00 hours"
   */
  isSingular(amount: number | null | undefined, decimals = 0): boolean {
    const language = this.languages.normalizeToSupportedLanguage(this.languages.getCurrentLanguage());
    return pluralRules(language, { minimumFractionDigits: decimals }).select(amount ?? 0) === 'one';
  }
}
