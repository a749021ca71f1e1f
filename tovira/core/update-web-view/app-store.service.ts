import { Injectable, inject } from '@angular/core';
import { DeviceDetailsService } from '@frame/device';
import { environment } from '../environment';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';

/** The phone's app store. */
@Injectable({ providedIn: 'root' })
export class AppStoreService {
  private readonly device = inject(DeviceDetailsService);
  private readonly openUrl = inject(OpenUrlWindowService);

  /** Opens an app's page in the store, by its number on iOS and its package on Android. */
  launchAppMarket(appId: string, packageId: string): void {
    this.openUrl.openInSystemBrowser(
      this.device.isIOS()
        ? `itms-apps://apps.apple.com/app/id${encodeURIComponent(appId)}`
        : `market://details?id=${encodeURIComponent(packageId)}`,
    );
  }

  /** Opens this app's own page in the store. */
  launchOwnPage(): void {
    const { appStoreUrl, playStoreUrl } = environment.appStores!;
    this.openUrl.openInSystemBrowser(this.device.isIOS() ? appStoreUrl : playStoreUrl);
  }
}
