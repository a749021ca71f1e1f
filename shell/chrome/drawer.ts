/*
 * Builds the parts of the drawer around one shared view, menu and sign-out, and connects them to
 * the page and the shell. Clicks go straight to the taps, while messages from the shell pass
 * through one switch that hands them to the menu, its loader, the view or the sign-out. A pending
 * sign-out also keeps finished navigations from moving the mark. The start adds listeners that
 * nothing here removes, so a second call would handle every click and message twice.
 */
import { DataKeys, FireEvents, Webviews } from '@shell/common/constants';
import type { EventBusMessage } from '@shell/common/types';
import { DrawerMenu } from './drawer-menu';
import { DrawerSignOut } from './drawer-sign-out';
import { DrawerTaps } from './drawer-taps';
import { initHandlers } from './handler-loader';
import { Logger } from './logger';
import { MenuLoader, localeIn } from './menu-loader';
import type { MenuItem } from './menu-model';
import { MenuView } from './menu-view';

/** The navigation drawer: hands taps and the shell's messages to its parts. */
export class Drawer {
  private readonly view: MenuView;
  private readonly menu: DrawerMenu;
  private readonly menuLoader: MenuLoader;
  private readonly signOut: DrawerSignOut;
  private readonly taps: DrawerTaps;

  constructor(
    private readonly page: Window,
    private readonly container: HTMLElement,
  ) {
    this.view = new MenuView(container);
    // The menu and its loader need each other. The callback reads menuLoader only when it is
    // called, so the loader can be created on the next line.
    this.menu = new DrawerMenu(page, this.view, () => this.menuLoader.retryLater());
    this.menuLoader = new MenuLoader(page, this.menu, this.view);
    this.signOut = new DrawerSignOut(page);
    this.taps = new DrawerTaps(page, this.menu, this.view, this.signOut);
  }

  /** Call it once the shell is ready. */
  start(closeButton: HTMLElement): Promise<void> {
    const { UTIL, UI, DATA } = this.page.LumenoCommon;
    // Listening comes before the handlers and subscriptions are started, so that no early answer
    // is missed.
    UTIL.listenToZUVEvent(event => this.handleZUVEvent(event));
    this.container.addEventListener('click', event => this.taps.menuItemClicked(event));
    this.container.addEventListener('pointerdown', () => this.view.press());
    // The finger may be lifted outside the drawer. Listening on the container alone would miss
    // that and leave the view pressed, with new menus held back.
    for (const end of ['pointerup', 'pointercancel']) this.page.addEventListener(end, () => this.view.release());
    this.page.addEventListener('online', () => this.menuLoader.retryNow());
    closeButton.addEventListener('click', () => void UI.toggleNav(this.page, Webviews.NAVBAR));
    initHandlers(this.page);
    // The values arrive later as messages and are handled in the last case of the switch below.
    for (const key of [DataKeys.COMMON.i18n, DataKeys.COMMON.activeProducts])
      void DATA.getUserDataSubscription(this.page, Webviews.NAVBAR, { key });
    return this.menuLoader.getCurrentTenantAndMenus();
  }

  handleZUVEvent({ detail: message }: CustomEvent<EventBusMessage | null>): void {
    // The session timeout goes by the modules in this map, not by the active products: one without
    // a menu counts as absent.
    const menus = this.menu.getModuleItemTreeMap();
    switch (message?.action) {
      case FireEvents.ON_RESUME:
        return this.menuLoader.retryNow();
      case FireEvents.MENU_ITEMS_RESP:
        return this.menu.takeAnswer(message);
      case FireEvents.ON_SESSION_TIMEOUT:
        // The main product's handler ends the session by itself.
        if (menus.has('vlq') && !menus.has('tov')) void this.signOut.signout(this.page, Webviews.NAVBAR, false);
        return;
      case FireEvents.ON_USER_INACTIVITY_TIMEOUT: {
        const { userInitiated = false } = (message.data ?? {}) as { userInitiated?: boolean };
        return void this.signOut.signout(this.page, Webviews.NAVBAR, userInitiated);
      }
      case FireEvents.SIGNOUT_RESPONSE:
        return this.signOut.updateRespCounter();
      case FireEvents.NAV_FWD:
        // Taps in the drawer have already told the view themselves, so only the footer's
        // navigations matter here.
        if (message.sender === Webviews.FOOTER) {
          this.view.leavesFor(null, !!(message.data as Partial<MenuItem> | undefined)?.spa);
          this.view.deselectMenu();
        }
        return;
      case FireEvents.UNSAVED_DATA_RESPONSE:
        // Having unsaved data doesn't mean that the user stays, only that he is asked. The view
        // takes back its early mark until a page is reported.
        if ((message.data as { unsavedData?: boolean } | undefined)?.unsavedData) this.view.mayStay();
        return;
      case FireEvents.NAV_COMPLETE: {
        const { menu } = (message.data ?? {}) as { menu?: { id: string; url?: string } };
        // Only pages have an address. Panels that slide over a page are reported, too. During a sign-out, the product app
        // opens its login page, but "Sign out" stays marked.
        if (menu?.url && !this.signOut.isPending) this.view.select(menu.id);
        return;
      }
      case FireEvents.GET_USER_DATA_SUB_RESPONSE: {
        const { key, value } = (message.data ?? {}) as { key?: string; value?: string };
        if (key === DataKeys.COMMON.activeProducts) return void this.menuLoader.changeProducts(value);
        if (key !== DataKeys.COMMON.i18n) return;
        this.menuLoader
          .changeLocale(localeIn(value))
          .catch(error => Logger.error('Navbar - the language stays.', error));
      }
    }
  }
}
