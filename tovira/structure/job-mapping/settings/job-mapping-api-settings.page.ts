/*
 * Loads the API settings, lets the user change them and saves them. The constructor first
 * subscribes to the integration and then starts loading, and each integration that arrives resets
 * the form to its URL with empty credentials. A submit in the child view calls `onSave`, which
 * sends the form through the service. The service publishes the new integration, which resets the
 * form again, and `isSaved` makes the view lock its fields. If the credentials are already held
 * elsewhere, a notice replaces the form.
 */
import { JsonPipe } from '@angular/common';
import { Component, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { isUnansweredStatus } from '@frame/http/request-timeout.interceptor';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { FormComponent } from '@tovira/ui/forms';
import { filter, map } from 'rxjs';
import { makeSubmission } from '../../shared/submission';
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

/** After this many clicks the notice shows the gateway's URL, for support. */
const CLICKS_FOR_URL = 5;

/**
 * The order of the branches matters. A failure of either request comes first, since its value may
 * still be null and the spinner would hide the error. The spinner stays until both values are
 * there, so the form does not appear briefly before the notice replaces it. The service is
 * provided here, so each page instance starts with its own state.
 */
@Component({
  selector: 'bss-job-mapping-api-settings-page',
  imports: [
    FeatureEnabledContainerComponent,
    IntegrationConfigurationViewComponent,
    JobErrorBannerComponent,
    JobInfoBannerComponent,
    JsonPipe,
    PlaForms,
    PlaSharedModule,
  ],
  providers: [JobMappingIntegrationService],
  template: `
    <pla-form
      [title]="'cxhr.businessStructure.apiSettings.title' | translate"
      [submitLabel]="'pellora.Save' | translate"
      [submission]="submission"
      [hideSubmitButton]="!view()?.isEditable()"
      (dismissed)="leave()">
      <bss-feature-enabled-container>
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
            [submitSuccess]="isSaved()"
            [checkboxDisabled]="!canEdit() || submission.busy()"
            [canEditApi]="canEditApi$ | async"
            [hasIntegration]="!!(hasIntegrationConfiguration$ | async)"
            [toviraTMSID]="toviraTMSID$ | async"
            [vexaApiUrl]="vexaApiUrl$ | async"
            (saveIntegrationConfiguration)="onSave()" />
        }
      </bss-feature-enabled-container>
    </pla-form>
  `,
})
export class JobMappingApiSettingsPage {
  protected readonly service = inject(JobMappingIntegrationService);
  private readonly navigation = injectJobMappingNavigation();
  private readonly integration$ = this.service.integration.value$;

  protected readonly canEditApi$ = inject(JobMappingSecurityRightsService).isOn(JobMappingRight.canEditApi);
  protected readonly canEdit = toSignal(this.canEditApi$);
  protected readonly gsmCredentialsExists$ = this.service.credentials.value$;
  /**
   * Gives undefined while the check is still null, which the template treats like false.
   */
  protected readonly canGetCredentialsFromGSM$ = this.gsmCredentialsExists$.pipe(
    map(check => check?.canGetCredentialsFromGSM),
  );
  protected readonly errorGSMCredentialsExists$ = this.service.credentials.failed$;
  protected readonly hasIntegrationConfiguration$ = this.integration$.pipe(map(known => known?.hasIntegration));
  protected readonly toviraTMSID$ = this.integration$.pipe(map(known => known?.toviraTMSID));
  protected readonly vexaApiUrl$ = this.integration$.pipe(map(known => known?.vexaApiUrl));

  private readonly plaForm = viewChild.required(FormComponent);
  /**
   * Undefined while the error, the spinner or the notice is shown. The save button is hidden then,
   * as it depends on `view()?.isEditable()`.
   */
  protected readonly view = viewChild(IntegrationConfigurationViewComponent);
  /**
   * A status that counts as unanswered gets no message from here, because it does not show that
   * the server refused the settings.
   */
  protected readonly submission = makeSubmission(({ status }) =>
    isUnansweredStatus(status) ? undefined : 'cxhr.job.couldNotSubmitApiConfigError',
  );
  /**
   * Has to go back to false before each save: the view reacts to the change to true, so a second
   * success would otherwise not lock its fields.
   */
  protected readonly isSaved = signal(false);
  protected readonly form = makeIntegrationForm();
  /**
   * The count just grows, so from the fifth click on the URL stays visible for as long as the page
   * lives.
   */
  protected readonly showVexaApiUrlClickCount = signal(0);
  protected readonly clicksForUrl = CLICKS_FOR_URL;

  constructor() {
    // Also after a save, which removes the credentials from the form.
    this.integration$.pipe(filter(Boolean), takeUntilDestroyed()).subscribe(({ url = '' }) => this.form.reset({ url }));
    // Starts both requests. The retry of the error banner makes the same call, so it repeats both
    // even if one of them had succeeded.
    this.service.load();
  }

  /**
   * Invalid input ends here without a request and leaves an earlier success message in place.
   * `getRawValue()` is read inside the callback, so a repeated run would send what the form holds
   * at that time.
   */
  protected onSave(): void {
    if (this.form.invalid) return;
    this.isSaved.set(false);
    void this.submission
      .run(() => this.service.save(this.form.getRawValue()))
      .then(isSaved => this.isSaved.set(isSaved));
  }

  /**
   * The form component may keep the user here; navigation waits for its answer.
   */
  protected async leave(): Promise<void> {
    if (await this.plaForm().mayClose()) this.navigation.back('home');
  }

  protected handleShowVexaApiUrlClickCount(): void {
    this.showVexaApiUrlClickCount.update(count => count + 1);
  }
}
