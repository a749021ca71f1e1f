/*
 * Shows the fields for a plan's contribution and goal and reports what was entered. The
 * contribution type picks the input: currency, percent or decimal, all bound to the same control,
 * or a plain "varies" text for other types. On init the plan's values fill the group and a
 * snapshot is kept in `shown`; the enclosing form later compares it with `value()`. The info icons
 * open explanations through the modal service.
 */
import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { ContributionType, type ContributionChange, type RetirementPlan } from './retirement-api';
import { RetirementModalService } from './retirement-modal.service';
import {
  ALWAYS_FOUR_DECIMAL_PLACES,
  ALWAYS_TWO_DECIMAL_PLACES,
  canChangeContribution,
  hasGoalRule,
} from './retirement-rules';

/** A plan's contribution and goal. Its group joins the enclosing form. */
@Component({
  selector: 'pla-retirement-contribution-form',
  imports: [PlaForms, PlaSharedModule],
  template: `
    @let label = 'mobile.retirement.contributionAmountPerPay' | translate;
    @let infoLabel = 'mobile.retirement.eeContributionInfoIconAria' | translate;
    <div nestedForm="contribution" [formGroup]="form">
      @switch (plan().eePayPerContributionType) {
        @case (Type.AMOUNT) {
          <pla-form-item
            ><pla-currency-input
              formControlName="amountOrPercent"
              required
              showInfoIcon
              [label]="label"
              [minValue]="0"
              [infoIconAriaLabel]="infoLabel"
              (infoIconClick)="showHowIsMyContributionCalculatedMessage()"
              [digitsInfo]="twoPlaces"
              [currencyCode]="plan().currencyCode"
          /></pla-form-item>
        }
        @case (Type.PERCENT) {
          <pla-form-item
            ><pla-percent-input
              normalized
              formControlName="amountOrPercent"
              required
              showInfoIcon
              [label]="label"
              [minValue]="0"
              [infoIconAriaLabel]="infoLabel"
              (infoIconClick)="showHowIsMyContributionCalculatedMessage()"
              [digitsInfo]="twoPlaces"
              [maxValue]="100"
          /></pla-form-item>
        }
        @case (Type.RATE) {
          <pla-form-item
            ><pla-decimal-input
              formControlName="amountOrPercent"
              required
              showInfoIcon
              [label]="label"
              [minValue]="0"
              [infoIconAriaLabel]="infoLabel"
              (infoIconClick)="showHowIsMyContributionCalculatedMessage()"
              [digitsInfo]="fourPlaces"
          /></pla-form-item>
        }
        @default {
          <pla-detail [label]="label">{{ 'mobile.common.varies' | translate }}</pla-detail>
        }
      }
      @if (showGoal()) {
        <pla-form-item #goal>
          <pla-currency-input
            formControlName="eeGoalAmt"
            [required]="hadGoal()"
            showInfoIcon
            [label]="'mobile.retirement.myContributionGoal' | translate"
            [minValue]="0"
            [digitsInfo]="twoPlaces"
            [currencyCode]="plan().currencyCode"
            [infoIconAriaLabel]="'mobile.retirement.contributionGoalsInfoIconAria' | translate"
            (infoIconClick)="showMyContributionGoalMessage()" />
          @if (!goal.isWrong()) {
            <p>{{ 'mobile.retirement.contributionGoalReached' | translate }}</p>
          }
        </pla-form-item>
      }
    </div>
  `,
})
export class RetirementContributionFormComponent implements OnInit {
  private readonly dialogs = inject(RetirementModalService);

  readonly plan = input.required<RetirementPlan>();

  /**
   * Templates see only members of the class, so the enum and the digit formats are repeated as
   * fields.
   */
  protected readonly Type = ContributionType;
  protected readonly twoPlaces = ALWAYS_TWO_DECIMAL_PLACES;
  protected readonly fourPlaces = ALWAYS_FOUR_DECIMAL_PLACES;
  /** Also for a goal of zero, which could otherwise never be raised again. */
  protected readonly showGoal = computed(() => hasGoalRule(this.plan()));
  /** Employees without a goal need none to change their contribution. */
  protected readonly hadGoal = computed(() => typeof this.plan().eeMaxGoalAmt === 'number');
  /** The values with which the form opened. */
  shown!: ContributionChange;
  /**
   * Starts with placeholders, because a required input can't be read until Angular has set it.
   * ngOnInit puts in the real values.
   */
  protected readonly form = new FormGroup({
    amountOrPercent: new FormControl(0, { nonNullable: true }),
    eeGoalAmt: new FormControl<number | null>(null),
  });

  /**
   * Resetting with a value and a disabled flag sets both at once and leaves the controls pristine.
   * A contribution that can't be changed is still displayed, but locked; the goal is locked
   * whenever its field is hidden, so it can't make the form invalid.
   */
  ngOnInit(): void {
    const plan = this.plan();
    this.form.reset({
      amountOrPercent: { value: plan.eePayPerContributionAmt, disabled: !canChangeContribution(plan) },
      eeGoalAmt: { value: plan.eeMaxGoalAmt, disabled: !this.showGoal() },
    });
    // Must follow the reset: taken earlier, it would hold 0 and null, and untouched fields would
    // look like changes. Angular builds a new value object on each update, so later typing doesn't
    // alter this one.
    this.shown = this.value();
  }

  /**
   * Angular leaves disabled controls out of a group's value, so a locked contribution is missing
   * here while the goal is open. If both are disabled the group itself is, and then its value
   * holds both. `shown` is read the same way, which keeps the two comparable.
   */
  value(): ContributionChange {
    return this.form.value;
  }

  showHowIsMyContributionCalculatedMessage(): Promise<void> {
    return this.dialogs.displayHowIsMyContributionCalculatedModal(this.plan().eeFormula, this.plan().payFrequency);
  }

  /**
   * Passes the goal as it now stands in the field, which may be null or not yet saved; the rest
   * comes from the plan.
   */
  showMyContributionGoalMessage(): Promise<void> {
    const { goalDescription, countryCode, eeGoalRule } = this.plan();
    return this.dialogs.displayMyContributionGoalMessageModal(
      goalDescription,
      this.form.controls.eeGoalAmt.value,
      countryCode,
      eeGoalRule,
    );
  }
}
