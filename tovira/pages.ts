import type { PageRegistryEntry } from '@frame/contracts';
import type { DynamicPage } from '@frame/navigation';
import { authNCallbackPage, pageRegistry, type PageId } from '@frame/navigation/page-registry';

const page = (id: PageId, route: string, translationKey: string, icon: string): PageRegistryEntry => ({
  id,
  route,
  featureFlags: null,
  icon,
  label: { translationKey },
});

/** Pages that only the product app has. */
const ownPages = [
  authNCallbackPage,
  page('ChangePasswordPage', 'change-password', 'mobile.common.changePassword', 'lock'),
  page('GeolocationUsagePlaygroundPage', 'playground/geolocation/usage', 'mobile.menu.playground', 'basektball'),
  page('PzrAppContainerPage', 'pzr/:symbolicId', 'mobile.pzr.root', 'time'),
  page('ResetSettingsPage', 'reset-settings', 'mobile.common.resetSettings', 'refresh'),
  page('SupportPage', 'support', 'mobile.support.support', 'help'),
  page('TermsAndPrivacyPage', 'terms-and-privacy', 'mobile.legal.title', 'document'),
];

/** The registry names the profile in English alone. */
const registered = pageRegistry.map((page): DynamicPage =>
  page.id === 'PersonHubPage' ? { ...page, label: { translationKey: 'mobile.person.profile' } } : page,
);

/** Every page the app knows. Plain data, also for the drawer's menu, which has no screens: import none here. */
export const pages: readonly DynamicPage[] = [...registered, ...ownPages];
