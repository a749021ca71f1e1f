/*
 * Renders a card with up to two links to tax form pages, plus an action that opens the tax hub.
 * The country code is mapped to a form family, and that family picks both the wording of each link
 * and the page it leads to. Until the family is known, a spinner takes the place of the links.
 * Feature flags control the section as a whole and each link separately.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { FeatureFlagId } from '@frame/feature-flags';
import { NavigationDataService } from '@frame/navigation';
import { PlaSharedModule, viewAllAction } from '@tovira/ui';
import { map } from 'rxjs';
import { injectCountryCode } from '../tax/tax-country';
import { familyOf } from '../tax/tax-forms-api';

/**
 * The keys are the form families, and the template reads the same four labels whichever family
 * applies, so both entries must keep the same shape.
 */
const LABELS = {
  w4: {
    FilingFormsLabel: 'mobile.pay.taxes.yearEndForms',
    FilingFormsSublabel: 'mobile.pay.taxes.yearEndFormsSublabel',
    WithholdingFormsLabel: 'mobile.pay.taxes.withholdingForms',
    WithholdingFormsSublabel: 'mobile.pay.taxes.withholdingFormsSublabel',
  },
  td1: {
    FilingFormsLabel: 'mobile.pay.taxes.yearEndSlips',
    FilingFormsSublabel: 'mobile.pay.taxes.yearEndSlipsSublabel',
    WithholdingFormsLabel: 'mobile.pay.taxes.taxCreditForms',
    WithholdingFormsSublabel: 'mobile.pay.taxes.taxCreditFormsSublabel',
  },
};

@Component({
  selector: 'pla-tax-forms-section',
  imports: [PlaSharedModule],
  template: `
    <pla-section *plaHasAnyFlags="[...filingForms, ...withholdingForms]">
      <pla-section-heading [label]="'pellora.MobilePayTax' | translate" [actions]="actions" />
      @if (labels(); as labels) {
        <div class="pla-surface pla-divided" role="list">
          <zuv-list-item *plaHasAnyFlags="filingForms" (zuvListItemClicked)="navigateToYearEndForms()">
            <p class="zuv-line-primary">{{ labels.FilingFormsLabel | translate }}</p>
            <p class="zuv-line-tertiary">{{ labels.FilingFormsSublabel | translate }}</p>
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          </zuv-list-item>
          <zuv-list-item *plaHasAnyFlags="withholdingForms" (zuvListItemClicked)="navigateToWithholdingForms()">
            <p class="zuv-line-primary">{{ labels.WithholdingFormsLabel | translate }}</p>
            <p class="zuv-line-tertiary">{{ labels.WithholdingFormsSublabel | translate }}</p>
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          </zuv-list-item>
        </div>
      } @else {
        <pla-list-spinner wrapInCard />
      }
    </pla-section>
  `,
})
export class TaxFormsSectionComponent {
  private readonly navigation = inject(NavigationDataService);
  /**
   * Without an initial value, toSignal yields undefined until the first country code arrives, and
   * labels relies on that to signal loading.
   */
  private readonly family = toSignal(injectCountryCode().pipe(map(familyOf)));

  protected readonly filingForms: FeatureFlagId[] = ['CORE_MYSELF_FILING_FORMS_VIEW'];
  protected readonly withholdingForms: FeatureFlagId[] = [
    'CORE_MYSELF_WITHHOLDING_FORMS_VIEW',
    'CORE_MYSELF_WITHHOLDING_FORMS_CREATE',
  ];
  protected readonly actions = [viewAllAction(() => this.viewAll(), 'mobile.tax.viewAllTaxes.a11y')];
  /**
   * An undefined family passes straight through as undefined, which sends the template to its
   * spinner branch. Once the family is 'td1', for example, this yields LABELS.td1 and the links
   * appear.
   */
  protected readonly labels = computed(() => {
    const family = this.family();
    return family && LABELS[family];
  });

  /**
   * Every family other than 'w4' goes to the Canadian page. The link is rendered after labels has
   * a value, so the family is known by the time it is clicked.
   */
  navigateToYearEndForms(): void {
    this.navigation.forward(this.family() === 'w4' ? 'YearEndFormsPageUSA' : 'YearEndFormsPageCanada');
  }

  navigateToWithholdingForms(): void {
    this.navigation.forward(this.family() === 'w4' ? 'WithholdingFormsUSAPage' : 'WithholdingFormsCanadaPage');
  }

  viewAll(): void {
    this.navigation.forward('TaxHubPage');
  }
}
