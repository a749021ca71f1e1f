import { Injectable, inject } from '@angular/core';
import { DeviceDetailsService } from '@frame/device';
import { environment } from '../environment';
import { OpenUrlWindowService } from '@frame/ui/open-url-window.service';

/** The phone's market for apps. */
@Injectable({ providedIn: 'root' })
export class AppStoreService {
  private readonly device = inject(DeviceDetailsService);
  private readonly openUrl = inject(OpenUrlWindowService);

  /** Opens an app's page: on iOS by its number, on Android by its package. */
  launchAppMarket(appId: string, packageId: string): void {
    this.openUrl.openInSystemBrowser(
      this.device.isIOS()
        ? `itms-apps://apps.apple.com/app/id${encodeURIComponent(appId)}`
        : `market://details?id=${encodeURIComponent(packageId)}`,
    );
  }

  /** Opens the page of this app. */
  launchOwnPage(): void {
    const { appStoreUrl, playStoreUrl } = environment.appStores!;
    this.openUrl.openInSystemBrowser(this.device.isIOS() ? appStoreUrl : playStoreUrl);
  }
}
