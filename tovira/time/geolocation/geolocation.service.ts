import { Injectable, inject } from '@angular/core';
import { pageWindow } from '@frame/contracts';
import { Store } from '@ngrx/store';
import type { PhoneWindow } from '@plugins/phone-plugins';
import {
  EMPTY,
  Observable,
  Subject,
  distinctUntilChanged,
  exhaustMap,
  merge,
  share,
  startWith,
  switchMap,
  tap,
  timer,
} from 'rxjs';
import {
  LocationSettingsRead,
  PositionFailed,
  PositionReceived,
  PositionWatchEnded,
  unmetSetting,
  type LocationSettings,
} from './geolocation.slice';

/** In ms. Users change the phone's settings outside the app, and no event reports it. */
const SETTINGS_INTERVAL = 2000;
const POSITION_OPTIONS: PositionOptions = { enableHighAccuracy: true, maximumAge: 10_000, timeout: 20_000 };

/**
 * The plug-in's status, which differs by platform and version: "GRANTED", "authorized" or "authorized_when_in_use",
 * "NOT_REQUESTED" or "not_determined". After "DENIED_ONCE", Android asks again.
 */
function permissionOf(status: string): PermissionState {
  if (/^(granted|authorized)/i.test(status)) return 'granted';
  return /^not_|_once$/i.test(status) ? 'prompt' : 'denied';
}

/** The device's position and the settings on which it depends. */
@Injectable({ providedIn: 'root' })
export class GeolocationService {
  private readonly store = inject(Store);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private readonly settingsChanged$ = new Subject<void>();
  private readonly retry$ = new Subject<void>();

  /** Keeps the settings and the position in the store up to date while it has subscribers. */
  readonly watch$: Observable<never> = merge(timer(0, SETTINGS_INTERVAL), this.settingsChanged$).pipe(
    exhaustMap(() => this.readSettings()),
    distinctUntilChanged((before, now) => JSON.stringify(before) === JSON.stringify(now)),
    tap(settings => this.store.dispatch(LocationSettingsRead(settings))),
    switchMap(settings =>
      this.mayAskForPosition(settings)
        ? this.retry$.pipe(
            startWith(null),
            switchMap(() => this.followPosition()),
          )
        : EMPTY,
    ),
    share(),
  );

  async readSettings(): Promise<LocationSettings> {
    const plugin = this.page.cordova?.plugins?.diagnostic;
    // Settings that can't be read are assumed to be fine: requesting the position will show.
    if (!plugin) {
      const status = await this.page.navigator.permissions?.query({ name: 'geolocation' }).catch(() => null);
      return { servicesOn: true, permission: status?.state ?? 'granted', highAccuracy: true };
    }
    const [servicesOn, status, mode] = await Promise.all([
      new Promise<boolean>(resolve => plugin.isLocationEnabled(resolve, () => resolve(true))),
      new Promise<string>(resolve => plugin.getLocationAuthorizationStatus(resolve, () => resolve('GRANTED'))),
      new Promise<string | null>(resolve =>
        plugin.getLocationMode ? plugin.getLocationMode(resolve, () => resolve(null)) : resolve(null),
      ),
    ]);
    return { servicesOn, permission: permissionOf(status), highAccuracy: !mode || mode === 'high_accuracy' };
  }

  async hasPermission(): Promise<boolean> {
    return (await this.readSettings()).permission === 'granted';
  }

  /** Shows the permission prompt of the phone or the browser, unless the user has already answered it. */
  async requestPermission(): Promise<boolean> {
    const plugin = this.page.cordova?.plugins?.diagnostic;
    if (plugin) await new Promise(resolve => plugin.requestLocationAuthorization(resolve, resolve));
    else await this.currentPosition();
    this.settingsChanged$.next();
    return this.hasPermission();
  }

  /** Requests the position once; null if the device has none. */
  currentPosition(): Promise<GeolocationPosition | null> {
    const { geolocation } = this.page.navigator;
    return new Promise(resolve =>
      geolocation ? geolocation.getCurrentPosition(resolve, () => resolve(null), POSITION_OPTIONS) : resolve(null),
    );
  }

  openSettings(page: 'application_details' | 'location'): Promise<void> {
    const plugin = this.page.cordova?.plugins?.settings;
    return new Promise<unknown>(resolve => (plugin ? plugin.open(page, resolve, resolve) : resolve(null))).then(() =>
      this.settingsChanged$.next(),
    );
  }

  retryWatch(): void {
    this.retry$.next();
  }

  /** Browsers ask for the permission themselves when the position is requested. */
  private mayAskForPosition(settings: LocationSettings): boolean {
    return !unmetSetting(settings) || (!this.page.cordova && settings.permission === 'prompt');
  }

  private followPosition(): Observable<never> {
    return new Observable(() => {
      const { geolocation } = this.page.navigator;
      const fail = () => this.store.dispatch(PositionFailed());
      if (!geolocation) return fail();
      const id = geolocation.watchPosition(
        ({ coords: { latitude, longitude } }) => this.store.dispatch(PositionReceived({ latitude, longitude })),
        fail,
        POSITION_OPTIONS,
      );
      return () => {
        geolocation.clearWatch(id);
        this.store.dispatch(PositionWatchEnded());
      };
    });
  }
}
