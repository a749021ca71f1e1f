/*
 * Tells the user which app to update so that the web view is up to date, and opens that app's
 * store page. The Android version and the name of the installed package decide between the browser
 * and the system's own web view. On other platforms there is no app to name, and a click does
 * nothing. The dialog also offers a support code to copy, from the store or else from the logger.
 */
import { AsyncPipe } from '@angular/common';
import { Component, Input, inject } from '@angular/core';
import { ZuvButton } from '@bindings/generated/elements';
import { pageWindow } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { TranslatePipe } from '@frame/language';
import { LoggerPersistService } from '@frame/logging';
import { ClipboardService } from '@frame/device/clipboard.service';
import { DialogHeaderComponent } from '@frame/ui/dialog-header.component';
import { IonContent } from '@ionic/angular/ion-content';
import { Store } from '@ngrx/store';
import type { WebViewPackage } from '@plugins/phone-plugins';
import { firstValueFrom, switchMap, of } from 'rxjs';
import { getSupportCode } from '../state/app.reducer';
import { AppStoreService } from './app-store.service';

const CHROME_PACKAGE = 'com.android.chrome';
const SYSTEM_WEB_VIEW_PACKAGE = 'com.google.android.webview';

/** From Android 7 on, the browser also provides the web view. */
const BROWSER_SINCE = 7;

/** Asks the user to update the web view. */
@Component({
  selector: 'pla-update-web-view-modal',
  imports: [AsyncPipe, DialogHeaderComponent, IonContent, TranslatePipe, ZuvButton],
  templateUrl: './update-web-view-modal.component.html',
  styles: `
    .code {
      user-select: text;
      font-weight: 500;
    }
  `,
})
export class UpdateWebViewModalComponent {
  /** The installed web view. */
  @Input() packageInfo?: WebViewPackage;

  private readonly appStore = inject(AppStoreService);
  private readonly clipboard = inject(ClipboardService);
  private readonly isAndroid = inject(DeviceDetailsService).isAndroid();
  /**
   * Only the major version counts: "7.1.2" gives 7. Without a device the result is NaN, which is
   * not >= 7, so the system's web view is chosen.
   */
  private readonly osVersion = parseInt(inject(pageWindow).device?.version ?? '', 10);
  private readonly loggerCode$ = inject(LoggerPersistService).supportCode$;

  /** Inside the shell the app has no support code of its own, but the logger does. */
  protected readonly supportCode$ = inject(Store)
    .select(getSupportCode)
    .pipe(switchMap(code => (code ? of(code) : this.loggerCode$)));

  constructor() {
    this.clipboard.initClipboard('update_webview');
  }

  /**
   * Undefined except on Android.
   */
  get browserToUpdate(): string | undefined {
    if (!this.isAndroid) return undefined;
    return this.isDrawnByBrowser(true) ? 'Google Chrome' : 'Android System WebView';
  }

  onViewUpdateClicked(): void {
    if (!this.isAndroid) return;
    this.appStore.launchAppMarket('', this.isDrawnByBrowser(false) ? CHROME_PACKAGE : SYSTEM_WEB_VIEW_PACKAGE);
  }

  isClipboardSupported(): boolean {
    return this.clipboard.isSupported();
  }

  /**
   * Takes the current code, or waits for the first one if the logger has none yet, and then
   * unsubscribes.
   */
  async copyToClipboard(): Promise<void> {
    await this.clipboard.copyAndTell((await firstValueFrom(this.supportCode$)) ?? '');
  }

  /**
   * `whenUnknown` is the answer if the package has no name, but it counts only from Android 7 on.
   * With "com.android.chrome", version 10 gives true and version 6 gives false.
   */
  private isDrawnByBrowser(whenUnknown: boolean): boolean {
    const name = this.packageInfo?.packageName;
    return this.osVersion >= BROWSER_SINCE && (name ? name.includes('chrome') : whenUnknown);
  }
}
