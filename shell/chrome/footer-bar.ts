import { DataKeys, FireEvents } from '@shell/common/constants';
import type { LumenoTenantAttributes } from '@shell/common/lumeno-tenant';
import { INBOX_CHANGED_KEY, LumenoStorageKey } from '@shell/common/storage-keys';
import { tenantServiceUrl } from '@shell/common/tms-tenant';
import type { EventBusMessage } from '@shell/common/types';
import { b64DecodeText } from '@shell/common/utilities';
import {
  dynamicFooterTabWithBadge,
  dynamicFooterTabWithoutBadge,
  FooterTabProperties,
  ProductSpecificUrls,
} from './footer-tabs';
import { DEFAULT_LOCALE, Locale, nameLanguage } from './locale';
import { Logger } from './logger';
import { ControlCenterMenuItem, type MenuItem, MenuItemLocation, MenuType, pageOf } from './menu-model';

/** The footer's name on the bus, by which the drawer recognises its messages. */
export const FOOTER = 'footer';
const TOKEN_KEYS = [LumenoStorageKey.TOV_AUTH_TOKENS, LumenoStorageKey.COMMON_ZUV_AUTHN_TOKENS] as const;
const HOME = 'zuv.footer.home';
const INBOX = 'zuv.footer.inbox';

/** Labels for tabs whose items have none, by automation id. */
const LABEL_KEYS: Record<string, string> = {
  [HOME]: 'lumeno.footer.home',
  [INBOX]: 'lumeno.footer.inbox',
  'zuv.footer.chat': 'lumeno.footer.chat',
  'zuv.footer.feed': 'lumeno.footer.feed',
  'zuv.footer.search': 'lumeno.footer.search',
  'zuv.footer.menu': 'lumeno.footer.menu',
};

const nameOf = (item: MenuItem): string => (item.automationid ?? '').toLowerCase();
const isInbox = (item: MenuItem): boolean => nameOf(item) === INBOX;

/** The tabs at the bottom of the app: the products' menu items with the location `BottomToolbar`. */
export class FooterBar {
  private tabs: MenuItem[] = [];
  /** The menu items that the drawer saved last. */
  private menuItems = '';
  /** The id of the open page; null if it isn't known, and undefined until a page has been opened. */
  private activeId?: string | null;
  /** What `activeId` becomes again if the user may stay on the open page. */
  private idOfOpenPage?: string | null;
  private inboxCount = 0;
  private isCounting = false;
  /** The count on its way may be old by now, so the next one follows it. */
  private mustCountAgain = false;
  private locale = Locale.getInstance(DEFAULT_LOCALE);
  private company: LumenoTenantAttributes = {};

  constructor(
    private readonly page: Window,
    private readonly row: HTMLElement,
  ) {}

  private get shell() {
    return this.page.LumenoCommon;
  }

  /** The address of the main product's gateway, without a slash at its end. */
  private get gateway(): string | undefined {
    const url = tenantServiceUrl(this.company.tov?.tmsTenant, ProductSpecificUrls.tovGatewayExternalServiceName);
    return url?.replace(/\/$/, '');
  }

  /** Call it once the shell is ready. */
  async start(): Promise<void> {
    this.row.addEventListener('click', event => this.openTab(event));
    this.row.addEventListener('keydown', event => {
      if (event.key !== 'Enter' && event.key !== ' ') return;
      event.preventDefault(); // The space key would scroll the page.
      this.openTab(event);
    });
    const company = this.readCompany().catch(error => Logger.error('Footer - getCurrentTenant has failed.', error));
    await Promise.all([company, this.readLocale()]);
    this.shell.UTIL.listenToZUVEvent(event => this.handleZUVEvent(event));
    // The menu comes last: until there are tabs, nothing is counted.
    for (const key of [DataKeys.COMMON.i18n, INBOX_CHANGED_KEY, ...TOKEN_KEYS, 'MENU_ITEMS'])
      await this.shell.DATA.getUserDataSubscription(this.page, FOOTER, { key });
  }

  /** Marks the open page's tab in the company's colour. The page's elements must have loaded. */
  async showCompanyColor(): Promise<void> {
    await this.readCompany();
    if (!this.gateway) return;
    const url = `${this.gateway}/${ProductSpecificUrls.tovBrandingApi}`;
    const { data } = await this.shell.DATA.httpRequest(this.page, FOOTER, { url, method: 'GET' });
    if (data.responseCode !== 200) return;
    const { colors } = JSON.parse(data.body) as { colors?: { header: string; onHeader: string } | null };
    const theme = colors && { brand: { background: colors.header, contrast: colors.onHeader } };
    Object.assign(this.row.closest('zuv-tembra-shell')!, { theme });
  }

