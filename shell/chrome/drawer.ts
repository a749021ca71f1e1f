import { DataKeys, FireEvents, READY_TIMEOUT, INTERVAL } from '@shell/common/constants';
import type { EventBusMessage, StoredTenant } from '@shell/common/types';
import { b64DecodeText, b64EncodeAnyJSON } from '@shell/common/utilities';
import {
  dynamicMenuItem,
  dynamicParentLabel,
  SIGN_OUT_ID,
  type StaticLabels,
  staticMenuItems,
  topNavItemGroup,
} from './drawer-markup';
import { handlersStarted, hasStarted, initHandlers } from './handler-loader';
import { Locale, nameLanguage } from './locale';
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
import { automationIdOf, findMenuItemById, getMenuItemMap, isGroup, isOfModule } from './menu-tree';

/** The drawer's name on the bus. */
const DRAWER = 'navbar';
const FOOTER = 'footer';
const DEFAULT_LOCALE = 'en_US';
/** A tap reaches its entry so long after the finger has gone at the latest, in milliseconds. */
const TAP_DELAY = 100;
/** Another tap on the same entry within this time is meant for the page that already opens, in milliseconds. */
const DOUBLE_TAP_TIME = 500;
/** How often the drawer waits once more for a handler that has not started in time: five minutes in all. */
const LATE_HANDLER_WAITS = 20;

interface SavedMenus {
  loadedOn: number;
  payload: Record<string, MenuItem[]>;
  /** The entries of some product are still in the language that the user has left. */
  isOutdated?: true;
}

/** What the drawer uses of the navigation elements. */
interface NavItemGroup extends HTMLElement {
  deselect?(): Promise<void>;
  componentOnReady?(): Promise<unknown>;
}
interface NavItem extends HTMLElement {
  selected?: boolean;
}

/**
 * One menu out of the answers of all products' handlers. It is drawn from the last session's copy at once, then from
 * each fresh answer, and saved in the shell when every active product has answered.
 */
export class Drawer {
  /** The items of each module as last drawn. */
  private readonly menusTree = new Map<string, MenuItem[]>();
  /** Everything but the groups, by id; the footer's items too. */
  private readonly itemMap = new Map<string, MenuItem>();
  private readonly moduleMarkup = new Map<string, string>();
  private isCacheUsed = false;
  /** Modules whose entries are still in the language that the user has left. */
  private readonly outdatedModules = new Set<string>();
  /** The user's finger is on the menu. */
  private isPressed = false;
  /** What came while it was, and is not drawn yet. */
  private postponed: ReadonlyMap<string, string> | null = null;
  private releaseTimer?: ReturnType<typeof setTimeout>;
  private activeProducts: readonly string[] = [];
  /** How many modules must be drawn before the menus are saved. */
  private awaitedCount = 0;
  private locale = Locale.getInstance(DEFAULT_LOCALE);
  private selectedId: string | null = null;
  private lastTap = { id: '', time: 0 };
  /** Handlers that still have to sign their product out. */
  private awaitedSignOuts = 0;
  private signOutTimer?: ReturnType<typeof setTimeout>;
  /** User data that the start has asked for and not used yet, by key. */
  private readonly askedAhead = new Map<string, Promise<string | undefined>>();

  constructor(
    private readonly page: Window,
    private readonly container: HTMLElement,
  ) {}

  private get shell() {
    return this.page.LumenoCommon;
  }

  /** Call it once the shell is ready. */
  start(closeButton: HTMLElement): Promise<void> {
    this.shell.UTIL.listenToZUVEvent(event => this.handleZUVEvent(event));
    this.container.addEventListener('click', event => this.menuItemClicked(event));
    this.container.addEventListener('pointerdown', () => this.press());
    for (const end of ['pointerup', 'pointercancel']) this.page.addEventListener(end, () => this.release());
    closeButton.addEventListener('click', () => void this.shell.UI.toggleNav(this.page, DRAWER));
    initHandlers(this.page);
    void this.shell.DATA.getUserDataSubscription(this.page, DRAWER, { key: DataKeys.COMMON.i18n });
    return this.getCurrentTenantAndMenus();
  }

  // Start

