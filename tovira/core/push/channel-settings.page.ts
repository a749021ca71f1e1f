import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { runningInLumeno } from '@frame/contracts';
import { TranslatePipe, TranslationService } from '@frame/language';
import type { PageId } from '@frame/navigation';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { Store } from '@ngrx/store';
import { AppBarComponent } from '../../ui/app-bar/app-bar.component';
import { ContentAreaComponent } from '../../ui/layout/content-area.component';
import { getPushChannels } from '../state/core.slice';
import { CHANNEL_PAGES, channelName } from './channels';
import { ToggleNotificationSettingsComponent } from './toggle-notification-settings.component';

/** By page: the title inside the shell, the title elsewhere, and the text that explains the channel. */
const TEXTS: Partial<Record<PageId, readonly [string, string, string]>> = {
  BroadcastSettingsPage: ['mobile.broadcast.root.lumeno', 'mobile.broadcast.root', 'mobile.broadcast.setting.message'],
  InboxSettingsPage: ['mobile.inbox.todo.root.lumeno', 'mobile.inbox.todo.root', 'mobile.inbox.setting.message'],
  InboxUpdatesPage: [
    'mobile.inbox.observing.root.lumeno',
    'mobile.inbox.updates.title',
    'mobile.inbox.updates.content',
  ],
  PaySettingsPage: ['mobile.pay.root.lumeno', 'mobile.pay.root', 'mobile.pay.setting.message'],
  PtaSettingsPage: ['mobile.pta.root', 'mobile.pta.root', 'mobile.pta.timeoff.setting.message'],
  WorkforceContinuitySettingsPage: [
    'mobile.people.safety.root.lumeno',
    'mobile.people.safety.root',
    'mobile.people.safety.root.setting.message',
  ],
  PzrSettingsPage: ['mobile.pzr.root', 'mobile.pzr.root', 'mobile.pzr.root.settings.message'],
};

/** The notifications of one channel. This component is used for the pages of all channels. */
@Component({
  selector: 'pla-channel-settings-page',
  imports: [
    AppBarComponent,
    ContentAreaComponent,
    IonContent,
    IonHeader,
    ToggleNotificationSettingsComponent,
    TranslatePipe,
  ],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/notification-settings" [pageTitle]="title()" />
    </ion-header>
    <ion-content>
      <pla-content-area>
        @if (message(); as message) {
          <p class="pla-note">{{ message | translate }}</p>
        }
        <pla-toggle-notification-settings [channelCode]="code" />
      </pla-content-area>
    </ion-content>
  `,
})
export class ChannelSettingsPage {
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly translation = inject(TranslationService);
  private readonly language = toSignal(this.translation.currentLang$);
  private readonly route = inject(ActivatedRoute).snapshot;
  protected readonly code = this.route.paramMap.get('channelCode') ?? '';
  private readonly channels = inject(Store).selectSignal(getPushChannels);
  /**
   * A channel that was added to the gateway after this app was built has no page, so another channel's page shows it.
   */
  private readonly hasNoPage = computed(
    () => !Object.hasOwn(CHANNEL_PAGES, this.code) && this.channels().some(({ code }) => code === this.code),
  );
  private readonly texts = computed(() => (this.hasNoPage() ? undefined : TEXTS[this.route.data['pageId'] as PageId]));
  protected readonly title = computed(() => {
    this.language();
    const key = this.texts()?.[this.runningInLumeno ? 0 : 1];
    return key ? this.translation.instant(key) : channelName(this.translation, this.code);
  });
  protected readonly message = computed(() => this.texts()?.[2]);
}
