/*
 * Lets an employee change a plan's contribution and goal in a dialog form. Submitting checks
 * validity, compares the entry with the values first shown, asks for confirmation where needed and
 * only then sends ChangeContribution. The fields belong to the child component, whose group joins
 * the empty form declared here.
 */
import { Component, inject, Input, viewChild } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { oneAtATime } from '@frame/ui/overlays';
import { changesOf } from '@tovira/core/http/record-writes';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import { textOfRefusal } from '../shared/change-notices';
import { RetirementContributionFormComponent } from './contribution-form.component';
import { ContributionGoalRule, type ContributionChange, type RetirementPlan } from './retirement-api';
import { RetirementModalService } from './retirement-modal.service';
import { CANADA, isYearlyGoalOfZero } from './retirement-rules';
import { ChangeContribution, ChangeContributionAccepted, ChangeContributionFail } from './retirement.slice';

@Component({
  selector: 'pla-retirement-edit-plan',
  imports: [PlaForms, PlaSharedModule, RetirementContributionFormComponent],
  template: `
    <pla-form [title]="'pellora.EditPlan' | translate" [subtitle]="companyName" [submission]="submission">
      <form [formGroup]="form" (ngSubmit)="submit()">
        <pla-retirement-contribution-form [plan]="plan" />
        @if (plan.eeGoalRule === YEARLY) {
          <p class="note"><zuv-icon name="info" />{{ 'mobile.retirement.whatIsMyContributionGoalInfo' | translate }}</p>
        }
      </form>
    </pla-form>
  `,
  styles: `
    .note {
      display: grid;
      grid-template-columns: auto 1fr;
      align-items: start;
      gap: 12px;
      color: var(--pla-quiet);
      font-size: 0.875rem;
      line-height: 1.4;
    }
  `,
})
export class RetirementEditPlanComponent {
  private readonly dialogs = inject(RetirementModalService);
  /**
   * Available once the view exists; reading it earlier throws. submit is started from the rendered
   * form, so it comes late enough.
   */
  private readonly fields = viewChild.required(RetirementContributionFormComponent);

  @Input({ required: true }) plan!: RetirementPlan;
  @Input() companyName?: string;

  protected readonly YEARLY = ContributionGoalRule.YEARLY;
  protected readonly form = new FormGroup({});
  protected readonly submission = new FormSubmission(textOfRefusal);
  /**
   * The order matters: an unchanged form ends before any question is asked, and a declined
   * question ends before anything is sent. `valid` is also false for a disabled form, not just for
   * a wrong entry.
   */
  protected readonly submit = oneAtATime(async () => {
    if (!this.form.valid) return;
    const { deductionCode, companyId } = this.plan;
    const { shown } = this.fields();
    const entered = this.fields().value();
    const changes = changesOf(shown, entered);
    if (this.submission.closeIfUnchanged(changes)) return;
    if (!(await this.confirm(changes))) return;
    // Carries the opening values beside the entered ones, not the computed changes.
    const action = ChangeContribution({ id: { deductionCode, companyId }, shown, entered });
    // The result is dropped on purpose with `void`: the submission is given the accepting and the
    // failing action, and submit doesn't wait for either.
    void this.submission.send(action, ChangeContributionAccepted, ChangeContributionFail);
  });

  /**
   * Asks at most one question. A yearly goal of zero brings the warning in any country. Otherwise
   * a plan outside Canada passes at once with true, and a Canadian one passes only if the reminder
   * is confirmed.
   */
  private async confirm({ eeGoalAmt }: ContributionChange): Promise<boolean> {
    const { eeGoalRule, countryCode } = this.plan;
    if (isYearlyGoalOfZero(eeGoalRule, eeGoalAmt)) return this.dialogs.displayWarningSettingYourGoalToZero(countryCode);
    return countryCode !== CANADA || this.dialogs.displayReminderGoalContribution(eeGoalRule);
  }
}
