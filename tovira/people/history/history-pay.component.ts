/*
 * Renders a pay amount, its currency code and its period, by the hour or by the year as basisOf
 * decides from the rates.
 */
import { Component, input } from '@angular/core';
import type { PayRates } from '@tovira/core/people';
import { PlaSharedModule } from '@tovira/ui';
import { NO_CURRENCY } from '@tovira/ui/formats/currency.pipe';
import { basisOf } from '../job/pay-rates';

/** "$65,000.00 USD / Year", or by the hour if the annual pay is unknown. */
@Component({
  selector: 'pla-history-pay',
  imports: [PlaSharedModule],
  template: `
    @let currency = currencyCode() ?? NO_CURRENCY;
    @if (basisOf(rates()) === 'hourly') {
      {{ rates().hourly | plaCurrency: currency : null : null : 4 | async }} {{ currencyCode() }} /
      {{ 'pellora.Hour' | translate }}
    } @else {
      {{ rates().annual | plaCurrency: currency | async }} {{ currencyCode() }} / {{ 'pellora.Year' | translate }}
    }
  `,
})
export class HistoryPayComponent {
  readonly rates = input.required<PayRates>();
  readonly currencyCode = input<string>();

  /**
   * A template can reach only members of its class, so the imported function and constant are
   * exposed as fields.
   */
  protected readonly basisOf = basisOf;
  /**
   * Passed to the pipe when currencyCode is missing; the code printed after the amount is then
   * blank.
   */
  protected readonly NO_CURRENCY = NO_CURRENCY;
}
