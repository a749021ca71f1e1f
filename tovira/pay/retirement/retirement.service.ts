/*
 * Reads the plans and sends changes to them. Each answer is brought into one form before anything
 * else sees it: lists are present, ids are strings, year-to-date amounts are numbers and start and
 * stop dates are days. The selectors and finders of the slice rely on this.
 */
import { inject, Injectable } from '@angular/core';
import { GatewayClient, type MaybeEmpty } from '@frame/http';
import type { Approver, WorkflowAnswer } from '@tovira/core/workflow';
import { map, type Observable } from 'rxjs';
import { withDays } from '@tovira/ui/formats/with-days';
import {
  RetirementPath,
  type ContributionChange,
  type RetirementAnswer,
  type RetirementPlan,
  type RetirementTotals,
} from './retirement-api';
import { findPresentPlan, type RetirementPlanId } from './retirement.slice';

/** The server may leave out amounts of zero, such as those of an employer who pays nothing. */
const withAmounts = <Record extends RetirementPlan | RetirementTotals>(record: Record): Record => ({
  ...record,
  companyId: String(record.companyId),
  eeYtdContributionAmt: record.eeYtdContributionAmt ?? 0,
  erYtdContributionAmt: record.erYtdContributionAmt ?? 0,
});

/**
 * An answer of null gives three empty lists. Ids and codes become strings because they are
 * compared with `===`, also with route parameters: a code of 403 would never equal "403".
 */
const readAnswer = (answer: MaybeEmpty<RetirementAnswer> | null): RetirementAnswer => ({
  companies: (answer?.companies ?? []).map(company => ({ ...company, id: String(company.id) })),
  plans: (answer?.plans ?? []).map(plan => ({
    ...withDays(withAmounts(plan), 'deductionStartDate', 'deductionStopDate'),
    deductionCode: String(plan.deductionCode),
    erPayPerContributionAmt: plan.erPayPerContributionAmt ?? 0,
  })),
  totalsPerCompany: (answer?.totalsPerCompany ?? []).map(withAmounts),
});

@Injectable({ providedIn: 'root' })
export class RetirementService {
  private readonly gateway = inject(GatewayClient);

  /**
   * Without `mayBeEmpty` the type of the answer wouldn't allow for null, which `readAnswer`
   * handles.
   */
  getPlans(): Observable<RetirementAnswer> {
    return this.gateway
      .get<MaybeEmpty<RetirementAnswer> | null>(RetirementPath.all, { mayBeEmpty: true })
      .pipe(map(readAnswer));
  }

  /** The values of a plan that the user can change. */
  getContribution(id: RetirementPlanId): Observable<ContributionChange | undefined> {
    // Asks for all plans and takes the one that `change` would reach, so that the values compared
    // belong to the plan being changed. Undefined if there is none.
    return this.getPlans().pipe(
      map(answer => findPresentPlan(answer, id)),
      map(plan => plan && { amountOrPercent: plan.eePayPerContributionAmt, eeGoalAmt: plan.eeMaxGoalAmt }),
    );
  }

  change(
    { deductionCode, companyId }: RetirementPlanId,
    data: ContributionChange,
    approvers: Approver[],
  ): Observable<WorkflowAnswer> {
    // Neither path nor body names a start day, which is why callers have to make sure that the
    // plan on show is the present one.
    return this.gateway.put(RetirementPath.one, { data, approvers }, { params: { deductionCode, companyId } });
  }
}
