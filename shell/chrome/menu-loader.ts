import { DataKeys, Webviews } from '@shell/common/constants';
import type { StoredTenant } from '@shell/common/types';
import { b64DecodeJSON } from '@shell/common/utilities';
import type { DrawerMenu, SavedMenus } from './drawer-menu';
import { handlersStarted } from './handler-loader';
import { DEFAULT_LOCALE, Locale } from './locale';
import { Logger } from './logger';
import { MENU_PRODUCTS } from './menu-model';
import type { MenuView } from './menu-view';

/** How often the drawer goes on waiting for a handler that hasn't started in time: five minutes in all. */
const LATE_HANDLER_WAITS = 20;

/** After a failure, the handlers are asked again after these times, in milliseconds, and when the phone is back online. */
const RETRY_DELAYS = [5000, 15_000, 60_000, 300_000];

/**
 * Loads the menus: first those saved in the last session, then it asks the products' handlers for new ones. If a handler
 * can't load its menu, because a server is down, it asks again after a while.
 */
export class MenuLoader {
  /** User data that was requested ahead and hasn't been read yet, by key. */
  private readonly askedAhead = new Map<string, Promise<string | undefined>>();
  private retries = 0;
  private retryTimer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly page: Window,
    private readonly menu: DrawerMenu,
    private readonly view: MenuView,
  ) {}

  private get shell() {
    return this.page.LumenoCommon;
  }

  /** Reads the company, the language and the active products from the shell, then shows the menus. */
  async getCurrentTenantAndMenus(): Promise<void> {
    let tenant: StoredTenant;
    try {
      const answer = this.shell.DATA.getCurrentTenant(this.page, Webviews.NAVBAR);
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
    this.menu.setTranslations(locale);
    await this.fetchActiveProductsAndMenus(tenant);
  }

  private async findLocale(): Promise<string> {
    try {
      const locale = localeIn(await this.readUserData(DataKeys.COMMON.i18n));
      if (!locale) return DEFAULT_LOCALE;
      Logger.info(`Found user locale in database: ${locale}`);
      return locale;
    } catch {
      Logger.info("Couldn't retrieve user locale, defaulting to English");
      return DEFAULT_LOCALE;
    }
  }

  /** The user has chosen another language: asks the handlers for their menus in it. */
  async changeLocale(locale: string | undefined): Promise<void> {
    // Until something is drawn, `findLocale` reads the language.
    if (!locale || locale.toLowerCase() === Locale.langCode || this.view.isEmpty) return;
    this.menu.changeLocale(locale);
    await this.askAgain();
  }

  /** A product has signed the user in late: asks for its menu, too. */
  async changeProducts(value: string | undefined): Promise<void> {
    const products: unknown = value ? b64DecodeJSON(value) : null;
    const { activeProducts } = this.menu;
    // Until something is drawn, `fetchActiveProductsAndMenus` reads the products.
    if (!Array.isArray(products) || this.view.isEmpty || products.every(name => activeProducts.includes(name))) return;
    this.menu.activeProducts = products;
    this.menu.awaitedCount = countMenus(products);
    await this.askAgain().catch(error => Logger.warn('Navbar - could not ask for a late menu.', error));
  }

  /** A handler couldn't load its menu, perhaps because a server failed for a moment. */
  retryLater(): void {
    const delay = RETRY_DELAYS[this.retries];
    if (this.retryTimer || delay === undefined) return;
    this.retryTimer = setTimeout(() => {
      this.retryTimer = undefined;
      this.retries++;
      this.retryNow();
    }, delay);
  }

  /** Asks again for menus that couldn't be loaded, if there are any. */
  retryNow(): void {
    if (!this.menu.hasFailures) return;
    this.askAgain().catch(error => Logger.warn('Navbar - could not ask for the menus again.', error));
  }

  private async askAgain(): Promise<void> {
    const { data } = await this.shell.DATA.getCurrentTenant(this.page, Webviews.NAVBAR);
    if (data.value) await this.shell.DATA.getMenuItems(this.page, Webviews.NAVBAR, data.value);
  }

  async fetchActiveProductsAndMenus(tenant: StoredTenant): Promise<void> {
    try {
      const products = this.shell.UTIL.b64DecodeJSON((await this.readUserData(DataKeys.COMMON.activeProducts)) ?? '');
      if (!Array.isArray(products)) throw new Error('The active products are not a list.');
      this.menu.activeProducts = products;
    } catch (error) {
      this.menu.isCacheUsed = false;
      Logger.error('Navbar - getUserData has failed to fetch active Products.', error);
      // Use the company's products instead: without a count, the first answer alone would replace the saved menus.
      this.menu.activeProducts = tenant.products;
      this.menu.awaitedCount = countMenus(this.menu.activeProducts);
      return this.initiateGetMenuItemCall(tenant).catch(() => undefined);
    }
    this.menu.awaitedCount = countMenus(this.menu.activeProducts);
    if (this.menu.activeProducts.length) await this.performMenuItemOperations(tenant, this.menu.activeProducts);
  }

  /** Draws the saved menus, then asks the handlers for new ones. */
  async performMenuItemOperations(tenant: StoredTenant, activeProducts: readonly string[]): Promise<void> {
    try {
      const saved = await this.readUserData(DataKeys.COMMON.menuItemsTree);
      this.menu.isCacheUsed = Boolean(saved);
      if (saved) {
        Logger.info('Retreiving menu items from user last session');
        this.menu.drawSaved(this.shell.UTIL.b64DecodeJSON<SavedMenus>(saved));
      }
    } catch (error) {
      this.menu.isCacheUsed = false;
      Logger.error('Error while fetching menu items from user data', error);
      return this.initiateGetMenuItemCall(tenant).catch(() => undefined);
    }
    if (!this.menu.isCacheUsed) Logger.info('Menu items not available in user data. Fetching menus from API');
    await this.initiateGetMenuItemCall(tenant, activeProducts).catch(() => {
      if (!this.menu.isCacheUsed) this.menu.awaitedCount--;
    });
  }

  /** Asks all handlers at once, as soon as those of the active products are listening: without a list, all of them. */
  async initiateGetMenuItemCall(tenant: StoredTenant, activeProducts?: readonly string[]): Promise<void> {
    this.menu.drawFixedEntries();
    const awaited = MENU_PRODUCTS.filter(({ product }) => activeProducts?.includes(product) ?? true);
    const products = awaited.map(({ handler }) => handler);
    const names = this.page.zuvHandlers.filter(name => products.includes(name));
    const haveStarted = await handlersStarted(this.page, names);
    await this.shell.DATA.getMenuItems(this.page, Webviews.NAVBAR, tenant);
    if (!haveStarted) void this.askLateHandlers(names);
  }

  /**
   * Over a slow connection, a handler may start long after the others have been asked. By then, a user of another company
   * may be signing in.
   */
  private async askLateHandlers(names: string[]): Promise<void> {
    for (let wait = 0; wait < LATE_HANDLER_WAITS; wait++) {
      if (!(await handlersStarted(this.page, names))) continue;
      await this.askAgain().catch(() => undefined);
      return;
    }
  }

  /** Requests these values together: the shell needs a polling interval for each answer. */
  private askAhead(keys: string[]): void {
    for (const key of keys) {
      const value = this.askForUserData(key);
      // The caller of `readUserData` handles the error.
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
    return (await this.shell.DATA.getUserData(this.page, Webviews.NAVBAR, { key })).data.value;
  }
}

/** The locale in the stored record of the user's language. */
export const localeIn = (value: string | undefined): string | undefined =>
  value ? b64DecodeJSON<{ locale?: string }>(value).locale : undefined;

const countMenus = (products: readonly string[]): number =>
  MENU_PRODUCTS.filter(({ product }) => products.includes(product)).length;
