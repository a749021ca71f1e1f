import { Injectable, inject } from '@angular/core';
import { EventBusAction, EventBusService } from '@shell/common/client';

/** A page of this app, in the format of the shell's menu items. */
export interface ShellPage {
  id: string;
  type: string;
  label: string;
  showToolbar: boolean;
  spa: string;
  url: string;
}

/** What the shell asks the app to open. */
export interface ShellNavigation {
  direction: 'forward' | 'back';
  menu: { url?: string; clearPageStack?: boolean };
}

const isSame = (a: ShellPage | undefined, b: ShellPage) => a?.id === b.id && a.url === b.url;

/** Tells the shell which pages are open, so that its back key leads through them. */
@Injectable({ providedIn: 'root' })
export class ShellHistory {
  private readonly shell = inject(EventBusService);
  /** The pages that the shell has on its back stack, the open one last. */
  private pages: ShellPage[] = [];

  /** Reports the open page. If it is the one before, the shell takes that as a step back. */
  report(page: ShellPage): void {
    if (isSame(this.pages.at(-2), page)) this.pages.pop();
    else if (!isSame(this.pages.at(-1), page)) this.pages.push(page);
    this.send({ direction: 'forward', menu: page });
  }

  /** Call it before the app opens a page that the shell has requested: some remove all others from the back stack. */
  opens({ menu }: ShellNavigation): void {
    if (menu.clearPageStack) this.pages = [];
  }

  /**
   * Tells the shell that the open page stays. The shell has already changed its back stack for the requested page, and
   * would reload the app if it got no response.
   */
  refuse(request: ShellNavigation): void {
    const open = this.pages.at(-1);
    if (!open) return;
    if (request.direction === 'back') {
      this.send(request);
      this.send({ direction: 'forward', menu: open });
    } else if (request.menu.clearPageStack) {
      for (const menu of this.pages) this.send({ direction: 'forward', menu });
    } else {
      this.send({ direction: 'forward', menu: open });
      this.send({ direction: 'back' });
    }
  }

  /** Asks the shell again for a page that was refused at first. */
  repeat({ direction, menu }: ShellNavigation): void {
    if (direction === 'back') this.shell.postMessageWithoutResponse(EventBusAction.NavigateBack);
    else this.shell.postMessageWithoutResponse(EventBusAction.NavigateForward, undefined, menu);
  }

  private send(data: { direction: string; menu?: object }): void {
    this.shell.postMessageWithoutResponse(EventBusAction.NavigationComplete, undefined, data);
  }
}
