/*
 * Shows the amounts of one third-party pay statement, group by group, with a shared list
 * component. The pay distribution is always there, with a text of its own when empty. Earnings,
 * deductions and taxes first pass `isKnown`, which leaves out a group whose items are missing
 * without explanation. Employer deductions have no such check: if there are any, a button shows
 * and hides them.
 */
import { Component, input, signal } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PayItemsComponent } from '../shared/pay-items.component';
import type { PayItem } from '../statements/pay-statements-api';
import type { ThirdPartyPayStatement } from './third-party-pay-records';

/**
 * Each list gets the whole statement as its `currency`, so amounts of all groups are shown in the
 * same one.
 */
@Component({
  selector: 'pla-third-party-pay-details-content',
  imports: [PayItemsComponent, PlaSharedModule],
  template: `
    @let statement = statementDetail();
    <pla-section>
      <pla-pay-items
        data-automation="pay-distribution"
        daPrefix="pay-distribution-item-"
        heading="pellora.PayDistribution"
        emptyText="mobile.pay.noPayDistributions"
        [items]="statement.payDistributions ?? []"
        [currency]="statement" />
      @if (isKnown(statement.earnings, statement.earningsSummary)) {
        <pla-pay-items
          data-automation="pay-earnings"
          daPrefix="pay-earnings-item-"
          heading="pellora.MobilePayEarn"
          emptyText="mobile.pay.noEarnings"
          [items]="statement.earnings ?? []"
          [currency]="statement" />
      }
      @if (isKnown(statement.deductions, statement.deductionsSummary)) {
        <pla-pay-items
          data-automation="pay-deductions"
          daPrefix="pay-deductions-item-"
          heading="pellora.MobilePayDed"
          emptyText="mobile.pay.noDeductions"
          [items]="statement.deductions ?? []"
          [currency]="statement" />
      }
      @if (statement.employerDeductions?.length) {
        <div class="pla-buttons">
          <zuv-button emphasis="mid" (zuvMenuTrigger)="showsEmployerDeductions.set(!showsEmployerDeductions())">{{
            (showsEmployerDeductions() ? 'mobile.pay.hideEmployerDeductions' : 'mobile.pay.showEmployerDeductions')
              | translate
          }}</zuv-button>
        </div>
        @if (showsEmployerDeductions()) {
          <pla-pay-items
            data-automation="pay-employer-deductions"
            daPrefix="pay-employer-deductions-item-"
            heading="pellora.EmployerDeductions"
            [items]="statement.employerDeductions ?? []"
            [currency]="statement" />
        }
      }
      @if (isKnown(statement.taxes, statement.taxesSummary)) {
        <pla-pay-items
          data-automation="pay-taxes"
          daPrefix="pay-taxes-item-"
          heading="pellora.MobilePayTax"
          emptyText="mobile.pay.noTaxes"
          [items]="statement.taxes ?? []"
          [currency]="statement" />
      }
    </pla-section>
  `,
})
export class ThirdPartyPayDetailsContentComponent {
  /**
   * Its lists may be null or absent; the template puts an empty list in their place.
   */
  readonly statementDetail = input.required<ThirdPartyPayStatement>();

  /**
   * Starts closed. It belongs to the component and not to the statement, so a new
   * `statementDetail` leaves it as it is.
   */
  protected readonly showsEmployerDeductions = signal(false);

  /** Only with a sum of zero does an empty list mean that there was nothing, such as no taxes. */
  protected isKnown(items: readonly PayItem[] | null | undefined, sum: number | null): boolean {
    // An empty list with a sum of 0 gives true, and the group says that there was nothing. With a
    // sum of 120 or null it gives false and the group is left out. Items count whatever the sum
    // is. The strict comparison matters, as null must not pass for zero.
    return !!items?.length || sum === 0;
  }
}
