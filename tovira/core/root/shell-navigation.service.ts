import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { EventBusAction, EventBusService } from '@shell/common/client';
import { InPageRedirectGuard } from './in-page-redirect';

interface ShellNavigation {
  direction: 'forward' | 'back';
  menu: { url?: string };
}

/** Opens the pages that the shell asks for while the app is in its view: without a reload, so nothing gets lost. */
@Injectable({ providedIn: 'root' })
export class ShellNavigationService {
  private readonly router = inject(Router);
  private readonly pageStack = inject(NavController);
  private readonly redirects = inject(InPageRedirectGuard);
  private readonly eventBusService = inject(EventBusService);

  /** @param report tells the shell which page is open; it waits for that even when the page was open before */
  start(report: () => void): void {
    this.eventBusService
      .fromMessage<ShellNavigation>(EventBusAction.NavigateInternally)
      .subscribe(({ data }) => void this.open(data, report));
  }

  private async open(data: ShellNavigation | undefined, report: () => void): Promise<void> {
    const query = new URLSearchParams(/\?([^#]*)/.exec(data?.menu?.url ?? '')?.[1]);
    const target = this.redirects.targetOf(query) ?? '/home';
    if (target === this.router.url) return report();
    this.pageStack.setDirection(data?.direction === 'back' ? 'back' : 'forward', true);
    await this.router.navigateByUrl(target);
  }
}
