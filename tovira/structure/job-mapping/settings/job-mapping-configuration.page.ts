/*
 * Lets a user enter the job configuration once and shows it read-only from then on. The service
 * holds the state, and this page turns its streams into signals that select the view: saved
 * configuration, error, form or a notice about missing rights. Submitting asks for confirmation
 * and then saves through the service, which publishes the result. That alone switches the page to
 * the read-only view and hides the save button.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { CancelledError } from '@frame/http/not-sent';
import { isUnansweredStatus } from '@frame/http/request-timeout.interceptor';
import { DialogService } from '@frame/ui/dialog.service';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { FormComponent } from '@tovira/ui/forms';
import { firstValueFrom } from 'rxjs';
import { makeSubmission } from '../../shared/submission';
import {
  FeatureEnabledContainerComponent,
  JobErrorBannerComponent,
  JobRelationshipType,
  injectJobMappingNavigation,
} from '../core';
import { ConfigurationReadonlyViewComponent } from './configuration-readonly-view.component';
import { ConfigurationViewComponent, makeConfigurationForm } from './configuration-view.component';
import { JobMappingConfigurationService } from './settings.service';

/**
 * A known configuration is shown even if there is an error, which then appears as a banner within
 * the read-only view. Without a configuration the error comes before the form, because it is
 * unknown whether one has been saved already.
 */
@Component({
  selector: 'bss-job-mapping-configuration-page',
  imports: [
    ConfigurationReadonlyViewComponent,
    ConfigurationViewComponent,
    FeatureEnabledContainerComponent,
    JobErrorBannerComponent,
    PlaForms,
    PlaSharedModule,
  ],
  template: `
    <pla-form
      [title]="'cxhr.job.configuration' | translate"
      [submitLabel]="'pellora.Save' | translate"
      [submission]="submission"
      [hideSubmitButton]="!canConfigure()"
      (dismissed)="leave()">
      <bss-feature-enabled-container>
        <wr2-content-area
          [isLoading]="service.loadingConfiguration$ | async"
          [contentLoaded]="service.contentLoadedConfiguration$ | async">
          @if (configuration(); as configurationDto) {
            <bss-configuration-readonly-view [configurationDto]="configurationDto" [hasError]="!!hasError()" />
          } @else if (hasError()) {
            <bss-error-banner (retry)="service.load()">{{
              'cxhr.job.couldNotCheckForConfig' | translate
            }}</bss-error-banner>
          } @else if (canConfigure()) {
            <bss-configuration-view
              [form]="form"
              (saveBusinessConfiguration)="onSave()"
              (jobRelationshipChange)="onChangeJobRelationship()" />
          } @else {
            <bss-error-banner>{{ 'cxhr.job.noEditCapabilitiesForThisScreen' | translate }}</bss-error-banner>
          }
        </wr2-content-area>
      </bss-feature-enabled-container>
    </pla-form>
  `,
})
export class JobMappingConfigurationPage {
  /**
   * Not provided by this page, so the instance comes from an injector above it and its state can
   * outlast the page.
   */
  protected readonly service = inject(JobMappingConfigurationService);
  private readonly navigation = injectJobMappingNavigation();
  private readonly dialogs = inject(DialogService);

  private readonly plaForm = viewChild.required(FormComponent);
  protected readonly configuration = toSignal(this.service.configurationDto$);
  protected readonly hasError = toSignal(this.service.errorConfiguration$);
  private readonly canEdit = toSignal(this.service.canEditConfiguration$);
  /**
   * True just while the user has the right, nothing is saved and loading has not failed. It
   * controls both the form and the save button, so the two appear and vanish together.
   */
  protected readonly canConfigure = computed(() => !!this.canEdit() && !this.configuration() && !this.hasError());
  /**
   * No text is added for a refusal or an unanswered request; other failures get the general
   * message.
   */
  protected readonly submission = makeSubmission(({ status, refusal }) =>
    refusal || isUnansweredStatus(status) ? undefined : 'cxhr.job.couldNotSubmitConfig',
  );
  protected readonly form = makeConfigurationForm();

  constructor() {
    this.service.load();
  }

  protected onSave(): void {
    // Kept outside the callback so that a second run of it does not ask again: once this is true,
    // `||=` skips the dialog. A declined dialog leaves it false, so the question returns.
    let isConfirmed = false;
    void this.submission.run(async () => {
      isConfirmed ||= await this.dialogs.confirm({
        header: 'cxhr.job.configConfirmHeading',
        message: 'cxhr.job.configConfirmQuestion',
        confirm: 'pellora.Continue',
      });
      // Throwing ends the run before the save, so that a declined dialog does not count as
      // success.
      if (!isConfirmed) throw new CancelledError();
      // The service returns a cold stream, so nothing is sent until `firstValueFrom` subscribes.
      await firstValueFrom(this.service.save(this.form.getRawValue()));
    });
  }

  /** Auto-sync always makes 1 to 1 relationships. */
  protected onChangeJobRelationship(): void {
    // Many to one sets auto mapping to false and disables it. A disabled control is missing from
    // `value` but not from `getRawValue()`, so `onSave` still sends the false. Going back to one
    // to one enables the switch but does not restore an earlier true.
    const { jobRelationshipValue, autoMappingValue } = this.form.controls;
    if (jobRelationshipValue.value === JobRelationshipType.oneToOne) autoMappingValue.enable();
    else autoMappingValue.reset({ value: false, disabled: true });
  }

  protected async leave(): Promise<void> {
    if (await this.plaForm().mayClose()) this.navigation.back('home');
  }
}
