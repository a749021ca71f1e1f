/*
 * Lists statements as buttons and emits the clicked one unchanged, so the parent decides what to
 * open. The amounts, dates and hours are formatted twice by the same pipes: in the template for
 * the eye, and in the class as one string for screen readers. Being generic, the component gives
 * the parent back its own statement type and not just a `PayCard`.
 */
import { booleanAttribute, Component, inject, input, output } from '@angular/core';
import { TranslationService } from '@frame/language';
import { PlaDatePipe, PlaSharedModule } from '@tovira/ui';
import type { PayCurrency, PayInsight } from '../statements/pay-statements-api';
import { PayHoursPipe } from './pay-hours.pipe';
import { PayMoneyPipe } from './pay-money.pipe';

/**
 * What a card reads from a statement. The list tracks `coid + payId`, so this pair has to be
 * unique within a row.
 */
export interface PayCard extends PayCurrency {
  coid: string;
  payId: string;
  payDate: Date;
  netPay: number | null;
  /**
   * Left out when undefined; 0 is a known value and is shown.
   */
  hours?: number;
  companyName?: string;
  details?: { insights: PayInsight[] };
}

/** Pay statements as a row of cards. */
@Component({
  selector: 'pla-generic-pay-card-slider',
  imports: [PayHoursPipe, PayMoneyPipe, PlaSharedModule],
  template: `
    <ul class="row">
      @for (statement of statements(); track statement.coid + statement.payId) {
        <li>
          <button
            type="button"
            class="pla-surface"
            [attr.aria-label]="getStatementCardAriaLabel(statement) + ' ' + insightsOf(statement)"
            (click)="payStatementClicked.emit(statement)">
            <span>{{ statement.payDate | plaDate }}</span>
            &ngsp;
            <strong class="pla-number">{{ statement.netPay | payMoney: statement | async }}</strong>
            &ngsp;
            @if (statement.hours !== undefined) {
              <span>{{ statement.hours | payHours }}</span>
              &ngsp;
            }
            @if (showCompany()) {
              <span>{{ statement.companyName }}</span>
              &ngsp;
            }
            @if (insightsOf(statement); as insights) {
              <pla-status tone="info">{{ insights }}</pla-status>
            }
          </button>
        </li>
      }
    </ul>
  `,
  styleUrl: './card-row.css',
  styles: `
    li {
      display: grid;
      flex: 1 0 auto;
      min-width: 9.5rem;
      max-width: 14rem;
    }
    button {
      display: flex;
      flex-direction: column;
      align-items: start;
      gap: var(--zuv_ref_spacing_04);
      margin: 0;
      padding: var(--pla-gap);
      font: inherit;
      text-align: start;
      cursor: pointer;
    }
    button:is(:hover, :active) {
      background: var(--pla-tint);
    }
    button:focus-visible {
      outline: var(--pla-focus);
    }
    span {
      color: var(--pla-quiet);
      font-size: 0.875rem;
    }
    strong {
      font-size: 1.25rem;
    }
    pla-status {
      margin-top: var(--zuv_ref_spacing_04);
      white-space: nowrap;
    }
  `,
})
export class GenericPayCardSliderComponent<Statement extends PayCard> {
  /**
   * The pipes are injected because the label is built in code. It needs its text at once, hence
   * `format` and not the observable of `transform`.
   */
  private readonly money = inject(PayMoneyPipe);
  private readonly dates = inject(PlaDatePipe);
  private readonly hours = inject(PayHoursPipe);
  private readonly translation = inject(TranslationService);

  readonly statements = input.required<readonly Statement[]>();
  readonly showCompany = input(false, { transform: booleanAttribute });
  readonly payStatementClicked = output<Statement>();

  /**
   * An `aria-label` replaces the button's content for screen readers, so whatever the card shows
   * has to be repeated here, except the insights, which the template appends. Parts that don't
   * apply are false, undefined or empty and are filtered out before joining: without hours and
   * company, just the date and the amount remain.
   */
  getStatementCardAriaLabel(statement: Statement): string {
    const { payDate, netPay, hours, companyName } = statement;
    return [
      this.dates.transform(payDate),
      this.money.format(netPay, statement),
      hours !== undefined && this.hours.transform(hours),
      this.showCompany() && companyName,
    ]
      .filter(Boolean)
      .join(' ');
  }

  protected insightsOf({ details }: Statement): string {
    const count = details?.insights?.length;
    if (!count) return '';
    return count === 1
      ? this.translation.instant('mobile.pay.payInsights.one')
      : this.translation.instant('mobile.pay.payInsights.count', { count });
  }
}
