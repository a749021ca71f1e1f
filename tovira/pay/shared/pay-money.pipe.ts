import { inject, Injectable, Pipe, type PipeTransform } from '@angular/core';
import { PlaCurrencyPipe } from '@tovira/ui';
import type { Observable } from 'rxjs';
import type { PayCurrency } from '../statements/pay-statements-api';

type Amount = number | null | undefined;

/**
 * `plaCurrency` with the currency fields of a record: `amount | payMoney: statement | async`. Injectable.
 * Numbers are written as the user's language does, and not as the culture of those records that have one: the next page
 * would write the same amount in another way.
 */
@Pipe({ name: 'payMoney' })
@Injectable({ providedIn: 'root' })
export class PayMoneyPipe implements PipeTransform {
  private readonly currency = inject(PlaCurrencyPipe);

  transform(amount: Amount, { currencyCode, currencySymbol }: PayCurrency): Observable<string> {
    return this.currency.transform(amount, currencyCode, currencySymbol);
  }

  /** The same text, synchronously. */
  format(amount: Amount, { currencyCode, currencySymbol }: PayCurrency, maxDecimals?: number): string {
    return this.currency.format(amount, currencyCode, currencySymbol, undefined, maxDecimals);
  }
}
