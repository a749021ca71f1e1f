import { Component, computed, inject, input } from '@angular/core';
import { ZuvBanner } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { ModalController, oneAtATime } from '@frame/ui/overlays';
import { PlaSharedModule } from '@tovira/ui';
import { PayInsightsListComponent } from '../shared/pay-insights-list.component';
import { PayItemsComponent } from '../shared/pay-items.component';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import { PayBreakdownComponent } from './pay-breakdown.component';
import { PtoType, type PayItem, type PayStatementDetails } from './pay-statements-api';
import type { PayStatement } from './pay-statements.service';

export type StatementViewType = 'summary' | 'current' | 'yearToDate' | 'paidTimeOff';

/** Leaves out what is listed only for its year-to-date amount. */
function ofThisPay(details: PayStatementDetails): PayStatementDetails {
  const paid = (items: PayItem[]) => items.filter(({ amount, hours, ytdAmount }) => amount || hours || !ytdAmount);
  return {
    ...details,
    earnings: paid(details.earnings),
    taxes: paid(details.taxes),
    deductions: paid(details.deductions),
  };
}

function ofTheYear(details: PayStatementDetails): PayStatementDetails {
  const yearly = (items: PayItem[]) => items.map(({ name, ytdAmount = 0 }) => ({ name, amount: ytdAmount }));
  const totals = Object.entries(details.summary).map(([category, { ytdAmount = 0 }]) => [
    category,
    { amount: ytdAmount },
  ]);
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
  imports: [PayBreakdownComponent, PayItemsComponent, PayMoneyPipe, PlaSharedModule, ZuvBanner],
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
  private readonly modals = inject(ModalController);
  private readonly translation = inject(TranslationService);

  readonly viewType = input.required<StatementViewType>();
  readonly payStatement = input.required<PayStatement>();

  protected readonly PtoType = PtoType;
  protected readonly statementView = computed(() => {
    const { details } = this.payStatement();
    return details && (this.viewType() === 'yearToDate' ? ofTheYear(details) : ofThisPay(details));
  });

  readonly openInsightsModal = oneAtATime(async () => {
    const modal = await this.modals.create({
      component: PayInsightsListComponent,
      componentProps: { insights: this.statementView()?.insights },
      htmlAttributes: { 'aria-label': this.translation.instant('mobile.pay.payInsights') },
    });
    await modal.present();
  });
}
