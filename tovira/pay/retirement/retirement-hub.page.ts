/*
 * Lists the plans of one company, the active ones apart from the inactive ones, below the
 * company's totals. Everything on show is selected from the store: choosing a company dispatches
 * an action, the reducer keeps the choice, and the plans, totals and groups follow from it. The
 * company selector appears only if there are at least two companies. Pressing a plan opens its
 * detail page, which finds it again in the same store.
 */
import { Component, computed, inject } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import type { RetirementPlan } from './retirement-api';
import { RetirementSharedModule } from './retirement-shared.module';
import * as Retirement from './retirement.slice';

@Component({
  selector: 'pla-retirement-hub-page',
  imports: [PlaSharedModule, RetirementSharedModule],
  template: `
    @let companies = load().value.companies;
    <ion-header>
      <pla-app-bar defaultHref="/pay" [pageTitle]="'mobile.retirement.retirementPlans' | translate">
        @if (companies.length > 1) {
          <pla-company-selector
            [companies]="companies"
            [selectedCompanyId]="companyId()"
            (companySelected)="$event && chooseCompany($event)" />
        }
      </pla-app-bar>
    </ion-header>
    <ion-content>
      @if (plans().length && totals(); as totals) {
        <pla-retirement-summary-header
          [summary]="totals"
          [showErYtdContributionAmt]="totals.erYtdContributionAmt !== 0" />
      }
      <pla-infinite-list
        lblEmptyToken="mobile.retirement.noPlans"
        emptyIcon="gift-outline"
        [wrapInCard]="false"
        [items]="plans()"
        [loading]="load().loading || !(load().loaded || load().error)"
        [error]="load().error"
        (refreshData)="reload()">
        @for (group of groups(); track group.heading) {
          @let heading = group.heading | translate;
          <pla-section-heading [label]="heading" [attr.data-automation]="heading + '-label'" />
          @for (plan of group.plans; track plan.deductionCode) {
            <div class="pla-surface" [attr.data-automation]="'list-item-' + plans().indexOf(plan)">
              <button type="button" (click)="viewRetirementDetail(plan)">
                <pla-retirement-plan-summary [summary]="plan" [companyList]="companies" />
              </button>
            </div>
          }
        }
      </pla-infinite-list>
    </ion-content>
  `,
  styles: `
    button {
      width: 100%;
      padding: 0;
      border-radius: inherit;
      background: none;
      color: inherit;
      font: inherit;
      text-align: start;
      cursor: pointer;
    }
    button:is(:hover, :active) {
      background: var(--pla-tint);
    }
    button:focus-visible {
      outline: var(--pla-focus);
      outline-offset: -3px;
    }
  `,
})
export class RetirementHubPage {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);

  /**
   * The template shows loading also before the first request has started, when the state is
   * neither loaded nor failed; otherwise the empty text could flash up.
   */
  protected readonly load = this.store.selectSignal(Retirement.getRetirementLoad);
  protected readonly companyId = this.store.selectSignal(Retirement.getRetirementCompanyId);
  protected readonly plans = this.store.selectSignal(Retirement.getFilteredPlans);
  /**
   * Undefined if the answer has no totals for the company, and then the header is left out.
   */
  protected readonly totals = this.store.selectSignal(Retirement.getFilteredTotals);
  /**
   * A group without plans is dropped, so that no heading stands alone: three plans of which one is
   * inactive give groups of two and one, and three active ones give a single group. A plan without
   * the `inactive` field counts as active. The plans stay the same objects, which lets the
   * template number them across both groups with `indexOf`.
   */
  protected readonly groups = computed(() =>
    [
      { heading: 'mobile.retirement.activePlans', plans: this.plans().filter(({ inactive }) => !inactive) },
      { heading: 'mobile.retirement.inactivePlans', plans: this.plans().filter(({ inactive }) => inactive) },
    ].filter(({ plans }) => plans.length),
  );

  /**
   * The start date goes along as `from`, because the plans of two years may share code and
   * company; without it the detail page would show the first of them.
   */
  viewRetirementDetail({ deductionCode, companyId, deductionStartDate: from }: RetirementPlan): void {
    this.navigation.forward('RetirementDetailPage', { params: { deductionCode, companyId }, queryParams: { from } });
  }

  /**
   * The template calls this only with an id that isn't empty, so a cleared selection leaves the
   * former choice in place.
   */
  protected chooseCompany(companyId: string): void {
    this.store.dispatch(Retirement.SelectRetirementCompany({ companyId }));
  }

  protected reload(): void {
    this.store.dispatch(Retirement.LoadRetirementPlans());
  }
}
