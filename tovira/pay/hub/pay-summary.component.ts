/*
 * Shows the net pay, pay date and breakdown of the latest statements from the store. The summary
 * decides between an error with a retry, a spinner and the figures; once it has loaded, a failed
 * reload doesn't take the figures away. The details of each statement come separately, so the net
 * pay can be read while its breakdown is still loading.
 */
import { Component, inject } from '@angular/core';
import { keepCurrent } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import { daysBetween, PlaSharedModule } from '@tovira/ui';
import { PaidOnPipe } from '../shared/paid-on.pipe';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import { PayBreakdownComponent } from '../statements/pay-breakdown.component';
import { LoadPaySummary } from '../statements/pay-statements.actions';
import { keyOf, type PayStatement } from '../statements/pay-statements.service';
import * as Select from '../statements/pay-statements.slice';

/** The top of the hub: the last pay. With several companies, there is a slide for each. */
@Component({
  selector: 'pla-pay-summary',
  imports: [PaidOnPipe, PayBreakdownComponent, PayMoneyPipe, PlaSharedModule],
  template: `
    @let hasSlides = latest().length > 1;
    <pla-display-header>
      @if (summary().error && !summary().loaded) {
        <div class="pla-surface">
          <pla-list-placeholder showRetry (retry)="loadSummary()">{{
            'mobile.error.landingErrorMessage' | translate
          }}</pla-list-placeholder>
        </div>
      } @else if (!summary().loaded) {
        <div class="pla-surface waiting"><pla-list-spinner /></div>
      } @else {
        <div
          class="row"
          role="group"
          [attr.aria-label]="'mobile.pay.lastNetPay' | translate"
          [attr.tabindex]="hasSlides ? 0 : null"
          [class.slides]="hasSlides">
          @for (statement of latest(); track statement.coid + statement.payId) {
            <div>
              <pla-figure
                [label]="
                  hasSlides
                    ? statement.companyName
                    : ((isComing(statement) ? 'pellora.MobilePayNet' : 'mobile.pay.lastNetPay') | translate)
                "
                [caption]="statement.payDate | paidOn"
                >{{ statement.netPay | payMoney: statement | async }}</pla-figure
              >
              @if (statement.details; as details) {
                @if (details.summary.NET_PAY) {
                  <div class="pla-surface">
                    <pla-pay-breakdown [summary]="details.summary" [currency]="statement" />
                  </div>
                }
              } @else if (!failedDetails()[keyOf(statement)]) {
                <div class="pla-surface"><pla-list-spinner /></div>
              }
            </div>
          } @empty {
            <div class="pla-surface">
              <pla-list-placeholder icon="cash-outline">{{
                'mobile.pay.firstPayWillShow' | translate
              }}</pla-list-placeholder>
            </div>
          }
        </div>
      }
    </pla-display-header>
  `,
  styleUrl: '../shared/card-row.css',
  styles: `
    :host {
      --pla-figure-size: 2.5rem;
      display: block;
    }
    .row > * {
      flex: 1 0 100%;
    }
    .slides > * {
      flex-basis: min(88%, 19rem);
    }
    .row .pla-surface {
      margin: var(--zuv_ref_spacing_08) 0 0;
    }
    /* About as high as what follows it, so that the page doesn't jump. */
    .waiting {
      display: grid;
      place-content: center;
      min-height: 19rem;
    }
  `,
})
export class PaySummaryComponent {
  private readonly store = inject(Store);

  /**
   * Gets loadSummary as the way to fetch the data. The only other call in this component is the
   * retry button, so the first load depends on this line.
   */
  protected readonly summary = keepCurrent(this.store.selectSignal(Select.getPaySummary), () => this.loadSummary());
  /**
   * One statement fills the row and is labelled by its kind of pay. Two or more become slides
   * labelled by company, and the row can then be focused to scroll it by keyboard.
   */
  protected readonly latest = this.store.selectSignal(Select.getLatestStatements);
  /**
   * Looked up by keyOf. Without this, a statement whose details failed would show a spinner for
   * good; with it, just the figure remains.
   */
  protected readonly failedDetails = this.store.selectSignal(Select.getFailedDetails);

  /**
   * Templates reach only members of the class, so the imported function needs a field.
   */
  protected readonly keyOf = keyOf;

  /** Statements may be there some days before the pay day. */
  protected isComing({ payDate }: PayStatement): boolean {
    // A pay day tomorrow gives 1 and counts as coming; today gives 0 and is already the last pay.
    return daysBetween(new Date(), payDate) > 0;
  }

  loadSummary(): void {
    this.store.dispatch(LoadPaySummary());
  }
}
