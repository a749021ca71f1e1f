/*
 * Shows the API settings and decides whether they may be changed. `isEditable` combines the user's
 * right, whether settings exist already and the checkbox that unlocks them. An effect then enables
 * or disables the whole form accordingly, and the template adds the credential fields only while
 * editing is possible. The parent owns the form, performs the save and reports its success through
 * `submitSuccess`, which locks the fields again.
 */
import { Component, computed, effect, input, linkedSignal, output } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ZuvBanner } from '@bindings/generated/elements';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { API_URL_PATTERN, JobWarningBannerComponent } from '../core';

/**
 * The default pattern asks for one character that is not white space, because
 * `Validators.required` accepts a value of blanks: '  ' passes the first validator and fails the
 * second. `Validators.pattern` in turn accepts an empty value, so both are needed.
 */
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

/**
 * Each `name` must be a control of `makeIntegrationForm`. `isSecret` hides the typed text and asks
 * the browser not to fill in a stored password.
 */
const CREDENTIALS = [
  { name: 'appKey', label: 'cxhr.job.appKey', isSecret: true },
  { name: 'clientId', label: 'cxhr.job.clientId', isSecret: false },
  { name: 'clientSecret', label: 'cxhr.job.clientSecret', isSecret: true },
  { name: 'username', label: 'cxhr.positionStructure.credentials.username', isSecret: false },
  { name: 'password', label: 'cxhr.positionStructure.credentials.password', isSecret: true },
];

@Component({
  selector: 'bss-integration-configuration-view',
  imports: [JobWarningBannerComponent, PlaForms, PlaSharedModule, ZuvBanner],
  template: `
    @if (canEditApi() === false) {
      <bss-warning-banner>{{ 'cxhr.job.noEditCapabilitiesForThisScreen' | translate }}</bss-warning-banner>
    } @else {
      <p class="quiet">{{ 'cxhr.job.apiSettingsHint' | translate }}</p>
    }
    @if (submitSuccess()) {
      <zuv-banner type="success" inline noMaxWidth>{{ 'cxhr.job.submitConfigSuccess' | translate }}</zuv-banner>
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
    <form [formGroup]="form()" (ngSubmit)="saveIntegrationConfiguration.emit()">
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
    </form>
  `,
  styleUrls: ['../../shared/page.css', '../job-mapping.css'],
  styles: 'form .fields { gap: 0; }',
})
export class IntegrationConfigurationViewComponent {
  readonly form = input.required<ReturnType<typeof makeIntegrationForm>>();
  readonly submitSuccess = input(false);
  /** Disables the checkbox that unlocks saved settings. */
  readonly checkboxDisabled = input(false);
  /**
   * Null or undefined means that the right is not known yet. Just an explicit false locks the form
   * and shows the warning.
   */
  readonly canEditApi = input<boolean | null>();
  readonly hasIntegration = input(false);
  readonly toviraTMSID = input<string | null>();
  readonly vexaApiUrl = input<string | null>();
  readonly saveIntegrationConfiguration = output();

  protected readonly credentials = CREDENTIALS;
  /** Each save locks the settings again. */
  protected readonly isChanging = linkedSignal<boolean, boolean>({
    source: this.submitSuccess,
    // Runs again when `submitSuccess` changes and otherwise keeps what the checkbox has set.
    // Suppose the user ticks the box after a save: the next save first turns `submitSuccess` to
    // false, which keeps the tick and the fields, and its success turns it to true, which clears
    // the tick. The value is false at the start, as there is no `before` then.
    computation: (isSaved, before) => !isSaved && !!before?.value,
  });
  /**
   * Without saved settings the fields are open at once; with them the box must be ticked first.
   * The page also reads this to show or hide its save button.
   */
  readonly isEditable = computed(() => this.canEditApi() !== false && (!this.hasIntegration() || this.isChanging()));

  constructor() {
    // Disabling the group covers the credential controls too, although their fields are not
    // rendered then.
    effect(() => (this.isEditable() ? this.form().enable() : this.form().disable()));
  }
}
