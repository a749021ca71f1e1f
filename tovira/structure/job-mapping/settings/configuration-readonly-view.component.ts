/*
 * Shows a job configuration as four read-only lines, with an error banner above them if `hasError`
 * is set. Computed signals turn the raw values of `configurationDto` into translation keys and the
 * template translates those, so the lines follow when the input changes. The two label tables are
 * exported because the editable form takes its texts from them too.
 */
import { Component, computed, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import {
  JobErrorBannerComponent,
  JobRelationshipType,
  TovJobValueKind,
  VelquistJobValueKind,
  isAutoMappingOn,
  type JobConfiguration,
} from '../core';

export const JobConfigurationLabels = {
  autoMapOn: 'cxhr.job.autoMapOn',
  autoMapOff: 'cxhr.job.autoMapOff',
  oneToOne: 'cxhr.job.oneToOneMapping',
  manyToOne: 'cxhr.job.manyToOneMapping',
  tovJobTitle: 'cxhr.job.jobTitle',
  velquistJobTitle: 'cxhr.job.jobTitle',
  velquistJobName: 'cxhr.job.jobName',
  velquistJobCode: 'cxhr.job.jobCode',
} as const;

/**
 * The order of the entries matters: the editable form spreads this map into radio buttons, so they
 * appear as title, name, code. The keys are typed as plain strings, so a value can be looked up
 * just as it stands in a configuration.
 */
export const VELQUIST_JOB_LABELS = new Map<string, string>([
  [VelquistJobValueKind.fullName, JobConfigurationLabels.velquistJobTitle],
  [VelquistJobValueKind.name, JobConfigurationLabels.velquistJobName],
  [VelquistJobValueKind.code, JobConfigurationLabels.velquistJobCode],
]);

@Component({
  selector: 'bss-configuration-readonly-view',
  imports: [JobErrorBannerComponent, PlaSharedModule],
  template: `
    @if (hasError()) {
      <bss-error-banner>{{ 'cxhr.job.couldNotCheckForConfig' | translate }}</bss-error-banner>
    }
    <div class="pla-surface pla-divided">
      <pla-detail [label]="'cxhr.job.jobLevelRulesMapping' | translate">{{
        jobRelationshipDisplayVal() | translate
      }}</pla-detail>
      <pla-detail [label]="'cxhr.job.jobLevelAutoSync' | translate">{{
        autoMappingDisplayVal() | translate
      }}</pla-detail>
      <pla-detail [label]="'cxhr.job.tovJobValue' | translate">{{ tovJobVal() | translate }}</pla-detail>
      <pla-detail [label]="'cxhr.job.velquistJobValue' | translate">{{ velquistJobVal() | translate }}</pla-detail>
    </div>
  `,
  styleUrl: '../job-mapping.css',
})
export class ConfigurationReadonlyViewComponent {
  readonly configurationDto = input.required<JobConfiguration>();
  readonly hasError = input(false);

  protected readonly autoMappingDisplayVal = computed(() =>
    isAutoMappingOn(this.configurationDto()) ? JobConfigurationLabels.autoMapOn : JobConfigurationLabels.autoMapOff,
  );
  /**
   * Whatever is not `oneToOne` is shown as many to one, so a further relationship type would need
   * its own case here.
   */
  protected readonly jobRelationshipDisplayVal = computed(() =>
    this.configurationDto().jobRelationshipValue === JobRelationshipType.oneToOne
      ? JobConfigurationLabels.oneToOne
      : JobConfigurationLabels.manyToOne,
  );
  /**
   * The `name` kind is shown under the job title label. Another value is handed to the translate
   * pipe unchanged.
   */
  protected readonly tovJobVal = computed(() => {
    const { tovJobValue } = this.configurationDto();
    return tovJobValue === TovJobValueKind.name ? JobConfigurationLabels.tovJobTitle : tovJobValue;
  });
  /**
   * A kind that has no entry in the map gives an empty text instead of `undefined`.
   */
  protected readonly velquistJobVal = computed(
    () => VELQUIST_JOB_LABELS.get(this.configurationDto().velquistJobValue) ?? '',
  );
}
