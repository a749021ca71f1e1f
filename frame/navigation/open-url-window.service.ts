import { Injectable, inject } from '@angular/core';
import { pageWindow } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';

interface OpenUrlOptions {
  /** Opens a new window instead of replacing the app. */
  external?: boolean;
  /** Adds the scheme if it is missing. */
  normalize?: boolean;
}

interface ReserveOptions {
  /** The window's name. */
  target?: string;
  features?: string;
  /** Lets the window's page send messages to the app. Only for the company's own identity server. */
  keepsOpener?: boolean;
}

/** An open window that doesn't have its address yet. */
export interface ReservedWindow {
  /** Opens the address in it. Returns the browser's window, or null if there is none or the user has closed it. */
  show(address: string): Promise<Window | null>;
  /** Brings it to the front. Call it while a tap is handled. */
  focus(): void;
  /** Call it if there is nothing to show. */
  close(): void;
}

/**
 * Opens addresses that are not the app's own pages. Safari blocks windows that open later than the tap: if the address
 * has to be requested first, or the user be asked, call `reserveWindow` while the tap is handled.
 */
@Injectable({ providedIn: 'root' })
export class OpenUrlWindowService {
  private readonly alerts = inject(AlertController);
  private readonly translation = inject(TranslationService);

  window: Window = inject(pageWindow);

  open(url: string, { external = false, normalize }: OpenUrlOptions = {}): void {
    if (!url) {
      console.warn('Could not open empty url');
      return;
    }
    const address = normalize === false ? url : this.normalizeUrl(url);
    if (external) this.openOrOffer(address, '_blank');
    else this.window.location.href = address;
  }

  normalizeUrl(url: string): string {
    return /^(\/|[a-z][a-z\d+.-]*:\/\/)/i.test(url) ? url : `http://${url}`;
  }

  openInSystemBrowser(url: string): void {
    const phoneBrowser = this.window.cordova?.InAppBrowser;
    if (phoneBrowser) phoneBrowser.open(url, '_system');
    else this.openOrOffer(url, '_system');
  }

  /**
   * Opens an empty window now, for an address that comes later. Inside the shell, the address opens in the phone's
   * browser, which needs no tap.
   */
  reserveWindow(options: ReserveOptions = {}): ReservedWindow {
    if (this.window.cordova?.InAppBrowser) {
      const show = (address: string) => Promise.resolve(this.openInSystemBrowser(address)).then(() => null);
      return { show, focus: () => undefined, close: () => undefined };
    }
    const reserved = this.openWindow('', options);
    return {
      show: async address => {
        if (!reserved) return this.offer(address, options);
        if (reserved.closed) return null;
        reserved.location.replace(address);
        return reserved;
      },
      focus: () => reserved?.focus(),
      close: () => reserved?.close(),
    };
  }

  /** Opens a new email to this address. @public */
  openMailTo(address: string): void {
    this.open(getEmailHref(address), { external: true, normalize: false });
  }

  /** Inside the shell, opens links to other sites in the phone's browser, so that they don't replace the app. */
  followLinksOutside(): void {
    this.window.document.addEventListener('click', event => {
      const link = (event.target as Element).closest<HTMLAnchorElement>('a[href][target="_blank"]');
      if (!link || event.defaultPrevented || !this.window.cordova?.InAppBrowser) return;
      event.preventDefault();
      this.openInSystemBrowser(link.href);
    });
  }

  /** Does nothing: windows that already show an address stay open. @public */
  close(): void {
    return;
  }

  private openOrOffer(address: string, target: string): void {
    if (!this.openWindow(address, { target })) void this.offer(address, { target });
  }

  /**
   * With `window.opener`, the other site could send the app's own tab to any address. The feature "noopener" would do
   * the same, but then `open` returns null, as if the window were blocked.
   */
  private openWindow(address: string, { target = '_blank', features, keepsOpener }: ReserveOptions): Window | null {
    const opened = this.window.open(address, target, features);
    if (opened && !keepsOpener) opened.opener = null;
    return opened;
  }

  /** If the browser has blocked the window, offers to open it with another tap. */
  private async offer(address: string, options: ReserveOptions): Promise<Window | null> {
    let opened: Window | null = null;
    const alert = await this.alerts.create({
      message: this.translation.instant('mobile.window.blocked'),
      buttons: [
        { text: this.translation.instant('pellora.Cancel'), role: 'cancel' },
        {
          text: this.translation.instant('mobile.window.open'),
          handler: () => void (opened = this.openWindow(address, options)),
        },
      ],
    });
    await alert.present();
    await alert.onDidDismiss();
    return opened;
  }
}

const getEmailHref = (address: string) =>
  /^mailto:/i.test(address) ? address : `mailto:${encodeURIComponent(address).replace(/%40/g, '@')}`;
