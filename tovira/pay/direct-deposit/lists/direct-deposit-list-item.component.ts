/*
 * Lays out one account: description, type and masked number at the start, the allocation at the
 * end. Types and amounts are turned into text by pipes, and a pending verification status is added
 * only when the account is both active and in prenote. The row handles no clicks, so a form can
 * show it as plain text and a list can wrap it in something clickable.
 */
import { Component, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import type { DirectDeposit } from '../direct-deposit-api';
import { AccountTypePipe, AllocationTypePipe } from '../direct-deposit.pipes';

/** The texts of an account's row. */
@Component({
  selector: 'pla-direct-deposit-list-item',
  imports: [AccountTypePipe, AllocationTypePipe, PlaSharedModule],
  template: `
    @let account = directDeposit();
    <div class="name">
      {{ account.description }}
      <small
        >{{ account.accountType | plaAccountType | translate }}
        {{ account.accountNumber | plaStringMask: 0 : 4 }}</small
      >
      @if (account.active && account.inPrenote) {
        <pla-status tone="warning">{{ 'mobile.pay.directDeposit.pendingVerification' | translate }}</pla-status>
      }
    </div>
    <span class="pla-number">{{
      account.allocation | plaAllocationType: numberOfDirectDeposits() : account.currencyCode
    }}</span>
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      column-gap: 12px;
      padding-block: var(--zuv_ref_spacing_04);
      line-height: 1.4;
    }
    .name {
      flex: 1 1 8rem;
      overflow-wrap: anywhere;
    }
    small {
      display: block;
      color: var(--pla-quiet);
      font-size: 0.8125rem;
    }
    pla-status {
      margin-top: var(--zuv_ref_spacing_04);
    }
    .pla-number {
      font-size: 0.9375rem;
    }
  `,
})
export class DirectDepositListItemComponent {
  readonly directDeposit = input.required<DirectDeposit>();
  /**
   * Goes to the allocation pipe together with the currency code. It must be the number of accounts
   * listed together, not the row's position: in a list of three, each row gets 3.
   */
  readonly numberOfDirectDeposits = input.required<number>();
}
