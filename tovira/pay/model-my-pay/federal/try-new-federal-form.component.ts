/*
 * Lets an employee whose saved W-4 predates 2020 fill in the new form, with a button to return to
 * the current elections. The saved settings are not passed to the embedded form, so it starts from
 * its defaults. All state stays with the parent, which receives both events.
 */
import { Component, input, output } from '@angular/core';
import { ZuvDivider } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';
import type { FilingStatus } from '../model-my-pay-api';
import { ModelMyPayPost2020FederalStateFormComponent } from './post-2020-form.component';

@Component({
  selector: 'pla-model-my-pay-try-new-federal-form',
  imports: [ModelMyPayPost2020FederalStateFormComponent, PlaSharedModule, ZuvDivider],
  template: `
    <zuv-button emphasis="low" (zuvMenuTrigger)="navToCurrentElections()">{{
      'mobile.pay.modelMyPay.goBackToCurrentElections' | translate
    }}</zuv-button>
    <zuv-divider />
    <h3>{{ 'mobile.pay.modelMyPay.newW4Form' | translate }}</h3>
    <pla-model-my-pay-post-2020-federal-state-form
      [filingStatuses]="federal2020FilingStatuses()"
      [federalW4Pdf]="federalW4PdfArray()"
      [validateW4Form]="validateW4FederalForm()"
      (resetFormValidation)="handleResetFormValidation()" />
  `,
  styleUrl: '../model-form.css',
})
export class ModelMyPayTryNewFederalFormComponent {
  readonly federal2020FilingStatuses = input.required<readonly FilingStatus[]>();
  readonly federalW4PdfArray = input<ArrayBuffer | null>();
  readonly validateW4FederalForm = input(false);
  readonly showOldForm = output();
  readonly resetFormValidation = output();

  /**
   * ModelMyPayFederalTaxesComponent answers this with swapForm, which removes this component from
   * the page.
   */
  navToCurrentElections(): void {
    this.showOldForm.emit();
  }

  /**
   * Forwards the embedded form's request, as the flag behind validateW4FederalForm is held in the
   * store by the parent.
   */
  handleResetFormValidation(): void {
    this.resetFormValidation.emit();
  }
}
