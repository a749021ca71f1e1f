import { EnvironmentInjector, Injectable, inject, signal, type Type } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { LoggerService, pageWindow } from '@frame/contracts';
import { timeToRetry } from '@frame/http';
import type { DynamicPage } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { AuthDataService } from '@session/auth/auth-data.service';
import { TenantDataService } from '@session/tenant/tenant-data.service';
import { MyselfDataService } from '@tovira/core/people/myself-data.service';
import { NoInternetComponent } from '@tovira/core/root/no-internet.component';
import { getIsOffline } from '@tovira/core/state/app.reducer';
import { BehaviorSubject, combineLatest, delay, filter, race, retry, switchMap, take, timer } from 'rxjs';

/** In ms. Keeps the network free for the home page, which needs the user's profile, unless that takes longer. */
const AFTER_PROFILE = 1000;
const LATEST_START = 20_000;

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
    // The profile can't load then, and the user may have opened the app just for an offline punch.
    const offline$ = inject(Store).select(getIsOffline).pipe(filter(Boolean));
    const logger = inject(LoggerService);
    const page = inject(pageWindow);
    combineLatest([inject(AuthDataService).getIsLoggedIn(), inject(TenantDataService).getPzrVanityUrl()])
      .pipe(
        filter(conditions => conditions.every(Boolean)),
        switchMap(() => race(offline$, myself$.pipe(delay(AFTER_PROFILE)), timer(LATEST_START))),
        take(1),
        switchMap(() => import('./start-bridge')),
        // In a browser, this code can't be loaded either while there is no network.
        retry({ count: 3, delay: (_, failures) => timeToRetry(page, failures) }),
        takeUntilDestroyed(),
      )
      .subscribe({
        next: ({ startBridge }) => startBridge(this.injector, this),
        error: (error: unknown) => logger.error('PzrEmbeddedSessionService: could not load the bridge', { error }),
      });
  }
}
