import { computed, inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import type { TranslationService } from '@frame/language';
import type { PageId } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { getPushChannels } from '../state/core.slice';
import type { ChannelConfiguration } from './push-api';

/** The page with the switches for a channel's sub-channels. */
export const CHANNEL_PAGES: Record<string, PageId> = {
  'inbox.todo.root': 'InboxSettingsPage',
  'inbox.observing.root': 'InboxUpdatesPage',
  'broadcast.root': 'BroadcastSettingsPage',
  'pay.root': 'PaySettingsPage',
  'pta.root': 'PtaSettingsPage',
  'pzr.root': 'PzrSettingsPage',
  'people.safety.root': 'WorkforceContinuitySettingsPage',
};

/** The channel's name. A channel without a text, because it was added to the gateway later, is named after its code. */
export function channelName(translation: TranslationService, code: string, isInShell = false): string {
  const key = isInShell ? `mobile.${code}.lumeno` : `mobile.${code}`;
  const name = translation.instant(key);
  if (name && name !== key) return name;
  const words = code.replace(/\.root$/, '').replace(/[._-]+/g, ' ');
  return words.charAt(0).toUpperCase() + words.slice(1);
}

/** The flags that a sub-channel needs to have any notifications, by the key of its name. */
const REQUIRED_FLAGS: Readonly<Record<string, readonly FeatureFlagId[]>> = {
  'mobile.inbox.todo': ['CORE_INBOX_VIEW'],
  'mobile.inbox.todo.myself': ['CORE_INBOX_VIEW'],
  'mobile.pay.availability': ['PAY_AVAILABILITY_ENABLED'],
  'mobile.people.safety': ['CORE_WORKFORCE_CONTINUITY'],
  'mobile.pta.schedule': ['PTA_MYSELF_SCHEDULE_VIEW'],
  'mobile.pta.timeoff': ['PTA_MYSELF_TIME_OFF_VIEW'],
  'mobile.pzr.schedule': ['PZR_MYSELF_CALENDAR_VIEW'],
  'mobile.pzr.timeoff': ['PZR_MYSELF_TIME_OFF_VIEW'],
};
const FLAGS = [...new Set(Object.values(REQUIRED_FLAGS).flat())];

export const checkFeatureFlags = (required: readonly FeatureFlagId[], enabled: readonly FeatureFlagId[]): boolean =>
  required.every(flag => enabled.includes(flag));

/**
 * The channels with those sub-channels that have any notifications for this user. Leaves out a channel if none of its
 * sub-channels has.
 */
export function injectOfferedChannels(): Signal<ChannelConfiguration[]> {
  const channels = inject(Store).selectSignal(getPushChannels);
  const enabled = toSignal(inject(FeatureFlagsService).getEnabledFlags(FLAGS), { initialValue: [] });
  return computed(() =>
    channels().flatMap(channel => {
      const subChannels = channel.subChannels.filter(({ code }) =>
        checkFeatureFlags(REQUIRED_FLAGS[`mobile.${code}`] ?? [], enabled()),
      );
      return subChannels.length || !channel.subChannels.length ? [{ ...channel, subChannels }] : [];
    }),
  );
}
