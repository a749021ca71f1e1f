import { Injectable, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { mayLeavePage } from '@bindings/open-overlays';
import { apiBaseUrl$, isLoggedIn$, pageWindow, runningInLumeno } from '@frame/contracts';
import { mayBeAtGateway } from '@frame/http/gateway-url';
import { NavigationDataService, navigatedToPage, type PageId } from '@frame/navigation';
import { ModalController } from '@frame/ui/overlays';
import { Platform } from '@ionic/angular/platform';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { LumenoCommonHelperService } from '@shell/common/client';
import { EMPTY, catchError, exhaustMap, filter, fromEvent, map, merge, switchMap, take, tap } from 'rxjs';
import { InboxItemSource } from '../inbox/inbox-item-source';
import { MyselfDataService } from '../people/myself-data.service';
import { AppReady } from '../state/app.actions';
import { getIsCordova, getIsReady } from '../state/app.reducer';
import {
  getHasNotificationPermissionEnabled,
  getHasSeenHardNotificationPermissionAsk,
  getHasSeenInboxNotificationSoftPermissionAsk,
} from '../state/core.slice';
import { NotificationPermissionEnabledPollService } from './notification-permission-enabled-poll.service';
import { PushNotificationService } from './push-notification.service';
import * as Push from './push.actions';

/** Sources of notifications whose items have no page in the inbox. */
const SOURCES_WITHOUT_PAGE = ['pta', 'talent'];
/** The pages that notifications open, by their source. All others open `InboxDetailsPage`. */
const DETAIL_PAGES: Record<string, PageId> = {
  [InboxItemSource.CommunityBroadcast]: 'CommunityBroadcastInboxDetailsPage',
  [InboxItemSource.UnifiedInbox]: 'UnifiedInboxDetailsPage',
};

/** Key in the shell's global data of a notification that the user has tapped while the app was locked. */
const TAPPED_WHILE_LOCKED = 'tov.tappedNotification';

interface TappedNotification {
  source?: string;
  selfHref: string;
}

interface KeptNotification {
  /** The last signed-in user. */
  eeid: string | undefined;
  notification: TappedNotification;
}

/**
 * Asks for the permission to show notifications, and opens the page for a notification that the user has tapped.
 * `DeviceRegistrationEffects` tell the gateway about the device, `ChannelEffects` switch its channels.
 */
@Injectable()
export class NotificationEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly pushNotifications = inject(PushNotificationService);
  private readonly permission = inject(NotificationPermissionEnabledPollService);
  private readonly modals = inject(ModalController);
  private readonly platform = inject(Platform);
  private readonly navigation = inject(NavigationDataService);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private readonly shellData = inject(LumenoCommonHelperService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly isLoggedIn = toSignal(inject(isLoggedIn$));
  private readonly gateway = toSignal(inject(apiBaseUrl$));
  private readonly myEeid$ = inject(MyselfDataService).getMyEeid().pipe(filter(Boolean));
  /** After a sign-out, still the user for whom the phone gets notifications. */
  private readonly lastEeid = toSignal(this.myEeid$);

  private readonly isReady = this.store.selectSignal(getIsReady);
  private readonly isCordova = this.store.selectSignal(getIsCordova);
  private readonly isPermitted = this.store.selectSignal(getHasNotificationPermissionEnabled);
  /** Whether the phone's own question has been shown. */
  private readonly hasSeenHardAsk = this.store.selectSignal(getHasSeenHardNotificationPermissionAsk);
  /** Whether the app's own question has been shown. */
  private readonly hasSeenSoftAsk = this.store.selectSignal(getHasSeenInboxNotificationSoftPermissionAsk);

  readonly enableNotifications$ = createEffect(() =>
    this.actions.pipe(
      ofType(Push.EnableNotifications),
      tap(() => this.hasSeenHardAsk() !== true && this.pushNotifications.init()),
      map(() => Push.EnableNotificationsSuccess()),
    ),
  );

  readonly showApplicationDetailsNativeSettings$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(Push.ShowApplicationDetailsNativeSettings),
        filter(() => this.isReady() && this.isCordova()),
        tap(() =>
          this.page.cordova?.plugins.settings?.open(
            'application_details',
            () => undefined,
            () => undefined,
          ),
        ),
      ),
    { dispatch: false },
  );

  readonly showInboxNotificationSoftPermissionAsk$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(Push.ShowInboxNotificationSoftPermissionAsk),
        filter(
          () =>
            // Safari has none of the phone's plug-ins.
            this.isCordova() &&
            this.platform.is('ios') &&
            ![this.isPermitted(), this.hasSeenHardAsk(), this.hasSeenSoftAsk()].includes(true),
        ),
        exhaustMap(() => this.presentSoftAsk()),
      ),
    { dispatch: false },
  );

  readonly askAtInbox$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('InboxPage'),
      map(() => Push.ShowInboxNotificationSoftPermissionAsk()),
    ),
  );

  /** The user may change the permission in the phone's settings while the app is in the background. */
  readonly checkPermission$ = createEffect(
    () =>
      merge(
        this.actions.pipe(ofType(AppReady, Push.InitializePushNotifications)),
        fromEvent(this.page.document, 'resume'),
      ).pipe(switchMap(() => this.permission.check())),
    { dispatch: false },
  );

  readonly pushNotificationNavigateToInboxItemDetail$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(Push.PushNotificationNavigateToInboxItemDetail),
        tap(({ payload }) => (this.isLoggedIn() === false ? this.keep(payload) : void this.openPage(payload))),
      ),
    { dispatch: false },
  );

  /** Once the app is unlocked, the shell loads it anew. */
  readonly openTappedWhileLocked$ = createEffect(() =>
    this.actions.pipe(
      ofType(Push.InitializePushNotifications),
      filter(() => this.runningInLumeno),
      switchMap(() =>
        this.shellData.getGlobalData<KeptNotification>(TAPPED_WHILE_LOCKED).pipe(catchError(() => EMPTY)),
      ),
      filter(kept => kept !== null),
      tap(() => this.shellData.setGlobalData({ key: TAPPED_WHILE_LOCKED, value: null })),
      switchMap(kept =>
        this.myEeid$.pipe(
          take(1),
          filter(eeid => eeid === kept.eeid),
          map(() => Push.PushNotificationNavigateToInboxItemDetail(kept.notification)),
        ),
      ),
    ),
  );

  private async openPage({ source = '', selfHref }: TappedNotification): Promise<void> {
    if (SOURCES_WITHOUT_PAGE.some(beginning => source.startsWith(beginning))) return;
    if (this.isOfOtherCompany(selfHref)) return;
    const page = Object.hasOwn(DETAIL_PAGES, source) ? DETAIL_PAGES[source] : 'InboxDetailsPage';
    if (!(await mayLeavePage())) return;
    this.navigation.setRootPage(page, { queryParams: { selfHref: encodeURIComponent(selfHref) } });
  }

  /**
   * The phone still shows notifications of earlier users. They don't say whose they are, but the gateways of different
   * companies on one host have different paths before "/api/".
   */
  private isOfOtherCompany(selfHref: string): boolean {
    const gateway = this.gateway();
    return !!gateway && !mayBeAtGateway(selfHref, gateway);
  }

  private keep(notification: TappedNotification): void {
    const value: KeptNotification = { eeid: this.lastEeid(), notification };
    this.shellData.setGlobalData({ key: TAPPED_WHILE_LOCKED, value });
  }

  private async presentSoftAsk(): Promise<void> {
    const file = await import('./inbox-notification-soft-permission-ask.component');
    const component = file.InboxNotificationSoftPermissionAskComponent;
    const modal = await this.modals.create({ component, backdropDismiss: false });
    await modal.present();
  }
}
