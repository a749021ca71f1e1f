import { Component, inject } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import {
  FeatureEnabledContainerComponent,
  JobErrorBannerComponent,
  JobRelationshipType,
  injectJobMappingNavigation,
} from '../core';
import { ConfigurationReadonlyViewComponent } from './configuration-readonly-view.component';
import { ConfigurationViewComponent, makeConfigurationForm } from './configuration-view.component';
import { JobMappingConfigurationService } from './settings.service';

@Component({
  selector: 'bss-job-mapping-configuration-page',
  imports: [
    ConfigurationReadonlyViewComponent,
    ConfigurationViewComponent,
    FeatureEnabledContainerComponent,
    JobErrorBannerComponent,
    PlaSharedModule,
  ],
  template: `
    @let hasError = !!(service.errorConfiguration$ | async);
    @let canEdit = service.canEditConfiguration$ | async;
    <wr2-page
      pageTitle="cxhr.job.configuration"
      contentPadding
      overrideBackButton
      (backButtonClicked)="navigation.back('home')">
      <bss-feature-enabled-container class="page narrow">
        <wr2-content-area
          [isLoading]="service.loadingConfiguration$ | async"
          [contentLoaded]="service.contentLoadedConfiguration$ | async">
          @if (service.configurationDto$ | async; as configurationDto) {
            <bss-configuration-readonly-view [configurationDto]="configurationDto" [hasError]="hasError" />
          } @else {
            @if (hasError) {
              <bss-error-banner (retry)="service.load()">{{
                'cxhr.job.couldNotCheckForConfig' | translate
              }}</bss-error-banner>
            }
            @if (!canEdit) {
              <bss-error-banner>{{ 'cxhr.job.noEditCapabilitiesForThisScreen' | translate }}</bss-error-banner>
            } @else if (!hasError) {
              <bss-configuration-view
                [form]="form"
                [hasError]="!!(service.submitErrorConfiguration$ | async)"
                [isSaving]="!!(service.savingConfiguration$ | async)"
                (saveBusinessConfiguration)="onSave()"
                (jobRelationshipChange)="onChangeJobRelationship()" />
            }
          }
        </wr2-content-area>
      </bss-feature-enabled-container>
    </wr2-page>
  `,
  styleUrl: '../../shared/page.css',
})
export class JobMappingConfigurationPage {
  protected readonly service = inject(JobMappingConfigurationService);
  protected readonly navigation = injectJobMappingNavigation();
  protected readonly form = makeConfigurationForm();

  constructor() {
    this.service.load();
  }

  protected onSave(): void {
    this.service.save(this.form.getRawValue());
  }

  /** Auto-sync gives each job one of its own, which is a 1 to 1 relationship. */
  protected onChangeJobRelationship(): void {
    const { jobRelationshipValue, autoMappingValue } = this.form.controls;
    if (jobRelationshipValue.value === JobRelationshipType.oneToOne) autoMappingValue.enable();
    else autoMappingValue.reset({ value: false, disabled: true });
  }
}
