import { queryInRoot } from '../../utils';
import type { MenuOption } from './menu-option';

interface Menu extends HTMLElement {
  present(event?: unknown, anchor?: undefined, isSubMenu?: boolean, level?: number): Promise<HTMLElement | undefined>;
  dismiss(): Promise<unknown>;
}

/** The menu that is open beside an entry of a list; there is at most one. */
export class SubMenu {
  private option?: MenuOption;
  private menu?: Menu;

  /** @param choose told what the user chose in the menu: it closes the list as well */
  constructor(
    private readonly getList: () => HTMLElement,
    private readonly choose: (detail: unknown) => void,
  ) {}

  async open(option: MenuOption, row: HTMLElement, event: Event, level: number): Promise<void> {
    if (this.option === option) return;
    this.close();
    const menu = option.opens && this.find(option.opens, option.ref);
    if (!menu) return;
    this.option = option;
    this.menu = menu;
    const { type, keyCode } = event as KeyboardEvent;
    const popover = await menu.present({ type, keyCode, target: row }, undefined, true, level);
    if (!popover) return;
    // Closed again before it was shown.
    if (this.menu !== menu) return void menu.dismiss();
    popover.addEventListener('zuvPopoverWillDismiss', closing => {
      if (closing.target !== popover || this.menu !== menu) return;
      this.reset();
      const { data } = (closing as CustomEvent<{ data?: unknown }>).detail;
      if (data) this.choose(data);
    });
  }

  close(): void {
    const { menu } = this;
    this.reset();
    void menu?.dismiss();
  }

  reset(): void {
    this.option = undefined;
    this.menu = undefined;
  }

  /** Looks in the page of the entry: the list itself has been moved to the end of the body. */
  private find(id: string, entry?: HTMLElement): Menu | null {
    const root = (entry ?? this.getList()).getRootNode() as Document | ShadowRoot;
    return queryInRoot<Menu>(root, `#${CSS.escape(id)}`);
  }
}
