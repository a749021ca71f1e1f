/*
 * Lays out the time clock page and decides which of its parts can be used. The page derives
 * `isLocationRequired` from the watched position and the geofence and hands it down: while it is
 * true, the clock button and the transfer action are withheld and the request for a location
 * appears. The title adds conditions of its own to the transfer, a feature flag and the settings
 * loaded with the clock.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { Store } from '@ngrx/store';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { RequireLocationComponent } from '../../geolocation/require-location.component';
import { watchLocation } from '../../geolocation/watch-location';
import { PageLoads } from '../../pages/page-loads';
import { VaqCompanyRowComponent } from '../../vaq/companies/vaq-company-row.component';
import { VaqTimeClockDisplayHeaderComponent, injectTransferForm } from './vaq-time-clock-display-header.component';
import { VaqTimeClockRecentActivityListSummaryComponent } from './vaq-time-clock-recent-activity';
import {
  getVaqTimeClockGeofenceEnforcementData,
  selectVaqPunchNeedsPosition,
  selectVaqTimeClockData,
} from './vaq-time-clock.slice';

@Component({
  selector: 'vaq-time-clock-title',
  imports: [PlaSharedModule, VaqCompanyRowComponent],
  template: `
    <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.home.timeClock' | translate" [actions]="actions()" />
    <vaq-company-row product="ta" />
  `,
})
export class VaqTimeClockTitleComponent {
  private readonly data = inject(Store).selectSignal(selectVaqTimeClockData);
  /**
   * Undefined until the flags have been emitted, which hides the transfer just as `false` does.
   */
  private readonly mayPunch = toSignal(inject(FeatureFlagsService).hasAny(['VAQ_MYSELF_MOBILE_CLOCK_EDIT']));
  /**
   * One object for the life of the component, so `actions` only has to decide whether to list it.
   */
  private readonly transfer: AppBarAction = {
    icon: 'swap',
    description: { translationKey: 'mobile.time.transfer' },
    isPrimary: true,
    handler: injectTransferForm(),
  };

  readonly disableTransfer = input(false);

  /**
   * Without clock data the list is empty. With the flag set, `allowTransfer` true and
   * `disableTransfer` false, it holds the one transfer action.
   */
  protected readonly actions = computed(() =>
    this.mayPunch() && this.data()?.timeClockConfigGroup?.allowTransfer && !this.disableTransfer()
      ? [this.transfer]
      : [],
  );
}

/** What the time clock page shows to users of vaq. */
@Component({
  selector: 'vaq-time-clock',
  host: { class: 'ion-page' },
  imports: [
    PlaSharedModule,
    RequireLocationComponent,
    VaqTimeClockDisplayHeaderComponent,
    VaqTimeClockRecentActivityListSummaryComponent,
    VaqTimeClockTitleComponent,
  ],
  template: `
    <ion-header><vaq-time-clock-title [disableTransfer]="isLocationRequired()" /></ion-header>
    <ion-content>
      <pla-hub (doRefresh)="loads.refresh($event)">
        <pla-hub-primary>
          <vaq-time-clock-display-header [showClockButton]="!isLocationRequired()" />
          @if (isLocationRequired()) {
            <pla-require-location />
          }
        </pla-hub-primary>
        <pla-hub-secondary><vaq-time-clock-recent-activity-list-summary /></pla-hub-secondary>
      </pla-hub>
    </ion-content>
  `,
})
export class VaqTimeClockComponent {
  private readonly geofence = inject(Store).selectSignal(getVaqTimeClockGeofenceEnforcementData);
  /**
   * Gets the signal and not its current value, so it can follow a geofence that loads after the
   * page was created.
   */
  private readonly isPositionMissing = watchLocation(inject(Store).selectSignal(selectVaqPunchNeedsPosition));

  protected readonly loads = inject(PageLoads);
  /**
   * A missing position blocks the page only under 'ACTIVE'. Under 'PASSIVE' the position is
   * watched too, but employees can punch without it.
   */
  protected readonly isLocationRequired = computed(
    () => this.isPositionMissing() && this.geofence()?.geofenceEnforcement === 'ACTIVE',
  );
}
