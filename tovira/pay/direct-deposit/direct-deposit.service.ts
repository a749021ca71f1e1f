import { inject, Injectable } from '@angular/core';
import { GatewayClient, type GatewayPath } from '@frame/http';
import { SecondTries } from '@tovira/core/http/second-tries';
import type { Approver, WorkflowAnswer } from '@tovira/core/workflow';
import { forkJoin, type Observable } from 'rxjs';
import {
  DirectDepositPath,
  type AccountTypeOption,
  type DirectDepositCompany,
  type NewDirectDeposit,
} from './direct-deposit-api';

@Injectable({ providedIn: 'root' })
export class DirectDepositService {
  private readonly gateway = inject(GatewayClient);
  private readonly tries = new SecondTries<DirectDepositCompany[]>();

  load(): Observable<{ companies: DirectDepositCompany[]; accountTypes: AccountTypeOption[] }> {
    return forkJoin({
      companies: this.gateway.getList<DirectDepositCompany>(DirectDepositPath.all),
      accountTypes: this.gateway.getList<AccountTypeOption>(DirectDepositPath.accountTypes),
    });
  }

  /** Call this when the form opens whose account `add` will send. */
  beginToAdd(): void {
    this.tries.begin(this.gateway.getList(DirectDepositPath.all));
  }

  add(
    account: NewDirectDeposit & { companyId: string },
    approvers: Approver[],
  ): Observable<WorkflowAnswer<DirectDepositCompany[]>> {
    const numbers = ['companyId', 'routingNumber', 'accountNumber'] as const;
    return this.tries.make(account, this.change(DirectDepositPath.add, account, account, approvers), companies =>
      companies
        .flatMap(({ directDeposits }) => directDeposits)
        .filter(known => numbers.every(name => known[name] === account[name]))
        .map(({ sequence }) => ({ id: sequence, workflowStatus: 'applied' as const })),
    );
  }

  /** @param data only what changes: the request may be approved after other changes of the account */
  change(
    path: GatewayPath,
    { companyId, sequence }: { companyId: string; sequence?: number },
    data: Partial<NewDirectDeposit>,
    approvers: Approver[],
  ): Observable<WorkflowAnswer<DirectDepositCompany[]>> {
    return this.gateway.post(
      path,
      { data, approvers },
      { params: { companyId, ...(sequence !== undefined && { sequence }) } },
    );
  }
}
