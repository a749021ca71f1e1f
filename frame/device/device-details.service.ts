import { Injectable, inject } from '@angular/core';
import { pageWindow } from '@frame/contracts';
import { Platform } from '@ionic/angular/platform';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { from, map, shareReplay, type Observable } from 'rxjs';
import { readBrowserFacts } from './browser-facts';

export interface DeviceDetails {
  /** The device's id. Null in a browser. */
  uuid: string | null;
  model: string | null;
  manufacturer: string | null;
  /** The phone's operating system, or the browser's name. */
  platform: string;
  /** Version of `platform`. */
  version: string | null;
  isTablet: boolean;
}

/** Details of the phone or browser that the app runs on. */
@Injectable({ providedIn: 'root' })
export class DeviceDetailsService {
  private readonly platform = inject(Platform);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);

  /** Emits once the phone's plug-ins are ready, and replays the value to later subscribers. */
  readonly deviceDetails: Observable<DeviceDetails> = from(this.platform.ready()).pipe(
    map(() => this.readDetails()),
    shareReplay({ bufferSize: 1, refCount: false }),
  );

  /** True on the phone with its plug-ins, false in a browser. */
  isCordova(): boolean {
    return 'cordova' in this.page;
  }

  isAndroid(): boolean {
    return this.platform.is('android');
  }

  isIOS(): boolean {
    return this.platform.is('ios');
  }

  private readDetails(): DeviceDetails {
    const isTablet = this.platform.is('tablet');
    const device = this.page.device;
    if (device) {
      const { uuid, model, manufacturer, platform, version } = device;
      return { uuid, model, manufacturer, platform, version, isTablet };
    }
    const { model, manufacturer, platform, version } = readBrowserFacts(this.page.navigator.userAgent);
    return { uuid: null, model, manufacturer, platform, version, isTablet };
  }
}
