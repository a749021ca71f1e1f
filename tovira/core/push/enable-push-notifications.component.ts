/*
 * Shows one of two buttons, depending on whether the phone's prompt has been used up, and turns a
 * click into a store action. It doesn't learn the result: the screens around it follow the
 * permission in the store.
 */
import { Component, inject, input } from '@angular/core';
import { ZuvButton } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { Store } from '@ngrx/store';
import { EnableNotifications, ShowApplicationDetailsNativeSettings } from './push.actions';

/**
 * Asks for the permission in the phone's own prompt, which appears only once. After that, opens the phone's settings.
 */
@Component({
  selector: 'pla-enable-push-notifications',
  imports: [TranslatePipe, ZuvButton],
  template: `
    @if (hasSeenHardNotificationPermissionAsk()) {
      <zuv-button emphasis="high" (zuvMenuTrigger)="openAppSettings()">
        {{ 'mobile.notification.goToSettings' | translate }}
      </zuv-button>
    } @else {
      <zuv-button emphasis="high" (zuvMenuTrigger)="enableNotifications()">
        {{ 'mobile.notification.enableNotifications' | translate }}
      </zuv-button>
    }
  `,
})
export class EnablePushNotificationsComponent {
  private readonly store = inject(Store);

  /**
   * Null counts as not seen, so the button for the prompt is shown until the store knows better.
   */
  readonly hasSeenHardNotificationPermissionAsk = input<boolean | null>(false);

  enableNotifications(): void {
    this.store.dispatch(EnableNotifications());
  }

  openAppSettings(): void {
    this.store.dispatch(ShowApplicationDetailsNativeSettings());
  }
}
