/*
 * Renders the fields for entering a job configuration and builds the controls behind them. The
 * parent makes the form with `makeConfigurationForm`, passes it in and keeps it, so this component
 * saves nothing itself. Submitting and changing the relationship type are reported as events
 * without data, after which the parent reads the form. Labels come from the same tables as in the
 * read-only view, so a choice has the same name before and after it is saved.
 */
import { Component, input, output } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { JobRelationshipType, TovJobValueKind, VelquistJobValueKind } from '../core';
import { JobConfigurationLabels, VELQUIST_JOB_LABELS } from './configuration-readonly-view.component';

/**
 * `nonNullable` makes a reset return to the defaults given here instead of null, and keeps null
 * out of the types that `getRawValue()` returns.
 */
export const makeConfigurationForm = () =>
  new FormGroup({
    jobRelationshipValue: new FormControl<JobRelationshipType>(JobRelationshipType.oneToOne, { nonNullable: true }),
    autoMappingValue: new FormControl(false, { nonNullable: true }),
    tovJobValue: new FormControl<string>(TovJobValueKind.name, { nonNullable: true }),
    velquistJobValue: new FormControl<string>(VelquistJobValueKind.fullName, { nonNullable: true }),
  });

@Component({
  selector: 'bss-configuration-view',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <form [formGroup]="form()" (ngSubmit)="saveBusinessConfiguration.emit()">
      <div class="fields">
        <zuv-radio-group
          [formControlName]="fields.jobRelationship"
          [label]="'cxhr.job.jobLevelRulesMapping' | translate"
          (zuvChange)="jobRelationshipChange.emit()">
          @for (option of jobOptions; track option) {
            <zuv-radio-button [value]="option">{{ labels[option] | translate }}</zuv-radio-button>
          }
        </zuv-radio-group>
        <pla-form-item>
          <zuv-switch [formControlName]="fields.autoMapping">{{ 'cxhr.job.jobLevelAutoSync' | translate }}</zuv-switch>
          <p>{{ 'cxhr.job.autoSyncHint' | translate }}</p>
        </pla-form-item>
        <zuv-radio-group [formControlName]="fields.tovJob" [label]="'cxhr.job.tovJobValue' | translate">
          <zuv-radio-button [value]="tovKinds.name">{{ labels.tovJobTitle | translate }}</zuv-radio-button>
          <zuv-radio-button [value]="tovKinds.code">{{ 'cxhr.job.jobCode' | translate }}</zuv-radio-button>
        </zuv-radio-group>
        <zuv-radio-group [formControlName]="fields.velquistJob" [label]="'cxhr.job.velquistJobValue' | translate">
          @for (kind of velquistKinds; track kind[0]) {
            <zuv-radio-button [value]="kind[0]">{{ kind[1] | translate }}</zuv-radio-button>
          }
        </zuv-radio-group>
      </div>
    </form>
  `,
  styleUrls: ['../../shared/page.css', '../job-mapping.css'],
  styles: `
    /* In line with the labels and hints of the other fields. */
    :host pla-form-item > zuv-switch {
      padding-inline: 0.625rem;
    }
  `,
})
export class ConfigurationViewComponent {
  readonly form = input.required<ReturnType<typeof makeConfigurationForm>>();
  readonly saveBusinessConfiguration = output();
  /**
   * Tells the parent to bring the auto mapping control in line with the chosen type. This
   * component does not couple the two controls.
   */
  readonly jobRelationshipChange = output();

  /**
   * The template uses these values as keys of `labels`, so a new relationship type needs an entry
   * of the same name in `JobConfigurationLabels`.
   */
  protected readonly jobOptions = Object.values(JobRelationshipType);
  protected readonly labels = JobConfigurationLabels;
  protected readonly tovKinds = TovJobValueKind;
  /**
   * Pairs of kind and label: `kind[0]` becomes the value of a radio button and `kind[1]` its text,
   * as in `fullName` with 'cxhr.job.jobTitle'.
   */
  protected readonly velquistKinds = [...VELQUIST_JOB_LABELS];
  /**
   * The values must equal the control names in `makeConfigurationForm`, or Angular finds no
   * control to bind.
   */
  protected readonly fields = {
    jobRelationship: 'jobRelationshipValue',
    autoMapping: 'autoMappingValue',
    tovJob: 'tovJobValue',
    velquistJob: 'velquistJobValue',
  };
}
