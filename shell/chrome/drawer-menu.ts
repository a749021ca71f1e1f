import { DataKeys, FireEvents, Webviews } from '@shell/common/constants';
import type { EventBusMessage } from '@shell/common/types';
import { b64DecodeText, b64EncodeAnyJSON } from '@shell/common/utilities';
import { dynamicMenuItem, dynamicParentLabel, type StaticLabels, staticMenuItems } from './drawer-markup';
import { DEFAULT_LOCALE, Locale, nameLanguage } from './locale';
import { Logger } from './logger';
import {
  ControlCenterMenuItem,
  MENU_PRODUCTS,
  type MenuItem,
  MenuItemLocation,
  type MenuModule,
  MenuOperationType,
  productOfModule,
} from './menu-model';
import { automationIdOf, getMenuItemMap, isGroup, isOfModule, outlineOf } from './menu-tree';
import type { MenuView } from './menu-view';

export interface SavedMenus {
  loadedOn: number;
  payload: Record<string, MenuItem[]>;
  /** The entries of some product aren't in the user's language. */
  isOutdated?: true;
}

/**
 * One menu made of the answers of all products' handlers. It is redrawn after each answer, and saved in the shell when
 * every active product has answered.
 */
export class DrawerMenu {
  /** Whether the menus of the last session are shown. */
  isCacheUsed = false;
  activeProducts: readonly string[] = [];
  /** How many modules must be drawn before the menus are saved. */
  awaitedCount = 0;
  /** The items of each module as last drawn. */
  private readonly menusTree = new Map<string, MenuItem[]>();
  /** All items by id, including the footer's, without the groups. */
  private readonly itemMap = new Map<string, MenuItem>();
  private readonly moduleMarkup = new Map<string, string>();
  /** Modules whose entries aren't in the user's language. */
  private readonly outdatedModules = new Set<string>();
  /** The handlers, by their names on the bus, whose last answer had no menu, or one that isn't in the user's language. */
  private readonly failures = new Map<string, 'missing' | 'inEnglish'>();
  private locale = Locale.getInstance(DEFAULT_LOCALE);
  /** Whose menus these are. */
  private readonly owner = this.readUser();

  constructor(
    private readonly page: Window,
    private readonly view: MenuView,
    /** Called when a handler couldn't load its menu: the drawer has to ask again. */
    private readonly onFailure: () => void = () => undefined,
  ) {}

  private get shell() {
    return this.page.LumenoCommon;
  }

  /** Whether a handler couldn't load its menu when it was last asked. */
  get hasFailures(): boolean {
    return this.failures.size > 0;
  }

  // Language

  setTranslations(locale: string): void {
    this.locale = Locale.getInstance(locale);
    nameLanguage(this.view.container, locale);
    this.view.nameDrawer(this.locale.label('lumeno.navbar.title'), this.locale.label('lumeno.navbar.close'));
  }

  /** Translates the fixed entries at once. The products' entries follow when their handlers have answered again. */
  changeLocale(locale: string): void {
    this.setTranslations(locale);
    for (const moduleID of this.menusTree.keys()) this.outdatedModules.add(moduleID);
    this.isCacheUsed = false;
    this.renderMenuItems(this.moduleMarkup);
  }

  // Answers of the handlers

  takeAnswer(message: EventBusMessage & { dataEncoded?: unknown }): void {
    // A handler also answers if the company doesn't have its product. That answer isn't awaited.
    const answering = MENU_PRODUCTS.find(({ sender }) => sender === message.sender);
    if (!message.data && answering && this.isInactive(answering.product)) return;
    if (!message.data) {
      Logger.warn(`Navbar - the menu of ${message.sender} could not be loaded.`);
      return this.missAnswer(message.sender);
    }
    try {
      const isEncoded = JSON.parse(String(message.dataEncoded ?? false)) as boolean;
      let module = message.data as MenuModule;
      Logger.info(
        `Operation: ${module.operation}, Navbar received Menu item response for ${module.moduleID}` +
          `. Menu data encoded? ${isEncoded}`,
      );
      if (isEncoded) {
        Logger.info('Menu data is base64 encoded, will decode then continue processing.');
        module = JSON.parse(b64DecodeText(message.data as string)) as MenuModule;
      }
      if (this.isInactive(productOfModule(module.moduleID))) return;
      this.failures.delete(message.sender);
      if (module.isInEnglish) this.takeEnglishMenu(module, message.sender);
      else this.handleMenuItemOperation(module, this.isCacheUsed);
    } catch (error) {
      Logger.error(`Parsing error while retrieving menu items : ${error}`);
      this.missAnswer(message.sender);
    }
  }

