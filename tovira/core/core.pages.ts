import type { PageId } from '@frame/navigation';

/** The pages of the core's areas. The app reads them at its start: no imports of screens. */
export const accountPages = [
  'ChangePasswordPage',
  'ResetSettingsPage',
  'SupportPage',
  'TermsAndPrivacyPage',
] as const satisfies readonly PageId[];

/** The last two have no screen here: they lead out of the app. */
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
