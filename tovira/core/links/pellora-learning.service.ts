import { Injectable, inject } from '@angular/core';
import { pageWindow } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';

const SCHEME = 'pelloraLearning://';
const PACKAGE_ID = 'learning.pellora';

/** Opens the learning app. */
@Injectable({ providedIn: 'root' })
export class PelloraLearningService {
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private readonly device = inject(DeviceDetailsService);
  private readonly openUrl = inject(OpenUrlWindowService);

  /** On Android, opens the app's store page if the app isn't installed. On iOS, the system reports that itself. */
  launchPelloraLearningApp(): void {
    const open = (address: string) => this.openUrl.openInSystemBrowser(address);
    const { appAvailability } = this.page;
    if (!this.device.isAndroid() || !appAvailability) return open(SCHEME);
    appAvailability.check(
      PACKAGE_ID,
      () => open(SCHEME),
      () => open(`market://details?id=${PACKAGE_ID}`),
    );
  }
}
