import { Injectable, inject } from '@angular/core';
import { pageWindow } from '@frame/contracts';

export interface OpenUrlOptions {
  /** In a new window; otherwise in place of the app. */
  external?: boolean;
  /** Completes an address without a scheme. */
  normalize?: boolean;
}

/** Opens addresses that are not the app's own pages. */
@Injectable({ providedIn: 'root' })
export class OpenUrlWindowService {
  window: Window = inject(pageWindow);

  open(url: string, { external = false, normalize }: OpenUrlOptions = {}): void {
    if (!url) {
      console.warn('Could not open empty url');
      return;
    }
    const address = normalize === false ? url : this.normalizeUrl(url);
    if (external) this.window.open(address, '_blank');
    else this.window.location.href = address;
  }

  normalizeUrl(url: string): string {
    return /^(\/|[a-z][a-z\d+.-]*:\/\/)/i.test(url) ? url : `http://${url}`;
  }

  openInSystemBrowser(url: string): void {
    const { cordova } = this.window;
    if (cordova?.InAppBrowser) cordova.InAppBrowser.open(url, '_system');
    else this.window.open(url, '_system');
  }

  openMailTo(address: string): void {
    this.open(getEmailHref(address), { external: true, normalize: false });
  }

  /** Windows that were opened are the user's. */
  close(): void {
    return;
  }
}

const getEmailHref = (address: string) =>
  /^mailto:/i.test(address) ? address : `mailto:${encodeURIComponent(address).replace(/%40/g, '@')}`;
