import { topNavItemGroup } from './drawer-markup';
import { pageOf } from './menu-model';

/** Longest delay between the end of a touch and its click, in milliseconds. */
const CLICK_DELAY = 100;

/** What the drawer uses of the navigation elements. */
interface NavItemGroup extends HTMLElement {
  deselect?(): Promise<void>;
  componentOnReady?(): Promise<unknown>;
}
interface NavItem extends HTMLElement {
  selected?: boolean;
}

/** The menu on the screen. A redraw waits for the user's finger, and keeps open groups, selection and focus. */
export class MenuView {
  /** The id of the open page or of its entry. */
  selectedId: string | null = null;
  /** What `selectedId` becomes again if the user may stay on the open page. */
  private idOfOpenPage: string | null = null;
  private isPressed = false;
  /** The menu that came while a finger was on the old one. */
  private postponed: string | null = null;
  private releaseTimer?: ReturnType<typeof setTimeout>;

  constructor(readonly container: HTMLElement) {}

  get isEmpty(): boolean {
    return !this.container.childElementCount;
  }

  /** Names the drawer and its close button, for screen readers and as the button's tooltip. */
  nameDrawer(title: string, close: string): void {
    const drawer = this.container.closest('nav');
    drawer?.setAttribute('aria-label', title);
    const button = drawer?.querySelector('[data="toggleNav"]');
    button?.setAttribute('aria-label', close);
    for (const name of ['alt', 'tooltip']) button?.querySelector('zuv-icon')?.setAttribute(name, close);
  }

  draw(menu: string): void {
    // An entry that is removed or moved between press and release would lose the tap, or give it to its neighbour.
    if (this.isPressed) this.postponed = menu;
    else this.replace(menu);
  }

  press(): void {
    clearTimeout(this.releaseTimer);
    this.isPressed = true;
  }

  release(): void {
    if (!this.isPressed) return;
    clearTimeout(this.releaseTimer);
    this.releaseTimer = setTimeout(() => {
      this.isPressed = false;
      if (this.postponed !== null) this.replace(this.postponed);
      this.postponed = null;
    }, CLICK_DELAY);
  }

  /** Redraws the whole menu: what is added to a group that has been drawn would end up in the wrong place. */
  private replace(menu: string): void {
    const place = this.findPlace();
    this.container.innerHTML = topNavItemGroup(menu);
    this.markSelected();
    this.returnTo(place);
  }

  /** Marks the entry whose page is open. Needed after taps, too: an entry marks itself, even if it opens no page. */
  markSelected(): void {
    for (const entry of this.container.querySelectorAll<NavItem>('.dynamicItem')) {
      entry.selected = this.selectedId !== null && pageOf(idOf(entry)) === pageOf(this.selectedId);
    }
  }

  /** Marks the entry of the open page. */
  select(id: string | null): void {
    this.selectedId = this.idOfOpenPage = id;
    this.markSelected();
  }

  /**
   * Call this when the user has asked for another page, before it opens. If they may stay instead, and the other page
   * doesn't report that it has opened, no entry is marked.
   */
  leavesFor(id: string | null, willReport: boolean): void {
    this.idOfOpenPage = willReport ? this.selectedId : null;
    this.selectedId = id;
  }

  /** The open page has unsaved data, so the shell asks the user whether to leave it, but tells nobody their answer. */
  mayStay(): void {
    this.select(this.idOfOpenPage);
  }

  /** Where the user is in the menu: which groups they have opened, and which entry has the focus. */
  private findPlace() {
    const groupOf = (element: Element | null) => idOf(element?.closest('[data-id]') ?? null);
    const { activeElement } = document;
    return {
      open: [...this.container.querySelectorAll('zuv-nav-item[group-item][expand]')].map(groupOf),
      focused: this.container.contains(activeElement) ? groupOf(activeElement) : null,
    };
  }

  private returnTo({ open, focused }: ReturnType<MenuView['findPlace']>): void {
    for (const id of open) this.entry(id)?.setAttribute('initial-expand', '');
    const entry = this.entry(focused);
    if (!entry) return;
    // An entry can't take the focus before it is drawn.
    const menu = this.container.querySelector<NavItemGroup>('.menuContainer');
    void menu?.componentOnReady?.().then(() => entry.focus());
  }

  private entry(id: string | null): HTMLElement | null {
    return id === null ? null : this.container.querySelector(`[data-id="${CSS.escape(id)}"]`);
  }

  /** The menu closes when a page opens. The next time, users look for their entry from the beginning. */
  scrollToTop(): void {
    this.container.closest('nav')?.scrollTo({ top: 0 });
  }

  deselectMenu(): void {
    void this.container.querySelector<NavItemGroup>('.menuContainer')?.deselect?.();
  }
}

export const idOf = (entry: Element | null): string | null => entry?.getAttribute('data-id') ?? null;
