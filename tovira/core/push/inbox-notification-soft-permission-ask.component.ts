/*
 * Shows a modal that offers to enable notifications and closes itself as soon as the permission is
 * there. The button inside it reports no result, so the modal polls the permission while it is
 * open. The poll belongs to a service shared by the whole app, which is why the modal has to start
 * and stop it.
 */
import { Component, DestroyRef, inject, type OnInit } from '@angular/core';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import { IonContent } from '@ionic/angular/ion-content';
import { Store } from '@ngrx/store';
import { take } from 'rxjs';
import { getHasSeenHardNotificationPermissionAsk } from '../state/core.slice';
import { EnablePushNotificationsComponent } from './enable-push-notifications.component';
import { NotificationPermissionEnabledPollService } from './notification-permission-enabled-poll.service';
import { InboxNotificationSoftPermissionAskShown } from './push.actions';

/** Explains the benefits of notifications before iOS asks for the permission, which it does only once. */
@Component({
  selector: 'pla-inbox-notification-soft-permission-ask',
  imports: [EnablePushNotificationsComponent, IonContent, TranslatePipe, ZuvButton, ZuvIcon],
  template: `
    <ion-content class="ion-padding">
      <main>
        <zuv-icon name="notifications-outline" [customSize]="4" color="currentColor" />
        <h1>{{ 'mobile.inbox.askTitle' | translate }}</h1>
        <p>{{ 'mobile.inbox.notificationAsk' | translate }}</p>
        <pla-enable-push-notifications
          [hasSeenHardNotificationPermissionAsk]="hasSeenHardNotificationPermissionAsk$()" />
        <zuv-button data-closes emphasis="low" (zuvMenuTrigger)="dismiss()">{{
          'mobile.common.notNow' | translate
        }}</zuv-button>
      </main>
    </ion-content>
  `,
  styles: `
    main {
      display: flex;
      flex-direction: column;
      align-items: center;
      justify-content: center;
      gap: var(--zuv_ref_spacing_16);
      min-height: 100%;
      text-align: center;
    }

    h1,
    p {
      margin: 0;
    }

    zuv-icon {
      color: var(--ion-color-primary);
    }
  `,
})
export class InboxNotificationSoftPermissionAskComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly modalController = inject(ModalController);
  private readonly poll = inject(NotificationPermissionEnabledPollService);

  protected readonly hasSeenHardNotificationPermissionAsk$ = this.store.selectSignal(
    getHasSeenHardNotificationPermissionAsk,
  );

  constructor() {
    // The service outlives the modal, so its timer would go on without this. Stopping also
    // completes the subscription below, and a later grant can't dismiss some other modal.
    inject(DestroyRef).onDestroy(() => this.poll.stop());
  }

  ngOnInit(): void {
    this.store.dispatch(InboxNotificationSoftPermissionAskShown());
    // The first check runs at once, so the modal also closes if the permission had been granted
    // before. After that, a check follows every second.
    this.poll
      .start()
      .pipe(take(1))
      .subscribe(() => this.dismiss());
  }

  /**
   * Serves both the "not now" button and the poll. Nothing depends on when the modal has gone, so
   * the promise is ignored.
   */
  dismiss(): void {
    void this.modalController.dismiss();
  }
}
