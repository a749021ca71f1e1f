import { Component } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PlaSharedModule } from '@tovira/ui';
import { injectCountryCode } from './tax-country';
import { WithholdingFormsCard } from './withholding-forms-card.component';
import { YearEndFormsCard } from './year-end-forms-card.component';

@Component({
  selector: 'pla-tax-hub-page',
  imports: [PlaSharedModule, WithholdingFormsCard, YearEndFormsCard],
  template: `
    <ion-header><pla-app-bar defaultHref="/pay" [pageTitle]="'pellora.MobilePayTax' | translate" /></ion-header>
    <ion-content>
      @if (countryCode(); as countryCode) {
        <pla-year-end-forms-card
          *plaHasAnyFlags="['CORE_MYSELF_FILING_FORMS_VIEW']"
          [countryCode]="countryCode"
          [limit]="2" />
        <pla-withholding-forms-card
          *plaHasAnyFlags="['CORE_MYSELF_WITHHOLDING_FORMS_VIEW', 'CORE_MYSELF_WITHHOLDING_FORMS_CREATE']"
          [countryCode]="countryCode" />
      } @else {
        <pla-list-spinner />
      }
    </ion-content>
  `,
})
export class TaxHubPage {
  protected readonly countryCode = toSignal(injectCountryCode());
}
