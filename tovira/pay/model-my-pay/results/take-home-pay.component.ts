/*
 * Shows the take-home pay and the totals of its parts, at first those of the last regular pay and
 * later those of the calculation in the store. One computed picks the statement, and all figures
 * follow from it. The line below the main figure shows either the difference from the last pay or
 * a note that the model starts from it.
 */
import { Component, computed, inject, input } from '@angular/core';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import type { LastRegularPaySetting } from '../model-my-pay-api';
import { ModelMyPayStore } from '../store/model-my-pay.slice';
import { ModelMyPayAmountChangeComponent } from './amount-change.component';
import { takeHomePayOf, totalOf } from './totals';

/** The top of the model: the take-home pay, and how it differs from the last one. */
@Component({
  selector: 'pla-model-my-pay-take-home',
  imports: [ModelMyPayAmountChangeComponent, PlaSharedModule],
  template: `
    @let date = setting().payDate | plaDate;
    <pla-display-header role="status">
      <pla-figure [label]="'mobile.pay.modelMyPay.myTakeHomePay' | translate">{{
        takeHomePay() | plaCurrency | async
      }}</pla-figure>
      <p>
        @if (calculation().loaded) {
          <pla-model-my-pay-amount-change [value]="change()" />
          {{ 'mobile.pay.modelMyPay.comparedWithLastPay' | translate: { date } }}
        } @else {
          {{ 'mobile.pay.modelMyPay.startsFromLastPay' | translate: { date } }}
        }
      </p>
    </pla-display-header>
    <pla-content-area>
      <div class="pla-surface pla-divided">
        <pla-detail inline [label]="'mobile.pay.earnings' | translate">{{
          totalOf(shown().earnings) | plaCurrency | async
        }}</pla-detail>
        <pla-detail inline [label]="'pellora.MobilePayDed' | translate">{{
          totalOf(shown().deductions) | plaCurrency | async
        }}</pla-detail>
        <pla-detail inline [label]="'mobile.pay.summary.taxes' | translate">{{
          totalOf(shown().taxes) | plaCurrency | async
        }}</pla-detail>
      </div>
    </pla-content-area>
  `,
  styles: `
    p {
      display: grid;
      justify-items: center;
      gap: var(--zuv_ref_spacing_02);
      font-size: 0.875rem;
    }
    pla-model-my-pay-amount-change {
      font-size: 1.125rem;
    }
  `,
})
export class ModelMyPayTakeHomeComponent {
  readonly setting = input.required<LastRegularPaySetting>();

  protected readonly totalOf = totalOf;
  protected readonly calculation = inject(Store).selectSignal(ModelMyPayStore.selectCalculation);
  /**
   * The figures depend on whether there is a calculated value, while the template's comparison
   * depends on the loaded flag. Changes to how the store sets either of them affect this
   * component.
   */
  protected readonly shown = computed(() => this.calculation().value ?? this.setting().paid);
  protected readonly takeHomePay = computed(() => takeHomePayOf(this.shown()));
  /**
   * The last pay is what gets subtracted, so less pay gives a negative number: 1900 after 2000 is
   * -100. As long as the last pay itself is shown, the result is 0.
   */
  protected readonly change = computed(() => this.takeHomePay() - takeHomePayOf(this.setting().paid));
}
