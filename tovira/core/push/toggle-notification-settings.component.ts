/*
 * Shows the sub-channels of one channel as switches and sends the user's changes one at a time for
 * each sub-channel. A choice is laid over the stored value at once, so the switch doesn't wait for
 * the server. While a request is under way, further changes only replace the choice; the outcome
 * then decides whether another request follows or the stored value shows again.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { ZuvList, ZuvListItem, ZuvSwitch } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { Store } from '@ngrx/store';
import { injectOfferedChannels } from './channels';
import { SubscribeToChannel, UnsubscribeFromChannel } from './push.actions';
import { NotificationSettingOutcome } from './notification-setting-outcome';
import type { SubChannelConfiguration } from './push-api';

/** One switch for each sub-channel of a channel. */
@Component({
  selector: 'pla-toggle-notification-settings',
  imports: [TranslatePipe, ZuvList, ZuvListItem, ZuvSwitch],
  template: `
    @let subChannels = notificationChannel()?.subChannels ?? [];
    @if (subChannels.length) {
      <zuv-list role="list" class="pla-surface" noTopPadding noBottomPadding noNegativeMargin>
        @for (subChannel of subChannels; track subChannel.code) {
          <zuv-list-item [hasDivider]="!$last" [attr.data-automation-id]="subChannel.code">
            <p class="zuv-line-primary" [id]="'sub-channel-' + subChannel.code">
              {{ 'mobile.' + subChannel.code | translate }}
            </p>
            <zuv-switch
              slot="right"
              [labelledBy]="'sub-channel-' + subChannel.code"
              [checked]="subChannel.enabled"
              (zuvChange)="notificationToggled(subChannel, $event)" />
          </zuv-list-item>
        }
      </zuv-list>
    }
  `,
})
export class ToggleNotificationSettingsComponent {
  private readonly store = inject(Store);
  private readonly outcome = inject(NotificationSettingOutcome);
  private readonly channels = injectOfferedChannels();

  /** What the user has chosen, by sub-channel, until the change is saved. */
  private readonly wanted = signal<Readonly<Record<string, boolean | undefined>>>({});

  readonly channelCode = input.required<string>();

  /**
   * Only undefined falls back to the store, so a choice of false counts: stored true with a choice
   * of false is shown as off.
   */
  protected readonly notificationChannel = computed(() => {
    const channel = this.channels().find(({ code }) => code === this.channelCode());
    const asLeft = ({ code, enabled }: SubChannelConfiguration) => ({ code, enabled: this.wanted()[code] ?? enabled });
    return channel && { ...channel, subChannels: channel.subChannels.map(asLeft) };
  });

  notificationToggled({ code: channelCode }: SubChannelConfiguration, event: Event): void {
    const toggle = event.target as HTMLZuvSwitchElement;
    const { checked } = toggle;
    // An event that reports the value already shown would otherwise start a needless request.
    if (checked === this.isShownOn(channelCode)) return;
    // Must be read before the new choice is stored, because from then on an entry exists and
    // nothing would be sent.
    const isUnderWay = this.wanted()[channelCode] !== undefined;
    this.want(channelCode, checked);
    if (!isUnderWay) this.switchChannel(channelCode, checked, toggle);
  }

  private isShownOn(channelCode: string): boolean {
    return this.notificationChannel()?.subChannels.find(({ code }) => code === channelCode)?.enabled ?? false;
  }

  private want(channelCode: string, enabled: boolean | undefined): void {
    this.wanted.update(wanted => ({ ...wanted, [channelCode]: enabled }));
  }

  /** If the user changes the switch again in the meantime, sends that next. */
  private switchChannel(channelCode: string, enabled: boolean, toggle: HTMLZuvSwitchElement): void {
    // Subscribes before the dispatch below, as the outcome may arrive while the dispatch is still
    // running. Example: the user switches off, then on. When the first request succeeds, the
    // choice is true but false was sent, so true goes out next. After a failure the choice is
    // dropped, even a newer one.
    this.outcome.ofChannel(channelCode).subscribe(isSuccess => {
      const wanted = this.wanted()[channelCode];
      if (isSuccess && wanted !== undefined && wanted !== enabled)
        return this.switchChannel(channelCode, wanted, toggle);
      // Must come before the switch is set: while the choice exists, it hides the stored value
      // that is to be shown.
      this.want(channelCode, undefined);
      // If the request fails before the switch has been drawn again, the binding wouldn't reset it.
      toggle.checked = this.isShownOn(channelCode);
    });
    this.store.dispatch(enabled ? SubscribeToChannel({ channelCode }) : UnsubscribeFromChannel({ channelCode }));
  }
}
