/*
 * Chooses between a spinner, the projected content and an error banner, from what the rights
 * service knows about the feature's main right. A failure to load gets a banner with a listener
 * for `retry`, which loads the rights again. A feature that is switched off gets one without, so
 * it has no button.
 */
import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PlaSharedModule } from '@tovira/ui';
import { combineLatest, map, tap } from 'rxjs';
import { JobErrorBannerComponent } from './banners';
import { JobMappingRight } from './job-mapping-api';
import { JobMappingSecurityRightsService } from './rights.service';

/** Shows its content only if job mapping is switched on. */
@Component({
  selector: 'bss-feature-enabled-container',
  imports: [JobErrorBannerComponent, PlaSharedModule],
  template: `
    @if (showErrorBanner() === undefined) {
      <pla-list-spinner />
    } @else if (!showErrorBanner()) {
      <ng-content />
    } @else if (hasError()) {
      <bss-error-banner (retry)="securityRightsService.refresh()">{{ errorMessage() | translate }}</bss-error-banner>
    } @else {
      <bss-error-banner>{{ errorMessage() | translate }}</bss-error-banner>
    }
  `,
  styles: ':host { display: block; }',
})
export class FeatureEnabledContainerComponent {
  protected readonly securityRightsService = inject(JobMappingSecurityRightsService);

  protected readonly errorMessage = signal('');
  protected readonly hasError = toSignal(this.securityRightsService.hasErrorGettingSecurityRights());
  /**
   * Emits nothing until `isOn` has its first outcome, and gives undefined again during a reload;
   * both show the spinner. With known rights, no error and `isReady` false, the result is true and
   * the banner appears.
   */
  private readonly showErrorBanner$ = combineLatest([
    this.securityRightsService.isOn(JobMappingRight.isReadyForMVF),
    this.securityRightsService.hasErrorGettingSecurityRights(),
    this.securityRightsService.areKnown$,
  ]).pipe(
    tap(([isReady, hasError]) => {
      // The error comes first because a failed reload keeps the earlier rights, so `isReady` may
      // still be true.
      if (hasError) this.errorMessage.set('mobile.common.error.somethingWentWrong');
      else if (!isReady) this.errorMessage.set('cxhr.job.thisFeatureIsCurrentlyDisabled');
    }),
    map(([isReady, hasError, areKnown]) => (areKnown ? hasError || !isReady : undefined)),
  );
  protected readonly showErrorBanner = toSignal(this.showErrorBanner$);
}
