/*
 * Shows the take-home pay and the single lines of the pay statement in the store, with a spinner
 * until it is there. The page requests nothing itself and has no inputs, so whoever opens it must
 * see to it that the store gets a statement.
 */
import { Component, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { ModelMyPayStore } from '../store/model-my-pay.slice';
import { ModelMyPayResultsComponent } from './results.component';
import { takeHomePayOf } from './totals';

/** A modal, so that the model's forms stay as they are below it. */
@Component({
  selector: 'pla-model-my-pay-pay-details',
  imports: [ModelMyPayResultsComponent, PlaForms, PlaSharedModule],
  template: `
    <pla-form hideSubmitButton [title]="'pellora.PayDetails' | translate" [displayFormActions]="false">
      @if (loaded() && payStatement(); as payStatement) {
        <pla-figure [label]="'mobile.pay.modelMyPay.myTakeHomePay' | translate">{{
          takeHomePayOf(payStatement) | plaCurrency | async
        }}</pla-figure>
        <pla-model-my-pay-results [payStatement]="payStatement" />
      } @else {
        <pla-list-spinner [wrapInCard]="false" />
      }
    </pla-form>
  `,
  styles: `
    pla-figure {
      --pla-figure-size: 2rem;
    }
  `,
})
export class ModelMyPayPayDetailsPage {
  private readonly store = inject(Store);

  /**
   * Templates reach only members of their component, so the imported function needs a field.
   */
  protected readonly takeHomePayOf = takeHomePayOf;
  protected readonly loaded = this.store.selectSignal(ModelMyPayStore.selectLoaded);
  /**
   * The template demands the loaded flag as well as a statement. Its "&&" yields the statement
   * when both are there, and that is what the alias holds.
   */
  protected readonly payStatement = this.store.selectSignal(ModelMyPayStore.selectCalculatedPayStatement);
}
