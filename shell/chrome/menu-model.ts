import { Products } from '@shell/common/constants';
import type { ProductId } from '@shell/common/lumeno-tenant';

/** What an item opens. */
export const MenuType = {
  /** A web page without the phone's plug-ins. */
  WEB: 'WEB',
  /** A web page with them. */
  CORDOVA: 'WEB_CORDOVA',
  /** A screen of the shell, named by `url`. */
  NATIVE: 'NATIVE',
  /** Nothing: a heading over its `menuItems`. */
  MENU_PARENT: 'MENU_PARENT',
} as const;
export type MenuType = (typeof MenuType)[keyof typeof MenuType];

export const MenuItemLocation = { NavigationBar: 'NavigationBar', BottomToolbar: 'BottomToolbar' } as const;
export type MenuItemLocation = (typeof MenuItemLocation)[keyof typeof MenuItemLocation];

export const MenuOperationType = { create: 'create', update: 'update' } as const;
export type MenuOperationType = (typeof MenuOperationType)[keyof typeof MenuOperationType];

/** One entry of a product's menu. The shell gets all its fields when it is tapped, the apps through "MENU_ITEMS". */
export interface MenuItem {
  /** Starts with the module's id and a dot, as in "vlq.3". Unique across all products. */
  id: string;
  /** For test automation. The default is `id`. */
  automationid?: string;
  type: MenuType;
  label: string;
  url?: string;
  /** The children of a `MENU_PARENT`. */
  menuItems?: MenuItem[];
  /** The drawer, if missing. */
  location?: MenuItemLocation;
  /** Name of a footer tab's icon. */
  icon?: string;
  /** False: the page draws its own toolbar. */
  showToolbar?: boolean;
  showFooter?: boolean;
  /** The page becomes the new root of the shell's page stack. */
  clearPageStack?: boolean;
  /** The shell asks the page for unsaved data before it leaves it. */
  supportsUnsavedData?: boolean;
  /** Name of the single-page app that the page belongs to: a loaded app is not loaded again. */
  spa?: string;
  openInSystemBrowser?: boolean;
}

/** One product's answer to `getMenuItems`. */
export interface MenuModule {
  moduleID: string;
  moduleName?: string;
  menuItems: MenuItem[];
  /** `create`, the default, has the whole menu; `update` changes items that were sent before. */
  operation?: MenuOperationType;
  /** The texts of the user's language couldn't be loaded, so the labels are English. */
  isInEnglish?: boolean;
}

/** The workforce product's inbox. The footer adds its label and address. */
export const ControlCenterMenuItem: MenuItem = {
  id: 'vlq.Control Center',
  automationid: 'zuv.footer.Inbox',
  type: MenuType.CORDOVA,
  label: '',
  icon: 'inbox',
  url: '',
  location: MenuItemLocation.BottomToolbar,
};

interface MenuProduct {
  product: ProductId;
  moduleID: string;
  /** The product's handler, by its name in `zuvHandlers`. */
  handler: string;
  /** That handler's name on the event bus. */
  sender: string;
}

/** The products that have a menu. */
export const MENU_PRODUCTS: readonly MenuProduct[] = [
  { product: Products.TOV, moduleID: 'tov', handler: 'tovira-handler', sender: 'toviraHandler' },
  { product: Products.VELQUIST, moduleID: 'vlq', handler: 'velquist-handler', sender: 'velquist-handler' },
];

/** The product of a menu module, or the module's id if the product is unknown. */
export function productOfModule(moduleID: string): string {
  return MENU_PRODUCTS.find(entry => entry.moduleID === moduleID)?.product ?? moduleID;
}

/** What the ids of an entry and of its page have in common: "tov.settings" opens "tov.SettingsPage", for example. */
export const pageOf = (id: string | null | undefined) =>
  id
    ?.replace(/^tov\.menu\./, 'tov.')
    .replace(/Page$/, '')
    .toLowerCase();
