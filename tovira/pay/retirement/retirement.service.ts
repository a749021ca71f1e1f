import { inject, Injectable } from '@angular/core';
import { GatewayClient, type MaybeEmpty } from '@frame/http';
import type { Approver, WorkflowAnswer } from '@tovira/core/workflow';
import { map, type Observable } from 'rxjs';
import { RetirementPath, type ContributionChange, type RetirementAnswer } from './retirement-api';
import type { RetirementPlanId } from './retirement.slice';

@Injectable({ providedIn: 'root' })
export class RetirementService {
  private readonly gateway = inject(GatewayClient);

  getPlans(): Observable<RetirementAnswer> {
    return this.gateway.get<MaybeEmpty<RetirementAnswer>>(RetirementPath.all).pipe(
      map(({ companies, plans, totalsPerCompany }) => ({
        companies: companies ?? [],
        plans: plans ?? [],
        totalsPerCompany: totalsPerCompany ?? [],
      })),
    );
  }

  change(
    { deductionCode, companyId }: RetirementPlanId,
    data: ContributionChange,
    approvers: Approver[],
  ): Observable<WorkflowAnswer> {
    return this.gateway.put(RetirementPath.one, { data, approvers }, { params: { deductionCode, companyId } });
  }
}
