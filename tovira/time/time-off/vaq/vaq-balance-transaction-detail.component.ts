import { Component, ElementRef, Input, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslationService } from '@frame/language';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { ActionMenuService } from '@tovira/ui/option-selector';
import { selectSelectedVaqPersonaId } from '../../vaq/personas/vaq-personas.slice';
import { VaqBalanceTransactionLineComponent, injectManualTransactionForm } from './vaq-balance-transactions';
import type { VaqBalanceTransaction } from './vaq-toa-api';
import * as Toa from './vaq-toa.actions';
import { selectVaqSubmission } from './vaq-toa.selectors';

/** One transaction in a modal. A manager changes and deletes the manual ones here. */
@Component({
  selector: 'vaq-balance-transaction-detail',
  imports: [PlaForms, PlaSharedModule, VaqBalanceTransactionLineComponent],
  template: `
    <pla-form
      [title]="transaction.policy.name"
      [hideSubmitButton]="!canEdit"
      [submitLabel]="'pellora.Edit' | translate"
      [disableSubmit]="submission().submitting">
      <form (submit)="$event.preventDefault(); editManualBalanceTransaction()">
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
      </form>
      @if (canEdit) {
        <zuv-button
          slot="actions"
          emphasis="low"
          iconOnly
          [disabled]="submission().submitting"
          [attr.aria-label]="'mobile.common.otherActions' | translate"
          (zuvMenuTrigger)="showActionOptions()">
          <zuv-icon slot="icon-only" name="menu-overflow" />
        </zuv-button>
      }
    </pla-form>
  `,
})
export class VaqBalanceTransactionDetailComponent {
  private readonly store = inject(Store);
  private readonly menu = inject(ActionMenuService);
  private readonly translation = inject(TranslationService);
  private readonly personaId = this.store.selectSignal(selectSelectedVaqPersonaId);

  @Input({ required: true }) transaction!: VaqBalanceTransaction;
  @Input() canEdit = false;

  protected readonly submission = this.store.selectSignal(selectVaqSubmission);
  protected readonly editManualBalanceTransaction = injectManualTransactionForm(() => this.transaction);

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    inject(Actions)
      .pipe(ofType(Toa.UpdateVaqManualChangeSuccess, Toa.DeleteVaqManualChangeSuccess), takeUntilDestroyed())
      .subscribe(() => void host.closest('ion-modal')?.dismiss());
  }

  protected async showActionOptions(): Promise<void> {
    const choice = await this.menu.show({
      menuOptions: [{ uid: 'delete', title: this.translation.instant('pellora.Delete') }],
    });
    if (choice)
      this.store.dispatch(Toa.DeleteVaqManualChange({ personaId: this.personaId()!, id: this.transaction.id }));
  }
}
