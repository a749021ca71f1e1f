import { EnvironmentInjector, Injectable, inject, signal, type Type } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { LoggerService } from '@frame/contracts';
import type { DynamicPage } from '@frame/navigation';
import { AuthDataService } from '@session/auth/auth-data.service';
import { TenantDataService } from '@session/tenant/tenant-data.service';
import { MyselfDataService } from '@tovira/core/people/myself-data.service';
import { NoInternetComponent } from '@tovira/core/root/no-internet.component';
import { BehaviorSubject, combineLatest, delay, filter, race, retry, switchMap, take, timer } from 'rxjs';

/** In ms. Keeps the network free for the home page, which needs the user's profile, unless that takes longer. */
const AFTER_PROFILE = 1000;
const LATEST_START = 20_000;
const RETRY_DELAY = 10_000;

/**
 * The only part of the bridge in the first screen. It loads the rest once a user of the workforce product is signed in.
 */
@Injectable({ providedIn: 'root' })
export class PzrEmbeddedSessionService {
  private readonly injector = inject(EnvironmentInjector);

  /** The product's features, for the search and the shortcuts. */
  readonly pages$ = new BehaviorSubject<DynamicPage[]>([]);
  /** The notice that there is no network. Offline punches replace it with their own. */
  readonly offlineBanner = signal<Type<unknown>>(NoInternetComponent);

  /** Returns void and not a promise, so that the app's start doesn't wait for a frame. */
  initialize(): void {
    const myself$ = inject(MyselfDataService).getMyEeid().pipe(filter(Boolean));
    const logger = inject(LoggerService);
    combineLatest([inject(AuthDataService).getIsLoggedIn(), inject(TenantDataService).getPzrVanityUrl()])
      .pipe(
        filter(conditions => conditions.every(Boolean)),
        take(1),
        switchMap(() => race(myself$, timer(LATEST_START))),
        delay(AFTER_PROFILE),
        switchMap(() => import('./start-bridge')),
        retry({ count: 3, delay: RETRY_DELAY }),
        takeUntilDestroyed(),
      )
      .subscribe({
        next: ({ startBridge }) => startBridge(this.injector, this),
        error: (error: unknown) => logger.error('PzrEmbeddedSessionService: could not load the bridge', { error }),
      });
  }
}
