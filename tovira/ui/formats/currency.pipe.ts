import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import { LanguageService, TranslationService } from '@frame/language';
import { map, type Observable } from 'rxjs';
import { numberFormatter } from './formatters';
import { roundDecimal } from './round-decimal';

type Amount = number | string | null | undefined;
type Code = string | null | undefined;

/** The ISO code for no currency. Amounts in it have no sign. */
export const NO_CURRENCY = 'XXX';

/** Users see their own currency, so Canadians read "$31.25" in English, too, and not "CA$31.25". */
const currencyFormatter = (locale: string, currency: string, maximumFractionDigits?: number): Intl.NumberFormat =>
  numberFormatter(locale, { style: 'currency', currency, currencyDisplay: 'narrowSymbol', maximumFractionDigits });

/**
 * Formats an amount of money, as a stream that follows the language: `amount | plaCurrency: code | async`. Can be
 * injected.
 */
@Pipe({ name: 'plaCurrency' })
@Injectable({ providedIn: 'root' })
export class PlaCurrencyPipe implements PipeTransform {
  private readonly languages = inject(LanguageService);
  private readonly translation = inject(TranslationService);

  /**
   * @param symbol replaces the currency's usual symbol
   * @param culture determines the number format; defaults to the user's language
   * @param maxDecimals if a rate may have more decimals than the currency
   */
  transform(
    amount: Amount,
    currencyCode?: Code,
    symbol?: Code,
    culture?: Code,
    maxDecimals?: number,
  ): Observable<string> {
    return this.translation.currentLang$.pipe(
      map(language => this.format(amount, currencyCode, symbol, culture || language, maxDecimals)),
    );
  }

  /** The same text, synchronously. Empty if the amount isn't a number. */
  format(amount: Amount, currencyCode?: Code, symbol?: Code, culture?: Code, maxDecimals?: number): string {
    if (amount == null || amount === '' || !Number.isFinite(Number(amount))) return '';
    const currency = currencyCode && /^[a-z]{3}$/i.test(currencyCode) ? currencyCode : 'USD';
    const format = currencyFormatter(this.localeOf(culture), currency, maxDecimals);
    return format
      .formatToParts(roundDecimal(Number(amount), format.resolvedOptions().maximumFractionDigits))
      .map(({ type, value }) => {
        if (type !== 'currency') return value;
        return currency === NO_CURRENCY ? '' : symbol || value;
      })
      .join('')
      .trim();
  }

  private localeOf(culture: Code): string {
    const language = this.languages.normalizeToSupportedLanguage(this.languages.getCurrentLanguage());
    try {
      return Intl.NumberFormat.supportedLocalesOf(culture || language)[0] ?? language;
    } catch {
      // Not a valid language code.
      return language;
    }
  }
}
