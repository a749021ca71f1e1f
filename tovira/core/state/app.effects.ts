import { ApplicationInitStatus, Injectable, inject } from '@angular/core';
import { NavigationError, Router } from '@angular/router';
import {
  AuthActions,
  ShowToastLocalized,
  ToastType,
  isLoggedIn$,
  onAppIsReady$,
  pageWindow,
  runningInLumeno,
} from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { FeatureFlagsActions, FeatureFlagsApiService } from '@frame/feature-flags';
import { AppVersionNotSupported, timeToRetry } from '@frame/http';
import { TranslationService } from '@frame/language';
import { injectSettle } from '@frame/state/settle';
import { AlertController } from '@frame/ui/overlays';
import { ShellDialogService } from '@frame/ui/shell-dialog.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import {
  EMPTY,
  combineLatest,
  exhaustMap,
  expand,
  delay,
  distinctUntilChanged,
  filter,
  fromEvent,
  map,
  merge,
  of,
  switchMap,
  take,
  takeUntil,
  tap,
  type Observable,
} from 'rxjs';
import { environment } from '../environment';
import { PageAddresses } from '../root/page-addresses';
import { AppStoreService } from '../update-web-view/app-store.service';
import {
  AppPlatformReady,
  AppReady,
  AppSetOffline,
  AppSetVersion,
  AppShellModalDetected,
  AppShellModalsClosed,
} from './app.actions';

/** Error messages of Chromium, Firefox and Safari for a failed `import()`. */
const LOAD_FAILURE = /dynamically imported module|Importing a module script failed/;

/** Keeps app-wide state up to date in the store: startup, network, modals, version. */
@Injectable()
export class AppEffects {
  private readonly actions = inject(Actions);
  private readonly page = inject(pageWindow);
  private readonly device = inject(DeviceDetailsService);
  private readonly alertController = inject(AlertController);
  private readonly shellDialog = inject(ShellDialogService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly translation = inject(TranslationService);
  private readonly appStore = inject(AppStoreService);
  private readonly addresses = inject(PageAddresses);
  private readonly isLoggedIn$ = inject(isLoggedIn$);
  private readonly flags = inject(FeatureFlagsApiService);
  private readonly settle = injectSettle();
  private readonly router = inject(Router);
  private readonly failedNavigations$ = this.router.events.pipe(filter(event => event instanceof NavigationError));

  /**
   * The app is ready once its configuration and stored state have loaded, and it is known whether a user is signed in.
   */
  readonly ready$ = createEffect(() =>
    combineLatest([
      inject(ApplicationInitStatus).donePromise,
      inject(onAppIsReady$).pipe(filter(Boolean)),
      this.isLoggedIn$,
    ]).pipe(
      take(1),
      map(() => AppReady()),
    ),
  );

  /**
   * Loads the feature flags once, when the app starts: stored ones may be outdated, and a new session inside the shell
   * has none. If the request fails, the stored flags stay, and it is repeated after some time, or when the network is
   * back.
   */
  readonly renewFlags$ = createEffect(() =>
    this.actions.pipe(
      ofType(AppReady),
      switchMap(() => this.isLoggedIn$.pipe(take(1), filter(Boolean))),
      switchMap(() => this.renewFlags()),
      expand(({ type }, index) => {
        if (type !== FeatureFlagsActions.LoadPostLoginFeatureFlagsFailure.type) return EMPTY;
        return timeToRetry(this.page, index).pipe(
          switchMap(() => this.renewFlags()),
          takeUntil(this.actions.pipe(ofType(AuthActions.Logout))),
        );
      }),
    ),
  );

  readonly platformReady$ = createEffect(() =>
    this.device.deviceDetails.pipe(
      take(1),
      map(() => AppPlatformReady({ isCordova: this.device.isCordova() })),
    ),
  );

  readonly version$ = createEffect(() => of(AppSetVersion({ version: environment.version })));

  /** Phones send these events to the document, browsers to the window. */
  readonly offline$ = createEffect(() =>
    merge(
      of(null),
      ...['online', 'offline'].flatMap(event => [fromEvent(this.page, event), fromEvent(this.page.document, event)]),
    ).pipe(map(() => AppSetOffline({ isOffline: !this.page.navigator.onLine }))),
  );

  /**
   * Shows an error if the files of a page or dialog can't be loaded. The user stays where they are and can tap again.
   */
  readonly showLoadFailure$ = createEffect(() =>
    merge(
      this.failedNavigations$.pipe(map(({ error }): unknown => error)),
      fromEvent<PromiseRejectionEvent>(this.page, 'unhandledrejection').pipe(
        map(({ reason }): unknown => reason),
        filter(reason => LOAD_FAILURE.test(String(reason))),
      ),
    ).pipe(
      // The promise returned by the router rejects with the same error.
      distinctUntilChanged(),
      map(() =>
        ShowToastLocalized({
          id: 'NOT_LOADED',
          translationKey: this.page.navigator.onLine ? 'mobile.core.error' : 'mobile.common.communicationHiccup',
          type: ToastType.Danger,
        }),
      ),
    ),
  );

  /**
   * If the first page can't be loaded, there is no previous page to stay on: open the home page, which is part of the
   * main bundle.
   */
  readonly openHomeInstead$ = createEffect(
    () =>
      this.failedNavigations$.pipe(
        take(1),
        filter(() => !this.router.navigated),
        tap(() => void this.router.navigateByUrl('/home')),
      ),
    { dispatch: false },
  );

  readonly modals$ = createEffect(() =>
    merge(
      fromEvent(this.page.document, 'ionModalWillPresent').pipe(map(() => AppShellModalDetected())),
      fromEvent(this.page.document, 'ionModalDidDismiss').pipe(
        // The modal is hidden only after this event. Modals that are part of a page's template stay in the DOM.
        delay(0),
        filter(() => !this.page.document.querySelector('ion-modal:not(.overlay-hidden)')),
        map(() => AppShellModalsClosed()),
      ),
    ),
  );

  /** The user has already been signed out at this point, and wouldn't know why. */
  readonly versionNotSupported$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AppVersionNotSupported),
        exhaustMap(() => this.askForUpdate()),
      ),
    { dispatch: false },
  );

  readonly forgetAddresses$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.Logout),
        tap(() => this.addresses.forget()),
      ),
    { dispatch: false },
  );

  private renewFlags(): Observable<Action> {
    return this.settle(
      this.flags.get(),
      flags => FeatureFlagsActions.LoadPostLoginFeatureFlagsSuccess(flags),
      error => FeatureFlagsActions.LoadPostLoginFeatureFlagsFailure(error),
      'AppEffects: the feature flags could not be renewed',
    );
  }

  private async askForUpdate(): Promise<void> {
    const message = this.translation.instant('mobile.app.versionNotSupported');
    const update = this.translation.instant('mobile.common.updateTovira');
    const notNow = this.translation.instant('mobile.common.notNow');
    if (this.runningInLumeno) {
      if (await this.shellDialog.ask(message, update, notNow)) this.appStore.launchOwnPage();
      return;
    }
    const alert = await this.alertController.create({
      header: update,
      message,
      // Signing out closes all other alerts.
      cssClass: 'logout-alert',
      buttons: [
        { text: notNow, role: 'cancel' },
        {
          text: update,
          handler: () => this.appStore.launchOwnPage(),
        },
      ],
    });
    await alert.present();
    await alert.onDidDismiss();
  }
}
