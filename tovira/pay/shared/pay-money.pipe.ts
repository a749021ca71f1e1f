import { inject, Injectable, Pipe, type PipeTransform } from '@angular/core';
import { PlaCurrencyPipe } from '@tovira/ui';
import type { Observable } from 'rxjs';
import type { PayCurrency } from '../statements/pay-statements-api';

type Amount = number | null | undefined;

/**
 * `plaCurrency` with the currency fields of a record: `amount | payMoney: statement | async`. Injectable.
 * Without a symbol of the record's own, it takes the short one: "CA$" beside the "$" of a statement would look like
 * another currency. Numbers are written as the user's language does, and not as the culture of those records that have
 * one: the next page would write the same amount in another way.
 */
@Pipe({ name: 'payMoney' })
@Injectable({ providedIn: 'root' })
export class PayMoneyPipe implements PipeTransform {
  private readonly currency = inject(PlaCurrencyPipe);

  transform(amount: Amount, { currencyCode, currencySymbol }: PayCurrency): Observable<string> {
    return this.currency.transform(amount, currencyCode, currencySymbol ?? shortSymbol(currencyCode));
  }

  /** The same text, synchronously. */
  format(amount: Amount, { currencyCode, currencySymbol }: PayCurrency, maxDecimals?: number): string {
    const symbol = currencySymbol ?? shortSymbol(currencyCode);
    return this.currency.format(amount, currencyCode, symbol, undefined, maxDecimals);
  }
}

function shortSymbol(currency: string | null | undefined): string | undefined {
  if (!currency || !/^[a-z]{3}$/i.test(currency)) return undefined;
  const format = new Intl.NumberFormat('en', { style: 'currency', currency, currencyDisplay: 'narrowSymbol' });
  return format.formatToParts(0).find(({ type }) => type === 'currency')?.value;
}
