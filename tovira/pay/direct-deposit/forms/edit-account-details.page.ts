/*
 * Lets the user edit the bank details of one existing account. The account is looked up in the
 * store by the ids of the page, and the child form fills itself from it and remembers what it
 * showed. On submit, the entered values are compared with those shown, and an action is sent only
 * if something differs.
 */
import { Component, computed, inject, Input, viewChild } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { changesOf } from '@tovira/core/http/record-writes';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import { textOfRefusal } from '../../shared/change-notices';
import { DirectDepositSharedModule } from '../direct-deposit-shared.module';
import { DirectDepositFacade } from '../direct-deposit.facade';
import type { DirectDeposit } from '../direct-deposit-api';
import {
  DirectDepositChangeFail,
  DirectDepositChangeSuccess,
  EditDirectDepositAccountDetails,
} from '../direct-deposit.actions';
import { DirectDepositEditDetailsFormComponent } from './edit-details-form.component';

@Component({
  selector: 'pla-direct-deposit-edit-account-details-page',
  imports: [DirectDepositSharedModule, PlaForms, PlaSharedModule],
  template: `
    <pla-form [title]="'mobile.pay.directDeposit.editAccountDetails' | translate" [submission]="submission">
      @if (account(); as account) {
        <form [formGroup]="form" (ngSubmit)="onSubmit(account)">
          <pla-direct-deposit-edit-details-form
            [accountTypes]="deposits.accountTypes()"
            [directDeposit]="account"
            [countryCode]="account.countryCode" />
        </form>
      }
    </pla-form>
  `,
})
export class DirectDepositEditAccountDetailsPage {
  /**
   * Rendered only once the account has been found. onSubmit() is called from inside the same
   * block, so the child exists by then.
   */
  private readonly details = viewChild.required(DirectDepositEditDetailsFormComponent);
  protected readonly deposits = inject(DirectDepositFacade);
  protected readonly submission = new FormSubmission(textOfRefusal);

  @Input({ required: true }) companyId!: string;
  @Input({ required: true }) sequence!: number | string;

  protected readonly form = new FormGroup({});
  /**
   * The page itself serves as the id, since it has both companyId and sequence. These are plain
   * properties, not signals: the lookup is repeated when the companies change, and the inputs must
   * be set before the first read.
   */
  protected readonly account = computed(() => this.deposits.account(this));

  onSubmit(account: DirectDeposit): void {
    if (!this.form.valid) return;
    const { shown, stored } = this.details();
    const entered = this.details().value();
    // shown and stored are set when the child form initializes. The comparison uses the values as
    // shown, not the latest account, so a change that arrived from the store meanwhile isn't taken
    // for an edit by the user.
    if (!shown || !stored || this.submission.closeIfUnchanged(changesOf(shown, entered))) return;
    // The order of the spreads matters: the entered details replace those of the account, while
    // its other fields, such as companyId and sequence, stay. The three snapshots go along
    // separately, so that what the user changed can still be told apart from the merged account.
    const change = EditDirectDepositAccountDetails({
      ...account,
      ...entered,
      previousAllocationType: account.allocation.type,
      stored,
      shown,
      entered,
    });
    void this.submission.send(change, DirectDepositChangeSuccess, DirectDepositChangeFail);
  }
}
