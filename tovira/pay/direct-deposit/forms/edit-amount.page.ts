/*
 * Lets the user change how much one existing account receives. The account is found through the
 * facade, and the company's other active accounts determine which deposit types are offered and
 * how much of the whole is still free. On submit, the entered allocation is compared with the one
 * the form opened with, and an edit is sent only if they differ.
 */
import { Component, computed, inject, Input, viewChild } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { changesOf } from '@tovira/core/http/record-writes';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import { textOfRefusal } from '../../shared/change-notices';
import { DirectDepositSharedModule } from '../direct-deposit-shared.module';
import { DirectDepositFacade } from '../direct-deposit.facade';
import type { DirectDeposit } from '../direct-deposit-api';
import { depositTypesBeside, sumOfPercent } from '../direct-deposit-rules';
import {
  DirectDepositChangeFail,
  DirectDepositChangeSuccess,
  EditDirectDepositAmount,
} from '../direct-deposit.actions';
import { DirectDepositEditAmountFormComponent } from './edit-amount-form.component';

/**
 * The amount form gets the other accounts, while the summary list below it gets all active
 * accounts of the company, including the one being edited.
 */
@Component({
  selector: 'pla-direct-deposit-edit-amount-page',
  imports: [DirectDepositSharedModule, PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'mobile.pay.directDeposit.editAmount' | translate"
      [subtitle]="account()?.description"
      [submission]="submission">
      @if (account(); as account) {
        <form [formGroup]="form" (ngSubmit)="onSubmit(account)">
          <pla-direct-deposit-edit-amount-form
            [allocation]="account.allocation"
            [directDeposits]="others()"
            [depositTypes]="depositTypes()"
            [currentSumOfPercent]="currentSumOfPercent()"
            [currencyCode]="account.currencyCode" />
          <pla-direct-deposit-summary-list [directDeposits]="deposits.getDirectDepositsForCompany(companyId)" />
        </form>
      }
    </pla-form>
  `,
})
export class DirectDepositEditAmountPage {
  /**
   * Exists only while the account is found, so it must not be read before the form is rendered.
   */
  private readonly amount = viewChild.required(DirectDepositEditAmountFormComponent);
  protected readonly deposits = inject(DirectDepositFacade);
  protected readonly submission = new FormSubmission(textOfRefusal);

  @Input({ required: true }) companyId!: string;
  /**
   * Comes as text if it was taken from a route; the lookup accepts both kinds.
   */
  @Input({ required: true }) sequence!: number | string;

  protected readonly form = new FormGroup({});
  /**
   * Undefined until the companies are in the store. The ids are plain inputs, so the signal reruns
   * for new companies and not for new ids.
   */
  protected readonly account = computed(() => this.deposits.account(this));
  /**
   * The comparison by identity works because the lookup and the group list take their objects from
   * the same selector, which doesn't copy the accounts.
   */
  protected readonly others = computed(() =>
    this.deposits.getDirectDepositsForCompany(this.companyId).filter(account => account !== this.account()),
  );
  /**
   * Computed without the edited account, so that its own allocation can't restrict its own
   * choices.
   */
  protected readonly depositTypes = computed(() => depositTypesBeside(this.others()));
  /**
   * If the account being edited takes 30 % and another takes 20 %, this is 20, and the form
   * accepts up to 80.
   */
  protected readonly currentSumOfPercent = computed(() => sumOfPercent(this.others()));

  onSubmit(account: DirectDeposit): void {
    if (!this.form.valid) return;
    const { shown } = this.amount();
    const entered = { allocation: this.amount().value() };
    // Closes without a request if the allocation is the same as when the form opened. The type and
    // the value are compared together, as one allocation.
    if (this.submission.closeIfUnchanged(changesOf(shown, entered))) return;
    // The entered allocation replaces the one in the account; shown and entered also go along on
    // their own, to record what was changed.
    const change = EditDirectDepositAmount({ ...account, ...entered, shown, entered });
    void this.submission.send(change, DirectDepositChangeSuccess, DirectDepositChangeFail);
  }
}
