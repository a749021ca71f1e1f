/*
 * Renders one group of pay items as rows, each with its amount and, if both hours and rate are
 * known, a small line with the hours at that rate. The parent gives translation keys, plain
 * numbers and one currency for the whole group. Amounts are formatted by `payMoney` in the
 * template, but the rate by its synchronous `format`, because it is a parameter of a translation.
 * Nothing is added up here: `total` is shown as given.
 */
import { Component, inject, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import type { PayCurrency, PayItem } from '../statements/pay-statements-api';
import { PayMoneyPipe } from './pay-money.pipe';

/** Amounts under a heading, with their sum. */
@Component({
  selector: 'pla-pay-items',
  imports: [PayMoneyPipe, PlaSharedModule],
  template: `
    <pla-section-heading [label]="heading() | translate" />
    <div class="pla-surface pla-divided">
      @for (item of items(); track $index) {
        <div class="pla-row item" [attr.data-automation]="daPrefix() + $index">
          <span>
            {{ item.name }}
            @if (item.hours && item.rate) {
              <small>{{
                (numbers.isSingular(item.hours) ? 'mobile.pay.hourAtRate' : 'mobile.pay.hoursAtRate')
                  | translate
                    : { hours: item.hours | plaNumber, rate: money.format(item.rate, currency(), RATE_DECIMALS) }
              }}</small>
            }
          </span>
          <span class="amount">{{ item.amount | payMoney: currency() | async }}</span>
        </div>
      } @empty {
        @if (!total()) {
          <p class="pla-note">{{ emptyText() | translate }}</p>
        }
      }
      @if (total() || (items().length && total() !== undefined)) {
        <pla-detail total [label]="'pellora.Total' | translate">{{
          total() | payMoney: currency() | async
        }}</pla-detail>
      }
    </div>
  `,
  styles: `
    .item {
      display: flex;
      flex-wrap: wrap;
      column-gap: var(--zuv_ref_spacing_16);
    }
    .item > :first-child {
      flex: 1 1 8rem;
    }
    small {
      display: block;
      color: var(--pla-quiet);
      font-size: 0.8125rem;
    }
    .amount {
      margin-inline-start: auto;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class PayItemsComponent {
  protected readonly numbers = inject(PlaNumberPipe);
  protected readonly money = inject(PayMoneyPipe);
  /** Rounded to cents, a rate of $34.375 wouldn't give the amount beside it. */
  protected readonly RATE_DECIMALS = 4;

  /** A translation key, as is `emptyText`. */
  readonly heading = input.required<string>();
  /**
   * Used when there are no items and the total is missing or 0. Without items but with a total of
   * 120, the total stands alone.
   */
  readonly emptyText = input<string>();
  /**
   * Tracked by index, so two items may have the same name. Hours or a rate of 0 hide the small
   * line, as missing ones do.
   */
  readonly items = input.required<readonly PayItem[]>();
  /**
   * Undefined gives no total row. A total of 0 is shown below items, but not for an empty list.
   */
  readonly total = input<number>();
  readonly currency = input.required<PayCurrency>();
  /** With its index, a row's automation id. */
  readonly daPrefix = input.required<string>();
}
