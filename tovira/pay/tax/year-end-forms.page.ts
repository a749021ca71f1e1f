/*
 * Gives the year-end forms a page of their own: a spinner until the country code is known, then
 * the card. It passes no limit, so the card lists every form.
 */
import { Component, computed } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PlaSharedModule } from '@tovira/ui';
import { injectCountryCode } from './tax-country';
import { YearEndFormsCard } from './year-end-forms-card.component';

/** All year-end forms, of either country. */
@Component({
  selector: 'pla-year-end-forms-page',
  imports: [PlaSharedModule, YearEndFormsCard],
  template: `
    <ion-header><pla-app-bar defaultHref="/taxes" [pageTitle]="title() | translate" /></ion-header>
    <ion-content>
      @if (countryCode(); as countryCode) {
        <pla-year-end-forms-card [countryCode]="countryCode" />
      } @else {
        <pla-list-spinner />
      }
    </ion-content>
  `,
})
export class YearEndFormsPage {
  protected readonly countryCode = toSignal(injectCountryCode());
  /**
   * Uses the USA title until the code arrives; another code, such as CAN, then switches it to
   * slips.
   */
  protected readonly title = computed(() =>
    (this.countryCode() ?? 'USA') === 'USA' ? 'mobile.pay.taxes.yearEndForms' : 'mobile.pay.taxes.yearEndSlips',
  );
}
