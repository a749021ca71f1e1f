/*
 * Prepares one statement for the chosen view: the amounts of this pay or those of the year. The
 * details are first reduced to that view, with yearly sums moved into `amount`, and the sections
 * for earnings, taxes and deductions are built from the result. Because both steps are computed
 * signals, a change of view or statement updates them together.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ZuvBanner } from '@bindings/generated/elements';
import { FormOpener, PlaSharedModule } from '@tovira/ui';
import { PayHoursPipe } from '../shared/pay-hours.pipe';
import { PayItemsComponent } from '../shared/pay-items.component';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import { PayBreakdownComponent } from './pay-breakdown.component';
import { PtoType, type PayAmount, type PayItem, type PayStatementDetails } from './pay-statements-api';
import type { PayStatement } from './pay-statements.service';

export type StatementViewType = 'summary' | 'current' | 'yearToDate' | 'paidTimeOff';

/** Leaves out what is listed only for its year-to-date amount. */
function ofThisPay(details: PayStatementDetails): PayStatementDetails {
  // An item with amount 0, no hours and 700 for the year is dropped. One with amount 0 and no
  // yearly sum stays, since nothing else explains why it was listed.
  const paid = (items: PayItem[]) => items.filter(({ amount, hours, ytdAmount }) => amount || hours || !ytdAmount);
  return {
    ...details,
    earnings: paid(details.earnings),
    taxes: paid(details.taxes),
    deductions: paid(details.deductions),
  };
}

/**
 * Tests the type and not the truth of the value, so a known sum of 0 still counts.
 */
const isOfYear = ({ ytdAmount }: PayAmount) => typeof ytdAmount === 'number';

/** The server may not know the sums of the year, which doesn't mean that they are zero. */
export const tellsTheYear = ({ summary, earnings, taxes, deductions }: PayStatementDetails): boolean =>
  [...Object.values(summary), ...earnings, ...taxes, ...deductions].some(isOfYear);

/**
 * Moves each yearly sum into `amount`, so the same display code serves both views. Hours and rates
 * are left out of the items because they belong to this pay. Entries without a yearly sum vanish,
 * and lists such as the insights pass through unchanged.
 */
function ofTheYear(details: PayStatementDetails): PayStatementDetails {
  const yearly = (items: PayItem[]) =>
    items.filter(isOfYear).map(({ name, ytdAmount }) => ({ name, amount: ytdAmount! }));
  const totals = Object.entries(details.summary)
    .filter(([, sum]) => isOfYear(sum))
    .map(([category, { ytdAmount }]) => [category, { amount: ytdAmount }]);
  return {
    ...details,
    summary: Object.fromEntries(totals),
    earnings: yearly(details.earnings),
    taxes: yearly(details.taxes),
    deductions: yearly(details.deductions),
  };
}

/** One view of a statement. */
@Component({
  selector: 'pla-statement-detail-content',
  imports: [PayBreakdownComponent, PayHoursPipe, PayItemsComponent, PayMoneyPipe, PlaSharedModule, ZuvBanner],
  templateUrl: './statement-detail-content.component.html',
  styles: `
    :host {
      display: block;
      max-width: var(--pla-column);
      margin-inline: auto;
    }
  `,
})
export class StatementDetailContentComponent {
  private readonly forms = inject(FormOpener);

  readonly viewType = input.required<StatementViewType>();
  readonly payStatement = input.required<PayStatement>();

  protected readonly PtoType = PtoType;
  /**
   * Undefined while the statement has no details. Views other than the yearly one get the amounts
   * of this pay.
   */
  protected readonly statementView = computed(() => {
    const { details } = this.payStatement();
    return details && (this.viewType() === 'yearToDate' ? ofTheYear(details) : ofThisPay(details));
  });
  /**
   * The current view keeps the three sections even when empty, so that their empty texts can show.
   * Elsewhere a section needs an item or a total; a total is an object, so one with amount 0 still
   * keeps its section.
   */
  protected readonly sections = computed(() => {
    const { earnings = [], taxes = [], deductions = [], summary = {} } = this.statementView() ?? {};
    return [
      {
        heading: 'mobile.pay.earnings',
        emptyText: 'mobile.pay.noEarnings',
        daPrefix: 'pay-earning-item-',
        items: earnings,
        total: summary.GROSS_PAY,
      },
      {
        heading: 'mobile.pay.summary.taxes',
        emptyText: 'mobile.pay.noTaxes',
        daPrefix: 'pay-tax-item-',
        items: taxes,
        total: summary.TAXES,
      },
      {
        heading: 'pellora.MobilePayDed',
        emptyText: 'mobile.pay.noDeductions',
        daPrefix: 'pay-deduction-item-',
        items: deductions,
        total: summary.DEDUCTIONS,
      },
      // A statement may lack the amounts of the year. That doesn't mean that there were none.
    ].filter(({ items, total }) => this.viewType() === 'current' || items.length || total);
  });

  openInsightsModal(): void {
    // The dynamic import defers loading the list's code until the form asks for it.
    const load = () => import('../shared/pay-insights-list.component').then(file => file.PayInsightsListComponent);
    void this.forms.open(load, { insights: this.statementView()?.insights }, 'mobile.pay.payInsights');
  }
}
