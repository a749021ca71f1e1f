/*
 * Lays out the benefits page from two independent parts, each behind its own feature flag: the
 * enrollment banner and the list of current benefits. The banner's address is requested here and
 * kept outside the store, while the list's state comes from the benefits slice. A company picked
 * in the app bar is dispatched as an action, which updates the slice and makes the effects load
 * that company.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { isWebAddress } from '@frame/http';
import { Store } from '@ngrx/store';
import { injectAnswer } from '@tovira/core/http/inject-answer';
import { selectAllCompanies } from '@tovira/core/people';
import { PlaSharedModule } from '@tovira/ui';
import { filter, switchMap, take } from 'rxjs';
import { BenefitsListComponent } from './benefits-list.component';
import { BenefitsQuorinComponent } from './benefits-quorin.component';
import { BenefitsService } from './benefits.service';
import {
  BenefitsCompanyChosen,
  getBenefitsCompanyId,
  getBenefitsError,
  getBenefitsLoading,
  getHasSomeBenefits,
} from './benefits.slice';

@Component({
  selector: 'pla-benefits-page',
  imports: [BenefitsListComponent, BenefitsQuorinComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'pellora.Benefits' | translate">
        @if (showBenefitsList() && allCompanies().length > 1) {
          <pla-company-selector
            [companies]="allCompanies()"
            [selectedCompanyId]="coid()"
            (companySelected)="onCompanyChanged($event)" />
        }
      </pla-app-bar>
    </ion-header>
    <ion-content>
      @if (showBenefitsQuorin()) {
        <pla-section>
          @if (benefitsQuorinUrl(); as url) {
            <pla-benefits-quorin [hasBenefits]="mayHaveBenefits()" [bqInitiationUrl]="url" />
          } @else if (!enrollment.loading()) {
            <pla-list-placeholder class="pla-surface" icon="" showRetry (retry)="enrollment.reload()">
              {{ 'mobile.benefits.enrollmentDidntLoad' | translate }}
            </pla-list-placeholder>
          } @else {
            <pla-list-spinner wrapInCard />
          }
        </pla-section>
      }
      @if (showBenefitsList()) {
        <pla-benefits-list />
      }
    </ion-content>
  `,
})
export class BenefitsPage {
  private readonly store = inject(Store);
  private readonly flags = inject(FeatureFlagsService);
  private readonly service = inject(BenefitsService);
  /**
   * Feeds `mayHaveBenefits`, which chooses the banner's label. With the list flag off this page
   * loads no summaries, the state keeps its initial loading mark, and the banner says "update"; it
   * says "enroll" only after a load without error finds no benefits.
   */
  private readonly hasSomeBenefits = this.store.selectSignal(getHasSomeBenefits);
  private readonly loading = this.store.selectSignal(getBenefitsLoading);
  private readonly error = this.store.selectSignal(getBenefitsError);

  /**
   * The selector appears only when there are at least two of these, and only together with the
   * list.
   */
  protected readonly allCompanies = this.store.selectSignal(selectAllCompanies);
  protected readonly coid = this.store.selectSignal(getBenefitsCompanyId);
  /**
   * Undefined until the flag service emits, which the template treats as off, so neither part
   * flashes up early.
   */
  protected readonly showBenefitsList = toSignal(this.flags.isOn('CORE_MYSELF_CURRENT_BENEFITS_VIEW'));
  protected readonly showBenefitsQuorin = toSignal(this.flags.isOn('BENEFITS_QUORIN_VIEW'));
  /** True until a response says that there are none. */
  protected readonly mayHaveBenefits = computed(() => this.hasSomeBenefits() || this.loading() || !!this.error());
  /**
   * Asks for the address only once the flag is on. `take(1)` stops later flag emissions from
   * repeating the request; the retry button calls `reload()` instead.
   */
  protected readonly enrollment = injectAnswer(() =>
    this.flags.isOn('BENEFITS_QUORIN_VIEW').pipe(
      filter(Boolean),
      take(1),
      switchMap(() => this.service.getEnrollment()),
    ),
  );
  protected readonly benefitsQuorinUrl = computed(() => {
    const url = this.enrollment.value()?.url;
    return isWebAddress(url) ? url : null;
  });

  /**
   * A null or empty id is ignored, so the earlier choice stays in force.
   */
  protected onCompanyChanged(companyId: string | null): void {
    if (companyId) this.store.dispatch(BenefitsCompanyChosen({ companyId }));
  }
}
