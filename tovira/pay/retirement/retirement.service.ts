import { inject, Injectable } from '@angular/core';
import { GatewayClient } from '@frame/http';
import type { Approver, WorkflowAnswer } from '@tovira/core/workflow';
import type { Observable } from 'rxjs';
import { RetirementPath, type ContributionChange, type RetirementAnswer } from './retirement-api';
import type { RetirementPlanId } from './retirement.slice';

@Injectable({ providedIn: 'root' })
export class RetirementService {
  private readonly gateway = inject(GatewayClient);

  getPlans(): Observable<RetirementAnswer> {
    return this.gateway.get(RetirementPath.all);
  }

  change(
    { deductionCode, companyId }: RetirementPlanId,
    data: ContributionChange,
    approvers: Approver[],
  ): Observable<WorkflowAnswer> {
    return this.gateway.put(RetirementPath.one, { data, approvers }, { params: { deductionCode, companyId } });
  }
}
