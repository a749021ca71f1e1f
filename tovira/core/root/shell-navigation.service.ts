import { DOCUMENT, Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { EventBusAction, EventBusService } from '@shell/common/client';
import type { EventBusMessage } from '@shell/common/types';
import { ReplaySubject, filter, firstValueFrom } from 'rxjs';
import { InPageRedirectGuard } from './in-page-redirect';

interface ShellNavigation {
  direction: 'forward' | 'back';
  menu: { url?: string };
}

/** Opens the pages that the shell asks for while the app is in its view: without a reload, so nothing gets lost. */
@Injectable({ providedIn: 'root' })
export class ShellNavigationService {
  private readonly document = inject(DOCUMENT);
  private readonly router = inject(Router);
  private readonly pageStack = inject(NavController);
  private readonly redirects = inject(InPageRedirectGuard);
  /** The page asked for last, also while the app was still starting. */
  private readonly requests = new ReplaySubject<EventBusMessage<ShellNavigation>>(1);

  constructor() {
    inject(EventBusService).fromMessage<ShellNavigation>(EventBusAction.NavigateInternally).subscribe(this.requests);
  }

  /** @param report tells the shell which page is open; it waits for that even when the page was open before */
  start(report: () => void): void {
    this.requests.subscribe(({ data }) => void this.open(data, report));
  }

  private async open(data: ShellNavigation | undefined, report: () => void): Promise<void> {
    // The app's own first page would take the place of the one asked for.
    if (!this.router.navigated) await firstValueFrom(this.router.events.pipe(filter(isNavigationEnd)));
    const query = new URLSearchParams(/\?([^#]*)/.exec(data?.menu?.url ?? '')?.[1]);
    const target = this.redirects.targetOf(query) ?? '/home';
    if (target === this.router.url) return report();
    if (data?.direction === 'back') this.closeOverlays();
    this.pageStack.setDirection(data?.direction === 'back' ? 'back' : 'forward', true);
    await this.router.navigateByUrl(target);
  }

  /** The phone's back key takes the page away from under its forms. Those that insist on an answer stay. */
  private closeOverlays(): void {
    const overlays = this.document.querySelectorAll<HTMLIonModalElement>(
      'ion-modal, ion-popover, ion-action-sheet, ion-alert:not(.logout-alert)',
    );
    overlays.forEach(overlay => overlay.backdropDismiss && void overlay.dismiss(undefined, 'backdrop'));
  }
}

const isNavigationEnd = (event: unknown) => event instanceof NavigationEnd;
