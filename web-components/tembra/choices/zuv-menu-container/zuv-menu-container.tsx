import {
  Component,
  Element,
  Event,
  type EventEmitter,
  Host,
  Listen,
  Method,
  Prop,
  State,
  Watch,
  forceUpdate,
  h,
} from '@stencil/core';
import {
  KeyCode,
  debounce,
  hasMethod,
  moveFocusTo,
  isElementNode,
  renderLiveRegion,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../utils';
import { ListSearch, isTyping } from './list-search';
import { type MenuCheckedValue, type MenuOption, findOptions, getRowAttributes, getRowId } from './menu-option';
import { type Row, type RowSettings, arrangeRows, renderCheckRow, renderRow } from './menu-rows';
import { SubMenu } from './sub-menu';

/** How many rows of a long list are drawn at a time, so that it opens at once and stays responsive. */
const ROWS_AT_A_TIME = 50;
/** Rows are at least this high. */
const SMALL_ROW = 34;
const HOVER_WAIT = 250;
const ROWS = 'zuv-select-item, zuv-checkbox';
/** Inside these, Tab moves the focus as usual. */
const OVERLAYS = 'zuv-popover, zuv-modal, zuv-interactive-popover, zuv-dialog, ion-modal, ion-popover, ion-alert';

type RowGroup = HTMLElement & { focusOnChild(): Promise<void> };
/** The select that the list belongs to. */
export type ListOwner = HTMLElement & { isSingleSelectListBox?(): Promise<boolean> };

/**
 * The list inside a menu's popover, a select's popover or a select's dialog. A chosen row and the OK button send
 * "zuvDismiss" with `value` and `originalEvent`.
 */
@Component({ tag: 'zuv-menu-container', styleUrl: 'zuv-menu-container.scss', scoped: true })
export class ZuvMenuContainer {
  @Element() private host!: HTMLElement;

  @Prop() items?: MenuOption[];
  /** Stands below the list and does not scroll with it. */
  @Prop() dateSelectorFooter?: MenuOption;
  /** A search field above the list. */
  @Prop() filterable = false;
  /** The focus moves into the list when it is shown, unless it belongs to a select, which moves it itself. */
  @Prop() focusOnPresent = false;
  /** Depth of a menu that opens beside another one's entry; the first has 1. */
  @Prop() level = 1;
  @Prop() liveUpdate = false;
  /** Draws further rows only as the user scrolls to them. */
  @Prop() infiniteScroll = false;
  /** The owner adds options on "zuvScroll". */
  @Prop() customInfiniteScroll = false;
  /** One choice, which is marked. */
  @Prop() selectable = false;
  @Prop() matchWidth = false;
  /** Several choices, with check boxes. */
  @Prop() multiple = false;
  /** Shown if there are no options. An empty text shows nothing. */
  @Prop() emptyLabel?: string;
  /** Selector of the element that scrolls the list, when that is neither the list nor its overlay. */
  @Prop() scrollElement?: string;
  @Prop() searchPlaceholder?: string;
  @Prop() loading = false;
  /** The list is in a dialog with an OK button and a search field, whose text filters the list. */
  @Prop() dialog = false;
  /** Shows the options in their groups. */
  @Prop() group = false;
  /** The select that the list belongs to. */
  @Prop() isSelect?: ListOwner;
  @Prop() okString?: string;
  /** Several choices: the chosen options come first. */
  @Prop() groupSelectedItems = false;
  /** Attributes of the list itself. */
  @Prop() attrs?: Record<string, unknown>;
  /** Shows in bold what the search has found. */
  @Prop() defaultHighlight = true;

  @State() private domItems: Row[] = [];
  /** How many rows are drawn. */
  @State() private itemIndex = 0;

  /** The user has chosen: the overlay around the list closes. */
  @Event() zuvDismiss!: EventEmitter<any>;
  /** The user has scrolled to the end of the list. */
  @Event() zuvScroll!: EventEmitter<void>;

  private visibleOptions: MenuOption[] = [];
  private readonly search = new ListSearch(
    () => (this.dialog ? this.host.closest('zuv-dialog') : null),
    () => this.setupMenu(),
  );
  private popoverParent?: HTMLElement | null;
  private rowGroup?: RowGroup;
  private isAtEnd = false;
  private closesOnTab = false;
  private pointedRow?: Element;
  /** The row whose option will be reported next. */
  private pressedRow?: Element;
  private readonly subMenu = new SubMenu(
    () => this.host,
    detail => this.zuvDismiss.emit(detail),
  );
  private readonly followPointer = debounce((row: HTMLElement, event: MouseEvent) => {
    if (row.isConnected) this.openSubMenu(row, event);
  }, HOVER_WAIT);

  componentWillLoad() {
    // The dialog stays in the page: the search text from last time would hide options from the start.
    const { inDialog } = this.search;
    if (inDialog?.value) inDialog.value = '';
    this.setupMenu();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    void this.learnTab();
  }

  componentDidRender() {
    if (this.isComplete) return;
    if (!this.infiniteScroll) {
      requestAnimationFrame(() => setTimeout(() => (this.itemIndex += ROWS_AT_A_TIME)));
    } else if (this.isEndNear()) {
      // If fewer rows were drawn than fit, there would be nothing to scroll, and the rest would never be drawn.
      this.drawMore();
    }
  }

  disconnectedCallback() {
    this.followPointer.cancel();
    this.subMenu.close();
  }

  @Watch('items')
  @Watch('group')
  @Watch('multiple')
  protected setupMenu() {
    this.isAtEnd = false;
    this.pressedRow = undefined;
    this.arrangeRows();
    const chosen = this.domItems.findIndex(({ option }) => option.selected);
    const count = this.infiniteScroll ? this.getItemFitCount() : ROWS_AT_A_TIME;
    // The list opens at the chosen row.
    this.itemIndex = Math.max(this.itemIndex, count, chosen + 1);
  }

  /** Focuses the search field above the list. False when there is none. */
  @Method()
  async focusSearch(): Promise<boolean> {
    await this.search.own?.setFocus(true);
    return !!this.search.own;
  }

  /** Keeps the current size while the rows change, or makes room for a number of rows. */
  @Method()
  async lockSize(count?: number): Promise<void> {
    const { style, offsetWidth, offsetHeight } = this.host;
    style.height = `${count ? Math.min(60 * count, 240) : offsetHeight - 16}px`;
    style.width = `${offsetWidth}px`;
  }

  /** After the phone is turned upright, the width that the list was locked to may not fit. */
  @Listen('resize', { target: 'window', passive: true })
  protected fitWindow() {
    const { style, offsetWidth } = this.host;
    if (offsetWidth > window.innerWidth) style.width = '';
  }

  /** Closes the list of a menu that was opened from another one's entry. */
  @Method()
  async close(): Promise<void> {
    const parent = document.getElementById(
      `zuv-menu-container-${this.level - 1}`,
    ) as HTMLZuvMenuContainerElement | null;
    if (!parent) return;
    await parent.resetIndex();
    await this.dismissPopover();
    if (parent.contains(document.activeElement)) return;
    await moveFocusTo(parent.firstElementChild);
  }

  /** Which options are chosen, now. */
  @Method()
  async getChecked(): Promise<MenuCheckedValue[]> {
    return this.checkedValues;
  }

  /** Lets the entry whose menu was open open it again. */
  @Method()
  async resetIndex(): Promise<void> {
    this.subMenu.reset();
  }

  /** Draws the list again after its options have changed in place. */
  @Method()
  async update(): Promise<void> {
    this.setupMenu();
  }

  private get checkedValues(): MenuCheckedValue[] {
    return (this.items ?? [])
      .filter(({ selectAll }) => !selectAll)
      .map(({ label, selected, value, selectAll }) => ({ label, checked: selected, value, selectAll }));
  }

  private arrangeRows() {
    this.visibleOptions = findOptions(this.items ?? [], this.search.text);
    this.domItems = arrangeRows(this.visibleOptions, this);
  }

  private get isComplete() {
    return this.itemIndex >= this.domItems.length;
  }

  /** The number of rows that fit into the window, plus one, so that there is something to scroll to. */
  private getItemFitCount() {
    return Math.ceil(window.innerHeight / SMALL_ROW) + 1;
  }

  private drawMore() {
    this.itemIndex += this.getItemFitCount();
  }

  private isEndNear(): boolean {
    const last = this.rowGroup?.querySelector(':scope > :last-child')?.getBoundingClientRect();
    return !!last && last.height > 0 && last.top < window.innerHeight * 2;
  }

  @Listen('scroll', { target: 'document', capture: true, passive: true })
  protected handleDocScroll({ target }: Event) {
    if ((!this.infiniteScroll || this.isComplete) && !this.customInfiniteScroll) return;
    if (!isElementNode(target) || !this.rowGroup) return;
    const isOwn = this.scrollElement ? target.matches(this.scrollElement) : target.contains(this.rowGroup);
    if (!isOwn && !this.host.contains(target)) return;
    if (!this.isComplete) {
      if (this.isEndNear()) this.drawMore();
      return;
    }
    const isAtEnd = target.scrollTop + target.clientHeight >= target.scrollHeight - SMALL_ROW;
    if (isAtEnd && !this.isAtEnd && this.customInfiniteScroll) this.zuvScroll.emit();
    this.isAtEnd = isAtEnd;
  }

  private findRow(target: EventTarget | null): { element: HTMLElement; row: Row } | undefined {
    const element = isElementNode(target) ? target.closest<HTMLElement>(ROWS) : null;
    const footer = this.dateSelectorFooter;
    if (!element) return undefined;
    const row = this.domItems.find(({ id }) => id === element.id);
    if (row) return { element, row };
    const isFooter = footer && element.id === getRowId(footer, false);
    return isFooter ? { element, row: { option: footer, id: element.id, attributes: {} } } : undefined;
  }

  // Choosing

  @Listen('click')
  protected handleClick(event: MouseEvent) {
    const { row, element } = this.findRow(event.target) ?? {};
    // A check box reports its new state itself.
    if (!row || row.option.disabled || element?.localName === 'zuv-checkbox') return;
    const { isButton, opens, onClick, ref } = row.option;
    // The list closes a moment after the press: ignore the second tap of a double tap.
    if (element === this.pressedRow) return;
    if (!isButton && !opens) this.pressedRow = element;
    if (onClick) onClick(event);
    else ref?.click();
  }

  @Listen('zuvDismiss')
  protected endPress() {
    this.pressedRow = undefined;
  }

  @Listen('zuvCheckboxChanged')
  protected handleCheckboxes({ target, detail }: CustomEvent<{ checked: boolean }>) {
    const { option } = this.findRow(target)?.row ?? {};
    if (!option) return;
    choose(option, detail.checked);
    if (option.selectAll) this.selectAll(detail.checked);
    if (option.onClick) option.onClick(option.selected);
    else option.ref?.click();
    // Only redraw the marks: if rows moved now, the user could tap the wrong one.
    forceUpdate(this);
  }

  private selectAll(isChosen: boolean) {
    for (const option of this.items ?? []) {
      if (!option.selectAll && !option.disabled) choose(option, isChosen);
    }
  }

  private get areAllChosen() {
    const others = this.visibleOptions.filter(
      ({ selectAll, disabled, selected }) => !selectAll && (!disabled || selected),
    );
    return others.length > 0 && others.every(({ selected }) => selected);
  }

  private handleOkClick = (originalEvent: MouseEvent) => {
    const chosen = this.checkedValues.filter(({ checked }) => checked);
    this.zuvDismiss.emit({ value: chosen.map(({ value }) => value), originalEvent });
  };

  /** The dialog's search field is outside the list, and its owner may stop the event: listen in the capture phase. */
  @Listen('zuvChange', { target: 'document', capture: true })
  protected handleDialogSearch(event: CustomEvent<{ value?: string }>) {
    if (this.search.inDialog?.contains(event.target as Node)) this.search.follow(event);
  }

  // Keyboard

  @Listen('focusin')
  protected async learnTab(): Promise<void> {
    // Asked in advance: on the key press, the answer would come too late to stop the focus from moving.
    const owner = this.isSelect;
    this.closesOnTab = !!owner && 'isSingleSelectListBox' in owner && (await owner.isSingleSelectListBox!());
  }

  @Listen('keydown', { target: 'document' })
  protected keyDownHandler(event: KeyboardEvent) {
    const { target, keyCode } = event;
    if (!(target instanceof HTMLElement)) return;
    if (!this.host.contains(target)) {
      if (keyCode === KeyCode.TAB) this.enterFrom(target, event);
      else if (keyCode === KeyCode.DOWN && this.search.inDialog?.contains(target)) this.handleKeyDown(event);
    } else if (keyCode === KeyCode.TAB && this.closesOnTab && this.findPopover()) {
      event.preventDefault();
      void this.dismissPopover().then(() => this.isSelect?.focus());
    } else if ((keyCode === KeyCode.HOME || keyCode === KeyCode.END) && !target.matches('input')) {
      event.preventDefault();
      void this.focusRow(keyCode === KeyCode.HOME);
    }
  }

  /** Tab moves from a field into its list of suggestions, which is elsewhere in the page. */
  private enterFrom(target: HTMLElement, event: KeyboardEvent) {
    if (this.host.contains(document.activeElement) || target.closest(`${OVERLAYS}, zuv-chip-input`)) return;
    event.preventDefault();
    void (this.filterable ? this.focusSearch() : this.rowGroup?.focusOnChild());
  }

  private async focusRow(isFirst: boolean): Promise<void> {
    if (!isFirst && !this.isComplete) {
      this.itemIndex = this.domItems.length;
      await new Promise(requestAnimationFrame);
    }
    const rows = this.host.querySelectorAll<HTMLElement>(ROWS);
    await moveFocusTo(rows[isFirst ? 0 : rows.length - 1]);
  }

  private handleKeyDown = (event: KeyboardEvent) => {
    const { keyCode, shiftKey } = event;
    const target = event.target as HTMLElement;
    const search = this.search.own ?? this.search.inDialog;
    const isInSearch = !!search?.contains(target);
    const isOnButton = target.closest('zuv-button') !== null;
    const isInList = !!this.rowGroup?.contains(target);
    const isBack = keyCode === KeyCode.TAB && shiftKey;
    if (search && !isInSearch && !isOnButton && (isTyping(event) || isBack)) {
      event.preventDefault();
      void search.setFocus(true);
    } else if (
      (keyCode === KeyCode.DOWN && !isInList) ||
      (keyCode === KeyCode.TAB && !shiftKey && isInSearch && !isOnButton) ||
      (isBack && isOnButton && !isInSearch)
    ) {
      event.preventDefault();
      void this.rowGroup?.focusOnChild();
    } else {
      this.handleKeys(event);
    }
  };

  /** Right, Enter and Space open the menu of an entry; Left leaves it again. */
  private handleKeys(event: KeyboardEvent) {
    const found = this.findRow(event.target);
    if (!found) return;
    const { opens, disabled } = found.row.option;
    if (opens && !disabled && [KeyCode.RIGHT, KeyCode.ENTER, KeyCode.SPACE].includes(event.keyCode)) {
      event.preventDefault();
      this.openSubMenu(found.element, event);
    } else if (event.keyCode === KeyCode.LEFT && this.level > 1) {
      event.preventDefault();
      void this.close();
    }
  }

  // Menus of entries

  private openSubMenu(element: HTMLElement, event: Event) {
    const { row } = this.findRow(element) ?? {};
    if (row && !row.option.disabled) void this.subMenu.open(row.option, element, event, this.level + 1);
  }

  @Listen('touchstart', { passive: true })
  protected handleTouch(event: TouchEvent) {
    const { row, element } = this.findRow(event.target) ?? {};
    if (element && row?.option.opens) this.openSubMenu(element, event);
  }

  @Listen('mouseover', { passive: true })
  protected handlePointer(event: MouseEvent) {
    const element = this.findRow(event.target)?.element;
    if (!element || element === this.pointedRow) return;
    this.pointedRow = element;
    this.followPointer(element, event);
  }

  /** The pointer may cross other entries on its way to the open menu. */
  @Listen('mouseleave', { passive: true })
  protected forgetPointer() {
    this.pointedRow = undefined;
    this.followPointer.cancel();
  }

  // The overlay around the list

  private findPopover() {
    return (this.popoverParent ??= this.host.closest<HTMLElement>('zuv-interactive-popover'));
  }

  private async dismissPopover(): Promise<void> {
    const popover = this.findPopover();
    if (popover && hasMethod(popover, 'dismiss')) await popover.dismiss();
  }

  @Listen('zuvViewDidEnter')
  protected async takeFocus(): Promise<void> {
    if (this.focusOnPresent && !this.isSelect) await this.rowGroup?.focusOnChild();
  }

  @Listen('zuvViewWillLeave')
  protected leave() {
    this.followPointer.cancel();
    this.subMenu.close();
  }

  // Drawing

  private get listLabel(): string {
    const owner = this.isSelect?.getAttribute('aria-label')?.split(':')[0].trim();
    if (owner) return owner;
    const count = this.visibleOptions.length + (this.dateSelectorFooter ? 1 : 0);
    return translateComponentText(tembraConfig.get('_t'), 'MENU_CONTAINER.OPTIONS_STRING.message', '', { count });
  }

  private get rowSettings(): RowSettings {
    return {
      multiple: this.multiple,
      isInSelect: !!this.isSelect,
      isInDialog: this.dialog,
      showIcons: this.visibleOptions.some(({ icon }) => icon),
      highlight: this.defaultHighlight ? this.search.text : '',
      areAllChosen: this.areAllChosen,
    };
  }

  private renderRows() {
    const { rowSettings } = this;
    const render = this.multiple ? renderCheckRow : renderRow;
    return this.domItems.slice(0, this.itemIndex).map((row, index) => render(row, index, rowSettings));
  }

  private renderEmptyState() {
    return renderLiveRegion(
      null,
      <zuv-select-item
        class={{
          'empty-state-item': true,
          'zuv-menu-select-item': !this.isSelect,
          'zuv-small': !!this.items?.some(({ small }) => small),
        }}
        disabled
        label={this.emptyLabel}></zuv-select-item>,
    );
  }

  private renderFooterOption(option: MenuOption) {
    const row = { option, id: getRowId(option, false), attributes: getRowAttributes(option) };
    return renderRow(row, 0, { ...this.rowSettings, showIcons: !!option.icon, hasNoTopMargin: true });
  }

  render() {
    const { dialog, multiple, dateSelectorFooter } = this;
    const isPlainMenu = this.findPopover()?.classList.contains('zuv-menu') && !this.selectable && !multiple;
    const isEmpty = this.domItems.length === 0;
    const rows = isEmpty ? this.emptyLabel && this.renderEmptyState() : this.renderRows();
    return (
      <Host
        id={`zuv-menu-container-${this.level}`}
        class={{
          'zuv-menu-container': true,
          'zuv-menu-multiple': multiple,
          'zuv-menu-multiple-dialog': dialog && multiple,
        }}
        onKeyDown={this.handleKeyDown}>
        {this.filterable &&
          !dialog &&
          this.search.render({ isPlainMenu, isBorderless: true, debounce: 0, placeholder: this.searchPlaceholder })}
        {this.loading && <zuv-progress-minimal class="progress-minimal" indeterminate></zuv-progress-minimal>}
        <zuv-select-item-group
          aria-label={this.listLabel}
          class={{ 'dialog-select-group': dialog }}
          infiniteScroll={this.infiniteScroll && !this.isComplete}
          selectable={this.selectable}
          singleSelect={!multiple}
          attrs={this.attrs}
          ref={(group?: HTMLElement) => (this.rowGroup = group as RowGroup)}>
          {dateSelectorFooter ? <div class="scrolling-rows">{rows}</div> : rows}
          {dateSelectorFooter && this.renderFooterOption(dateSelectorFooter)}
        </zuv-select-item-group>
        {this.isSelect &&
          multiple &&
          !dialog && [
            <zuv-divider hasMargin={false}></zuv-divider>,
            <div class="zuv-select-footer">
              <zuv-button
                data-automation="zuv-menu-container-button-ok"
                aria-label={this.okString}
                emphasis="low"
                size="medium"
                onClick={this.handleOkClick}>
                {this.okString}
              </zuv-button>
            </div>,
          ]}
      </Host>
    );
  }
}

/** Stores the choice on the menu's entry, for the next time the menu opens. */
function choose(option: MenuOption, isChosen: boolean) {
  option.selected = isChosen;
  if (option.ref) option.ref.selected = isChosen;
}
