import { inject, Pipe, type PipeTransform } from '@angular/core';
import { LanguageService, TranslationService } from '@frame/language';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import { ContributionType } from './retirement-api';

/** A contribution per pay, written as its type asks. */
@Pipe({ name: 'getContribution' })
export class ContributionPipe implements PipeTransform {
  private readonly money = inject(PayMoneyPipe);
  private readonly languages = inject(LanguageService);
  private readonly translation = inject(TranslationService);

  transform(type: ContributionType, value: number, currencyCode?: string): string {
    const language = this.languages.getCurrentLanguage();
    switch (type) {
      case ContributionType.AMOUNT:
        return this.money.format(value, { currencyCode });
      case ContributionType.PERCENT:
        return value.toLocaleString(language, { style: 'percent', minimumFractionDigits: 2 });
      case ContributionType.RATE:
        return value.toLocaleString(language, { minimumFractionDigits: 4 });
      case ContributionType.NONE:
        return this.translation.instant('mobile.common.varies');
      default:
        return '';
    }
  }
}
