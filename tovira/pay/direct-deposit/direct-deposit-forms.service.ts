/*
 * Opens each form through `FormOpener`, handing over a loader instead of the component, so a
 * form's code is fetched by dynamic import when the loader runs. The methods don't wait for the
 * form: callers get neither its result nor a failure.
 */
import { inject, Injectable } from '@angular/core';
import { FormOpener } from '@tovira/ui/forms/form-opener.service';
import type { DirectDepositId } from './direct-deposit.slice';

/** Opens the forms that add and change accounts. */
@Injectable({ providedIn: 'root' })
export class DirectDepositFormsService {
  private readonly forms = inject(FormOpener);

  addAccount(companyId?: string): void {
    const load = () => import('./forms/add-account.component').then(file => file.DirectDepositAddAccountComponent);
    void this.forms.open(load, { companyId });
  }

  editAccountDetails({ companyId, sequence }: DirectDepositId): void {
    const load = () =>
      import('./forms/edit-account-details.page').then(file => file.DirectDepositEditAccountDetailsPage);
    // Only the account's key goes on, even if the caller passes a whole account.
    void this.forms.open(load, () => ({ companyId, sequence }));
  }

  editAmount({ companyId, sequence }: DirectDepositId): void {
    const load = () => import('./forms/edit-amount.page').then(file => file.DirectDepositEditAmountPage);
    void this.forms.open(load, () => ({ companyId, sequence }));
  }
}