  async getCurrentTenantAndMenus(): Promise<void> {
    let tenant: StoredTenant;
    try {
      const answer = this.shell.DATA.getCurrentTenant(this.page, DRAWER);
      this.askAhead([DataKeys.COMMON.i18n, DataKeys.COMMON.activeProducts, DataKeys.COMMON.menuItemsTree]);
      const { data } = await answer;
      if (!data.value) throw new Error('The shell has no tenant.');
      tenant = data.value;
      Logger.info('Navbar has the current tenant.');
    } catch (error) {
      return Logger.error('Navbar - getCurrentTenant has failed.', error);
    }
    const locale = await this.findLocale();
    Logger.info(`Setting user locale: ${locale}`);
    this.setTranslations(locale);
    await this.fetchActiveProductsAndMenus(tenant);
  }

  private async findLocale(): Promise<string> {
    try {
      const locale = this.localeIn(await this.readUserData(DataKeys.COMMON.i18n));
      if (!locale) return DEFAULT_LOCALE;
      Logger.info(`Found user locale in database: ${locale}`);
      return locale;
    } catch {
      Logger.info("Couldn't retrieve user locale, defaulting to English");
      return DEFAULT_LOCALE;
    }
  }

  private localeIn(value: string | undefined): string | undefined {
    return value ? this.shell.UTIL.b64DecodeJSON<{ locale?: string }>(value).locale : undefined;
  }

  setTranslations(locale: string): void {
    this.locale = Locale.getInstance(locale);
    nameLanguage(this.container, locale);
  }

  /** The user reads in another language from now on: the products must name their entries anew. */
  private async changeLocale(locale: string | undefined): Promise<void> {
    // Before the first drawing the start reads the language by itself.
    if (!locale || locale.toLowerCase() === Locale.langCode || !this.container.childElementCount) return;
    this.setTranslations(locale);
    for (const moduleID of this.menusTree.keys()) this.outdatedModules.add(moduleID);
    this.isCacheUsed = false;
    this.renderMenuItems(this.moduleMarkup);
    const { data } = await this.shell.DATA.getCurrentTenant(this.page, DRAWER);
    if (data.value) await this.shell.DATA.getMenuItems(this.page, DRAWER, data.value);
  }

  async fetchActiveProductsAndMenus(tenant: StoredTenant): Promise<void> {
    try {
      const products = this.shell.UTIL.b64DecodeJSON((await this.readUserData(DataKeys.COMMON.activeProducts)) ?? '');
      if (!Array.isArray(products)) throw new Error('The active products are no list.');
      this.activeProducts = products;
    } catch (error) {
      this.isCacheUsed = false;
      Logger.error('Navbar - getUserData has failed to fetch active Products.', error);
      // The company's products stand in: without a count, the first answer alone would be saved over a full menu.
      this.activeProducts = tenant.products;
      this.awaitedCount = countMenus(this.activeProducts);
      return this.initiateGetMenuItemCall(tenant).catch(() => undefined);
    }
    this.awaitedCount = countMenus(this.activeProducts);
    if (this.activeProducts.length) await this.performMenuItemOperations(tenant, this.activeProducts);
  }

  async performMenuItemOperations(tenant: StoredTenant, activeProducts: readonly string[]): Promise<void> {
    try {
      const saved = await this.readUserData(DataKeys.COMMON.menuItemsTree);
      this.isCacheUsed = Boolean(saved);
      if (saved) {
        Logger.info('Retreiving menu items from user last session');
        const { payload, isOutdated } = this.shell.UTIL.b64DecodeJSON<SavedMenus>(saved);
        const modules = Object.entries(payload).filter(([id]) => activeProducts.includes(productOfModule(id)));
        if (isOutdated) for (const [moduleID] of modules) this.outdatedModules.add(moduleID);
        for (const [moduleID, menuItems] of modules) this.processMenuItems({ moduleID, menuItems });
      }
    } catch (error) {
      this.isCacheUsed = false;
      Logger.error('Error while fetching menu items from user data', error);
      return this.initiateGetMenuItemCall(tenant).catch(() => undefined);
    }
    if (!this.isCacheUsed) Logger.info('Menu items not available in user data. Fetching menus from API');
    await this.initiateGetMenuItemCall(tenant, activeProducts).catch(() => {
      if (!this.isCacheUsed) this.awaitedCount--;
    });
  }

