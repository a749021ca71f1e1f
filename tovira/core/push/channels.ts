import type { TranslationService } from '@frame/language';
import type { PageId } from '@frame/navigation';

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
