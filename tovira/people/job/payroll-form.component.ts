/*
 * Lets the user edit the pay group and the scheduled hours, and shows the hourly rate, the
 * currency and the pay frequency below them as plain details. Everything comes from the one
 * `editor` input: the two fields write straight into its form group, and the details are derived
 * from its rules and data. The component keeps no copy of these values, so what the rules return
 * decides which details appear.
 */
import { Component, computed, input } from '@angular/core';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { PAY_FREQUENCY_TEXTS } from '../code-texts';
import { RateFrequency } from './job-api';
import { codeChoice } from './job-salary-form';
import type { JobSalaryEditor } from './job-salary-editor';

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
          [required]="!!editor().rules.terms().payGroupCode"
          [label]="'pellora.PayGroup' | translate"
          [config]="payGroupConfig()" />
      </pla-form-item>
      <pla-form-item>
        <pla-decimal-input
          formControlName="scheduledHours"
          [required]="!!editor().rules.terms().scheduledHours"
          [minValue]="0.01"
          [label]="'pellora.ScheduledHours' | translate" />
        <p>{{ 'mobile.people.scheduledHoursHint' | translate }}</p>
      </pla-form-item>
      <div class="pla-columns">
        @let payroll = editor().rules.payroll();
        @if (hourlyRate(); as rate) {
          <pla-detail [label]="'pellora.HourlyRate' | translate">{{
            rate | plaCurrency: payroll.currencyCode : null : null : 4 | async
          }}</pla-detail>
        }
        @if (payroll.currencyCode) {
          <pla-detail [label]="'pellora.PayCurrency' | translate">{{ payroll.currencyCode }}</pla-detail>
        }
        @if (payFrequency(); as frequency) {
          <pla-detail [label]="'pellora.PayFrequency' | translate">{{ frequency | translate }}</pla-detail>
        }
      </div>
    </ng-container>
  `,
})
export class PayrollFormComponent {
  readonly editor = input.required<JobSalaryEditor>();

  protected readonly payrollForm = computed(() => this.editor().form.controls.payroll);
  protected readonly payGroupConfig = computed(() => codeChoice(this.editor().data.payGroups));
  /** Follows from the hours. While they are typed on a phone, the salary part is out of view. */
  protected readonly hourlyRate = computed(() => {
    const { disabled, newFrequency, rates } = this.editor().rules;
    return disabled().formToggle && newFrequency() === RateFrequency.HOURLY && rates()?.hourly;
  });
  /** A translation key, or the company's own name. */
  protected readonly payFrequency = computed(() => {
    const { payPeriodCode: code } = this.editor().rules.payroll();
    // Pay groups may lack a frequency, or several may share one, so the list can have gaps and
    // duplicates. The search below skips the gaps and takes the first match.
    const frequencies = this.editor().data.payGroups.map(({ payFrequency }) => payFrequency);
    // A code with a text in `PAY_FREQUENCY_TEXTS` gets that one, even if the company describes it
    // differently. Without a code, or with one that neither source knows, the result is falsy and
    // the detail is left out.
    return code && (PAY_FREQUENCY_TEXTS[code] ?? frequencies.find(one => one?.code === code)?.description);
  });
}