  private missAnswer(sender: string): void {
    this.failures.set(sender, 'missing');
    this.setUserDataToDB(this.activeProducts);
    this.onFailure();
  }

  /** An English menu is better than none, but not than the one that is already there. */
  private takeEnglishMenu(module: MenuModule, sender: string): void {
    if (!this.menusTree.has(module.moduleID)) {
      this.outdatedModules.add(module.moduleID);
      this.processMenuItems(module);
    }
    this.failures.set(sender, 'inEnglish');
    this.onFailure();
  }

  /** The user isn't signed in to this product, so its menu could only come from another user's session. */
  private isInactive(product: string): boolean {
    const isKnown = MENU_PRODUCTS.some(known => known.product === product);
    return isKnown && this.activeProducts.length > 0 && !this.activeProducts.includes(product);
  }

  handleMenuItemOperation(module: MenuModule, isCacheUsed = false): void {
    const drawn = this.getModuleItemTreeMap().get(module.moduleID);
    if (module.operation === MenuOperationType.update) {
      this.updatePropertiesOfMenuItems(module.menuItems);
      if (drawn) this.updatePropertiesToMenuTree(drawn, this.itemMap);
      this.setUserDataToDB(this.activeProducts);
    } else if (isCacheUsed && drawn && !this.outdatedModules.has(module.moduleID)) {
      this.compareExistingWithNewMenuData(module);
    } else {
      this.outdatedModules.delete(module.moduleID);
      this.processMenuItems(module);
    }
  }

  /** Keeps the saved menu if the new one has the same entries. */
  compareExistingWithNewMenuData(module: MenuModule): void {
    const { moduleID, menuItems } = module;
    const drawn = this.getModuleItemTreeMap().get(moduleID) ?? [];
    if (outlineOf(menuItems) === outlineOf(drawn)) {
      return Logger.info(
        `Previous state of ${moduleID} menu item is same as the current data, so not updating the user data`,
      );
    }
    Logger.info(`Previous state of ${moduleID} menu item is different as the current data, updating the user data`);
    this.processMenuItems(module);
  }

  /** The items of each module as last drawn, with which new answers are compared. */
  getModuleItemTreeMap(): ReadonlyMap<string, MenuItem[]> {
    return this.menusTree;
  }

  updatePropertiesOfMenuItems(menuItems: readonly MenuItem[]): void {
    for (const [id, { menuItems: _, ...properties }] of getMenuItemMap(menuItems)) {
      const stored = this.itemMap.get(id);
      if (stored) Object.assign(stored, properties);
    }
  }

  updatePropertiesToMenuTree(menuItems: readonly MenuItem[], itemMap: ReadonlyMap<string, MenuItem>): void {
    for (const [id, item] of getMenuItemMap(menuItems)) Object.assign(item, itemMap.get(id));
  }

  // Drawing

  /** Settings, help and the way out don't wait for the products. */
  drawFixedEntries(): void {
    if (!this.moduleMarkup.size) this.renderMenuItems(this.moduleMarkup);
  }

  /** Draws what was saved in the last session. */
  drawSaved({ payload, isOutdated }: SavedMenus): void {
    const modules = Object.entries(payload).filter(([id]) => this.activeProducts.includes(productOfModule(id)));
    if (isOutdated) for (const [moduleID] of modules) this.outdatedModules.add(moduleID);
    for (const [moduleID, menuItems] of modules) this.processMenuItems({ moduleID, menuItems });
  }

  /** Stores and draws one module. If it can't be drawn, everything stays as it was. */
  processMenuItems({ moduleID, menuItems }: MenuModule): void {
    Logger.info(`Navbar received ${FireEvents.MENU_ITEMS_RESP} response. Got ${menuItems.length} menu items.`);
    const items = new Map<string, MenuItem>();
    const markup = this.renderItems(menuItems, moduleID, items);

    for (const [id, item] of this.itemMap) if (isOfModule(item, moduleID)) this.itemMap.delete(id);
    for (const [id, item] of items) this.itemMap.set(id, item);
    this.menusTree.set(moduleID, menuItems);
    this.moduleMarkup.set(moduleID, markup);
    this.renderMenuItems(this.moduleMarkup);
  }

