/*
 * Builds the drawer's menu as markup strings, which DrawerMenu joins and hands to its view.
 * Entries of the products carry just their ids and label, whereas the fixed entries at the end
 * also hold their type and address as attributes. All attribute values pass through one function
 * that escapes them.
 */
import { escapeMarkup } from './escape-markup';
import { MenuType } from './menu-model';
import { appOrigin, HELP_SITE } from './addresses';

/** Labels of the entries that the drawer adds to every menu. */
export interface StaticLabels {
  settings: string;
  help: string;
  support: string;
  signout: string;
}

export const SIGN_OUT_ID = 'tov.signout';

export function dynamicMenuItem(id: string, moduleID: string, label: string, automationId: string): string {
  return `<zuv-nav-item ${attributes({
    class: 'dynamicItem',
    'data-id': id,
    'data-moduleid': moduleID,
    'data-automationid': automationId,
    value: label,
  })}></zuv-nav-item>`;
}

/** The opening tag of a group. The caller adds its children and the closing tag. */
export function dynamicParentLabel(id: string, moduleID: string, label: string, automationId: string): string {
  return `<zuv-nav-item-group ${attributes({
    'data-id': id,
    'data-moduleid': moduleID,
    'data-automationid': automationId,
    header: label,
  })}>`;
}

export function topNavItemGroup(content = ''): string {
  return `<zuv-nav-item-group class="menuContainer">${content}</zuv-nav-item-group>`;
}

export function staticMenuItems(page: Window, labels: StaticLabels): string {
  // The fixed pages open through the app's start page, for example
  // /tovira/index.html?menuItemRedirect=settings on the page's own origin.
  const app = `${appOrigin(page)}/tovira/index.html?menuItemRedirect=`;
  const entries: Record<string, string>[] = [
    {
      'data-automationid': 'zuv.navsettings',
      value: labels.settings,
      'data-id': 'tov.settings',
      'data-type': MenuType.CORDOVA,
      'data-label': 'Settings',
      'data-show-toolbar': 'false',
      'data-url': `${app}settings`,
    },
    {
      'data-automationid': 'zuv.navhelp',
      value: labels.help,
      'data-id': 'tov.help',
      'data-type': MenuType.WEB,
      'data-label': 'Help',
      'data-show-toolbar': 'true',
      'data-url': `${HELP_SITE}/help/en_US/Content/CSH/CSH_Homepage.htm?cshid=LandingHomePage`,
      'data-openInSystemBrowser': 'true',
    },
    {
      'data-automationid': 'zuv.navsupport',
      value: labels.support,
      'data-id': 'tov.support',
      'data-type': MenuType.CORDOVA,
      'data-label': 'Support',
      'data-show-toolbar': 'false',
      'data-url': `${app}support`,
    },
    { 'data-automationid': 'zuv.signout', value: labels.signout, 'data-id': SIGN_OUT_ID },
  ];
  const items = entries.map(entry => {
    // The entry comes last, so it could override the shared class and module id. "static" keeps
    // these entries apart from those of the products' modules.
    const all = { class: 'dynamicItem', 'data-moduleid': 'static', ...entry };
    return `<zuv-nav-item ${attributes(all)}></zuv-nav-item>`;
  });
  return `<zuv-divider class="divider" nav-item></zuv-divider>${items.join('')}`;
}

/**
 * Turns { value: 'Help', 'data-id': 'tov.help' } into value="Help" data-id="tov.help". Labels come
 * from outside this code, and an unescaped quote in one would end its attribute early. Names are
 * written unescaped, so they must stay literals.
 */
function attributes(values: Record<string, string>): string {
  return Object.entries(values)
    .map(([name, value]) => `${name}="${escapeMarkup(value)}"`)
    .join(' ');
}
