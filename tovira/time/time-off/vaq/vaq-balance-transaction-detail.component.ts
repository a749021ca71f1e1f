/*
 * Shows the details of one balance transaction, and can offer its editing and deletion. The caller
 * hands over the transaction and decides through canEdit whether the two actions appear. Editing
 * opens the manual form on top, while deleting asks for confirmation and then sends a store action
 * through the same FormSubmission that the template's form is bound to. Either way the list behind
 * is reloaded by the effects once the write has succeeded, not from here.
 */
import { Component, Input, inject } from '@angular/core';
import { DialogService } from '@frame/ui/dialog.service';
import { Store } from '@ngrx/store';
import { FormOpener, FormSubmission, PlaForms, PlaSharedModule, deleteAction, editAction } from '@tovira/ui';
import { selectSelectedVaqPersonaId } from '../../vaq/personas/vaq-personas.slice';
import {
  VaqBalanceTransactionLineComponent,
  openManualTransactionForm,
} from './vaq-balance-transaction-line.component';
import type { VaqBalanceTransaction } from './vaq-toa-api';
import * as Toa from './vaq-toa.actions';

/** One transaction in a modal. A manager changes and deletes the manual ones here. */
@Component({
  selector: 'vaq-balance-transaction-detail',
  imports: [PlaForms, PlaSharedModule, VaqBalanceTransactionLineComponent],
  template: `
    <pla-form
      hideSubmitButton
      [title]="transaction.policy.name"
      [actions]="canEdit ? actions : []"
      [submission]="deletion">
      <div class="pla-surface pla-divided">
        <pla-detail [label]="'vaq.toa.page.timeOff.history.edit.labels.value' | translate"
          ><vaq-balance-transaction-line [balanceTransaction]="transaction"
        /></pla-detail>
        <pla-detail [label]="'vaq.toa.page.timeOff.history.edit.labels.date' | translate">{{
          transaction.effectiveDate | plaDate
        }}</pla-detail>
        @if (transaction.notes) {
          <pla-detail [label]="'vaq.toa.page.timeOff.history.edit.labels.notes' | translate">{{
            transaction.notes
          }}</pla-detail>
        }
      </div>
    </pla-form>
  `,
})
export class VaqBalanceTransactionDetailComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly dialogs = inject(DialogService);
  private readonly personaId = this.store.selectSignal(selectSelectedVaqPersonaId);

  /**
   * Handed over when the modal is opened, so it doesn't follow the list when that is reloaded.
   */
  @Input({ required: true }) transaction!: VaqBalanceTransaction;
  /** Needs the transaction's id. */
  @Input() canEdit = false;

  /**
   * Bound to the form in the template and also used by edit() to close the modal.
   */
  protected readonly deletion = new FormSubmission();
  protected readonly actions = [editAction(() => this.edit()), deleteAction(() => this.delete())];

  /** Closes afterwards, because the transaction on the screen is outdated. */
  private async edit(): Promise<void> {
    // A falsy result from the form leaves this modal open with the transaction as it was.
    if (await openManualTransactionForm(this.forms, this.transaction)) await this.deletion.close();
  }

  private async delete(): Promise<void> {
    // Built before the question is asked, so the deletion keeps the persona and id of this moment
    // even if the selection changes while the dialog is open. The id may be asserted because
    // canEdit requires one.
    const deletion = Toa.DeleteVaqManualChange({ personaId: this.personaId()!, id: this.transaction.id! });
    if (await this.dialogs.confirm({ header: 'mobile.form.deleteEntry', confirm: 'pellora.Delete' }))
      await this.deletion.send(deletion, Toa.DeleteVaqManualChangeSuccess, Toa.VaqManualChangeFail);
  }
}
