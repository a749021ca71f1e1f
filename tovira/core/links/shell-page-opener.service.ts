import { Injectable, inject } from '@angular/core';
import { appSenderName, pageWindow } from '@frame/contracts';
import { LumenoCommon } from '@shell/common';

/** Another request for the same page within this time comes from the same tap, in milliseconds. */
const DOUBLE_TAP_TIME = 500;

export interface ShellPage {
  id: string;
  label: string;
  url: string;
}

/** Opens pages of the company's other products. Only inside the shell, which loads them in place of the app. */
@Injectable({ providedIn: 'root' })
export class ShellPageOpener {
  private readonly page = inject(pageWindow);
  private readonly sender = inject(appSenderName);
  private last = { id: '', time: 0 };

  open({ id, label, url }: ShellPage): void {
    const { last } = this;
    this.last = { id, time: Date.now() };
    // The way back would lead to the same page again.
    if (id === last.id && this.last.time - last.time < DOUBLE_TAP_TIME) return;
    void LumenoCommon.NAV.forward(this.page, this.sender, { id, type: 'WEB_CORDOVA', label, url, showToolbar: true });
  }
}