  /** Asks all handlers at once, as soon as those of the active products listen. Without a list, all count as such. */
  async initiateGetMenuItemCall(tenant: StoredTenant, activeProducts?: readonly string[]): Promise<void> {
    // Settings, help and the way out do not wait for the products.
    if (!this.moduleMarkup.size) this.renderMenuItems(this.moduleMarkup);
    const awaited = MENU_PRODUCTS.filter(({ product }) => activeProducts?.includes(product) ?? true);
    const products = awaited.map(({ handler }) => handler);
    const names = this.page.zuvHandlers.filter(name => products.includes(name));
    const haveStarted = await handlersStarted(this.page, names);
    await this.shell.DATA.getMenuItems(this.page, DRAWER, tenant);
    if (!haveStarted) void this.askLateHandlers(tenant, names);
  }

  /** Over a slow connection a handler may come when the others have long been asked. */
  private async askLateHandlers(tenant: StoredTenant, names: string[]): Promise<void> {
    for (let wait = 0; wait < LATE_HANDLER_WAITS; wait++) {
      if (!(await handlersStarted(this.page, names))) continue;
      await this.shell.DATA.getMenuItems(this.page, DRAWER, tenant).catch(() => undefined);
      return;
    }
  }

  /** Every answer of the shell takes a poll's time: asked together, they take it once. */
  private askAhead(keys: string[]): void {
    for (const key of keys) {
      const value = this.askForUserData(key);
      // A failure is told by whoever comes for the value.
      value.catch(() => undefined);
      this.askedAhead.set(key, value);
    }
  }

  private readUserData(key: string): Promise<string | undefined> {
    const value = this.askedAhead.get(key) ?? this.askForUserData(key);
    this.askedAhead.delete(key);
    return value;
  }

  private async askForUserData(key: string): Promise<string | undefined> {
    return (await this.shell.DATA.getUserData(this.page, DRAWER, { key })).data.value;
  }

  // Messages

  handleZUVEvent({ detail: message }: CustomEvent<EventBusMessage | null>): void {
    switch (message?.action) {
      case FireEvents.MENU_ITEMS_RESP:
        return this.takeAnswer(message);
      case FireEvents.ON_SESSION_TIMEOUT:
        // With the main product in the app, the time-out is its own affair.
        if (this.menusTree.has('vlq') && !this.menusTree.has('tov')) void this.signout(this.page, DRAWER, false);
        return;
      case FireEvents.ON_USER_INACTIVITY_TIMEOUT: {
        const { userInitiated = false } = (message.data ?? {}) as { userInitiated?: boolean };
        return void this.signout(this.page, DRAWER, userInitiated);
      }
      case FireEvents.SIGNOUT_RESPONSE:
        return this.updateRespCounter();
      case FireEvents.NAV_FWD:
        if (message.sender === FOOTER) this.deselectMenu();
        return;
      case FireEvents.GET_USER_DATA_SUB_RESPONSE: {
        const { key, value } = (message.data ?? {}) as { key?: string; value?: string };
        if (key !== DataKeys.COMMON.i18n) return;
        this.changeLocale(this.localeIn(value)).catch(error => Logger.error('Navbar - the language stays.', error));
      }
    }
  }

  private takeAnswer(message: EventBusMessage & { dataEncoded?: unknown }): void {
    // A handler answers also where the company lacks its product. Nobody waits for that.
    const answering = MENU_PRODUCTS.find(({ sender }) => sender === message.sender);
    if (!message.data && answering && this.isInactive(answering.product)) return;
    if (!message.data) {
      Logger.warn(`Navbar - the menu of ${message.sender} could not be loaded.`);
      return this.missAnswer();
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
      this.handleMenuItemOperation(module, this.isCacheUsed);
    } catch (error) {
      Logger.error(`Parsing error while retrieving menu items : ${error}`);
      this.missAnswer();
    }
  }

  private missAnswer(): void {
    this.awaitedCount--;
    this.setUserDataToDB(this.activeProducts);
  }

  /** The user is not signed in to such a product: its menu could only come from another user's session. */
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

