/*
 * Lists a company's payments by year in one tab and the summary of a single year in the other. The
 * chosen company, year and tab are kept in query parameters, and everything shown is derived from
 * them and from the loaded history. The company decides which history is requested, the history
 * gives the years on offer, and the chosen year narrows the list and picks the summary.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { injectQuery } from '@frame/navigation';
import { CompanyDataService } from '@tovira/core/people';
import { PlaSharedModule } from '@tovira/ui';
import { groupByYear } from '../shared/year-groups';
import { followRequest } from './follow-request';
import { ThirdPartyPayModule } from './third-party-pay.module';

@Component({
  selector: 'pla-third-party-pay-hub-page',
  imports: [PlaSharedModule, ThirdPartyPayModule],
  template: `
    @let allYears = 'mobile.pay.allYears' | translate;
    <ion-header
      ><pla-app-bar defaultHref="/pay" [pageTitle]="'mobile.pay.thirdPartyPayHistory' | translate">
        @if (companies().length > 1) {
          <pla-company-selector
            [companies]="companies()"
            [selectedCompanyId]="companyId()"
            (companySelected)="chooseCompany($event)" />
        }</pla-app-bar
    ></ion-header>
    <ion-content>
      <pla-infinite-list
        lblEmptyToken="mobile.pay.noThirdPartyPayHistory"
        emptyIcon="cash-outline"
        [wrapInCard]="false"
        [items]="years()"
        [loading]="history.loading()"
        [error]="history.error()"
        (refreshData)="history.reload()">
        <pla-tabs
          idPrefix="third-party-pay"
          [selectedIndex]="selectedViewIndex()"
          (selectedIndexChange)="view.set($event ? 'summary' : null)">
          <div class="pla-surface pla-padded year">
            {{ 'pellora.Year' | translate }}
            @if (selectedViewIndex() === 0) {
              <pla-year-selector
                [years]="[allYears, ...years()]"
                [selectedYear]="chosenYear() ?? allYears"
                (yearSelected)="chooseYear($event)" />
            } @else {
              <pla-year-selector
                [years]="years()"
                [selectedYear]="selectedSummaryYear()"
                (yearSelected)="chooseYear($event)" />
            }
          </div>
          <pla-tab daKey="button-0" labelDaKey="view-config-0" [label]="'mobile.pay.statements' | translate">
            <pla-third-party-pay-history-list [groups]="shownGroups()" [showYearHeader]="!chosenYear()" />
          </pla-tab>
          <pla-tab daKey="button-1" labelDaKey="view-config-1" [label]="'mobile.pay.yearSummary' | translate">
            <pla-third-party-pay-summary [coId]="companyId()" [year]="selectedSummaryYear()" />
          </pla-tab>
        </pla-tabs>
      </pla-infinite-list>
    </ion-content>
  `,
  styles: `
    .year {
      display: flex;
      align-items: center;
      justify-content: space-between;
      margin-bottom: 0;
      padding-block: var(--zuv_ref_spacing_08);
    }
  `,
})
export class ThirdPartyPayHubPage {
  private readonly companyData = inject(CompanyDataService);
  private readonly homeCompany = toSignal(this.companyData.getMyHomeCompany());
  /**
   * The empty start value lets the template read the length before the companies arrive; the
   * selector shows only for two or more.
   */
  protected readonly companies = toSignal(this.companyData.getAllCompanies(), { initialValue: [] });

  private readonly coId = inject(ActivatedRoute).snapshot.paramMap.get('coId') ?? '';
  /**
   * A company picked on this page goes before the one in the route, and that one before the home
   * company.
   */
  private readonly chosenCompanyId = injectQuery('company');

  /** The page search opens the page with the route's placeholder unfilled. */
  protected readonly companyId = computed(
    () => this.chosenCompanyId() || (this.coId !== ':coId' && this.coId) || (this.homeCompany()?.id ?? ''),
  );
  /**
   * Nothing is requested until a company id is known, for instance while the home company is still
   * loading.
   */
  protected readonly history = followRequest(() =>
    this.companyId() ? ({ kind: 'history', coId: this.companyId() } as const) : null,
  );
  private readonly groups = computed(() => groupByYear(this.history.value() ?? []));
  protected readonly view = injectQuery('view');
  /**
   * Only the value "summary" opens the second tab; a missing or unfamiliar value falls back to the
   * list.
   */
  protected readonly selectedViewIndex = computed(() => (this.view() === 'summary' ? 1 : 0));
  /**
   * This is text, so chosenYear converts it before comparing. A missing value becomes 0 and
   * unreadable text NaN, and neither equals a year in the list.
   */
  private readonly yearInAddress = injectQuery('year');
  protected readonly years = computed(() => this.groups().map(({ year }) => year));
  /** Null for all years, also if the company has nothing in the chosen one. */
  protected readonly chosenYear = computed(
    () => this.years().find(year => year === Number(this.yearInAddress())) ?? null,
  );
  /**
   * With no chosen year, each group is compared with its own year and so passes. Given groups for
   * 2024 and 2023, a choice of 2023 leaves one group, and null leaves both.
   */
  protected readonly shownGroups = computed(() =>
    this.groups().filter(({ year }) => year === (this.chosenYear() ?? year)),
  );
  /**
   * A summary needs one definite year, so "all years" falls back to the first in the list.
   * Undefined while there are no years, in which case no summary is requested.
   */
  protected readonly selectedSummaryYear = computed(() => this.chosenYear() ?? this.years().at(0));

  /**
   * An empty choice keeps the current company. The year stays in the address; if the new company
   * has no payments in it, chosenYear is null and all years are shown.
   */
  protected chooseCompany(companyId: string | null): void {
    if (companyId) this.chosenCompanyId.set(companyId);
  }

  /**
   * The list's selector mixes numbers with the translated "all years" label, so the type tells
   * them apart: 2023 is stored as "2023", and the label clears the parameter.
   */
  protected chooseYear(choice: number | string | undefined): void {
    this.yearInAddress.set(typeof choice === 'number' ? String(choice) : null);
  }
}
