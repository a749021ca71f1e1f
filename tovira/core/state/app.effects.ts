import { ApplicationInitStatus, Injectable, inject } from '@angular/core';
import { AuthActions, LoggerService, isLoggedIn$, onAppIsReady$, pageWindow, runningInLumeno } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { FeatureFlagsActions, FeatureFlagsApiService } from '@frame/feature-flags';
import { AppVersionNotSupported } from '@frame/http';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';
import { ShellDialogService } from '@frame/ui/shell-dialog.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import {
  EMPTY,
  catchError,
  combineLatest,
  exhaustMap,
  delay,
  filter,
  fromEvent,
  map,
  merge,
  of,
  switchMap,
  take,
  tap,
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

/** Tells the store what happens to the app as a whole. */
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
  private readonly logger = inject(LoggerService);

  /** The app can be used once it has its settings and its stored state, and knows whether somebody is signed in. */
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

  /** The stored flags of a long session may be old. Without an answer they hold on. */
  readonly renewFlags$ = createEffect(() =>
    this.actions.pipe(
      ofType(AppReady),
      switchMap(() => this.isLoggedIn$.pipe(take(1), filter(Boolean))),
      switchMap(() =>
        this.flags.get().pipe(
          map(flags => FeatureFlagsActions.LoadPostLoginFeatureFlagsSuccess(flags)),
          catchError((error: unknown) => {
            this.logger.warn('AppEffects: the feature flags could not be renewed', { error });
            return EMPTY;
          }),
        ),
      ),
    ),
  );

  readonly platformReady$ = createEffect(() =>
    this.device.deviceDetails.pipe(
      take(1),
      map(() => AppPlatformReady({ isCordova: this.device.isCordova() })),
    ),
  );

  readonly version$ = createEffect(() => of(AppSetVersion({ version: environment.version })));

  /** The phone tells the document, browsers the window. */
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
        // The modal hides itself only after its event. One that its page renders stays there, hidden.
        delay(0),
        filter(() => !this.page.document.querySelector('ion-modal:not(.overlay-hidden)')),
        map(() => AppShellModalsClosed()),
      ),
    ),
  );

  /** The user has been signed out by then, and would not know why. */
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
      // The sign-out closes all other alerts.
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
