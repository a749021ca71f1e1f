/*
 * Shows which requirement still keeps the position from being known and lets the user resolve it.
 * It only reads the store and passes the user's choices to the service; the outcome comes back as
 * a new guard, not as a return value. The store follows the phone only while `watch$` has
 * subscribers, so without the page's `watchLocation` the state shown here would not move on.
 */
import { Component, inject, input } from '@angular/core';
import { ZuvProgressCircular } from '@bindings/generated/elements';
import { DeviceDetailsService } from '@frame/device';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { selectForFeatureToken, selectLocationLoading, selectRequirementGuard } from './geolocation.slice';
import { GeolocationService } from './geolocation.service';

/** Shown instead of an action that needs the position. The page calls `watchLocation`. */
@Component({
  selector: 'pla-require-location',
  imports: [PlaSharedModule, ZuvProgressCircular],
  host: { class: 'pla-surface pla-padded', role: 'status' },
  templateUrl: './require-location.component.html',
  styles: `
    :host {
      display: grid;
      gap: var(--zuv_ref_spacing_16);
      justify-items: center;
      text-align: center;
    }
    p {
      margin: 0;
    }
  `,
})
export class RequireLocationComponent {
  private readonly store = inject(Store);
  private readonly geolocation = inject(GeolocationService);
  private readonly device = inject(DeviceDetailsService);

  /** The feature's name, translated. Without it: the feature that the store names. */
  readonly forFeature = input<string>();

  /**
   * Also true before the first read of the settings, when there is neither a position nor a guard.
   */
  readonly loading$ = this.store.select(selectLocationLoading);
  readonly requirementGuard$ = this.store.select(selectRequirementGuard);
  protected readonly forFeatureToken = this.store.selectSignal(selectForFeatureToken);
  protected readonly isPhoneApp = this.device.isCordova();
  protected readonly isAndroidApp = this.isPhoneApp && this.device.isAndroid();

  enableLocation(): void {
    void this.geolocation.requestPermission();
  }

  goToAppSettings(): void {
    void this.geolocation.openSettings('application_details');
  }

  goToLocationSettings(): void {
    void this.geolocation.openSettings('location');
  }

  retryWatch(): void {
    // Has an effect only while the watch runs and the settings allow a request, since nothing
    // listens to the retry otherwise.
    this.geolocation.retryWatch();
  }
}
