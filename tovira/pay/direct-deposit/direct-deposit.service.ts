import { inject, Injectable } from '@angular/core';
import { GatewayClient } from '@frame/http';
import type { Approver, WorkflowAnswer } from '@tovira/core/workflow';
import { forkJoin, type Observable } from 'rxjs';
import { DirectDepositPath, type AccountTypeOption, type DirectDepositCompany } from './direct-deposit-api';

@Injectable({ providedIn: 'root' })
export class DirectDepositService {
  private readonly gateway = inject(GatewayClient);

  load(): Observable<{ companies: DirectDepositCompany[]; accountTypes: AccountTypeOption[] }> {
    return forkJoin({
      companies: this.gateway.get<DirectDepositCompany[]>(DirectDepositPath.all),
      accountTypes: this.gateway.get<AccountTypeOption[]>(DirectDepositPath.accountTypes),
    });
  }

  change(
    path: string,
    data: { companyId: string; sequence?: number },
    approvers: Approver[],
  ): Observable<WorkflowAnswer<DirectDepositCompany[]>> {
    const { companyId, sequence } = data;
    return this.gateway.post(
      path,
      { data, approvers },
      { params: { companyId, ...(sequence !== undefined && { sequence }) } },
    );
  }
}
