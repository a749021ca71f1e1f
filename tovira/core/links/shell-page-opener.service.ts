import { Injectable, inject } from '@angular/core';
import { appSenderName, pageWindow } from '@frame/contracts';
import { LumenoCommon } from '@shell/common';

/** Requests for the same page within this time come from the same double tap, in ms. */
const DOUBLE_TAP_TIME = 500;

interface ShellPage {
  id: string;
  label: string;
  url: string;
}

/**
 * Opens pages of the company's other products. Works only inside the shell, which replaces this app's page with them.
 */
@Injectable({ providedIn: 'root' })
export class ShellPageOpener {
  private readonly page = inject(pageWindow);
  private readonly sender = inject(appSenderName);
  private last = { id: '', time: 0 };

  open({ id, label, url }: ShellPage): void {
    const { last } = this;
    this.last = { id, time: Date.now() };
    // Opened twice, the page would also be on the back stack twice.
    if (id === last.id && this.last.time - last.time < DOUBLE_TAP_TIME) return;
    void LumenoCommon.NAV.forward(this.page, this.sender, { id, type: 'WEB_CORDOVA', label, url, showToolbar: true });
  }
}
