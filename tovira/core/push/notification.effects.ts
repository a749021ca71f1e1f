import { Injectable, inject } from '@angular/core';
import { pageWindow } from '@frame/contracts';
import { NavigationDataService, navigatedToPage, type PageId } from '@frame/navigation';
import { ModalController } from '@frame/ui/overlays';
import { Platform } from '@ionic/angular/platform';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { exhaustMap, filter, fromEvent, map, merge, switchMap, tap } from 'rxjs';
import { InboxItemSource } from '../inbox/inbox-item-source';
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
          this.page.cordova?.plugins.settings.open(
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
        tap(({ payload: { source = '', selfHref } }) => {
          if (SOURCES_WITHOUT_PAGE.some(beginning => source.startsWith(beginning))) return;
          const page = Object.hasOwn(DETAIL_PAGES, source) ? DETAIL_PAGES[source] : 'InboxDetailsPage';
          this.navigation.setRootPage(page, { queryParams: { selfHref: encodeURIComponent(selfHref) } });
        }),
      ),
    { dispatch: false },
  );

  private async presentSoftAsk(): Promise<void> {
    const file = await import('./inbox-notification-soft-permission-ask.component');
    const component = file.InboxNotificationSoftPermissionAskComponent;
    const modal = await this.modals.create({ component, backdropDismiss: false });
    await modal.present();
  }
}
