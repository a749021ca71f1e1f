/*
 * Draws taxes, deductions and net pay as parts of a whole, and writes the same sums below as a
 * list. `shares` joins the fixed order, labels and colours with the amounts of `summary`; the bar,
 * the ring and the list are all made from it, so a colour means the same in each. The ring is
 * hidden from screen readers, which have the list.
 */
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PieChartComponent } from '@tovira/ui/charts/pie-chart.component';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import type { PayCurrency, PayStatementDetails } from './pay-statements-api';

/**
 * The order here is the order in the bar, the ring and the list.
 */
const SHARES = [
  { category: 'TAXES', label: 'pellora.MobilePayTax', color: 'var(--zuv_sys_color_cvd_orange)' },
  { category: 'DEDUCTIONS', label: 'pellora.MobilePayDed', color: 'var(--zuv_sys_color_cvd_blue)' },
  { category: 'NET_PAY', label: 'pellora.MobilePayNet', color: 'var(--zuv_sys_color_cvd_green)' },
] as const;

/** The way from gross to net pay: a bar or a ring, and the sum written out. */
@Component({
  selector: 'pla-pay-breakdown',
  imports: [PayMoneyPipe, PieChartComponent, PlaSharedModule],
  template: `
    @if (ring()) {
      <div class="ring">
        <pla-pie-chart
          aria-hidden="true"
          doughnut
          tooltipDisabled
          [results]="slices()"
          [scheme]="scheme()"
          [view]="[360, 360]" />
        @if (takeHome(); as percent) {
          <pla-figure [caption]="'mobile.pay.takeHome' | translate">{{
            'mobile.pay.percent' | translate: { percent }
          }}</pla-figure>
        }
      </div>
    } @else {
      <div class="bar">
        @for (share of shares(); track share.category) {
          @if (share.amount > 0) {
            <span [style.flex-grow]="share.amount" [style.background]="share.color"></span>
          }
        }
      </div>
    }
    <dl>
      @if (summary().GROSS_PAY; as gross) {
        <div>
          <dt>{{ 'mobile.pay.summary.earningsGrossPay' | translate }}</dt>
          <dd>{{ gross.amount | payMoney: currency() | async }}</dd>
        </div>
      }
      @for (share of shares(); track share.category) {
        @let isNet = share.category === 'NET_PAY';
        <div [class.net]="isNet">
          <dt><i [style.background]="share.color"></i>{{ share.label | translate }}</dt>
          <dd>{{ (isNet ? share.amount : 0 - share.amount) | payMoney: currency() | async }}</dd>
        </div>
      }
    </dl>
  `,
  styleUrl: './pay-breakdown.component.css',
})
export class PayBreakdownComponent {
  readonly summary = input.required<PayStatementDetails['summary']>();
  readonly currency = input.required<PayCurrency>();
  readonly ring = input(false, { transform: booleanAttribute });

  /** Leaves out unknown sums, which would read as zero. */
  protected readonly shares = computed(() =>
    SHARES.flatMap(share => {
      // A missing category is dropped, but one with an amount of 0 stays: the bar skips it and the
      // list shows it. The list writes taxes and deductions as `0 - amount`, since negating a zero
      // would give -0.
      const sum = this.summary()[share.category];
      return sum ? { ...share, amount: sum.amount } : [];
    }),
  );
  /**
   * Slices and colours are matched by position, so both have to come from `shares`. Filtering just
   * one of them would shift the colours.
   */
  protected readonly slices = computed(() => this.shares().map(({ amount }) => ({ value: amount })));
  protected readonly scheme = computed(() => ({ domain: this.shares().map(({ color }) => color) }));
  /**
   * A whole percentage: 2150 net of 3000 gross is 71.67, shown as 72. Null if a sum is unknown or
   * gross isn't above zero, which also avoids dividing by zero. The template hides a result of 0
   * as well.
   */
  protected readonly takeHome = computed(() => {
    const { GROSS_PAY: gross, NET_PAY: net } = this.summary();
    return gross && net && gross.amount > 0 ? Math.round((net.amount / gross.amount) * 100) : null;
  });
}
