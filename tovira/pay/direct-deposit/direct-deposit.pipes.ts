/*
 * Turns account types, allocations and deposit types into translation keys or finished text for
 * the templates. The allocation pipe and the deposit type pipe share one rule for the wording of
 * "entire" and "remaining" amount, so a list and a form name the same choice alike.
 */
import { inject, Injectable, Pipe, type PipeTransform } from '@angular/core';
import { TranslationService } from '@frame/language';
import { PlaNumberPipe } from '@tovira/ui';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import {
  DirectDepositAccountType,
  DirectDepositAllocationType,
  type DirectDeposit,
  type DirectDepositAllocation,
} from './direct-deposit-api';

/**
 * A type that isn't listed here is shown as it came, because the pipe falls back to its input.
 */
const ACCOUNT_TYPES = new Map<string, string>([
  [DirectDepositAccountType.Checking, 'mobile.pay.checking'],
  [DirectDepositAccountType.Savings, 'mobile.pay.savings'],
  [DirectDepositAccountType.DebitCard, 'mobile.pay.directDeposit.debitCard'],
]);

/**
 * An account that stands alone receives the entire amount; beside others it receives what remains.
 */
const restKey = (isAlone: boolean) =>
  isAlone ? 'mobile.pay.directDeposit.entireAmount' : 'mobile.pay.directDeposit.remainingAmount';

/** The translation key of an account type. */
@Pipe({ name: 'plaAccountType' })
export class AccountTypePipe implements PipeTransform {
  transform(type: string): string {
    return ACCOUNT_TYPES.get(type) ?? type;
  }
}

/** How much an account receives, in words. `count` is the number of accounts in its group. */
@Pipe({ name: 'plaAllocationType' })
export class AllocationTypePipe implements PipeTransform {
  private readonly translation = inject(TranslationService);
  private readonly numbers = inject(PlaNumberPipe);
  private readonly money = inject(PayMoneyPipe);

  transform({ type, value }: DirectDepositAllocation, count: number, currencyCode?: string): string {
    switch (type) {
      case DirectDepositAllocationType.AvailableAmount:
        // This count includes the account itself, so 1 means alone. The deposit type pipe below
        // gets a list without the account, where alone means empty.
        return this.translation.instant(restKey(count === 1));
      case DirectDepositAllocationType.DollarAmount:
        return this.money.format(value, { currencyCode });
      case DirectDepositAllocationType.Percent:
        // Percentages are held as whole numbers, while the percent style multiplies by 100: 12.5
        // is passed as 0.125 and reads as 12.50 %.
        return this.numbers.transform(value / 100, '1.2-2', { style: 'percent' });
      default:
        return '';
    }
  }
}

/** The translation key of a deposit type for an account beside these others. */
@Pipe({ name: 'plaEntireRemainingNamePipe' })
@Injectable({ providedIn: 'root' })
export class EntireRemainingNamePipe implements PipeTransform {
  transform(key: string, directDeposits: readonly DirectDeposit[]): string {
    return key === 'pellora.Amount' || key === 'pellora.Percent' ? key : restKey(!directDeposits.length);
  }
}
