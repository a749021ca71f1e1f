/*
 * Formats a contribution as money, percent, a plain rate or a "varies" text, depending on its
 * type, and returns it at once, so templates need no async pipe after it.
 */
import { inject, Pipe, type PipeTransform } from '@angular/core';
import { TranslationService } from '@frame/language';
import { PlaNumberPipe } from '@tovira/ui';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import { ContributionType } from './retirement-api';

/** A contribution per pay, written as its type asks. */
@Pipe({ name: 'getContribution' })
export class ContributionPipe implements PipeTransform {
  private readonly money = inject(PayMoneyPipe);
  private readonly numbers = inject(PlaNumberPipe);
  private readonly translation = inject(TranslationService);

  /**
   * The currency code matters for amounts only. Rates keep four decimals, so 1.5 becomes 1.5000. A
   * type outside the four cases gives an empty string instead of undefined.
   */
  transform(type: ContributionType, value: number, currencyCode?: string): string {
    switch (type) {
      case ContributionType.AMOUNT:
        return this.money.format(value, { currencyCode });
      case ContributionType.PERCENT:
        return this.numbers.transform(value, '1.2-2', { style: 'percent' });
      case ContributionType.RATE:
        return this.numbers.transform(value, '1.4-4');
      case ContributionType.NONE:
        return this.translation.instant('mobile.common.varies');
      default:
        return '';
    }
  }
}
