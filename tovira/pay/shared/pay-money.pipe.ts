import { inject, Pipe, type PipeTransform } from '@angular/core';
import { PlaCurrencyPipe } from '@tovira/ui';
import type { Observable } from 'rxjs';
import type { PayCurrency } from '../statements/pay-statements-api';

/** `plaCurrency` with the currency fields of a record: `amount | payMoney: statement | async`. */
@Pipe({ name: 'payMoney' })
export class PayMoneyPipe implements PipeTransform {
  private readonly currency = inject(PlaCurrencyPipe);

  transform(
    amount: number | null | undefined,
    { currencyCode, currencySymbol, cultureIsoCode }: PayCurrency,
  ): Observable<string> {
    return this.currency.transform(amount, currencyCode, currencySymbol, cultureIsoCode);
  }
}
