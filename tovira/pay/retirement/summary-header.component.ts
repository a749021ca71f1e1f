/*
 * Shows the year's retirement contributions as one sum, the `ee` and `er` amounts added, and on
 * request repeats the two parts below it. The figures take their currency from the same `summary`
 * record, which goes whole to `payMoney`.
 */
import { booleanAttribute, Component, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import type { RetirementTotals } from './retirement-api';

@Component({
  selector: 'pla-retirement-summary-header',
  imports: [PayMoneyPipe, PlaSharedModule],
  template: `
    @let totals = summary();
    <pla-display-header>
      <pla-figure [label]="'mobile.retirement.savedThisYear' | translate">{{
        totals.eeYtdContributionAmt + totals.erYtdContributionAmt | payMoney: totals | async
      }}</pla-figure>
      @if (showErYtdContributionAmt()) {
        <div class="pla-columns">
          <pla-figure [label]="'mobile.retirement.myContributions' | translate">{{
            totals.eeYtdContributionAmt | payMoney: totals | async
          }}</pla-figure>
          <pla-figure [label]="'mobile.retirement.erContributions' | translate">{{
            totals.erYtdContributionAmt | payMoney: totals | async
          }}</pla-figure>
        </div>
      }
    </pla-display-header>
  `,
})
export class RetirementSummaryHeaderComponent {
  readonly summary = input.required<RetirementTotals>();
  /**
   * `booleanAttribute` lets a parent write the bare attribute. Without it the two parts stay
   * hidden, but the sum still includes the `er` amount.
   */
  readonly showErYtdContributionAmt = input(false, { transform: booleanAttribute });
}
