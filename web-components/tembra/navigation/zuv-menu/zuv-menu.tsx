import { Component, Element, Event, type EventEmitter, Host, Listen, Method, Prop, Watch, h } from '@stencil/core';
import { ListOpener } from '../../choices/list-opener';
import type { MenuOption } from '../../choices/zuv-menu-container/menu-option';
import { BACKDROP, type DismissDetail, listEnterAnimation, popoverController } from '../../overlays/manager';
import { isElementNode, trackComponentUsage, getNoOptionsText } from '../../utils';
import { readEntries } from './entries';
import { subMenuEnterAnimation } from './sub-menu-animation';

/**
 * A menu that opens beside the element that the user pressed. Its entries are the `zuv-menu-item` inside it, or `items`;
 * an element in the slot "custom-content" is shown instead of a list.
 */
@Component({ tag: 'zuv-menu', styleUrl: 'zuv-menu.scss', scoped: true })
export class ZuvMenu {
  @Element() private host!: HTMLElement;

  /** Shown instead of the entries inside the menu. */
  @Prop() items?: MenuOption[];
  /** A search field above the list. */
  @Prop() filterable = false;
  /** Marks the chosen entry. */
  @Prop() selectable = false;
  /** Several entries can be chosen, with check boxes. */
  @Prop() multiple = false;
  /** Draws the rows of a long list only as the user scrolls to them. */
  @Prop() infiniteScroll = false;
  /** The owner adds entries on "zuvScroll". */
  @Prop() customInfiniteScroll = false;
  /** As wide as the element it opens at. */
  @Prop() matchWidth = false;
  /** Shown if there are no entries. */
  @Prop() emptyLabel?: string;
  /** "small", "large" or "none". */
  @Prop() fixedHeight = 'none';
  /** The focus moves into the menu when it opens. */
  @Prop() focusOnPresent = true;
  /** The open menu follows changes of its entries. */
  @Prop() liveUpdate = false;
  @Prop() loading = false;
  /** Taps beside the menu close it and reach nothing else. */
  @Prop() backdrop = true;
  /** Shows the entries in their groups. */
  @Prop() groupBy = false;
  @Prop() level = 1;
  /** Selector of the element that scrolls the list, when that is neither the list nor its popover. */
  @Prop() scrollElement?: any;
  /** Shows the markup inside the entries, not only their text. */
  @Prop() nativeHtmlOption = false;
  /** The menu's name for screen readers. */
  @Prop() popoverLabel = '';

  @Event() zuvMenuPresented!: EventEmitter<void>;
  @Event() zuvMenuDismissed!: EventEmitter<void>;
  /** The user has chosen an entry. */
  @Event() zuvMenuChanged!: EventEmitter<{ value: any }>;
  @Event() zuvMenuWillDismiss!: EventEmitter<void>;
  /** The user has scrolled to the end of the list. */
  @Event() zuvScroll!: EventEmitter<void>;

  /** The element in the slot "custom-content", which is in the popover while the menu is open. */
  private customContent: HTMLElement | null = null;
  private hasPresented = false;
  private chosen?: { value: unknown };
  private readonly list = new ListOpener<HTMLZuvInteractivePopoverElement>({
    opened: () => this.handleOpened(),
    closing: detail => this.handleClosing(detail),
    closed: wasOpen => this.handleClosed(wasOpen),
  });
  private isRefreshWaiting = false;
  /** Watches for added and removed entries and for new texts, which send no event. */
  private readonly entryChanges = new MutationObserver(() => this.handleItemChanged());

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  disconnectedCallback() {
    // Moving the menu within the page also disconnects it for a moment.
    queueMicrotask(() => {
      if (!this.host.isConnected) void this.dismiss();
    });
  }

  /**
   * Opens the menu.
   * @param event what the user did to open it
   * @param anchor the element to open it at, or its id, when that is not the target of the event
   */
  @Method()
  async present(
    event?: Event,
    anchor?: HTMLElement | string | null,
    isSubMenu = false,
    level = this.level,
  ): Promise<HTMLZuvInteractivePopoverElement | undefined> {
    const target = (typeof anchor === 'string' ? document.getElementById(anchor) : anchor) ?? event?.target;
    return this.list.open(() => this.createPopover(event, target, isSubMenu, level));
  }

  @Method()
  async dismiss(): Promise<void> {
    await this.list.close();
  }

  @Method()
  async isPresented(): Promise<boolean> {
    return this.hasPresented;
  }

  /** Moves the focus into the open menu. */
  @Method()
  async setFocus(): Promise<void> {
    await this.list.overlay?.querySelector('zuv-select-item-group')?.focusOnChild();
  }

  private createPopover(
    event: Event | undefined,
    target: EventTarget | null | undefined,
    isSubMenu: boolean,
    level: number,
  ): HTMLZuvInteractivePopoverElement {
    this.customContent = this.host.querySelector<HTMLElement>(':scope > [slot="custom-content"]:not(slot, slot-fb)');
    this.chosen = undefined;
    const { keyCode = null, detail = null } = (event ?? {}) as KeyboardEvent;
    const popover = popoverController.add({
      component: this.customContent ?? 'zuv-menu-container',
      componentProps: this.customContent ? { focusOnPresent: false } : this.getListSettings(event, isSubMenu, level),
      event: { ...event, keyCode, detail, target } as unknown as Event,
      fixedHeight: this.fixedHeight,
      disableFullScreenOnBreakpoint: true,
      enterAnimation: isSubMenu ? subMenuEnterAnimation : listEnterAnimation,
      // A sub-menu has no backdrop, so that its parent's entries stay usable; the parent's backdrop closes both.
      hasBackdrop: this.backdrop && !isSubMenu,
      contentType: 'menu',
      cssClass: ['menu', 'zuv-menu', ...(this.matchWidth ? ['zuv-match-width'] : [])],
    });
    const name = this.popoverLabel || getName(target);
    if (name) popover.setAttribute('aria-label', name);
    this.follow(popover, event?.target);
    return popover;
  }

