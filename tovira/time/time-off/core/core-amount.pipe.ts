/*
 * Formats an amount for display: a currency amount goes straight to the currency pipe, while hours
 * first pick a singular or plural translation key and then fill it with the formatted number.
 */
import { Pipe, inject, type PipeTransform } from '@angular/core';
import { TranslationService } from '@frame/language';
import { PlaCurrencyPipe, PlaNumberPipe, roundDecimal } from '@tovira/ui';
import { CorePlanType } from './core-time-off-api';

/** "8.00 hours" for an hours plan, US dollars for any other. Impure: it follows the language. */
@Pipe({ name: 'coreAmount', pure: false })
export class CoreAmountPipe implements PipeTransform {
  private readonly translation = inject(TranslationService);
  private readonly currency = inject(PlaCurrencyPipe);
  private readonly numbers = inject(PlaNumberPipe);

  /**
   * A caller that always deals in hours can leave out the type.
   */
  transform(amount: number, type: CorePlanType = CorePlanType.Hours): string {
    if (type !== CorePlanType.Hours) return this.currency.format(amount, 'USD');
    const key = this.numbers.isSingular(amount, 2) ? 'mobile.time.hourWithValue' : 'mobile.time.hoursWithValue';
    // '1.2-2' asks for at least one digit before the decimal point and exactly two after it.
    return this.translation.instant(key, { value: this.numbers.transform(roundDecimal(amount), '1.2-2') });
  }
}
