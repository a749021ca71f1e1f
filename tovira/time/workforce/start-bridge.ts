/*
 * Connects the app's state to the embedded workforce product. The product's menu becomes app
 * pages, a logout or cleared tenant disconnects the frame, and a signed-in user with a known
 * origin and a network connection connects it. `pages$` and `offlineBanner` belong to the caller
 * and are only written to here. Offline punching is loaded separately and last, so its failure
 * leaves the rest working.
 */
import { inject, runInInjectionContext, type EnvironmentInjector, type Type, type WritableSignal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { pageWindow } from '@frame/contracts';
import type { DynamicPage } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { AuthDataService } from '@session/auth/auth-data.service';
import { PzrNavigationService } from '@session/workforce/pzr-navigation.service';
import { TILES, type WorkforceMenuItem } from '@session/workforce/workforce-menu';
import { AppConfigService } from '@tovira/core/start/app-config.service';
import { getIsOffline } from '@tovira/core/state/app.reducer';
import { combineLatest, filter, type Subject } from 'rxjs';
import { PzrConnectionService } from './frame/pzr-connection.service';
import { librarySettings } from './library/session';
import { PzrLogger } from './pzr-logger';

/** Adds the group's name to each of its entries: among the app's own pages, "Schedule" alone would be ambiguous. */
const withDescendants = (item: WorkforceMenuItem, group?: WorkforceMenuItem): WorkforceMenuItem[] => [
  group ? { ...item, text: `${item.text} (${group.text})` } : item,
  ...(item.menu ?? []).flatMap(entry => withDescendants(entry, item.symbolicId === TILES ? undefined : item)),
];

/** Called once. The subscriptions last until the app closes. */
export function startBridge(
  injector: EnvironmentInjector,
  { pages$, offlineBanner }: { pages$: Subject<DynamicPage[]>; offlineBanner: WritableSignal<Type<unknown>> },
): void {
  // `inject` and `takeUntilDestroyed` without an argument work only while this callback runs
  // synchronously, so they can't move into a `then` or a subscriber.
  runInInjectionContext(injector, () => {
    const auth = inject(AuthDataService);
    const connection = inject(PzrConnectionService);
    const navigation = inject(PzrNavigationService);
    const logger = inject(PzrLogger);
    // Set before the subscriptions below, so that the host is known by the time a connection
    // starts.
    librarySettings.linkHost = inject(AppConfigService).config.messagingLinkHost;

    // Without a menu, the list is built from no items and the website page is still added. Each
    // emission replaces the whole list. An entry "Schedule" in the group "My team" becomes
    // "Schedule (My team)", but entries directly under the tiles item keep their plain text.
    navigation.pzrMenuItems$
      .pipe(takeUntilDestroyed())
      .subscribe(menu =>
        pages$.next([
          ...navigation.generateSharedPZRMenuList(menu?.flatMap(item => withDescendants(item)) ?? []),
          navigation.webSitePage(),
        ]),
      );

    auth
      .onLogoutOrTenantCleared()
      .pipe(takeUntilDestroyed())
      .subscribe(() => connection.disconnect());

    // Retries a failed sign-in with each new token, and when the network is back.
    combineLatest([auth.getIsLoggedIn(), connection.origin$, inject(Store).select(getIsOffline), auth.getIdToken()])
      .pipe(
        filter(([isLoggedIn, origin, isOffline]) => !!isLoggedIn && !!origin && !isOffline),
        takeUntilDestroyed(),
      )
      .subscribe(() => void connection.connect().catch(() => undefined));

    // Without `morlekDatabase` on the window, the offline code isn't even loaded and the banner
    // keeps its initial component. The injector is handed on because the injection context has
    // ended when the import resolves.
    if (!inject(pageWindow).morlekDatabase) return;
    import('./offline-punch/start-offline-punch')
      .then(({ startOfflinePunch }) => offlineBanner.set(startOfflinePunch(injector)))
      .catch((error: unknown) =>
        logger.error('Offline punches are not available', { filename: 'start-bridge', error }),
      );
  });
}
