import { DOCUMENT, Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { LoggerService } from '@frame/contracts';
import { NavController } from '@ionic/angular/nav-controller';
import { EventBusAction, EventBusService } from '@shell/common/client';
import type { EventBusMessage } from '@shell/common/types';
import { ReplaySubject, filter, firstValueFrom, timer } from 'rxjs';
import { InPageRedirectGuard } from './in-page-redirect';

interface ShellNavigation {
  direction: 'forward' | 'back';
  menu: { url?: string };
}

/** Those of the elements lie behind the page kit's in the document, and over them on screen. */
const OPEN_OVERLAYS = [
  ':is(ion-modal, ion-popover, ion-action-sheet, ion-alert:not(.logout-alert)):not(.overlay-hidden)',
  'zuv-modal:not(.zuv-modal-hidden)',
  'zuv-dialog:not(.zuv-dialog-hidden)',
].join();
const PAGE_WITH_OWN_PARENT = '.ion-page:not(.ion-page-hidden) wr2-page[data-has-parent]';

/** How long an overlay may take to close; the shell waits longer for its page. */
const CLOSING_TIME = 1000;
const POLL_INTERVAL = 50;

/** Opens the pages that the shell asks for while the app is in its view: without a reload, so nothing gets lost. */
@Injectable({ providedIn: 'root' })
export class ShellNavigationService {
  private readonly document = inject(DOCUMENT);
  private readonly router = inject(Router);
  private readonly pageStack = inject(NavController);
  private readonly redirects = inject(InPageRedirectGuard);
  private readonly shell = inject(EventBusService);
  private readonly logger = inject(LoggerService);
  /** The page asked for last, also while the app was still starting. */
  private readonly requests = new ReplaySubject<EventBusMessage<ShellNavigation>>(1);

  constructor() {
    this.shell.fromMessage<ShellNavigation>(EventBusAction.NavigateInternally).subscribe(this.requests);
  }

  /** @param report tells the shell which page is open; it waits for that even when the page was open before */
  start(report: () => void): void {
    this.requests.subscribe(({ data }) => void this.open(data, report));
  }

  private async open(data: ShellNavigation | undefined, report: () => void): Promise<void> {
    // The app's own first page would take the place of the one asked for.
    if (!this.router.navigated) await firstValueFrom(this.router.events.pipe(filter(isNavigationEnd)));
    const goesBack = data?.direction === 'back';
    if (goesBack && this.stepBackInPage()) {
      // The shell has counted the step already, and would load the page before when it hears nothing.
      this.shell.postMessageWithoutResponse(EventBusAction.NavigationComplete, undefined, data);
      return report();
    }
    if (!(await this.closeOverlays())) return report();
    const query = new URLSearchParams(/\?([^#]*)/.exec(data?.menu?.url ?? '')?.[1]);
    const target = this.redirects.targetOf(query, goesBack) ?? '/home';
    if (target === this.router.url) return report();
    this.pageStack.setDirection(goesBack ? 'back' : 'forward', true);
    const hasOpened = await this.router.navigateByUrl(target).catch((error: unknown) => {
      this.logger.error(`ShellNavigationService: could not open ${target}`, { error });
      return false;
    });
    // The page may have failed, or led back to the one that is open. Hearing nothing, the shell would load the app anew,
    // and what the user has typed here would be gone.
    if (!hasOpened && !goesBack && !this.router.currentNavigation()) report();
  }

  /**
   * Closes what lies on top of the page, or goes back between pages that are one to the shell.
   * @returns whether there was such a step
   */
  private stepBackInPage(): boolean {
    const top = this.openOverlays().at(-1);
    if (top) this.close(top);
    const header = top ? null : this.document.querySelector(PAGE_WITH_OWN_PARENT + ' zuv-nav-header');
    header?.dispatchEvent(new CustomEvent('zuvNavBackButtonSelected'));
    return !!(top ?? header);
  }

  /** Forms and menus that lie over the page, the top one last. */
  private openOverlays(): HTMLIonModalElement[] {
    const overlays = this.document.querySelectorAll<HTMLIonModalElement>(OPEN_OVERLAYS);
    // Ionic takes the taps from an overlay that is closing: a page may well go back as its last question closes.
    return [...overlays].filter(({ style }) => style.pointerEvents !== 'none');
  }

  /**
   * One that insists on an answer stays. A form may ask before it drops what was typed, so its own button is pressed:
   * the one in the header, or marked with "data-closes". A form under its preview is inert.
   */
  private close(overlay: HTMLIonModalElement): void {
    const ownButton = Array.from(
      overlay.querySelectorAll<HTMLElement>(
        '[data-closes], ion-header ion-buttons[slot=start] :is(ion-button, button)',
      ),
    ).find(button => !button.closest('[inert]'));
    if (ownButton) ownButton.click();
    else if (overlay.backdropDismiss) void overlay.dismiss(undefined, 'backdrop');
  }

  /** @returns false when one stays: the user wants to finish it, or is asked whether to drop it */
  private async closeOverlays(): Promise<boolean> {
    for (let open = this.openOverlays(); open.length; open = this.openOverlays()) {
      this.close(open.at(-1)!);
      for (let waited = 0; waited < CLOSING_TIME && this.openOverlays().length === open.length; waited += POLL_INTERVAL)
        await firstValueFrom(timer(POLL_INTERVAL));
      if (this.openOverlays().length >= open.length) return false;
    }
    return true;
  }
}

const isNavigationEnd = (event: unknown) => event instanceof NavigationEnd;
