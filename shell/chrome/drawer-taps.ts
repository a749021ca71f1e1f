/*
 * Turns a click in the drawer into a sign-out, a page in the system browser or a forward
 * navigation. The clicked element is traced to its entry, whose attributes decide the way: a
 * product's item is looked up in the menu by module and id, while a fixed entry's item is rebuilt
 * from its markup. The view hears which entry is being left for before the shell is asked to
 * navigate.
 */
import { Webviews } from '@shell/common/constants';
import { SIGN_OUT_ID } from './drawer-markup';
import type { DrawerMenu } from './drawer-menu';
import type { DrawerSignOut } from './drawer-sign-out';
import { Logger } from './logger';
import type { MenuItem } from './menu-model';
import { findMenuItemById } from './menu-tree';
import { idOf, type MenuView } from './menu-view';

/** Another tap on the same entry within this time is ignored, in milliseconds: its page is already opening. */
const DOUBLE_TAP_TIME = 500;

/** Opens the page of the entry that the user taps. */
export class DrawerTaps {
  private lastTap = { id: '', time: 0 };

  constructor(
    private readonly page: Window,
    private readonly menu: DrawerMenu,
    private readonly view: MenuView,
    private readonly signOut: DrawerSignOut,
  ) {}

  private get shell() {
    return this.page.LumenoCommon;
  }

  menuItemClicked(event: Event): void {
    const entry = (event.target as Element).closest('.dynamicItem');
    if (entry) this.openEntry(entry);
    this.view.markSelected();
  }

  private openEntry(entry: Element): void {
    const id = idOf(entry) ?? '';
    // Sign-out skips the double-tap check, because DrawerSignOut ignores a second call while one
    // is pending.
    if (id === SIGN_OUT_ID) {
      this.view.leavesFor(id, true);
      return void this.signOut.signout(this.page, Webviews.NAVBAR, true);
    }
    const { lastTap } = this;
    this.lastTap = { id, time: Date.now() };
    // An ignored tap has renewed the time as well: of taps at 0, 400 and 800 ms, only the first
    // opens the page.
    if (id === lastTap.id && this.lastTap.time - lastTap.time < DOUBLE_TAP_TIME) return;
    if (isTrue(entry.getAttribute('data-openInSystemBrowser'))) {
      const url = entry.getAttribute('data-url') ?? '';
      this.shell.NAV.openInSystemBrowser(this.page, Webviews.NAVBAR, { url }).catch(() => undefined);
      return;
    }
    const moduleID = entry.getAttribute('data-moduleid') ?? '';
    const item = moduleID === 'static' ? staticItem(entry) : this.itemToOpen(moduleID, id);
    if (!item) return;
    this.view.leavesFor(id, moduleID === 'static' || !!item.spa);
    this.view.scrollToTop();
    Logger.info(`Link Clicked: ${item.id}`);
    void this.shell.NAV.forward(this.page, Webviews.NAVBAR, item);
  }

  private itemToOpen(moduleID: string, id: string): MenuItem | undefined {
    const item = findMenuItemById(this.menu.getModuleItemTreeMap().get(moduleID) ?? [], id);
    if (!item?.url || !this.shell.isAndroid(this.page) || item.url.includes('portal#/?path')) return item;
    try {
      // Decode a copy: the address is saved as the product has sent it.
      return { ...item, url: decodeURIComponent(item.url) };
    } catch {
      // A stray percent sign, as in "100%", makes decodeURIComponent throw. The address is then
      // opened as it came.
      return item;
    }
  }
}

const isTrue = (value: string | null): boolean => value?.toLowerCase() === 'true';

/** The item of a fixed entry, which belongs to no product: its markup holds everything. */
function staticItem(entry: Element): MenuItem {
  const item = {
    id: idOf(entry),
    type: entry.getAttribute('data-type'),
    label: entry.getAttribute('data-label'),
    url: entry.getAttribute('data-url'),
  } as MenuItem;
  const showToolbar = entry.getAttribute('data-show-toolbar');
  // Without the attribute, the property is left out instead of being set to false.
  return showToolbar === null ? item : { ...item, showToolbar: isTrue(showToolbar) };
}
