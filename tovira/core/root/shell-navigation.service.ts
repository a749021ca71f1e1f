import { DOCUMENT, Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { closeAllOverlays, closeTopOverlay } from '@bindings/open-overlays';
import { LoggerService } from '@frame/contracts';
import { NavController } from '@ionic/angular/nav-controller';
import { EventBusAction, EventBusService } from '@shell/common/client';
import type { EventBusMessage } from '@shell/common/types';
import { ReplaySubject, filter, firstValueFrom } from 'rxjs';
import { InPageRedirectGuard } from './in-page-redirect';

interface ShellNavigation {
  direction: 'forward' | 'back';
  menu: { url?: string };
}

const PAGE_WITH_OWN_PARENT = '.ion-page:not(.ion-page-hidden) wr2-page[data-has-parent]';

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
    const isStart = !this.router.navigated;
    // The app's own first page would take the place of the one asked for.
    if (isStart) await firstValueFrom(this.router.events.pipe(filter(isNavigationEnd)));
    const goesBack = data?.direction === 'back';
    if (goesBack && this.stepBackInPage()) {
      // The shell has counted the step already, and would load the page before when it hears nothing.
      this.shell.postMessageWithoutResponse(EventBusAction.NavigationComplete, undefined, data);
      return report();
    }
    if (!(await closeAllOverlays())) return report();
    const query = new URLSearchParams(/\?([^#]*)/.exec(data?.menu?.url ?? '')?.[1]);
    const target = this.redirects.targetOf(query, goesBack ? 'back' : isStart ? 'start' : 'forward') ?? '/home';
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
    if (closeTopOverlay()) return true;
    const header = this.document.querySelector(PAGE_WITH_OWN_PARENT + ' zuv-nav-header');
    header?.dispatchEvent(new CustomEvent('zuvNavBackButtonSelected'));
    return !!header;
  }
}

const isNavigationEnd = (event: unknown) => event instanceof NavigationEnd;
