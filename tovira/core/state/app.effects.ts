import { ApplicationInitStatus, Injectable, inject } from '@angular/core';
import { AuthActions, isLoggedIn$, onAppIsReady$, pageWindow, runningInLumeno } from '@frame/contracts';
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
