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

/** One entry of a product's menu. It travels whole: to the shell when tapped, to the apps in "MENU_ITEMS". */
export interface MenuItem {
  /** The module's id, a point and the rest: "vlq.3". Unique across all products. */
  id: string;
  /** For test automation; `id` stands in for it. */
  automationid?: string;
  type: MenuType;
  label: string;
  url?: string;
  /** The children of a `MENU_PARENT`. */
  menuItems?: MenuItem[];
  /** Without one the item belongs to the drawer. */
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
  /** `create` brings the whole menu, and is meant when there is none; `update` changes items already delivered. */
  operation?: MenuOperationType;
}

/** The workforce product's inbox as a footer tab, which gives it its label and address. */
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
  /** The handler that answers for the product, as the list of handlers names it. */
  handler: string;
  /** The same handler's name on the bus. */
  sender: string;
}

/** The products that bring a menu. */
export const MENU_PRODUCTS: readonly MenuProduct[] = [
  { product: Products.TOV, moduleID: 'tov', handler: 'tovira-handler', sender: 'toviraHandler' },
  { product: Products.VELQUIST, moduleID: 'vlq', handler: 'velquist-handler', sender: 'velquist-handler' },
];

/** The product behind a menu module; a module of no known product stands for itself. */
export function productOfModule(moduleID: string): string {
  return MENU_PRODUCTS.find(entry => entry.moduleID === moduleID)?.product ?? moduleID;
}
