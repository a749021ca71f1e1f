/*
 * Chooses between a spinner, the list of settings and a request for the permission, following the
 * permission in the store. While the page is open, a poll keeps that value current, so a grant in
 * the phone's prompt or settings brings up the list without a reload. Entering the page also
 * refreshes the device's record if the app has a token.
 */
import { Component, computed, inject } from '@angular/core';
import { pageWindow, runningInLumeno } from '@frame/contracts';
import { TranslatePipe } from '@frame/language';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { Store } from '@ngrx/store';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { AppBarComponent } from '../../ui/app-bar/app-bar.component';
import { ListSpinnerComponent } from '../../ui/list/list-spinner.component';
import { ListPlaceholderComponent } from '../../ui/list/list-placeholder.component';
import {
  getHasNotificationPermissionEnabled,
  getHasSeenHardNotificationPermissionAsk,
  getPushRegistrationToken,
} from '../state/core.slice';
import { EnablePushNotificationsComponent } from './enable-push-notifications.component';
import { NotificationPermissionEnabledPollService } from './notification-permission-enabled-poll.service';
import { NotificationSettingsListComponent } from './notification-settings-list.component';
import { GetRegisteredDevice } from './push.actions';

/** The user's notification settings, or how to allow notifications while the phone blocks them. */
@Component({
  selector: 'pla-notification-settings-page',
  host: { class: 'no-auth-page' },
  imports: [
    AppBarComponent,
    EnablePushNotificationsComponent,
    IonContent,
    IonHeader,
    ListPlaceholderComponent,
    ListSpinnerComponent,
    NotificationSettingsListComponent,
    TranslatePipe,
  ],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/settings" [pageTitle]="'pellora.Notifications' | translate" />
    </ion-header>
    <ion-content>
      @if (isWaiting()) {
        <pla-list-spinner />
      } @else if (hasNotificationPermissionEnabled()) {
        <pla-notification-settings-list />
      } @else {
        <pla-list-placeholder icon="notifications-outline">
          {{ 'mobile.notification.enableNotificationsHelpText' | translate }}
          @if (page.PushNotification) {
            <div class="pla-buttons">
              <pla-enable-push-notifications
                [hasSeenHardNotificationPermissionAsk]="hasSeenHardNotificationPermissionAsk()" />
            </div>
          } @else {
            {{ 'mobile.notification.onPhone' | translate }}
          }
        </pla-list-placeholder>
      }
    </ion-content>
  `,
})
export class NotificationSettingsPage {
  private readonly store = inject(Store);
  private readonly notificationPermissionEnabledPollService = inject(NotificationPermissionEnabledPollService);
  private readonly runningInLumeno = inject(runningInLumeno);
  /** The plug-in exists only on phones. */
  protected readonly page = inject<Window & PhoneWindow>(pageWindow);
  /**
   * Without a token, the lookup would ask the phone to register the app instead, so entering the
   * page checks for it first.
   */
  private readonly token = this.store.selectSignal(getPushRegistrationToken);

  protected readonly hasSeenHardNotificationPermissionAsk = this.store.selectSignal(
    getHasSeenHardNotificationPermissionAsk,
  );
  protected readonly hasNotificationPermissionEnabled = this.store.selectSignal(getHasNotificationPermissionEnabled);
  /**
   * In the shell, null gives the spinner until the first check, then false gives the placeholder
   * and true the list. Outside the shell, null shows the placeholder at once.
   */
  protected readonly isWaiting = computed(
    () => this.runningInLumeno && this.hasNotificationPermissionEnabled() === null,
  );

  /**
   * Ionic can keep a page alive behind others, so this work has to be done at every entry and not
   * just when the page is created.
   */
  ionViewDidEnter(): void {
    // The returned observable isn't needed: the service polls without a subscriber, and the page
    // reads the result from the store.
    this.notificationPermissionEnabledPollService.start();
    // The user may have changed the settings on another device, or the company may have.
    if (this.token()) this.store.dispatch(GetRegisteredDevice());
  }

  /**
   * Leaving doesn't always destroy the page, so the poll would otherwise keep running behind the
   * next one.
   */
  ionViewDidLeave(): void {
    this.notificationPermissionEnabledPollService.stop();
  }
}
