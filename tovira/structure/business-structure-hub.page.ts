import { Component, computed, inject, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterOutlet } from '@angular/router';
import { PlaSharedModule } from '@tovira/ui';
import { BsPaFeatureFlagsService, BsPaTenantService, VIEW_RIGHTS } from './core';
import { ErrorBannerComponent } from './shared';

/**
 * Holds the feature's pages, which may rely on the tenant's features being known when they start.
 * The outlet is a plain one: a page that is left must end, as the next one uses the same slices.
 */
@Component({
  selector: 'bs-pa-hub-page',
  imports: [ErrorBannerComponent, PlaSharedModule, RouterOutlet],
  template: `
    @if (hasStarted() && !isForbidden()) {
      <router-outlet />
    } @else {
      <wr2-page pageTitle="cxhr.businessStructure.businessStructure" contentPadding>
        @if (isForbidden()) {
          <pla-list-placeholder icon="lock">{{ 'cxhr.positionStructure.noAccess' | translate }}</pla-list-placeholder>
        } @else if (tenantFailed()) {
          <bs-pa-error-banner (refreshClickEvent)="tenantService.refreshTenantStatus()" />
        } @else {
          <pla-list-spinner />
        }
      </wr2-page>
    }
  `,
  styles: `
    router-outlet {
      display: none;
    }

    :host ::ng-deep router-outlet + * {
      display: flex;
      flex: 1;
      flex-direction: column;
      min-height: 0;
    }
  `,
})
export class BusinessStructureHubPage {
  protected readonly tenantService = inject(BsPaTenantService);
  private readonly featureFlags = inject(BsPaFeatureFlagsService);

  private readonly tenant = toSignal(this.tenantService.getTenantStatusData());
  protected readonly tenantFailed = toSignal(this.tenantService.getTenantStatusErrors$());
  private readonly canView = toSignal(this.featureFlags.areOn(...VIEW_RIGHTS));
  private readonly rightsLoading = toSignal(this.featureFlags.getLoadingFeatureFlags$());
  private readonly rightsFailed = toSignal(this.featureFlags.hasErrorGettingSecurityRights());

  /** Stays true while a page loads the rights again. */
  protected readonly hasStarted = linkedSignal<boolean, boolean>({
    source: () => !!this.tenant() && !this.rightsLoading(),
    computation: (isKnown, before) => isKnown || !!before?.value,
  });
  protected readonly isForbidden = computed(() => !this.canView() && !this.rightsLoading() && !this.rightsFailed());
}
