/*
 * Shows the form for a new direct deposit account and sends what was entered as one action. The
 * chosen company drives the rest: its id is mirrored from the form control into a signal, from
 * which the company, its active accounts, the deposit types on offer and the percentage already
 * taken are computed. The bank details and the amount come from two child forms, which are read on
 * submit.
 */
import { Component, computed, effect, inject, Input, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup } from '@angular/forms';
import { FormSubmission, PlaForms, PlaSharedModule, SelectorMode } from '@tovira/ui';
import { textOfRefusal } from '../../shared/change-notices';
import { DirectDepositSharedModule } from '../direct-deposit-shared.module';
import { DirectDepositFacade } from '../direct-deposit.facade';
import { depositTypesBeside, sumOfPercent } from '../direct-deposit-rules';
import { AddDirectDeposit, DirectDepositChangeFail, DirectDepositChangeSuccess } from '../direct-deposit.actions';
import { DirectDepositEditAmountFormComponent } from './edit-amount-form.component';
import { DirectDepositEditDetailsFormComponent } from './edit-details-form.component';

/**
 * Until a company is selected, the spinner stands in for the form and submitting is disabled. The
 * selected company is an object from the same companies() list that the loop runs over, so the
 * comparison by identity finds it.
 */
@Component({
  selector: 'pla-direct-deposit-add-account',
  imports: [DirectDepositSharedModule, PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'mobile.pay.directDeposit.addNewAccount' | translate"
      [submission]="submission"
      [disableSubmit]="!selectedCompany()">
      @if (selectedCompany(); as selected) {
        <form [formGroup]="addForm" (ngSubmit)="onSubmit(selected.id)">
          @if (deposits.companies().length > 1) {
            <pla-form-item
              ><pla-select
                formControlName="companyId"
                required
                [label]="'mobile.pay.company' | translate"
                [config]="companyChoices()"
            /></pla-form-item>
          }
          <pla-direct-deposit-edit-details-form
            [accountTypes]="deposits.accountTypes()"
            [countryCode]="selected.country" />
          <!-- Created again for each company, because the choices differ. -->
          @for (company of deposits.companies(); track company.id) {
            @if (company === selected) {
              <pla-direct-deposit-edit-amount-form
                [attr.data-automation]="'edit-amount-form-' + company.id"
                [directDeposits]="accounts()"
                [depositTypes]="depositTypes()"
                [currentSumOfPercent]="currentSumOfPercent()"
                [currencyCode]="company.currencyCode" />
            }
          }
          <pla-direct-deposit-summary-list [directDeposits]="accounts()" />
        </form>
      } @else {
        <pla-list-spinner />
      }
    </pla-form>
  `,
})
export class DirectDepositAddAccountComponent {
  /**
   * Both child forms exist only while a company is selected. Reading a required viewChild before
   * that throws, so they are read in onSubmit(), which the rendered form calls.
   */
  private readonly details = viewChild.required(DirectDepositEditDetailsFormComponent);
  private readonly amount = viewChild.required(DirectDepositEditAmountFormComponent);
  protected readonly deposits = inject(DirectDepositFacade);
  protected readonly submission = new FormSubmission(textOfRefusal);

  /** The company to start with; without one, the first. */
  @Input() companyId?: string;

  /**
   * The child forms add their groups to this one, so its validity covers the bank details and the
   * amount as well.
   */
  protected readonly addForm = new FormGroup({ companyId: new FormControl<string | undefined>(undefined) });
  /**
   * valueChanges doesn't emit the control's initial value, so this is undefined until the effect
   * below or the user sets a company.
   */
  private readonly chosenId = toSignal(this.addForm.controls.companyId.valueChanges);
  protected readonly selectedCompany = computed(() =>
    this.deposits.companies().find(({ id }) => id === this.chosenId()),
  );
  protected readonly accounts = computed(() => this.deposits.getDirectDepositsForCompany(this.chosenId() ?? ''));
  /**
   * The new account isn't in accounts() yet, so the choices and the sum below already describe the
   * other accounts.
   */
  protected readonly depositTypes = computed(() => depositTypesBeside(this.accounts()));
  protected readonly currentSumOfPercent = computed(() => sumOfPercent(this.accounts()));
  protected readonly companyChoices = computed(() => ({
    mode: SelectorMode.SINGLE_SELECT,
    options: this.deposits.companies().map(({ id, name }) => ({ value: id, label: { value: name } })),
  }));

  /**
   * The companies may arrive after the component was created, so the first choice waits for them
   * in an effect. The effect runs again when the list changes, for example after a reload, and the
   * test for an existing value keeps it from overwriting the user's choice. The control is set
   * even if there is only one company and no select is shown, because chosenId depends on it.
   */
  constructor() {
    effect(() => {
      const first = this.deposits.companies().at(0);
      if (first && !this.addForm.value.companyId) this.addForm.patchValue({ companyId: this.companyId ?? first.id });
    });
  }

  onSubmit(companyId: string): void {
    if (!this.addForm.valid) return;
    // The template passes the id of the company that is on screen, so it needn't be read from the
    // nullable control. The two value() methods expect valid forms, which is why validity is
    // tested first.
    const account = { companyId, ...this.details().value(), allocation: this.amount().value() };
    // The submission gets the action along with the two actions that report success and failure.
    void this.submission.send(AddDirectDeposit(account), DirectDepositChangeSuccess, DirectDepositChangeFail);
  }
}