  private getListSettings(event: Event | undefined, isSubMenu: boolean, level: number): Record<string, unknown> {
    return {
      items: this.getOptions(),
      filterable: this.filterable,
      selectable: this.selectable,
      multiple: this.multiple,
      infiniteScroll: this.infiniteScroll,
      customInfiniteScroll: this.customInfiniteScroll,
      matchWidth: this.matchWidth,
      emptyLabel: this.emptyLabel ?? getNoOptionsText(),
      // A menu that opens under the pointer leaves the focus where it is.
      focusOnPresent: this.focusOnPresent && (!isSubMenu || event?.type === 'keydown'),
      liveUpdate: this.liveUpdate,
      loading: this.loading,
      group: this.groupBy,
      scrollElement: this.scrollElement,
      level,
    };
  }

  private getOptions(): MenuOption[] {
    return this.items ?? readEntries(this.host, this.nativeHtmlOption);
  }

  private follow(popover: HTMLElement, opener?: EventTarget | null) {
    // In the capture phase: the popover closes on a choice before the event bubbles to other listeners.
    const listen = (name: string, react: (event: CustomEvent) => void) =>
      popover.addEventListener(name, event => react(event as CustomEvent), { capture: true });
    const setExpanded = (name: string, isExpanded: boolean) =>
      popover.addEventListener(name, ({ target }) => {
        if (target === popover && opener instanceof HTMLElement)
          opener.setAttribute('aria-expanded', String(isExpanded));
      });
    setExpanded('zuvPopoverWillPresent', true);
    setExpanded('zuvPopoverWillDismiss', false);
    // A choice in a sub-menu passes through this list too, but the sub-menu reports it.
    listen('zuvDismiss', ({ target, detail }) => {
      if (isElementNode(target) && target.localName === 'zuv-select-item') this.chosen = { value: detail.value };
    });
    // These leave the menu open.
    listen('zuvCheckboxChanged', ({ target, detail }) => {
      if (isElementNode(target) && target.localName === 'zuv-checkbox') {
        this.zuvMenuChanged.emit({ value: detail.value });
      }
    });
    listen('click', ({ target }) => {
      const row = isElementNode(target) ? target.closest('zuv-select-item') : null;
      if (row?.isButton && !row.disabled) this.zuvMenuChanged.emit({ value: row.value });
    });
    listen('zuvScroll', () => this.zuvScroll.emit());
  }
  private handleOpened() {
    this.hasPresented = true;
    // Include changes that were made while the list was loading.
    this.handleItemChanged();
    this.updateList();
    if (this.liveUpdate) this.entryChanges.observe(this.host, { childList: true, characterData: true, subtree: true });
    // Searching must not change the size of the menu.
    if (this.filterable) void this.getList()?.lockSize();
    this.zuvMenuPresented.emit();
  }

  private handleClosing({ data, role }: DismissDetail) {
    this.entryChanges.disconnect();
    this.zuvMenuWillDismiss.emit();
    // The focus is back by now, so whatever the page opens after the choice can keep it.
    const chosen = this.chosen ?? (role === BACKDROP ? data : undefined);
    if (chosen) this.zuvMenuChanged.emit(chosen);
  }

  private handleClosed(wasOpen: boolean) {
    if (this.customContent) this.host.append(this.customContent);
    this.hasPresented = false;
    if (wasOpen) this.zuvMenuDismissed.emit();
  }

  private getList() {
    return this.list.overlay?.querySelector('zuv-menu-container');
  }

  /** The menu may be inside a button or a row, which a click on an entry must not press. */
  @Listen('click')
  @Listen('mousedown', { capture: true })
  @Listen('mouseup', { capture: true })
  protected handleClick(event: MouseEvent) {
    event.stopPropagation();
  }

  /** Many entries can change at once. */
  @Listen('zuvItemChanged')
  @Watch('items')
  protected handleItemChanged() {
    if (!this.liveUpdate || this.isRefreshWaiting) return;
    this.isRefreshWaiting = true;
    queueMicrotask(() => {
      this.isRefreshWaiting = false;
      this.handleMenuItemLoaded();
    });
  }

  private handleMenuItemLoaded() {
    const list = this.getList();
    if (list && this.list.isOpen) list.items = this.getOptions();
  }

  @Watch('loading')
  @Watch('emptyLabel')
  @Watch('customInfiniteScroll')
  protected updateList() {
    const list = this.getList();
    const { loading, customInfiniteScroll } = this;
    const emptyLabel = this.emptyLabel ?? getNoOptionsText();
    if (list) Object.assign(list, { loading, emptyLabel, customInfiniteScroll });
  }

  render() {
    return <Host></Host>;
  }
}

/** The accessible name of the pressed element, for a menu that has none of its own. */
function getName(opener?: EventTarget | null): string | null | undefined {
  if (!(opener instanceof HTMLElement)) return undefined;
  // An icon button keeps its name on the button inside it.
  const named = opener.shadowRoot?.querySelector('[aria-label]') ?? opener;
  return named.getAttribute('aria-label') || opener.textContent?.trim();
}
