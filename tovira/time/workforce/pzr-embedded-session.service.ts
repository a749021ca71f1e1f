import { ApplicationRef, EnvironmentInjector, Injectable, inject, signal, type Type } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { LoggerService } from '@frame/contracts';
import type { DynamicPage } from '@frame/navigation';
import { NoInternetComponent } from '@tovira/core/root/no-internet.component';
import { AuthDataService, TenantDataService } from '@tovira/core/session';
import { BehaviorSubject, combineLatest, delay, filter, race, retry, switchMap, take, timer } from 'rxjs';

/** Milliseconds. The first screen has the network to itself, unless its requests take long. */
const AFTER_FIRST_SCREEN = 1000;
const LATEST_START = 5000;
const RETRY_DELAY = 10_000;

/** The bridge's only part in the first screen: it loads the rest once a user of the workforce product is signed in. */
@Injectable({ providedIn: 'root' })
export class PzrEmbeddedSessionService {
  private readonly injector = inject(EnvironmentInjector);

  /** The product's features, for the search and the shortcuts. */
  readonly pages$ = new BehaviorSubject<DynamicPage[]>([]);
  /** The notice that the network is gone; offline punches bring their own. */
  readonly offlineBanner = signal<Type<unknown>>(NoInternetComponent);

  /** Returns nothing: the app's start must not wait for a frame. */
  initialize(): void {
    const app = inject(ApplicationRef);
    const logger = inject(LoggerService);
    combineLatest([inject(AuthDataService).getIsLoggedIn(), inject(TenantDataService).getPzrVanityUrl()])
      .pipe(
        filter(conditions => conditions.every(Boolean)),
        take(1),
        switchMap(() => race(app.whenStable(), timer(LATEST_START))),
        delay(AFTER_FIRST_SCREEN),
        switchMap(() => import('./start-bridge')),
        retry({ count: 3, delay: RETRY_DELAY }),
        takeUntilDestroyed(),
      )
      .subscribe({
        next: ({ startBridge }) => startBridge(this.injector),
        error: (error: unknown) => logger.error('PzrEmbeddedSessionService: could not load the bridge', { error }),
      });
  }
}
