/*
 * Turns either a given statement or the loaded summaries of a company's year into views, and lists
 * a summary for each. The caller sets either payStatement, or coId and year. Loading, error and
 * retry concern the year request only.
 */
import { Component, computed, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { followRequest } from './follow-request';
import { ThirdPartyPaySummaryViewComponent } from './summary-view.component';
import {
  toStatementFromYearSummary,
  toStatementView,
  type ThirdPartyPayStatement,
  type ThirdPartyPayStatementView,
} from './third-party-pay-records';

/** The summary of one statement, or of a company's year. */
@Component({
  selector: 'pla-third-party-pay-summary',
  imports: [PlaSharedModule, ThirdPartyPaySummaryViewComponent],
  template: `
    <pla-infinite-list
      lblEmptyToken="mobile.pay.noThirdPartyPayHistory"
      emptyIcon="cash-outline"
      [wrapInCard]="false"
      [items]="views()"
      [loading]="ofYear.loading()"
      [error]="ofYear.error()"
      (reload)="ofYear.reload()">
      @for (view of views(); track $index) {
        <pla-third-party-pay-summary-view [thirdPartyPayStatementView]="view" />
      }
    </pla-infinite-list>
  `,
})
export class ThirdPartyPaySummaryComponent {
  readonly payStatement = input<ThirdPartyPayStatement>();
  readonly coId = input('');
  readonly year = input<number>();

  /**
   * Without a year there is nothing to load, so the request is null, as on the details page, which
   * passes only a statement.
   */
  protected readonly ofYear = followRequest(() => {
    const year = this.year();
    return year ? ({ kind: 'yearSummary', coId: this.coId(), year } as const) : null;
  });
  /** A year has a summary for each currency. */
  protected readonly views = computed((): ThirdPartyPayStatementView[] => {
    // Loaded summaries win over a given statement, which is used only while there are none.
    const summaries = this.ofYear.value();
    const statement = this.payStatement();
    if (!summaries?.length) return statement ? [toStatementView(statement)] : [];
    // Each summary is converted in a list of its own, because toStatementFromYearSummary reads
    // just the first: USD and EUR give two views. The flag has to follow the spread, since a
    // converted summary has no source system and toStatementView sets it to false.
    return summaries.map(summary => ({
      ...toStatementView(toStatementFromYearSummary([summary], this.coId())),
      // The sums may contain the negative amounts by which this system means unknown ones.
      isSourceSystemVantrel: true,
    }));
  });
}