  handleZUVEvent({ detail: message }: CustomEvent<EventBusMessage | null>): void {
    const data = (message?.data ?? {}) as Partial<MenuItem> & {
      key?: string;
      value?: string;
      menu?: MenuItem;
      unsavedData?: boolean;
    };
    switch (message?.action) {
      case FireEvents.GET_USER_DATA_SUB_RESPONSE:
        if (data.key === 'MENU_ITEMS' && data.value) this.takeMenuItems((this.menuItems = data.value));
        if (data.key === DataKeys.COMMON.i18n && data.value) this.changeLocale(data.value);
        // With the expired token of a phone that was asleep, the last count was refused.
        if ([INBOX_CHANGED_KEY, ...TOKEN_KEYS].some(key => key === data.key)) void this.countInbox();
        return;
      case FireEvents.NAV_FWD:
        // A tab's page can also be opened from elsewhere, such as the drawer. Then its tab is marked, too.
        if (message.sender !== FOOTER) this.leaveFor(data);
        return void this.countInbox();
      case FireEvents.UNSAVED_DATA_RESPONSE:
        // The shell asks the user whether to leave the page, but tells nobody their answer.
        if (data.unsavedData) this.markActive(this.idOfOpenPage);
        return;
      case FireEvents.NAV_COMPLETE:
        // Only pages have an address. Panels that slide over a page are reported, too.
        if (data.menu?.url) this.markActive((this.idOfOpenPage = data.menu.id));
        return void this.countInbox();
      case FireEvents.ON_RESUME:
        return void this.countInbox();
    }
  }

  /** The other labels come from the products: the drawer asks them for new menus. */
  private changeLocale(value: string): void {
    const { locale } = this.shell.UTIL.b64DecodeJSON<{ locale?: string }>(value);
    if (!locale || locale.toLowerCase() === Locale.langCode) return;
    this.setLocale(locale);
    if (this.menuItems) this.takeMenuItems(this.menuItems);
  }

  private takeMenuItems(value: string): void {
    try {
      const items = this.shell.UTIL.b64DecodeJSON<MenuItem[]>(value);
      const tabs = items
        .filter(({ location }) => location === MenuItemLocation.BottomToolbar)
        .flatMap(item => (item.id === ControlCenterMenuItem.id ? this.workforceTabs(item) : [item]))
        .map(item => ({ ...item, label: item.label || this.locale.label(LABEL_KEYS[nameOf(item)] ?? '') }));
      // The drawer saves its menus after every redraw, mostly unchanged.
      if (JSON.stringify(tabs) === JSON.stringify(this.tabs)) return;
      this.tabs = tabs;
    } catch (error) {
      return Logger.error('Footer - the menu items cannot be read.', error);
    }
    this.drawTabs();
    void this.countInbox();
  }

  /** The workforce product's tabs. Its menu has neither their labels nor their addresses. */
  private workforceTabs(controlCenter: MenuItem): MenuItem[] {
    const address = this.company.velquist?.vanityUrl?.replace(/\/$/, '');
    if (!address) return [];
    const home: MenuItem = {
      id: 'vlq.home',
      automationid: 'zuv.footer.Home',
      type: MenuType.CORDOVA,
      label: '',
      icon: 'home',
      url: address + ProductSpecificUrls.velquistHomeUrl,
      location: MenuItemLocation.BottomToolbar,
      clearPageStack: true,
    };
    return [home, { ...controlCenter, url: address + ProductSpecificUrls.velquistControlCenterUrl }];
  }

  private drawTabs(): void {
    const markup = this.tabs.map(item => {
      const moduleID = item.id.split('.')[0]!;
      const automationId = item.automationid || item.id;
      return isInbox(item) && this.inboxCount
        ? dynamicFooterTabWithBadge(item, moduleID, automationId, this.inboxCount)
        : dynamicFooterTabWithoutBadge(item, moduleID, automationId);
    });
    const focused = this.row.contains(document.activeElement) ? document.activeElement : null;
    // Keep the toolbar's own element.
    for (const tab of this.row.querySelectorAll(FooterTabProperties.tabClass)) tab.remove();
    this.row.insertAdjacentHTML('beforeend', markup.join(''));
    this.nameInbox();
    this.tabOf(focused?.getAttribute(FooterTabProperties.data_id))?.focus();
    // The app starts on its home page.
    const isStart = this.activeId === undefined;
    this.markActive(isStart ? this.tabs.find(item => nameOf(item) === HOME)?.id : this.activeId);
  }

