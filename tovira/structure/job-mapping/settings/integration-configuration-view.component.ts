import { Component, computed, effect, input, linkedSignal, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ZuvBanner, ZuvButtonGroup } from '@bindings/generated/elements';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { startWith, switchMap } from 'rxjs';
import { API_URL_PATTERN, JobErrorBannerComponent, JobWarningBannerComponent } from '../core';

const required = (pattern = /\S/) =>
  new FormControl('', { nonNullable: true, validators: [Validators.required, Validators.pattern(pattern)] });

export const makeIntegrationForm = () =>
  new FormGroup({
    url: required(API_URL_PATTERN),
    appKey: required(),
    clientId: required(),
    clientSecret: required(),
    username: required(),
    password: required(),
  });

const CREDENTIALS = [
  { name: 'appKey', label: 'cxhr.job.appKey', isSecret: true },
  { name: 'clientId', label: 'cxhr.job.clientId', isSecret: false },
  { name: 'clientSecret', label: 'cxhr.job.clientSecret', isSecret: true },
  { name: 'username', label: 'cxhr.positionStructure.credentials.username', isSecret: false },
  { name: 'password', label: 'cxhr.positionStructure.credentials.password', isSecret: true },
];

@Component({
  selector: 'bss-integration-configuration-view',
  imports: [JobErrorBannerComponent, JobWarningBannerComponent, PlaForms, PlaSharedModule, ZuvBanner, ZuvButtonGroup],
  template: `
    @if (canEditApi() === false) {
      <bss-warning-banner>{{ 'cxhr.job.noEditCapabilitiesForThisScreen' | translate }}</bss-warning-banner>
    } @else {
      <p class="quiet">{{ 'cxhr.job.apiSettingsHint' | translate }}</p>
    }
    <div class="pla-surface pla-divided">
      <pla-detail [label]="'cxhr.job.tmsId' | translate">{{ toviraTMSID() }}</pla-detail>
      <pla-detail [label]="'cxhr.job.gatewayUrl' | translate">{{ vexaApiUrl() }}</pla-detail>
    </div>
    @if (hasIntegration()) {
      <zuv-checkbox
        [checked]="isChanging()"
        [disabled]="checkboxDisabled()"
        (zuvCheckboxChanged)="isChanging.set($event.detail.checked === true)">
        {{ 'cxhr.job.changeApiSettings' | translate }}
      </zuv-checkbox>
    }
    <form [formGroup]="form()" (ngSubmit)="saveIntegrationConfiguration.emit()" novalidate>
      <div class="fields">
        <pla-form-item [messages]="{ pattern: 'cxhr.job.urlError' | translate }">
          <zuv-label>{{ 'cxhr.job.URL' | translate }}</zuv-label>
          <zuv-input formControlName="url" inputmode="url" autocomplete="off" required />
        </pla-form-item>
        @if (isEditable()) {
          @for (field of credentials; track field.name) {
            <pla-form-item>
              <zuv-label>{{ field.label | translate }}</zuv-label>
              <zuv-input
                [formControlName]="field.name"
                [type]="field.isSecret ? 'password' : 'text'"
                [autocomplete]="field.isSecret ? 'new-password' : 'off'"
                required />
            </pla-form-item>
          }
        }
      </div>
      @if (hasSubmitError()) {
        <bss-error-banner>{{ 'cxhr.job.couldNotSubmitApiConfigError' | translate }}</bss-error-banner>
      }
      @if (submitSuccess()) {
        <zuv-banner type="success" inline noMaxWidth>{{ 'cxhr.job.submitConfigSuccess' | translate }}</zuv-banner>
      }
      @if (isEditable()) {
        <zuv-button-group>
          <zuv-button type="submit" [disabled]="status() !== 'VALID' || isSaving()">{{
            'pellora.Save' | translate
          }}</zuv-button>
        </zuv-button-group>
      }
    </form>
  `,
  styleUrls: ['../../shared/page.css', '../job-mapping.css'],
  styles: 'form .fields { gap: 0; }',
})
export class IntegrationConfigurationViewComponent {
  readonly form = input.required<ReturnType<typeof makeIntegrationForm>>();
  readonly hasSubmitError = input(false);
  readonly submitSuccess = input(false);
  readonly isSaving = input(false);
  /** Of the checkbox that unlocks saved settings. */
  readonly checkboxDisabled = input(false);
  readonly canEditApi = input<boolean | null>();
  readonly hasIntegration = input(false);
  readonly toviraTMSID = input<string | null>();
  readonly vexaApiUrl = input<string | null>();
  readonly saveIntegrationConfiguration = output();

  protected readonly credentials = CREDENTIALS;
  /** Each save locks the settings again. */
  protected readonly isChanging = linkedSignal<boolean, boolean>({
    source: this.submitSuccess,
    computation: (isSaved, before) => !isSaved && !!before?.value,
  });
  protected readonly isEditable = computed(
    () => this.canEditApi() !== false && (!this.hasIntegration() || this.isChanging()),
  );
  protected readonly status = toSignal(
    toObservable(this.form).pipe(switchMap(form => form.statusChanges.pipe(startWith(form.status)))),
  );

  constructor() {
    effect(() => (this.isEditable() ? this.form().enable() : this.form().disable()));
  }
}
