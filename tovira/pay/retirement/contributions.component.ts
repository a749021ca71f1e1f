/*
 * Displays a plan's contributions as one or two figures: the employee's, and on request the
 * employer's. Each shows the yearly total, with the contribution per pay as its caption. The
 * totals are formatted asynchronously and held in template variables, so that the visible text and
 * the aria-label use the same string. The caption itself comes from getContribution, which picks
 * the format by contribution type.
 */
import { booleanAttribute, Component, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import { ContributionPipe } from './contribution.pipe';
import type { RetirementPlan } from './retirement-api';

/** What the employee and the employer have paid into a plan this year, and what they pay each time. */
@Component({
  selector: 'pla-retirement-contributions',
  imports: [ContributionPipe, PayMoneyPipe, PlaSharedModule],
  template: `
    @let plan = summary();
    @let mine = plan.eeYtdContributionAmt | payMoney: plan | async;
    @let employers = plan.erYtdContributionAmt | payMoney: plan | async;
    <div class="pla-columns">
      <pla-figure
        role="group"
        [attr.aria-label]="
          'mobile.retirement.contributionAriaLabel' | translate: { planName: plan.employeeDescription, amount: mine }
        "
        [label]="'mobile.retirement.myContributions' | translate"
        [caption]="
          plan.inactive
            ? null
            : ('mobile.retirement.perPaycheckContribution'
              | translate
                : {
                    contribution:
                      plan.eePayPerContributionType | getContribution: plan.eePayPerContributionAmt : plan.currencyCode,
                  })
        "
        >{{ mine }}</pla-figure
      >
      @if (showErContributionAmt()) {
        <pla-figure
          role="group"
          [attr.aria-label]="
            'mobile.retirement.erContributionAriaLabel'
              | translate: { planName: plan.employeeDescription, amount: employers }
          "
          [label]="'mobile.retirement.erContributions' | translate"
          [caption]="
            plan.inactive || plan.erPayPerContributionAmt === 0
              ? null
              : ('mobile.retirement.perPaycheckContribution'
                | translate
                  : {
                      contribution:
                        plan.erPayPerContributionType
                        | getContribution: plan.erPayPerContributionAmt : plan.currencyCode,
                    })
          "
          >{{ employers }}</pla-figure
        >
      }
    </div>
  `,
})
export class RetirementContributionsComponent {
  /**
   * An inactive plan keeps its totals but loses both captions. The employer's caption also
   * disappears when the amount per pay is exactly 0; the employee's doesn't, so a contribution of
   * 0 is still written out.
   */
  readonly summary = input.required<RetirementPlan>();
  /**
   * Off unless the parent asks for it. The transform lets the bare attribute count as true and the
   * text "false" as false.
   */
  readonly showErContributionAmt = input(false, { transform: booleanAttribute });
}
