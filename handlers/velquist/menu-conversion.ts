import { Locale } from '@shell/chrome/locale';
import { type MenuItem, type MenuModule, MenuType } from '@shell/chrome/menu-model';
import { Products } from '@shell/common/constants';

/** The fields that are read of the workforce server's menu. */
export interface WorkforceMenu {
  menus?: WorkforceMenuGroup[];
}

interface WorkforceMenuGroup {
  symbolicId: string;
  text: string;
  menu?: WorkforceMenuEntry[];
}

interface WorkforceMenuEntry {
  symbolicId: string;
  text: string;
  /** Relative to the company's workforce address. */
  uri?: string;
}

/** What the handler needs to know of the company. */
export interface TenantContext {
  products: readonly string[];
  /** The company's workforce address. */
  vanityUrl: string;
}

/** The product's own texts, by property key. */
export type ProductTexts = Readonly<Record<string, string>>;

const TILES = 'TILES';
/** Tiles for features that have their own place in the app. */
const SKIPPED_TILES = ['TIME_AND_ATTENDANCE', 'vocora'];

/** Turns the server's menu into a menu module. The tiles come first, every other group keeps its heading. */
export function buildMenuModule(menu: WorkforceMenu, tenant: TenantContext, texts: ProductTexts): MenuModule {
  let number = 0;
  const entryItem = ({ symbolicId, text, uri = '' }: WorkforceMenuEntry): MenuItem => ({
    id: `vlq.${++number}`,
    automationid: `vlq.${symbolicId}`,
    type: MenuType.CORDOVA,
    label: text,
    url: `${tenant.vanityUrl}${uri.startsWith('/') ? '' : '/'}${encodeURIComponent(uri)}`,
    supportsUnsavedData: true,
  });

  const menuItems: MenuItem[] = [];
  for (const group of menu.menus ?? []) {
    // Without an address, an entry would open an error page.
    const entries = group.menu?.filter(({ uri }) => uri);
    if (!entries) continue;
    if (group.symbolicId === TILES) {
      menuItems.push(...entries.filter(({ symbolicId }) => !SKIPPED_TILES.includes(symbolicId)).map(entryItem));
      continue;
    }
    const children = entries.map(entryItem);
    menuItems.push({
      id: `vlq.${++number}`,
      automationid: `vlq.${group.symbolicId}`,
      type: MenuType.MENU_PARENT,
      label: group.text,
      url: '#',
      menuItems: children,
    });
  }
  const module = { moduleID: 'vlq', moduleName: lookupEmbeddedLabel('embedded.timekeeping.label', texts), menuItems };
  return finishMenuModule(tenant, module, lookupEmbeddedLabel('embedded.timeAndAttendance.label', texts));
}

/** Prefers the product's own text to the shell's. */
export function lookupEmbeddedLabel(key: string, texts: ProductTexts): string {
  return (Object.hasOwn(texts, key) && texts[key]) || Locale.getInstance('en_US').key(`vlq.${key}`);
}

/** Puts the workforce menu under one heading if the company has the main product's menu as well. */
export function finishMenuModule(tenant: TenantContext, module: MenuModule, label: string): MenuModule {
  if (!tenant.products.includes(Products.TOV) || !module.menuItems.length) return module;
  const heading: MenuItem = {
    id: 'vlq.root',
    automationid: 'vlq.TIME_AND_ATTENDANCE',
    type: MenuType.MENU_PARENT,
    label,
    url: '#',
    menuItems: module.menuItems,
  };
  return { ...module, menuItems: [heading] };
}
