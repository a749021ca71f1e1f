/*
 * Shows one pay converted to hourly, weekly, per-period and annual rates in a popover.
 * `createPopoverData` turns the numbers into texts, and `getCalculationsPopover$` hands these to
 * the popover, whose component prints a row for each rate that isn't zero. Opening passes through
 * a single wrapped function that also checks for a popover of the same id.
 */
import { Component, Injectable, Input, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { oneAtATime } from '@frame/ui/overlays';
import type { PayRates } from '@tovira/core/people';
import { PlaSharedModule, PopoverService } from '@tovira/ui';

/**
 * Set on the popover when it is created and compared in `open` to recognise one that is already
 * showing.
 */
export const CalculationsPopoverId = 'pay-calculations-popover';

/** The rates are plain decimal texts. */
type CalculationsData = Record<keyof PayRates | 'currencyCode', string>;

/** One pay in its four frequencies. Those that can't be calculated, such as by the hour without scheduled hours, are left out. */
@Component({
  selector: 'pla-pay-rates',
  imports: [PlaSharedModule],
  template: `
    @if (+hourly) {
      <pla-detail inline [label]="'pellora.Hourly' | translate">{{
        hourly | plaCurrency: currencyCode : null : null : 4 | async
      }}</pla-detail>
    }
    @if (+weekly) {
      <pla-detail inline [label]="'pellora.Weekly' | translate">{{
        weekly | plaCurrency: currencyCode | async
      }}</pla-detail>
    }
    @if (+period) {
      <pla-detail inline [label]="'mobile.people.perPayPeriod' | translate">{{
        period | plaCurrency: currencyCode | async
      }}</pla-detail>
    }
    @if (+annual) {
      <pla-detail inline [label]="'pellora.Annual' | translate">{{
        annual | plaCurrency: currencyCode | async
      }}</pla-detail>
    }
  `,
  host: { class: 'pla-divided' },
  styles: ':host { display: block; }',
})
export class CalculationsPopoverComponent {
  /**
   * These names must match the keys of `CalculationsData`, which arrive as `componentProps`. An
   * empty text converts to 0, so a rate that was never set has no row.
   */
  @Input() currencyCode = '';
  @Input() hourly: string | number = '';
  @Input() weekly: string | number = '';
  @Input() period: string | number = '';
  @Input() annual: string | number = '';
}

@Injectable({ providedIn: 'root' })
export class CalculationsService {
  private readonly popovers = inject(PopoverService);
  private readonly translation = inject(TranslationService);

  createPopoverData(currencyCode: string, rates: Partial<PayRates> | null | undefined): CalculationsData | null {
    if (!rates) return null;
    // A missing rate becomes an empty text instead of "undefined"; 18.5 becomes "18.5". A rate of
    // 0 becomes "0", which the template hides as well.
    const text = (rate: number | undefined) => (rate === undefined ? '' : String(rate));
    return {
      currencyCode,
      hourly: text(rates.hourly),
      weekly: text(rates.weekly),
      period: text(rates.period),
      annual: text(rates.annual),
    };
  }

  /** Resolves to whether the popover was opened. */
  async getCalculationsPopover$(data: CalculationsData | null): Promise<boolean> {
    // Without data nothing is opened and the answer is false. Any empty answer from `open` becomes
    // false too.
    return !!data && !!(await this.open(data));
  }

  /**
   * Wrapped once, as a field of a root service, so all callers share the same wrapper.
   */
  private readonly open = oneAtATime(async (data: CalculationsData) => {
    // Has to come before `create`, or a second popover would be stacked on the first. Only the
    // topmost one is compared.
    if ((await this.popovers.getTop())?.id === CalculationsPopoverId) return false;
    const popover = await this.popovers.create({
      component: CalculationsPopoverComponent,
      componentProps: data,
      cssClass: 'auto-popover',
      id: CalculationsPopoverId,
      htmlAttributes: { 'aria-label': this.translation.instant('pellora.Calculations') },
    });
    // The answer doesn't wait for the user to close the popover.
    await popover.present();
    return true;
  });
}
