import { DOCUMENT, Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { closeTopOverlay, isAnythingOpen, mayLeavePage } from '@bindings/open-overlays';
import { LoggerService, pageWindow } from '@frame/contracts';
import { NavController } from '@ionic/angular/nav-controller';
import { EventBusAction, EventBusService } from '@shell/common/client';
import type { EventBusMessage } from '@shell/common/types';
import { ReplaySubject, filter, firstValueFrom } from 'rxjs';
import { InPageRedirectGuard, queryOf } from './in-page-redirect';
import { ShellHistory, type ShellNavigation } from './shell-history';

const PAGE_WITH_OWN_PARENT = '.ion-page:not(.ion-page-hidden) wr2-page[data-has-parent]';

/**
 * Opens the pages that the shell requests while the app is in its web view. The app isn't reloaded, so nothing is lost.
 */
@Injectable({ providedIn: 'root' })
export class ShellNavigationService {
  private readonly document = inject(DOCUMENT);
  private readonly router = inject(Router);
  private readonly pageStack = inject(NavController);
  private readonly redirects = inject(InPageRedirectGuard);
  private readonly shell = inject(EventBusService);
  private readonly history = inject(ShellHistory);
  private readonly logger = inject(LoggerService);
  /** The last requested page, even if the request came while the app was starting. */
  private readonly requests = new ReplaySubject<EventBusMessage<ShellNavigation>>(1);

  constructor() {
    const { requestedPage } = inject(pageWindow);
    if (requestedPage) this.requests.next(requestedPage);
    this.shell.fromMessage<ShellNavigation>(EventBusAction.NavigateInternally).subscribe(this.requests);
  }

  /** @param report tells the shell that the requested page is open, even if it was open already */
  start(report: () => void): void {
    this.requests.subscribe(({ data }) => data && void this.open(data, report));
  }

  private async open(request: ShellNavigation, report: () => void): Promise<void> {
    const isStart = !this.router.navigated;
    // Otherwise the app's initial navigation would replace the requested page.
    if (isStart) await firstValueFrom(this.router.events.pipe(filter(isNavigationEnd)));
    const goesBack = request.direction === 'back';
    if (goesBack && closeTopOverlay()) return this.history.refuse(request);
    if (isAnythingOpen()) {
      // The shell may not wait for the user's answer: without a response, it may reload the app.
      this.history.refuse(request);
      if (await mayLeavePage()) this.history.repeat(request);
      return;
    }
    if (goesBack && this.openParent()) return this.history.refuse(request);
    const target =
      this.redirects.targetOf(queryOf(request.menu), goesBack ? 'back' : isStart ? 'start' : 'forward') ?? '/home';
    this.history.opens(request);
    if (target === this.router.url) {
      // The user changed their mind while another page was still opening.
      this.router.currentNavigation()?.abort();
      return report();
    }
    this.pageStack.setDirection(goesBack ? 'back' : 'forward', true);
    const hasOpened = await this.router.navigateByUrl(target).catch((error: unknown) => {
      this.logger.error(`ShellNavigationService: could not open ${target}`, { error });
      return false;
    });
    // The navigation may have failed or redirected to the open page. Without a response, the shell may reload the app,
    // and the user would lose what they have typed.
    if (!hasOpened && !goesBack && !this.router.currentNavigation()) this.history.refuse(request);
  }

  /** Goes back between pages that the shell counts as one. Returns whether the open page is such a page. */
  private openParent(): boolean {
    const header = this.document.querySelector(PAGE_WITH_OWN_PARENT + ' zuv-nav-header');
    header?.dispatchEvent(new CustomEvent('zuvNavBackButtonSelected'));
    return !!header;
  }
}

const isNavigationEnd = (event: unknown) => event instanceof NavigationEnd;
