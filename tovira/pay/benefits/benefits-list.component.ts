/*
 * Lists the benefits of the company whose summary the store has selected for display. The outer
 * component reads the store and handles loading, errors and empty lists, the middle one repeats
 * over the benefits, and the innermost draws a row. A click travels back up as an output to the
 * middle component, which opens the details page.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { selectMulticompanyStatus } from '@tovira/core/people';
import { PlaSharedModule, type PlaceholderAction } from '@tovira/ui';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import type { Benefit, BenefitCompanySummary } from './benefits-api';
import { isNumber } from './benefits-formats';
import * as Benefits from './benefits.slice';

/**
 * The last amount is shown even if it is 0, and left out if it is null or missing. The money pipe
 * gets an object with just the currency code, since the row doesn't know the company's summary.
 */
@Component({
  selector: 'pla-benefits-list-item',
  imports: [PayMoneyPipe, PlaSharedModule],
  template: `
    <zuv-list-item
      [attr.data-automation]="'benefit-list-item-' + benefit().deductionCode"
      (zuvListItemClicked)="selectedBenefit.emit(benefit())">
      <p class="zuv-line-primary">{{ benefit().benefitType }}</p>
      <p class="zuv-line-secondary">{{ benefit().plan }}</p>
      @if (isNumber(benefit().employeeLastAmount)) {
        <p class="zuv-line-tertiary">
          {{
            'mobile.benefitDetails.last'
              | translate
              | plaLabelled: (benefit().employeeLastAmount | payMoney: { currencyCode: currencyCode() } | async)
          }}
        </p>
      }
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styles: ':host { display: block; }',
})
export class BenefitsListItemComponent {
  readonly benefit = input.required<Benefit>();
  readonly currencyCode = input<string>();
  readonly selectedBenefit = output<Benefit>();

  protected readonly isNumber = isNumber;
}

/**
 * Tracked by position because deduction codes can repeat within a company. Without benefits the
 * loop draws nothing.
 */
@Component({
  selector: 'pla-benefits-company-list',
  imports: [BenefitsListItemComponent],
  template: `
    <div class="pla-surface pla-divided" role="list">
      @for (benefit of benefitSummary().benefits; track $index) {
        <pla-benefits-list-item
          [attr.data-automation]="'benefits-list-item-' + $index"
          [benefit]="benefit"
          [currencyCode]="benefitSummary().currencyCode"
          (selectedBenefit)="open($event)" />
      }
    </div>
  `,
})
export class BenefitsCompanyListComponent {
  private readonly navigation = inject(NavigationDataService);

  readonly benefitSummary = input.required<BenefitCompanySummary>();

  /**
   * The details page needs all three values to find the benefit again: the company and code from
   * the path, and `from` to tell apart plans with the same code.
   */
  protected open({ deductionCode, coverageStart }: Benefit): void {
    this.navigation.forward('BenefitDetailsPage', {
      params: { companyId: this.benefitSummary().companyId, id: deductionCode },
      // Next year's plan may have the same code.
      queryParams: { from: coverageStart },
    });
  }
}

/**
 * The text for an empty list depends on whether there are benefits at all: if so, it speaks of
 * this company only, otherwise of benefits in general.
 */
@Component({
  selector: 'pla-benefits-list',
  imports: [BenefitsCompanyListComponent, PlaSharedModule],
  template: `
    <pla-infinite-list
      emptyIcon="gift-outline"
      [wrapInCard]="false"
      [items]="summary()?.benefits"
      [loading]="loading()"
      [lblEmptyToken]="
        hasSomeBenefits() ? 'mobile.benefitDetails.noEnrolledBenefitsForCompany' : 'mobile.benefits.noBenefits'
      "
      lblErrorToken="mobile.common.communicationHiccup"
      [error]="error()"
      [actions]="errorActions()"
      (refreshData)="refreshData()">
      @if (summary(); as summary) {
        <pla-benefits-company-list [benefitSummary]="summary" />
      }
    </pla-infinite-list>
  `,
})
export class BenefitsListComponent {
  private readonly store = inject(Store);
  private readonly hasSeveralCompanies = this.store.selectSignal(selectMulticompanyStatus);

  protected readonly error = this.store.selectSignal(Benefits.getBenefitsError);
  protected readonly summary = this.store.selectSignal(Benefits.getListedBenefitSummary);
  protected readonly loading = this.store.selectSignal(Benefits.getBenefitsLoading);
  protected readonly hasSomeBenefits = this.store.selectSignal(Benefits.getHasSomeBenefits);
  /**
   * Offers the choice of a company only to users who have several, and after the retry. It is
   * computed, so the second button appears or goes when that status changes in the store.
   */
  protected readonly errorActions = computed((): PlaceholderAction[] => {
    const retry = { label: { translationKey: 'mobile.common.tryAgain' }, handler: () => this.refreshData() };
    const chooseCompany = {
      label: { translationKey: 'mobile.pay.benefits.companySelector' },
      handler: () => this.store.dispatch(Benefits.ShowBenefitsCompanySelector()),
    };
    return this.hasSeveralCompanies() ? [retry, chooseCompany] : [retry];
  });

  /**
   * Serves both the list's own refresh and the retry button, so the two load the same: the
   * summaries, not a single company's benefits.
   */
  protected refreshData(): void {
    this.store.dispatch(Benefits.LoadBenefitsSummaries());
  }
}
