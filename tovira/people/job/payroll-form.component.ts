import { Component, computed, input } from '@angular/core';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { PAY_FREQUENCY_TEXTS } from '../code-texts';
import type { PayGroup } from './job-api';
import { codeChoice, type JobSalaryForm } from './job-salary-form';

/** The payroll part of the job and salary form. */
@Component({
  selector: 'pla-payroll-form',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <ng-container [formGroup]="payrollForm()">
      <pla-section-heading style="margin-inline: 0" [label]="'pellora.Payroll' | translate" />
      <pla-form-item>
        <pla-select
          formControlName="payGroup"
          [required]="isPayGroupRequired()"
          [label]="'pellora.PayGroup' | translate"
          [config]="payGroupConfig()" />
      </pla-form-item>
      <pla-form-item>
        <pla-decimal-input
          formControlName="scheduledHours"
          required
          [minValue]="0.01"
          [label]="'pellora.ScheduledHours' | translate" />
        <p>{{ 'mobile.people.scheduledHoursHint' | translate }}</p>
      </pla-form-item>
      @if (payGroup(); as group) {
        <div class="pla-columns">
          @if (group.currencyCode) {
            <pla-detail [label]="'pellora.PayCurrency' | translate">{{ group.currencyCode }}</pla-detail>
          }
          @if (group.payFrequency; as payFrequency) {
            @let frequency = payFrequencyTexts[payFrequency.code];
            <pla-detail [label]="'pellora.PayFrequency' | translate">{{
              frequency ? (frequency | translate) : payFrequency.description
            }}</pla-detail>
          }
        </div>
      }
    </ng-container>
  `,
})
export class PayrollFormComponent {
  readonly payrollForm = input.required<JobSalaryForm['controls']['payroll']>();
  readonly payGroups = input.required<PayGroup[]>();
  /** The chosen one. */
  readonly payGroup = input<PayGroup>();
  readonly isPayGroupRequired = input(true);

  protected readonly payFrequencyTexts = PAY_FREQUENCY_TEXTS;
  protected readonly payGroupConfig = computed(() => codeChoice(this.payGroups()));
}
