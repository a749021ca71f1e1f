/*
 * Lists a plan's details as labelled rows, several of which depend on the plan. The status appears
 * only for inactive plans, and goal and employer contributions only if the rules from
 * retirement-rules allow them. With a stop date the dates are shown as a range, otherwise the
 * start date stands alone.
 */
import { Component, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import type { RetirementPlan } from './retirement-api';
import { hasContributionGoal, hasEmployerContributions, MEDIUM_DATE } from './retirement-rules';

@Component({
  selector: 'pla-retirement-plan-info',
  imports: [PayMoneyPipe, PlaSharedModule],
  template: `
    @let shown = plan();
    <div class="pla-surface pla-divided">
      <pla-detail [label]="'pellora.planType' | translate">{{ shown.employeeDescription }}</pla-detail>
      @if (shown.inactive) {
        <pla-detail [label]="'pellora.Status' | translate">{{ 'pellora.Inactive' | translate }}</pla-detail>
      }
      @if (hasContributionGoal(shown)) {
        <pla-detail [label]="'mobile.retirement.myContributionGoal' | translate">{{
          shown.eeMaxGoalAmt | payMoney: shown | async
        }}</pla-detail>
      }
      @if (hasEmployerContributions(shown)) {
        <pla-detail [label]="'mobile.retirement.erContributions' | translate">{{
          shown.erYtdContributionAmt | payMoney: shown | async
        }}</pla-detail>
      }
      @if (shown.deductionStopDate) {
        <pla-detail [label]="'pellora.EffectiveDeductionStartStop' | translate">{{
          [shown.deductionStartDate, shown.deductionStopDate] | plaDateRange
        }}</pla-detail>
      } @else {
        <pla-detail [label]="'pellora.DedStartDate' | translate">{{
          shown.deductionStartDate | plaDate: MEDIUM_DATE
        }}</pla-detail>
      }
    </div>
  `,
})
export class RetirementPlanInfoComponent {
  readonly plan = input.required<RetirementPlan>();

  /**
   * The template can't reach imports, so the constant and the two rules below are exposed as
   * fields.
   */
  protected readonly MEDIUM_DATE = MEDIUM_DATE;
  /**
   * The template calls both rules each time the view is checked, so they should stay cheap and
   * free of side effects.
   */
  protected readonly hasContributionGoal = hasContributionGoal;
  protected readonly hasEmployerContributions = hasEmployerContributions;
}
