import type { PageRegistryEntry } from '@frame/contracts';
import type { DynamicPage } from '@frame/navigation';
import { authNCallbackPage, pageRegistry, type PageId } from '@frame/navigation/page-registry';
import { communicationPages } from './communication/communication.pages';
import { payPages } from './pay/pay.pages';
import { peoplePages } from './people/people.pages';
import { performancePages } from './performance/performance.pages';
import { playgroundPages } from './playground/playground.pages';
import { schedulesPages } from './schedules/schedules.pages';
import { structurePages } from './structure/structure.pages';
import { timePages } from './time/time.pages';
import { timesheetsPages } from './timesheets/timesheets.pages';

/**
 * The pages by the area that has their screens, so that an address loads only that area. A test holds them against the
 * areas' routes.
 * Plain data, also for pages that don't load the app: no imports of screens in this file.
 */
export const areaPages = {
  account: ['ChangePasswordPage', 'ResetSettingsPage', 'SupportPage', 'TermsAndPrivacyPage'],
  // The last two have no screen here: they lead out of the app.
  home: ['HomePage', 'ManageShortcutsPage', 'BusinessIntelligence', 'PelloraLearning'],
  search: ['SearchPage'],
  settings: [
    'SettingsPage',
    'NotificationSettingsPage',
    'BroadcastSettingsPage',
    'InboxSettingsPage',
    'InboxUpdatesPage',
    'PaySettingsPage',
    'PtaSettingsPage',
    'PzrSettingsPage',
    'WorkforceContinuitySettingsPage',
  ],
  communication: communicationPages,
  pay: payPages,
  people: peoplePages,
  performance: performancePages,
  playground: playgroundPages,
  schedules: schedulesPages,
  structure: structurePages,
  time: timePages,
  timesheets: timesheetsPages,
} as const satisfies Record<string, readonly PageId[]>;

export type AreaName = keyof typeof areaPages;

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

/** Every page the app knows. */
export const pages: readonly DynamicPage[] = [...registered, ...ownPages];

const routeOf = (id: string): string => {
  const found = pages.find(page => page.id === id);
  if (!found) throw new Error(`The page ${id} is not registered.`);
  return found.route;
};

/** Area by route. Two pages may share one route, and then one screen. */
const areaByRoute = new Map(
  Object.entries(areaPages).flatMap(([area, ids]) =>
    ids.map(id => [routeOf(id), area as AreaName] as const).filter(([route]) => route),
  ),
);

const isParameter = (segment: string) => segment.startsWith(':');
const countParameters = (route: readonly string[]) => route.filter(isParameter).length;

/** The area that shows an address, given as its path segments; also for addresses below a page's own. */
export function areaAt(path: readonly string[]): AreaName | undefined {
  const matches = pages
    .map(({ route }) => route.split('/'))
    .filter(route => route.length <= path.length)
    .filter(route => route.every((segment, index) => isParameter(segment) || segment === path[index]));
  // The longest wins, then the one with fewer parameters: "forms/thanks" is not the form "thanks".
  matches.sort((a, b) => b.length - a.length || countParameters(a) - countParameters(b));
  return matches.length ? areaByRoute.get(matches[0].join('/')) : undefined;
}