  private openTab(event: Event): void {
    const tab = (event.target as Element).closest(FooterTabProperties.tabClass);
    const item = this.tabs.find(({ id }) => id === tab?.getAttribute(FooterTabProperties.data_id));
    if (!item) return;
    this.leaveFor(item);
    void this.shell.NAV.forward(this.page, FOOTER, item);
  }

  /**
   * Marks the tab of a page before it opens. Only those of single-page apps report that they have opened. If the user may
   * stay instead of opening another one, no tab is marked.
   */
  private leaveFor({ id = null, spa }: { id?: string | null; spa?: string }): void {
    this.idOfOpenPage = spa ? this.activeId : null;
    this.markActive(id);
  }

  private markActive(id: string | null | undefined): void {
    this.activeId = id;
    for (const tab of this.row.querySelectorAll(FooterTabProperties.tabClass)) {
      const isActive = pageOf(tab.getAttribute(FooterTabProperties.data_id)) === pageOf(id);
      tab.classList.toggle(FooterTabProperties.activeClass, isActive);
      if (isActive) tab.setAttribute('aria-current', 'page');
      else tab.removeAttribute('aria-current');
    }
  }

  // Inbox

  /**
   * Asks the main product how many to-do items are open, for the tab's badge: after each opened page and each decision,
   * when the app resumes, and with each new token. A failure leaves the badge as it is. In a plain browser, the product
   * app has tabs of its own, which show `InboxBadgeText`.
   */
  private async countInbox(): Promise<void> {
    if (!this.tabs.some(isInbox)) return;
    if (this.isCounting) {
      this.mustCountAgain = true;
      return;
    }
    this.isCounting = true;
    this.mustCountAgain = false;
    try {
      // This page stays open behind the sign-in, where a user of another company may be signing in. Its token must not
      // go to the last company, so read both at the same time.
      const [, ...stored] = await Promise.all([
        this.readCompany(),
        ...TOKEN_KEYS.map(key => this.readUserData<{ accessToken?: { value?: string } | null }>(key)),
      ]);
      const token = stored[this.company.tov?.tmsTenant?.authN ? 1 : 0]?.accessToken?.value;
      if (!this.gateway || !token) return;
      const { data } = await this.shell.DATA.httpRequest(this.page, FOOTER, {
        url: `${this.gateway}/${ProductSpecificUrls.tovInboxCountApi}`,
        method: 'GET',
        configData: { headers: [{ name: 'Authorization', value: `Bearer ${token}` }] },
      });
      const count: unknown = data.responseCode === 200 ? JSON.parse(data.body) : null;
      if (typeof count === 'number') this.showInboxCount(count);
    } catch {
      Logger.warn('Footer - the number of inbox items is not known.');
    } finally {
      this.isCounting = false;
      if (this.mustCountAgain) void this.countInbox();
    }
  }

  private showInboxCount(count: number): void {
    const hadBadge = this.inboxCount > 0;
    this.inboxCount = count;
    const icon = this.tabOf(this.tabs.find(isInbox)?.id)?.querySelector(`.${FooterTabProperties.tabIconClass}`);
    if (hadBadge && count > 0) icon?.setAttribute(FooterTabProperties.badgeValue, String(count));
    else if (hadBadge || count > 0) return this.drawTabs();
    this.nameInbox();
  }

  /** Screen readers read the tab's name, but not the number on its icon. */
  private nameInbox(): void {
    const inbox = this.tabs.find(isInbox);
    const name = this.inboxCount ? `${inbox?.label}, ${this.inboxCount}` : inbox?.label;
    this.tabOf(inbox?.id)?.setAttribute('aria-label', name ?? '');
  }

  private tabOf(id: string | null | undefined): HTMLElement | undefined {
    const tabs = this.row.querySelectorAll<HTMLElement>(FooterTabProperties.tabClass);
    return [...tabs].find(tab => tab.getAttribute(FooterTabProperties.data_id) === id);
  }

  // What the shell knows

  private async readCompany(): Promise<void> {
    const { data } = await this.shell.DATA.getCurrentTenant(this.page, FOOTER);
    this.company = JSON.parse(b64DecodeText(data.value?.attributes ?? '')) as LumenoTenantAttributes;
  }

  private async readLocale(): Promise<void> {
    const i18n = await this.readUserData<{ locale?: string }>(DataKeys.COMMON.i18n).catch(() => null);
    if (i18n?.locale) this.setLocale(i18n.locale);
  }

  private setLocale(locale: string): void {
    this.locale = Locale.getInstance(locale);
    nameLanguage(this.row, locale);
  }

  private async readUserData<Value>(key: string): Promise<Value | null> {
    const { data } = await this.shell.DATA.getUserData(this.page, FOOTER, { key });
    return data.value ? this.shell.UTIL.b64DecodeJSON<Value>(data.value) : null;
  }
}
