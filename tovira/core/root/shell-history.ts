import { Injectable, inject } from '@angular/core';
import { EventBusAction, EventBusService } from '@shell/common/client';
import { FireEvents, Webviews } from '@shell/common/constants';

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

interface OpenPage {
  menu: ShellPage;
  /** What the shell doesn't know: it takes the profiles of all employees for one page. */
  params: string;
}

const isSame = (a: OpenPage | undefined, b: OpenPage) =>
  a?.menu.id === b.menu.id && a.menu.url === b.menu.url && a.params === b.params;

/**
 * Tells the shell which pages are open, so that its back key leads through them. With "forward", the shell adds the page
 * to its back stack; with "back", it removes the last one.
 */
@Injectable({ providedIn: 'root' })
export class ShellHistory {
  private readonly shell = inject(EventBusService);
  /** The pages that the shell has on its back stack, the open one last. */
  private pages: OpenPage[] = [];
  /** What the shell has asked for, until the page has opened. */
  private requested?: ShellNavigation;

  constructor() {
    this.shell.fromMessage<{ requestedWebview?: string }>(FireEvents.ARE_YOU_READY).subscribe(({ data }) => {
      if (data?.requestedWebview !== Webviews.CONTENT || !this.pages.length) return;
      this.shell.postMessageWithoutResponse(FireEvents.I_AM_READY, undefined, { webview: Webviews.CONTENT });
    });
  }

  /** Reports the open page. The shell's own requests are answered as they came. */
  report(menu: ShellPage, routeParams: object = {}): void {
    const { requested } = this;
    const page = { menu, params: JSON.stringify(routeParams) };
    this.requested = undefined;
    if (requested) {
      if (requested.direction === 'back') this.pages.splice(-2);
      this.pages.push(page);
      return this.send(requested);
    }
    if (isSame(this.pages.at(-1), page)) return;
    const isBack = isSame(this.pages.at(-2), page);
    if (isBack) this.pages.pop();
    else this.pages.push(page);
    this.send({ direction: isBack ? 'back' : 'forward', menu });
  }

  /** Call it before the app opens a page that the shell has requested. */
  opens(request: ShellNavigation): void {
    this.requested = request;
    if (request.menu.clearPageStack) this.pages = [];
  }

  /**
   * Tells the shell that the open page stays. It must get an answer, or it may load the app again. So it hears of the
   * requested step, and then of the opposite one.
   */
  refuse({ direction, menu }: ShellNavigation): void {
    this.requested = undefined;
    const open = this.pages.at(-1);
    if (!open) return;
    this.send({ direction, menu: { ...menu, clearPageStack: false } });
    this.send({ direction: direction === 'back' ? 'forward' : 'back', menu: open.menu });
  }

  /** Asks the shell again for a page that was refused at first. */
  repeat({ direction, menu }: ShellNavigation): void {
    if (direction === 'back') this.shell.postMessageWithoutResponse(EventBusAction.NavigateBack);
    else this.shell.postMessageWithoutResponse(EventBusAction.NavigateForward, undefined, menu);
  }

  private send(data: ShellNavigation | { direction: string; menu: ShellPage }): void {
    this.shell.postMessageWithoutResponse(EventBusAction.NavigationComplete, undefined, data);
  }
}
