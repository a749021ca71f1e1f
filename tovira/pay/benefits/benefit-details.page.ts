/*
 * Shows one benefit of one company. The page takes the company and deduction code from the route
 * and the start of coverage from the query, then picks the benefit out of the company's summary in
 * the store. It hands both to the list component, which formats them and leaves out rows that have
 * no value. The page itself asks for a load only when the surrounding list requests a refresh.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { selectAllCompanies } from '@tovira/core/people';
import { PlaSharedModule } from '@tovira/ui';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import type { Benefit, BenefitCompanySummary } from './benefits-api';
import { EXACTLY_FOUR_DECIMAL_DIGITS, MEDIUM_DATE, formatCoverage, isNumber } from './benefits-formats';
import * as Benefits from './benefits.slice';

/**
 * An employee amount of 0 is shown, since only a missing number hides it, whereas an employer
 * amount of 0 is left out. The percentage is divided by 100 because the percent style multiplies
 * by 100: 6.25 is passed as 0.0625. Coverage and deduction dates appear as a range once there is a
 * stop date, otherwise as the start date alone.
 */
@Component({
  selector: 'pla-benefit-details-list',
  imports: [PayMoneyPipe, PlaSharedModule],
  template: `
    @let one = benefit();
    <pla-section-heading [label]="one.plan" />
    @if (isNumber(one.employeeLastAmount) || one.employerLastAmount) {
      <div class="pla-surface pla-columns">
        @if (isNumber(one.employeeLastAmount)) {
          <pla-figure [label]="'mobile.benefitDetails.employeeLastAmount' | translate">{{
            one.employeeLastAmount | payMoney: company() | async
          }}</pla-figure>
        }
        @if (one.employerLastAmount) {
          <pla-figure [label]="'mobile.benefitDetails.employerLastAmount' | translate">{{
            one.employerLastAmount | payMoney: company() | async
          }}</pla-figure>
        }
      </div>
    }
    <div class="pla-surface pla-divided">
      <pla-detail [label]="'mobile.benefitDetails.benefitType' | translate">{{ one.benefitType }}</pla-detail>
      @if (companyName()) {
        <pla-detail [label]="'pellora.Company' | translate">{{ companyName() }}</pla-detail>
      }
      @if (coverage()) {
        <pla-detail [label]="'pellora.Coverage' | translate">{{ coverage() }}</pla-detail>
      }
      @if (one.employeePercent) {
        <pla-detail [label]="'mobile.benefitDetails.percentOfPay' | translate">{{
          one.employeePercent / 100 | plaNumber: fourDigits : { style: 'percent' }
        }}</pla-detail>
      }
      @if (one.coverageStop) {
        <pla-detail [label]="'mobile.benefitDetails.coverageRange' | translate">{{
          [one.coverageStart, one.coverageStop] | plaDateRange
        }}</pla-detail>
      } @else if (one.coverageStart) {
        <pla-detail [label]="'pellora.CoverageStartDate' | translate">{{
          one.coverageStart | plaDate: mediumDate
        }}</pla-detail>
      }
      @if (one.deductionStop) {
        <pla-detail [label]="'pellora.EffectiveDeductionStartStop' | translate">{{
          [one.deductionStart, one.deductionStop] | plaDateRange
        }}</pla-detail>
      } @else if (one.deductionStart) {
        <pla-detail [label]="'pellora.Benefits_Sentence_Deduction_start_date' | translate">{{
          one.deductionStart | plaDate: mediumDate
        }}</pla-detail>
      }
      @if (company().seniorityDate; as date) {
        <pla-detail [label]="'mobile.pay.benefits.seniorityDate' | translate">{{
          date | plaDate: mediumDate
        }}</pla-detail>
      }
    </div>
  `,
})
export class BenefitDetailsListComponent {
  /**
   * Injected besides its use in the template, because `formatCoverage` needs a function that
   * returns the finished text.
   */
  private readonly money = inject(PayMoneyPipe);

  readonly benefit = input.required<Benefit>();
  readonly company = input.required<BenefitCompanySummary>();

  private readonly companies = inject(Store).selectSignal(selectAllCompanies);
  /**
   * Undefined while the company isn't among those in the store, which hides the row. The id is
   * made a string because the comparison is strict.
   */
  protected readonly companyName = computed(
    () => this.companies().find(({ id }) => id === String(this.company().companyId))?.name,
  );

  /**
   * Templates reach only members of the class, so the imported function and formats are repeated
   * here.
   */
  protected readonly isNumber = isNumber;
  protected readonly mediumDate = MEDIUM_DATE;
  protected readonly fourDigits = EXACTLY_FOUR_DECIMAL_DIGITS;
  /**
   * Joins the option and the formatted sum with a comma. A missing part or a sum of 0 is dropped,
   * and if nothing is left, the empty text hides the row.
   */
  protected readonly coverage = computed(() =>
    formatCoverage(this.benefit(), amount => this.money.format(amount, this.company())),
  );
}

/**
 * The benefit is picked out of `company()`, so the template takes the company for granted once
 * there is a benefit.
 */
@Component({
  selector: 'pla-benefit-details-page',
  imports: [BenefitDetailsListComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/benefits" [pageTitle]="'pellora.BenefitDetails' | translate" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        emptyIcon="gift-outline"
        lblEmptyToken="mobile.benefits.noBenefits"
        lblErrorToken="mobile.common.communicationHiccup"
        [wrapInCard]="false"
        [items]="benefit()"
        [loading]="loading()"
        [error]="error()"
        (refreshData)="load()">
        @if (benefit(); as benefit) {
          <pla-benefit-details-list [benefit]="benefit" [company]="company()!" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class BenefitDetailsPage {
  private readonly store = inject(Store);
  /**
   * A snapshot: the company and code stay the same for the life of this page, even if the route's
   * parameters change.
   */
  private readonly params = inject(ActivatedRoute).snapshot.paramMap;
  private readonly companyId = this.params.get('companyId') ?? '';

  protected readonly company = this.store.selectSignal(
    Benefits.getBenefitCompanySummary({ companyId: this.companyId }),
  );
  private readonly from = injectQuery('from');
  /**
   * Calls the selector's projector directly with the company, so that the result follows both the
   * store and the `from` signal. The start of coverage is needed because two plans of a company
   * can share a deduction code.
   */
  protected readonly benefit = computed(() =>
    Benefits.getBenefitByDeductionCode({
      companyId: this.companyId,
      deductionCode: this.params.get('id') ?? '',
      coverageStart: this.from(),
    }).projector(this.company()),
  );
  protected readonly loading = this.store.selectSignal(Benefits.getBenefitsLoading);
  protected readonly error = this.store.selectSignal(Benefits.getBenefitsError);

  /**
   * Loads this company alone, not all summaries. The outcome reaches the template through the
   * store's signals.
   */
  protected load(): void {
    this.store.dispatch(Benefits.LoadCompanyBenefits({ companyId: this.companyId }));
  }
}
