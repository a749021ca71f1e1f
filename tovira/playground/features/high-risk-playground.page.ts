/*
 * Lets a user change, for trying things out, the number of seconds after which the app asks again
 * for sign-in on high-risk features. The number itself lives in
 * HighRiskFeatureConfigurationService; the page reads it from there for its status line and writes
 * it back in setValue. The form holds only the typed text, and the HIDDEN_FEATURES flag decides
 * whether that text may reach the service.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup } from '@angular/forms';
import { FeatureFlagsService } from '@frame/feature-flags';
import { HighRiskFeatureConfigurationService } from '@session/auth/auth-management.service';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { SAMPLE_HOST, SampleFrameComponent } from '../samples';

@Component({
  selector: 'pla-high-risk-page',
  imports: [PlaForms, PlaSharedModule, SampleFrameComponent],
  host: SAMPLE_HOST,
  template: `
    <pla-sample-frame pageTitle="High-Risk Features">
      <form class="pla-surface pla-padded" [formGroup]="form" (ngSubmit)="setValue()">
        <p role="status">
          The user is asked again after
          {{ highRiskFeatureConfigurationService.highRiskTimeToAuthRequiredInSeconds }} seconds.
        </p>
        <pla-form-item>
          <zuv-label>Seconds</zuv-label>
          <zuv-input formControlName="seconds" inputmode="numeric" />
          @if (!mayChange()) {
            <p>Only users with hidden features can change the time.</p>
          }
        </pla-form-item>
      </form>
      <div class="pla-buttons">
        <zuv-button emphasis="mid" (zuvMenuTrigger)="reset()">Reset</zuv-button>
        <zuv-button (zuvMenuTrigger)="setValue()">Set</zuv-button>
      </div>
    </pla-sample-frame>
  `,
})
export class HighRiskPlaygroundPage {
  protected readonly highRiskFeatureConfigurationService = inject(HighRiskFeatureConfigurationService);
  /** Everybody can open this page, but a thief with a signed-in phone must not be able to turn the question off. */
  protected readonly mayChange = toSignal(inject(FeatureFlagsService).isOn('HIDDEN_FEATURES'));

  /**
   * Being nonNullable, the control goes back to '' on reset and not to null, so parseInt gets a
   * string each time.
   */
  readonly form = new FormGroup({ seconds: new FormControl('', { nonNullable: true }) });

  /**
   * Both the form's submit and the Set button end here. parseInt reads leading digits and drops
   * the rest, so "90s" gives 90. Text without a number gives NaN, and "0" gives 0; both are falsy
   * and leave the service as it was. mayChange() is undefined until the flag first emits, which
   * counts as no.
   */
  setValue(): void {
    const seconds = parseInt(this.form.controls.seconds.value, 10);
    if (seconds && this.mayChange())
      this.highRiskFeatureConfigurationService.highRiskTimeToAuthRequiredInSeconds = seconds;
  }

  reset(): void {
    this.form.reset();
    this.highRiskFeatureConfigurationService.reset();
  }
}
