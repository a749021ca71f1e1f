import { JsonPipe } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { PlaSharedModule } from '@tovira/ui';
import { combineLatest, filter, map } from 'rxjs';
import {
  FeatureEnabledContainerComponent,
  JobErrorBannerComponent,
  JobInfoBannerComponent,
  JobMappingRight,
  JobMappingSecurityRightsService,
  injectJobMappingNavigation,
} from '../core';
import { IntegrationConfigurationViewComponent, makeIntegrationForm } from './integration-configuration-view.component';
import { JobMappingIntegrationService } from './settings.service';

/** Support asks for the gateway's URL by this many clicks on the notice. */
const CLICKS_FOR_URL = 5;

@Component({
  selector: 'bss-job-mapping-api-settings-page',
  imports: [
    FeatureEnabledContainerComponent,
    IntegrationConfigurationViewComponent,
    JobErrorBannerComponent,
    JobInfoBannerComponent,
    JsonPipe,
    PlaSharedModule,
  ],
  providers: [JobMappingIntegrationService],
  template: `
    <wr2-page
      pageTitle="cxhr.businessStructure.apiSettings.title"
      contentPadding
      overrideBackButton
      (backButtonClicked)="navigation.back('home')">
      <bss-feature-enabled-container class="page narrow">
        @if ((errorGSMCredentialsExists$ | async) || (service.integration.failed$ | async)) {
          <bss-error-banner (retry)="service.load()">{{
            'cxhr.job.couldNotCheckForConfig' | translate
          }}</bss-error-banner>
        } @else if ((gsmCredentialsExists$ | async) === null || (service.integration.value$ | async) === null) {
          <pla-list-spinner />
        } @else if ((canGetCredentialsFromGSM$ | async) && (gsmCredentialsExists$ | async)?.credentialsExist) {
          <bss-info-banner (click)="handleShowVexaApiUrlClickCount()">{{
            'cxhr.job.gsmCredentialsExists' | translate
          }}</bss-info-banner>
          @if (showVexaApiUrlClickCount() >= clicksForUrl) {
            <p lang="en">People gateway URL: {{ vexaApiUrl$ | async | json }}</p>
          }
        } @else {
          <bss-integration-configuration-view
            [form]="form"
            [hasSubmitError]="!!(submitErrorIntegrationConfiguration$ | async)"
            [submitSuccess]="!!(submitSuccess$ | async)"
            [isSaving]="!!(service.submission.saving$ | async)"
            [checkboxDisabled]="!!(checkboxDisabled$ | async)"
            [canEditApi]="canEditApi$ | async"
            [hasIntegration]="!!(hasIntegrationConfiguration$ | async)"
            [toviraTMSID]="toviraTMSID$ | async"
            [vexaApiUrl]="vexaApiUrl$ | async"
            (saveIntegrationConfiguration)="onSave()" />
        }
      </bss-feature-enabled-container>
    </wr2-page>
  `,
  styleUrl: '../../shared/page.css',
})
export class JobMappingApiSettingsPage {
  protected readonly service = inject(JobMappingIntegrationService);
  protected readonly navigation = injectJobMappingNavigation();
  private readonly integration$ = this.service.integration.value$;

  protected readonly canEditApi$ = inject(JobMappingSecurityRightsService).isOn(JobMappingRight.canEditApi);
  protected readonly gsmCredentialsExists$ = this.service.credentials.value$;
  protected readonly canGetCredentialsFromGSM$ = this.gsmCredentialsExists$.pipe(
    map(check => check?.canGetCredentialsFromGSM),
  );
  protected readonly errorGSMCredentialsExists$ = this.service.credentials.failed$;
  protected readonly submitErrorIntegrationConfiguration$ = this.service.submission.failed$;
  protected readonly submitSuccess$ = this.service.submission.saved$;
  protected readonly checkboxDisabled$ = combineLatest([this.canEditApi$, this.service.submission.saving$]).pipe(
    map(([canEdit, isSaving]) => !canEdit || isSaving),
  );
  protected readonly hasIntegrationConfiguration$ = this.integration$.pipe(map(known => known?.hasIntegration));
  protected readonly toviraTMSID$ = this.integration$.pipe(map(known => known?.toviraTMSID));
  protected readonly vexaApiUrl$ = this.integration$.pipe(map(known => known?.vexaApiUrl));

  protected readonly form = makeIntegrationForm();
  protected readonly showVexaApiUrlClickCount = signal(0);
  protected readonly clicksForUrl = CLICKS_FOR_URL;

  constructor() {
    // Also after a save: the credentials then leave the form.
    this.integration$.pipe(filter(Boolean), takeUntilDestroyed()).subscribe(({ url = '' }) => this.form.reset({ url }));
    this.service.load();
  }

  protected onSave(): void {
    if (this.form.valid) this.service.save(this.form.getRawValue());
  }

  protected handleShowVexaApiUrlClickCount(): void {
    this.showVexaApiUrlClickCount.update(count => count + 1);
  }
}
