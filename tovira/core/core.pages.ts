import type { PageId } from '@frame/navigation';

/** The pages of the core's areas. The app reads this file at startup, so don't import screens here. */
export const accountPages = [
  'ChangePasswordPage',
  'ResetSettingsPage',
  'SupportPage',
  'TermsAndPrivacyPage',
] as const satisfies readonly PageId[];

/** The last two have no screen in this app: they open another site or app. */
export const homePages = [
  'HomePage',
  'ManageShortcutsPage',
  'BusinessIntelligence',
  'PelloraLearning',
] as const satisfies readonly PageId[];

export const searchPages = ['SearchPage'] as const satisfies readonly PageId[];

export const settingsPages = [
  'SettingsPage',
  'NotificationSettingsPage',
  'BroadcastSettingsPage',
  'InboxSettingsPage',
  'InboxUpdatesPage',
  'PaySettingsPage',
  'PtaSettingsPage',
  'PzrSettingsPage',
  'WorkforceContinuitySettingsPage',
] as const satisfies readonly PageId[];
