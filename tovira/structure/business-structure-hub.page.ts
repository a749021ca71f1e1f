/*
 * Decides whether the feature's pages may show, and otherwise explains why not. The tenant's
 * status and the user's rights arrive as signals; from them the template picks the router outlet,
 * a lock message, an error banner with a refresh, or a spinner. Job mapping bypasses these checks:
 * its URL opens the outlet at once, and its link is offered when the other pages are forbidden or
 * the tenant failed.
 */
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router, RouterOutlet } from '@angular/router';
import { PlaSharedModule } from '@tovira/ui';
import { filter, map } from 'rxjs';
import { BsPaFeatureFlagsService, BsPaTenantService, VIEW_RIGHTS, bsUrl } from './core';
import { JOB_MAPPING } from './job-mapping/core/routes';
import { JobMappingLinkComponent } from './job-mapping/job-mapping-link.component';
import { ErrorBannerComponent, reloadWhenOutdated } from './shared';

/**
 * Holds the feature's pages. When they open, the tenant's features have been loaded.
 * A plain outlet, not `ion-router-outlet`: pages must be destroyed when they are left, because they share slices.
 */
@Component({
  selector: 'bs-pa-hub-page',
  imports: [ErrorBannerComponent, JobMappingLinkComponent, PlaSharedModule, RouterOutlet],
  template: `
    @if (showsJobMapping() || (hasStarted() && !isForbidden())) {
      <router-outlet class="outlet" />
    } @else {
      <wr2-page pageTitle="cxhr.businessStructure.businessStructure" contentPadding surfaceStyle="light-darker">
        @if (isForbidden()) {
          <pla-list-placeholder icon="lock">{{ 'cxhr.positionStructure.noAccess' | translate }}</pla-list-placeholder>
        } @else if (tenantFailed()) {
          <bs-pa-error-banner (refreshClickEvent)="tenantService.refreshTenantStatus()" />
        } @else {
          <pla-list-spinner />
        }
        @if (isForbidden() || tenantFailed()) {
          <bss-job-mapping-link />
        }
      </wr2-page>
    }
  `,
  styles: `
    .outlet {
      display: none;
    }

    :host ::ng-deep .outlet + * {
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

  /**
   * Undefined until the service first emits, which `hasStarted` reads as not known yet.
   */
  private readonly tenant = toSignal(this.tenantService.getTenantStatusData());
  protected readonly tenantFailed = toSignal(this.tenantService.getTenantStatusErrors$());
  private readonly canView = toSignal(this.featureFlags.areOn(...VIEW_RIGHTS));
  private readonly rightsLoading = toSignal(this.featureFlags.getLoadingFeatureFlags$());
  private readonly rightsFailed = toSignal(this.featureFlags.hasErrorGettingSecurityRights());

  private readonly router = inject(Router);
  /**
   * Used both for the initial value and after each navigation, as the hub may be created when
   * there is no further navigation to wait for.
   */
  private readonly isInJobMapping = () => this.router.url.startsWith(bsUrl(JOB_MAPPING));
  /** It has its own rights and doesn't depend on the tenant's status. */
  protected readonly showsJobMapping = toSignal(
    this.router.events.pipe(
      filter(event => event instanceof NavigationEnd),
      map(this.isInJobMapping),
    ),
    { initialValue: this.isInJobMapping() },
  );

  /** Stays true while a page loads the rights again. */
  protected readonly hasStarted = linkedSignal<boolean, boolean>({
    // Both have to be there for the first start: the tenant's status, and rights that aren't
    // loading.
    source: () => !!this.tenant() && !this.rightsLoading(),
    // `before` holds the previous result, so true is final. When the rights load again, the source
    // falls to false, but false || true stays true. Otherwise the template would swap the outlet
    // for the spinner and destroy the open page with its state.
    computation: (isKnown, before) => isKnown || !!before?.value,
  });
  /**
   * Missing rights count as a refusal only when they are neither loading nor failed, so the lock
   * message isn't shown for an answer that never came.
   */
  protected readonly isForbidden = computed(() => !this.canView() && !this.rightsLoading() && !this.rightsFailed());

  constructor() {
    // The second function checks the failure again, so a status that has loaded in the meantime
    // isn't requested once more.
    reloadWhenOutdated(
      () => !!this.tenantFailed(),
      () => this.tenantFailed() && this.tenantService.refreshTenantStatus(),
    );
  }
}
