import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { runningInLumeno } from '@frame/contracts';
import { ZuvIcon, ZuvList, ZuvListItem, ZuvSwitch } from '@bindings/generated/elements';
import { TranslatePipe, TranslationService } from '@frame/language';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { EMPTY, catchError } from 'rxjs';
import { ContentAreaComponent } from '../../ui/layout/content-area.component';
import { ListSpinnerComponent } from '../../ui/list/list-spinner.component';
import { ListPlaceholderComponent } from '../../ui/list/list-placeholder.component';
import { ShellPageOpener } from '../links/shell-page-opener.service';
import { TenantProductsService } from '../settings/tenant-products.service';
import { getHasPushFailed, getNotificationsEnabled, getPushChannelsLoaded } from '../state/core.slice';
import { CHANNEL_PAGES, channelName, injectOfferedChannels } from './channels';
import { GetRegisteredDevice, SubscribeToNotifications, UnsubscribeFromNotifications } from './push.actions';
import { NotificationSettingOutcome } from './notification-setting-outcome';
import { type ChannelConfiguration } from './push-api';

/** Switches notifications on and off, for all channels or one by one. */
@Component({
  selector: 'pla-notification-settings-list',
  imports: [
    ContentAreaComponent,
    ListPlaceholderComponent,
    ListSpinnerComponent,
    TranslatePipe,
    ZuvIcon,
    ZuvList,
    ZuvListItem,
    ZuvSwitch,
  ],
  templateUrl: './notification-settings-list.component.html',
})
export class NotificationSettingsListComponent {
  private readonly store = inject(Store);
  private readonly shellPages = inject(ShellPageOpener);
  private readonly navigation = inject(NavigationDataService);
  private readonly translation = inject(TranslationService);
  private readonly outcome = inject(NotificationSettingOutcome);
  private readonly runningInLumeno = inject(runningInLumeno);

  protected readonly products = toSignal(
    this.runningInLumeno
      ? inject(TenantProductsService)
          .get()
          .pipe(catchError(() => EMPTY))
      : EMPTY,
  );
  protected readonly notificationChannels = injectOfferedChannels();
  /** The messaging product doesn't share its settings, so this line only says where to find them. */
  protected readonly vocoraEnabledStatus = 'mobile.notifications.feed.chat.status';
  private readonly areEnabled = this.store.selectSignal(getNotificationsEnabled);
  /** What the user has chosen, until the change is saved. */
  private readonly wanted = signal<boolean | null>(null);
  protected readonly notificationsEnabled = computed(() => this.wanted() ?? this.areEnabled());
  protected readonly hasFailed = this.store.selectSignal(getHasPushFailed);
  private readonly notificationChannelsLoaded = this.store.selectSignal(getPushChannelsLoaded);
  /** Only the main product has channels that can be switched here. */
  protected readonly hasChannels = computed(() => this.products()?.hasTov !== false);
  protected readonly isReady = computed(() => this.notificationChannelsLoaded() || !this.hasChannels());

  notificationsToggled(event: Event): void {
    const { checked } = (event as CustomEvent<{ checked: boolean }>).detail;
    if (checked === this.notificationsEnabled()) return;
    const isUnderWay = this.wanted() !== null;
    this.wanted.set(checked);
    if (!isUnderWay) this.switchAll(checked, event.target as HTMLZuvSwitchElement);
  }

  /** If the user changes the switch again in the meantime, sends that next. */
  private switchAll(enabled: boolean, toggle: HTMLZuvSwitchElement): void {
    this.outcome.ofAll().subscribe(isSuccess => {
      const wanted = this.wanted();
      if (isSuccess && wanted !== null && wanted !== enabled) return this.switchAll(wanted, toggle);
      this.wanted.set(null);
      // If the request fails before the switch has been drawn again, the binding wouldn't reset it.
      toggle.checked = this.notificationsEnabled();
    });
    this.store.dispatch(enabled ? SubscribeToNotifications() : UnsubscribeFromNotifications());
  }

  goToSettingsPage({ code }: ChannelConfiguration): void {
    // All channels' pages use the same component. A channel without a page is recognised by its code.
    this.navigation.forward(Object.hasOwn(CHANNEL_PAGES, code) ? CHANNEL_PAGES[code]! : 'InboxSettingsPage', {
      params: { channelCode: code },
    });
  }

  /** The messaging product has its own settings page. */
  goToFeedAndChatPage(): void {
    this.shellPages.open({
      id: 'vocora.notificationSettings',
      label: this.translation.instant('mobile.notifications.feed.chat.lumeno'),
      url: `${this.products()!.vocoraUrl.replace(/\/$/, '')}/notification-settings`,
    });
  }

  protected nameOf({ code }: ChannelConfiguration): string {
    return channelName(this.translation, code, this.runningInLumeno);
  }

  getEnabledStatus({ enabled, subChannels }: ChannelConfiguration): string {
    const states = subChannels.length ? subChannels.map(subChannel => subChannel.enabled) : [enabled];
    if (!states.includes(true)) return 'mobile.core.push.none';
    return states.includes(false) ? 'mobile.core.push.some' : 'mobile.core.push.all';
  }

  protected tryAgain(): void {
    this.store.dispatch(GetRegisteredDevice());
  }
}