  private renderItems(menuItems: readonly MenuItem[], moduleID: string, items: Map<string, MenuItem>): string {
    let markup = '';
    for (const item of menuItems) {
      const automationId = automationIdOf(item);
      if (isGroup(item)) markup += this.renderParentMenuItem(item, moduleID, automationId, items);
      else {
        items.set(item.id, item);
        if (item.location !== MenuItemLocation.BottomToolbar) {
          markup += dynamicMenuItem(item.id, moduleID, item.label, automationId);
        }
      }
    }
    return markup;
  }

  /** The markup of a group and everything in it. Its items are added to `items`, the groups aren't. */
  renderParentMenuItem(
    group: MenuItem,
    moduleID: string,
    automationId: string,
    items: Map<string, MenuItem> = this.itemMap,
  ): string {
    if (!group.menuItems) throw new Error(`The group "${group.id}" has no menuItems.`);
    const children = this.renderItems(group.menuItems, moduleID, items);
    return `${dynamicParentLabel(group.id, moduleID, group.label, automationId)}${children}</zuv-nav-item-group>`;
  }

  renderMenuItems(moduleMarkup: ReadonlyMap<string, string>): void {
    const labels: StaticLabels = {
      settings: this.locale.label('lumeno.navbar.settings'),
      help: this.locale.label('lumeno.navbar.help'),
      support: this.locale.label('lumeno.navbar.support'),
      signout: this.locale.label('lumeno.navbar.signout'),
    };
    this.view.draw([...moduleMarkup.values()].join('') + staticMenuItems(this.page, labels));
    this.setUserDataToDB(this.activeProducts);
  }

  // Saving

  setUserDataToDB(activeProducts: readonly string[]): void {
    const menuItems = this.updateMenuItemsWithControlCenter(activeProducts, [...this.itemMap.values()]);
    const missing = [...this.failures.values()].filter(failure => failure === 'missing').length;
    if (!this.haveReceivedAllProductMenus(this.awaitedCount - missing, this.moduleMarkup)) return;
    const payload = Object.fromEntries(this.menusTree);
    const menus: SavedMenus = { loadedOn: Date.now(), payload };
    if (this.outdatedModules.size) menus.isOutdated = true;
    void this.save([
      ['MENU_ITEMS', menuItems],
      [DataKeys.COMMON.menuItemsTree, menus],
    ]);
  }

  /**
   * During the next user's sign-in, this page still runs behind it, and the shell already keeps that user's data. The menus
   * must not be saved into it.
   */
  private async save(values: [key: string, value: unknown][]): Promise<void> {
    const data = values.map(([key, value]) => ({ key, value: b64EncodeAnyJSON(value) }));
    const [owner, current] = await Promise.all([this.owner, this.readUser()]);
    if (owner && current && owner !== current) return;
    Logger.info('Saving menus tree and map to user data');
    // Without a retry: the next redraw saves again.
    for (const one of data) this.shell.DATA.setUserData(this.page, Webviews.NAVBAR, one).catch(() => undefined);
  }

  private async readUser(): Promise<string | undefined> {
    try {
      const { data } = await this.shell.DATA.getCurrentUser(this.page, Webviews.NAVBAR);
      const { tenantName, tovID, velquistID } = data.value!;
      return `${tenantName} ${tovID ?? velquistID}`;
    } catch {
      return undefined;
    }
  }

  /** False if all handlers have failed, so that the menus saved in the last session stay. */
  haveReceivedAllProductMenus(awaitedCount: number, moduleMarkup: ReadonlyMap<string, string>): boolean {
    return moduleMarkup.size > 0 && moduleMarkup.size >= awaitedCount;
  }

  /** Companies without the main product, which has an inbox of its own, get a tab for the workforce product's inbox. */
  updateMenuItemsWithControlCenter(activeProducts: readonly string[], menuItems: MenuItem[]): MenuItem[] {
    const isWorkforceAlone = activeProducts.includes('velquist') && !activeProducts.includes('tov');
    return isWorkforceAlone ? [...menuItems, ControlCenterMenuItem] : menuItems;
  }
}
