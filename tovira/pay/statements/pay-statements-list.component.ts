/*
 * Shows pay statements as an endless list under year headings and opens a statement that is
 * clicked. The component holds no data of its own: it reads signals from the store and answers
 * scrolling and pulling with actions, whose effects fetch pages and whose reducer changes the same
 * signals. It doesn't ask for the first page either; an effect does that on navigation to the
 * page.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { CompanyDataService } from '@tovira/core/people';
import { PlaSharedModule } from '@tovira/ui';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import { LoadMorePayStatements, RefreshPayStatements } from './pay-statements.actions';
import * as Select from './pay-statements.slice';
import type { PayStatement } from './pay-statements.service';

/**
 * Rows are tracked by company and pay ID together, because one `payId` may exist in several
 * companies. The second line of a row has room for one fact: the company name if there are several
 * companies, else the pay period. An insight count of 0 is falsy, so that line is then left out.
 */
@Component({
  selector: 'pla-pay-statements-list',
  imports: [PayMoneyPipe, PlaSharedModule],
  template: `
    <pla-infinite-list
      lblEmptyToken="mobile.pay.summary.noPayHistory"
      emptyIcon="cash-outline"
      [wrapInCard]="false"
      [items]="statementsByYear()"
      [loading]="loading()"
      [hasMore]="hasMore()"
      [error]="failed()"
      (loadMore)="loadMoreStatements()"
      (refreshData)="refreshStatements()">
      @for (group of statementsByYear(); track group.year) {
        <pla-section-heading>{{ group.year }}</pla-section-heading>
        <div class="pla-surface pla-divided" role="list">
          @for (statement of group.statements; track statement.coid + statement.payId) {
            <zuv-list-item (zuvListItemClicked)="gotoStatement(statement)">
              <p class="zuv-line-primary">{{ statement.payDate | plaDate: 'MMMM d' }}</p>
              @if (hasSeveralCompanies() || statement.beginPayPeriod) {
                <p class="zuv-line-tertiary">
                  {{
                    hasSeveralCompanies()
                      ? statement.companyName
                      : ([statement.beginPayPeriod, statement.endPayPeriod] | plaDateRange)
                  }}
                </p>
              }
              @if (statement.details?.insights?.length; as count) {
                <p class="zuv-line-tertiary">
                  {{
                    (count === 1 ? 'mobile.pay.payInsights.one' : 'mobile.pay.payInsights.count') | translate: { count }
                  }}
                </p>
              }
              <span slot="right" class="pla-number">{{ statement.netPay | payMoney: statement | async }}</span>
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            </zuv-list-item>
          }
        </div>
      }
    </pla-infinite-list>
  `,
})
export class PayStatementsListComponent {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);

  /**
   * Starts as true in the reducer, so the empty text doesn't flash before the first request.
   */
  protected readonly loading = this.store.selectSignal(Select.getPayStatementsLoading);
  protected readonly hasMore = this.store.selectSignal(Select.getPayStatementsHasMore);
  protected readonly failed = this.store.selectSignal(Select.getPayStatementsError);
  protected readonly statementsByYear = this.store.selectSignal(Select.getPayStatementsGroupedByYear);
  /**
   * Undefined until the observable emits, which the template treats like a single company.
   */
  protected readonly hasSeveralCompanies = toSignal(inject(CompanyDataService).getMyselfMulticompanyStatus());

  /**
   * Sends no page number: the effect reads the next one from the store.
   */
  loadMoreStatements(): void {
    this.store.dispatch(LoadMorePayStatements());
  }

  refreshStatements(): void {
    this.store.dispatch(RefreshPayStatements());
  }

  /**
   * The route calls the pay ID `id`, and the effect that loads the details reads `coid` and `id`
   * under these names.
   */
  gotoStatement({ coid, payId }: PayStatement): void {
    this.navigation.forward('PayStatementDetailsPage', { params: { coid, id: payId } });
  }
}
