import { inject, runInInjectionContext, type EnvironmentInjector } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { pageWindow } from '@frame/contracts';
import { Store } from '@ngrx/store';
import { AuthDataService } from '@tovira/core/session';
import { AppConfigService } from '@tovira/core/start/app-config.service';
import { getIsOffline } from '@tovira/core/state/app.reducer';
import { PzrNavigationService, TILES, type WorkforceMenuItem } from '@tovira/core/workforce';
import { combineLatest, filter } from 'rxjs';
import { PzrConnectionService } from './frame/pzr-connection.service';
import { librarySettings } from './library/session';
import { PzrEmbeddedSessionService } from './pzr-embedded-session.service';
import { PzrLogger } from './pzr-logger';

/** An entry of a group has the group's name behind its own: beside the app's pages, "Schedule" would not say whose. */
const withDescendants = (item: WorkforceMenuItem, group?: WorkforceMenuItem): WorkforceMenuItem[] => [
  group ? { ...item, text: `${item.text} (${group.text})` } : item,
  ...(item.menu ?? []).flatMap(entry => withDescendants(entry, item.symbolicId === TILES ? undefined : item)),
];

/** Runs once, for the rest of the app's life. */
export function startBridge(injector: EnvironmentInjector): void {
  runInInjectionContext(injector, () => {
    const auth = inject(AuthDataService);
    const connection = inject(PzrConnectionService);
    const navigation = inject(PzrNavigationService);
    const { pages$ } = inject(PzrEmbeddedSessionService);
    const logger = inject(PzrLogger);
    librarySettings.linkHost = inject(AppConfigService).config.messagingLinkHost;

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

    // A sign-in that has failed gets another try with each new token, and when the network returns.
    combineLatest([auth.getIsLoggedIn(), connection.origin$, inject(Store).select(getIsOffline), auth.getIdToken()])
      .pipe(
        filter(([isLoggedIn, origin, isOffline]) => !!isLoggedIn && !!origin && !isOffline),
        takeUntilDestroyed(),
      )
      .subscribe(() => void connection.connect().catch(() => undefined));

    if (!inject(pageWindow).morlekDatabase) return;
    import('./offline-punch/start-offline-punch')
      .then(({ startOfflinePunch }) => startOfflinePunch(injector))
      .catch((error: unknown) =>
        logger.error('Offline punches are not available', { filename: 'start-bridge', error }),
      );
  });
}