  /** Redraws a module only when its number of items has changed. */
  compareExistingWithNewMenuData(module: MenuModule): void {
    const { moduleID, menuItems } = module;
    const drawn = this.getModuleItemTreeMap().get(moduleID) ?? [];
    if (getMenuItemMap(menuItems).size === getMenuItemMap(drawn).size) {
      return Logger.info(
        `Previous state of ${moduleID} menu item is same as the current data, so not updating the user data`,
      );
    }
    Logger.info(`Previous state of ${moduleID} menu item is different as the current data, updating the user data`);
    this.processMenuItems(module);
  }

  /** The trees that fresh answers are compared with. */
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

  /** Stores and draws one module. A module that cannot be drawn changes nothing. */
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

  /** The markup of a group with all that is in it; its items, not the groups, are added to `items`. */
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
    // An entry that goes or moves between press and release would lose the tap, or give it to its neighbour.
    if (this.isPressed) this.postponed = moduleMarkup;
    else this.draw(moduleMarkup);
    this.setUserDataToDB(this.activeProducts);
  }

  private press(): void {
    clearTimeout(this.releaseTimer);
    this.isPressed = true;
  }

  private release(): void {
    if (!this.isPressed) return;
    clearTimeout(this.releaseTimer);
    this.releaseTimer = setTimeout(() => {
      this.isPressed = false;
      if (this.postponed) this.draw(this.postponed);
      this.postponed = null;
    }, TAP_DELAY);
  }

  /** Draws the whole menu anew: what is added to a group that has been drawn would miss its place in it. */
  private draw(moduleMarkup: ReadonlyMap<string, string>): void {
    const labels: StaticLabels = {
      settings: this.locale.key('lumeno.navbar.settings'),
      help: this.locale.key('lumeno.navbar.help'),
      support: this.locale.key('lumeno.navbar.support'),
      signout: this.locale.key('lumeno.navbar.signout'),
    };
    const place = this.findPlace();
    const modules = [...moduleMarkup.values()].join('');
    this.container.innerHTML = topNavItemGroup(modules + staticMenuItems(this.page, labels));
    this.markSelected();
    this.returnTo(place);
  }

  /** Marks the entry whose page is open; an entry marks itself at every tap, whether it opens a page or not. */
  private markSelected(): void {
    for (const entry of this.container.querySelectorAll<NavItem>('.dynamicItem')) {
      entry.selected = idOf(entry) === this.selectedId;
    }
  }

  /** Where the user is in the menu: the groups he has opened, and the entry with the focus. */
  private findPlace() {
    const groupOf = (element: Element | null) => idOf(element?.closest('[data-id]') ?? null);
    const { activeElement } = document;
    return {
      open: [...this.container.querySelectorAll('zuv-nav-item[group-item][expand]')].map(groupOf),
      focused: this.container.contains(activeElement) ? groupOf(activeElement) : null,
    };
  }

  private returnTo({ open, focused }: ReturnType<Drawer['findPlace']>): void {
    for (const id of open) this.entry(id)?.setAttribute('initial-expand', '');
    const entry = this.entry(focused);
    if (!entry) return;
    // What has not been drawn cannot take the focus.
    const menu = this.container.querySelector<NavItemGroup>('.menuContainer');
    void menu?.componentOnReady?.().then(() => entry.focus());
  }

  private entry(id: string | null): HTMLElement | null {
    return id === null ? null : this.container.querySelector(`[data-id="${CSS.escape(id)}"]`);
  }

  // Saving

  setUserDataToDB(activeProducts: readonly string[]): void {
    const menuItems = this.updateMenuItemsWithControlCenter(activeProducts, [...this.itemMap.values()]);
    if (!this.haveReceivedAllProductMenus(this.awaitedCount, this.moduleMarkup)) return;
    const payload = Object.fromEntries(this.menusTree);
    Logger.info('Saving menus tree and map to user data');
    this.save('MENU_ITEMS', menuItems);
    const menus: SavedMenus = { loadedOn: Date.now(), payload };
    if (this.outdatedModules.size) menus.isOutdated = true;
    this.save(DataKeys.COMMON.menuItemsTree, menus);
  }

  private save(key: string, value: unknown): void {
    // The next drawing saves again.
    this.shell.DATA.setUserData(this.page, DRAWER, { key, value: b64EncodeAnyJSON(value) }).catch(() => undefined);
  }

  /** False while nothing is drawn, however many handlers have failed: the last session's menus are better than none. */
  haveReceivedAllProductMenus(awaitedCount: number, moduleMarkup: ReadonlyMap<string, string>): boolean {
    return moduleMarkup.size > 0 && moduleMarkup.size >= awaitedCount;
  }

  /** The workforce product's inbox gets a tab where the main product, which has an inbox of its own, is missing. */
  updateMenuItemsWithControlCenter(activeProducts: readonly string[], menuItems: MenuItem[]): MenuItem[] {
    const isWorkforceAlone = activeProducts.includes('velquist') && !activeProducts.includes('tov');
    return isWorkforceAlone ? [...menuItems, ControlCenterMenuItem] : menuItems;
  }

  // Taps

  menuItemClicked(event: Event): void {
    const entry = (event.target as Element).closest('.dynamicItem');
    if (entry) this.openEntry(entry);
    this.markSelected();
  }

  private openEntry(entry: Element): void {
    const id = idOf(entry) ?? '';
    if (id === SIGN_OUT_ID) return void this.signout(this.page, DRAWER, true);
    const { lastTap } = this;
    this.lastTap = { id, time: Date.now() };
    if (id === lastTap.id && this.lastTap.time - lastTap.time < DOUBLE_TAP_TIME) return;
    if (isTrue(entry.getAttribute('data-openInSystemBrowser'))) {
      const url = entry.getAttribute('data-url') ?? '';
      this.shell.NAV.openInSystemBrowser(this.page, DRAWER, { url }).catch(() => undefined);
      return;
    }
    const moduleID = entry.getAttribute('data-moduleid') ?? '';
    const item = moduleID === 'static' ? staticItem(entry) : this.itemToOpen(moduleID, id);
    if (!item) return;
    this.selectedId = id;
    Logger.info(`Link Clicked: ${item.id}`);
    void this.shell.NAV.forward(this.page, DRAWER, item);
  }

  private itemToOpen(moduleID: string, id: string): MenuItem | undefined {
    const item = findMenuItemById(this.menusTree.get(moduleID) ?? [], id);
    if (!item?.url || !this.shell.isAndroid(this.page) || item.url.includes('portal#/?path')) return item;
    try {
      // On a copy: the stored address must stay as the product gave it.
      return { ...item, url: decodeURIComponent(item.url) };
    } catch {
      return item;
    }
  }

  deselectMenu(): void {
    this.selectedId = null;
    void this.container.querySelector<NavItemGroup>('.menuContainer')?.deselect?.();
  }

  // Signing out

  /** Lets every handler sign its product out, then asks for the sign-in. */
  async signout(page: Window, sender: string, userInitiated: boolean): Promise<void> {
    if (this.awaitedSignOuts) return;
    this.awaitedSignOuts = page.zuvHandlers.filter(name => hasStarted(page, name)).length;
    this.signOutTimer = setTimeout(() => this.goToSignIn(), READY_TIMEOUT * INTERVAL);
    await this.shell.APP_FLOW.signout(page, sender, { userInitiated });
  }

  updateRespCounter(): void {
    if (this.awaitedSignOuts && --this.awaitedSignOuts === 0) this.goToSignIn();
  }

  private goToSignIn(): void {
    clearTimeout(this.signOutTimer);
    this.awaitedSignOuts = 0;
    void this.shell.NAV.goToAuthflow(this.page, DRAWER);
  }
}

const countMenus = (products: readonly string[]): number =>
  MENU_PRODUCTS.filter(({ product }) => products.includes(product)).length;

const idOf = (entry: Element | null): string | null => entry?.getAttribute('data-id') ?? null;

const isTrue = (value: string | null): boolean => value?.toLowerCase() === 'true';

/** The item of an entry that belongs to no product: all of it stands in the markup. */
function staticItem(entry: Element): MenuItem {
  const item = {
    id: idOf(entry),
    type: entry.getAttribute('data-type'),
    label: entry.getAttribute('data-label'),
    url: entry.getAttribute('data-url'),
  } as MenuItem;
  const showToolbar = entry.getAttribute('data-show-toolbar');
  return showToolbar === null ? item : { ...item, showToolbar: isTrue(showToolbar) };
}
