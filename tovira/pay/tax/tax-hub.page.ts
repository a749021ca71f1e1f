/*
 * Shows the cards for year-end and withholding forms once the employee's country is known, and a
 * spinner until then. Feature flags decide on each card separately, and the same flag lists, taken
 * together, decide whether to say that there is nothing the employee may see.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { PlaSharedModule } from '@tovira/ui';
import { NoPermissionMessageComponent } from '@tovira/ui/list/no-permission-message.component';
import { injectCountryCode } from './tax-country';
import { WithholdingFormsCard } from './withholding-forms-card.component';
import { YearEndFormsCard } from './year-end-forms-card.component';

/**
 * The template compares `hasForms()` with false because the signal is undefined until the flags
 * are known. A plain negation would show the message in the meantime.
 */
@Component({
  selector: 'pla-tax-hub-page',
  imports: [NoPermissionMessageComponent, PlaSharedModule, WithholdingFormsCard, YearEndFormsCard],
  template: `
    <ion-header><pla-app-bar defaultHref="/pay" [pageTitle]="'pellora.MobilePayTax' | translate" /></ion-header>
    <ion-content>
      @if (countryCode(); as countryCode) {
        <pla-year-end-forms-card *plaHasAnyFlags="yearEndForms" [countryCode]="countryCode" [limit]="2" />
        <pla-withholding-forms-card *plaHasAnyFlags="withholdingForms" [countryCode]="countryCode" />
        @if (hasForms() === false) {
          <pla-no-permission-message />
        }
      } @else {
        <pla-list-spinner />
      }
    </ion-content>
  `,
})
export class TaxHubPage {
  protected readonly yearEndForms: FeatureFlagId[] = ['CORE_MYSELF_FILING_FORMS_VIEW'];
  /**
   * Either flag is enough for the card, so it also appears for employees who may create forms but
   * not view them.
   */
  protected readonly withholdingForms: FeatureFlagId[] = [
    'CORE_MYSELF_WITHHOLDING_FORMS_VIEW',
    'CORE_MYSELF_WITHHOLDING_FORMS_CREATE',
  ];
  protected readonly countryCode = toSignal(injectCountryCode());
  /** Users may have the right to open this page, but not to see any forms. */
  protected readonly hasForms = toSignal(
    inject(FeatureFlagsService).hasAny([...this.yearEndForms, ...this.withholdingForms]),
  );
}
