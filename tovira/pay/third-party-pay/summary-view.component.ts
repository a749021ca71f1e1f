/*
 * Shows the totals of one statement view: the pay period and hours if they are there, then a row
 * for each amount worth showing. The parent passes in a finished view, and only the choice of rows
 * is made here.
 */
import { Component, computed, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PayHoursPipe } from '../shared/pay-hours.pipe';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import { isNullOrNegative, type ThirdPartyPayStatementView } from './third-party-pay-records';

/**
 * The order here is the order on screen, with the net pay last because it is styled as the total.
 */
const ROWS = [
  { category: 'GROSS_PAY', label: 'mobile.pay.summary.earningsGrossPay' },
  { category: 'DEDUCTIONS', label: 'pellora.MobilePayDed' },
  { category: 'TAXES', label: 'pellora.MobilePayTax' },
  { category: 'NET_PAY', label: 'pellora.MobilePayNet' },
] as const;

@Component({
  selector: 'pla-third-party-pay-summary-view',
  imports: [PayHoursPipe, PayMoneyPipe, PlaSharedModule],
  template: `
    @let view = thirdPartyPayStatementView();
    <pla-section-heading [label]="'pellora.Summary' | translate" />
    <div class="pla-surface pla-divided">
      @if (view.dateRange) {
        <pla-detail inline [label]="'mobile.time.payPeriod' | translate">{{
          view.dateRange | plaDateRange
        }}</pla-detail>
      }
      @if (view.summary.TOTAL_HOURS; as hours) {
        <pla-detail inline [label]="'pellora.Total' | translate">{{ hours.amount | payHours }}</pla-detail>
      }
      @for (row of rows(); track row.category) {
        <pla-detail inline [total]="row.category === 'NET_PAY'" [label]="row.label | translate">{{
          view.summary[row.category]?.amount | payMoney: view | async
        }}</pla-detail>
      } @empty {
        <p class="pla-note">{{ 'mobile.pay.noAmounts' | translate }}</p>
      }
    </div>
  `,
})
export class ThirdPartyPaySummaryViewComponent {
  readonly thirdPartyPayStatementView = input.required<ThirdPartyPayStatementView>();

  /**
   * Taxes are listed only for a payroll in the USA. For Vantrel a row also needs a known amount,
   * so earnings 50, taxes 5, net pay -10 and no deductions leave just gross pay and taxes. For
   * other systems it is enough that the category exists in the summary, even with a null amount.
   */
  protected readonly rows = computed(() => {
    const { summary, isPayrollInUsa, isSourceSystemVantrel } = this.thirdPartyPayStatementView();
    return ROWS.filter(({ category }) => category !== 'TAXES' || isPayrollInUsa).filter(({ category }) =>
      isSourceSystemVantrel ? !isNullOrNegative(summary[category]?.amount) : category in summary,
    );
  });
}
