import { Component, computed, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { followRequest } from './follow-request';
import { ThirdPartyPaySummaryViewComponent } from './summary-view.component';
import { toStatementFromYearSummary, toStatementView, type ThirdPartyPayStatement } from './third-party-pay-records';

/** The summary of one statement, or of a company's year. */
@Component({
  selector: 'pla-third-party-pay-summary',
  imports: [PlaSharedModule, ThirdPartyPaySummaryViewComponent],
  template: `
    <pla-infinite-list
      lblEmptyToken="mobile.pay.noThirdPartyPayHistory"
      emptyIcon="cash-outline"
      [wrapInCard]="false"
      [items]="view()"
      [loading]="ofYear.loading()"
      [error]="ofYear.error()"
      (reload)="ofYear.reload()">
      @if (view(); as view) {
        <pla-third-party-pay-summary-view [thirdPartyPayStatementView]="view" />
      }
    </pla-infinite-list>
  `,
})
export class ThirdPartyPaySummaryComponent {
  readonly payStatement = input<ThirdPartyPayStatement>();
  readonly coId = input('');
  readonly year = input<number>();

  protected readonly ofYear = followRequest(() => {
    const year = this.year();
    return year ? ({ kind: 'yearSummary', coId: this.coId(), year } as const) : null;
  });
  protected readonly view = computed(() => {
    const summaries = this.ofYear.value();
    const statement = summaries?.length ? toStatementFromYearSummary(summaries, this.coId()) : this.payStatement();
    return statement && toStatementView(statement);
  });
}
