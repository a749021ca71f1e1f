/*
 * Puts the plan's name, where useful its company, and the contribution figures on a card. Both
 * computed values follow the inputs, so a new plan or company list updates the card without
 * further calls.
 */
import { Component, computed, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { RetirementContributionsComponent } from './contributions.component';
import type { RetirementAnswer, RetirementPlan } from './retirement-api';
import { hasEmployerContributions } from './retirement-rules';

/** The content of a plan's card. */
@Component({
  selector: 'pla-retirement-plan-summary',
  imports: [PlaSharedModule, RetirementContributionsComponent],
  template: `
    <div class="pla-row title">
      <span
        ><strong>{{ summary().employeeDescription }}</strong
        ><small>{{ company()?.name }}</small></span
      >
      <zuv-icon name="menu-caret-right" flipRtl />
    </div>
    <pla-retirement-contributions
      [summary]="summary()"
      [showErContributionAmt]="showEmployerYearToDateContribution()" />
  `,
  styles: `
    .title {
      display: flex;
      align-items: center;
      justify-content: space-between;
      border-bottom: var(--pla-line);
    }
    small {
      display: block;
      color: var(--pla-quiet);
    }
  `,
})
export class RetirementPlanSummaryComponent {
  readonly summary = input.required<RetirementPlan>();
  /**
   * Empty by default, so no company name appears until a list is passed. With two or more
   * companies the plan's companyId picks the name; if none matches, the line stays blank.
   */
  readonly companyList = input<RetirementAnswer['companies']>([]);

  /** Only shown to employees of several companies. */
  protected readonly company = computed(() =>
    this.companyList().length > 1 ? this.companyList().find(({ id }) => id === this.summary().companyId) : undefined,
  );
  /**
   * Decides here whether the employer's figure is shown, as the contributions component doesn't
   * check this itself.
   */
  protected readonly showEmployerYearToDateContribution = computed(() => hasEmployerContributions(this.summary()));
}
