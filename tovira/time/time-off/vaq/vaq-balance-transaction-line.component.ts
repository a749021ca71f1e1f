/*
 * Shows a transaction's amount and translated type in one line, for the list and the detail alike,
 * and opens the form for manual changes, whose component is imported on demand.
 */
import { Component, input } from '@angular/core';
import { PlaSharedModule, type FormOpener } from '@tovira/ui';
import { VaqTimeOffAmountComponent } from './vaq-amounts';
import { TRANSACTION_TYPES } from './vaq-filters';
import type { VaqBalanceTransaction } from './vaq-toa-api';

/** For a new manual change, or to edit a given one. */
export const openManualTransactionForm = (forms: FormOpener, selectedBalanceTransaction?: VaqBalanceTransaction) =>
  forms.open(
    () => import('./vaq-manual-transaction-form.component').then(file => file.VaqManualTransactionFormComponent),
    { selectedBalanceTransaction },
  );

@Component({
  selector: 'vaq-balance-transaction-line',
  imports: [PlaSharedModule, VaqTimeOffAmountComponent],
  template: `
    @let shown = balanceTransaction();
    <p class="zuv-line-primary">
      <vaq-time-off-amount [value]="shown.value" [policy]="shown.policy" /> · {{ types[shown.type] | translate }}
    </p>
  `,
  styles: 'p { margin: 0; }',
})
export class VaqBalanceTransactionLineComponent {
  readonly balanceTransaction = input.required<VaqBalanceTransaction>();

  /**
   * Exposes the translation keys to the template, which looks them up by the transaction's type:
   * TAKEN gives 'vaq.toa.domain.transactionType.taken'.
   */
  protected readonly types = TRANSACTION_TYPES;
}
