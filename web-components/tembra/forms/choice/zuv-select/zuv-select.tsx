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
import { ListField, isWide } from '../../../choices/list-field';
import type { ListOverlay } from '../../../choices/list-opener';
import { readChoice } from '../../../choices/read-choice';
import { fitSelectPopover, openedFrom, whenReady } from '../../../overlays/manager';
import {
  debounce,
  isElementNode,
  isInsideTag,
  isPressedElsewhere,
  syncFormHiddenInput,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
  getNoOptionsText,
} from '../../../utils';
import { type FieldState, getDescription } from '../../field/field-state';
import { createSelectId } from '../select-id';
import { fieldStateOf, isInvalid } from '../select-state';
import { SelectChoice } from './select-choice';
import { assignFirstAndLastChildElements, focusMenu, focusTree, LISTS } from './select-list';
import { SelectName } from './select-name';
import {
  compareOptionValues,
  hasAvatar,
  isEmptyValue,
  type OptionAvatar,
  type OptionElement,
  readOption,
  type SelectOption,
  type SelectRow,
  toRow,
} from './select-option';
import { TypeAhead } from './type-ahead';
import { ValueOverflow } from './value-overflow';

/**
 * A field in which the user chooses from a list of `zuv-select-option` elements. Put it into a `zuv-input-container`,
 * with a `zuv-label`.
 */
@Component({ tag: 'zuv-select', styleUrl: 'zuv-select.scss', scoped: true })
export class ZuvSelect {
  private readonly inputId = createSelectId();

  @Element() private host!: HTMLElement;

  /** The value of the chosen option; with `multiple` a list of values. */
  @Prop({ reflect: true, mutable: true }) value?: any;
  /** Several options can be chosen. */
  @Prop() multiple = false;
  /** The options form a tree: each names the value of the one above it as its `parent`. */
  @Prop() tree = false;
  /** Shown while nothing is chosen. */
  @Prop() placeholder?: string;
  @Prop() name = this.inputId;
  @Prop() disabled = false;
  /** Draws the field as wrong; say why in a `zuv-assistive-message`. */
  @Prop() error = false;
  /** "error" draws the field as wrong. */
  @Prop() selectState = 'secondary';
  /** Marks the label of the field with an asterisk, and the field as wrong when it is left empty. */
  @Prop() required = false;
  /** For values that are records: the name of the member to compare, or a function. */
  @Prop() compareWith?: string | ((a: unknown, b: unknown) => boolean);
  /** Always offers a search field. */
  @Prop() filter = false;
  /** Offers a search field from this number of options on. */
  @Prop() filterAt = 20;
  @Prop() searchPlaceholder?: string;
  /** Shows each chosen label separately, and how many more there are. */
  @Prop() displayMultipleValues = false;
  /** Shown when the list has no option. */
  @Prop() emptyLabel?: any;
  /** Draws further rows of the list only as the user scrolls to them. */
  @Prop() infiniteScroll = false;
  @Prop() smallFont = false;
  /** The options are plain `option` elements. */
  @Prop() htmlOptions = false;
  /** CSS length; limits the list beside the field. */
  @Prop() maxWidthDesktop?: string;
  /** CSS length; limits the list on narrow screens. */
  @Prop() maxWidthMobile = 'max-content';
  /** In a tree: options that have others below them can be chosen too. */
  @Prop() parentSelectable = false;
  /** With `multiple`: the chosen rows come first in the list. */
  @Prop() groupSelectedItems = false;
  @Prop() okString?: string;
  @Prop() cancelString?: string;
  @Prop() header?: string;
  @Prop() ariaAlertId = '';
  /** Set by the chip input that the select belongs to. */
  @Prop() isChipInput = false;

  /** False once a required field was left empty. */
  @State() isValid = true;
  @State() private selectOptionElementList: SelectOption[] = [];
  @State() private menuOptions: SelectRow[] = [];

  /** The user has chosen; carries the new `value`. */
  @Event() zuvChange!: EventEmitter<{ value: any }>;
  /** The list was closed without a choice. */
  @Event() zuvCancel!: EventEmitter<void>;
  @Event() zuvFocus!: EventEmitter<void>;
  @Event() zuvBlur!: EventEmitter<void>;
  /** The list is open. */
  @Event() zuvPresented!: EventEmitter<void>;
  /** The list has closed. */
  @Event() zuvDismissed!: EventEmitter<void>;
  /** @internal */
  @Event() zuvInputRequired!: EventEmitter<{ required: boolean }>;
  /** @internal */
  @Event() zuvStyle!: EventEmitter<FieldState>;

  private didInit = false;
  private readonly choice = new SelectChoice(this);
  private isChoosing = false;
  private currOption?: SelectOption;
  private readonly typeAhead = new TypeAhead();
  private byKey = false;

  private readonly list = new ListField(() => this.host, {
    focused: () => this.zuvFocus.emit(),
    blurred: () => this.handleBlurred(),
    opened: overlay => this.prepareList(overlay),
    closing: ({ data }) => this.takeChoice(data),
    closed: wasOpen => wasOpen && this.zuvDismissed.emit(),
  });

  private valueBox?: HTMLElement;
  private overflow?: ValueOverflow;
  private readonly ownName = new SelectName(
    () => this.host,
    `${this.inputId}-lbl`,
    () => this.nameHost(),
  );
  private readonly optionChanges = new MutationObserver(records => {
    if (records.some(({ addedNodes, removedNodes }) => [...addedNodes, ...removedNodes].some(hasOption))) {
      this.readSoon();
    }
  });
  private readonly readSoon = debounce(() => this.updateOptionsList(), 50);

  connectedCallback() {
    if (!this.didInit) return;
    this.observe();
    this.readSoon();
  }

  disconnectedCallback() {
    this.ownName.stop();
    this.optionChanges.disconnect();
    this.overflow?.stop();
    this.readSoon.cancel();
    // Moving the element within the document disconnects it for a moment, too.
    queueMicrotask(() => {
      if (!this.host.isConnected) void this.close();
    });
  }

  componentWillLoad() {
    this.choice.isBound = this.value !== undefined;
    this.updateOptionsList();
    this.sendState();
  }

  componentWillRender() {
    this.nameHost();
  }

  componentDidRender() {
    const { value } = this;
    const text = Array.isArray(value) ? value.join(',') : value == null ? null : String(value);
    syncFormHiddenInput(true, this.host, this.name, text, this.disabled);
    this.overflow?.update();
    this.list.rendered();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.didInit = true;
    this.reportRequired();
    // By now the options have loaded.
    this.updateOptionsList();
    this.sendState();
    this.observe();
  }

  private observe() {
    this.ownName.follow();
    this.nameHost();
    this.optionChanges.observe(this.host, { childList: true, subtree: true });
    if (this.displayMultipleValues && this.multiple) this.overflow = new ValueOverflow(this.valueBox!);
  }

  // The value and the options

  @Watch('value')
  protected followPage() {
    if (this.isChoosing) return;
    this.choice.isBound = true;
    if (this.didInit) this.markOptions();
  }

  @Watch('compareWith')
  @Watch('multiple')
  @Watch('htmlOptions')
  protected readAgain() {
    if (this.didInit) this.updateOptionsList();
  }

  @Listen('zuvSelectStatusChanged')
  @Listen('zuvSelectValueChanged')
  @Listen('zuvSelectOptionLoaded')
  @Listen('zuvSelectOptionWillLoad')
  protected selectValueChanged() {
    if (this.didInit) this.readSoon();
  }

  /** Reads the options, and updates the value if they have changed it. */
  private updateOptionsList() {
    const elements = this.host.querySelectorAll<OptionElement>(this.htmlOptions ? 'option' : 'zuv-select-option');
    const before = this.selectOptionElementList;
    const options = Array.from(elements, readOption);
    if (this.htmlOptions) for (const element of elements) element.hidden = true;
    const decided = this.choice.decide(options);
    this.selectOptionElementList = options;
    const isNew = !this.choice.isSame(decided);
    if (decided !== this.value) this.setValue(decided);
    this.markOptions();
    // Otherwise the form would keep a value that the field no longer shows.
    if (isNew && this.choice.isBound) this.zuvChange.emit({ value: decided });
    if ((this.list.isOpening || this.list.isOpen) && !isSameList(before, options)) void this.refreshList();
  }

  private setValue(value: unknown) {
    this.isChoosing = true;
    this.value = value;
    this.isChoosing = false;
  }

  /** Each option knows whether it is chosen. */
  private markOptions() {
    const found = this.choice.mark(this.selectOptionElementList);
    if (!this.multiple) {
      this.currOption = found ?? this.currOption;
      this.showChosenAvatar(found);
    }
    if (this.choice.values.length) this.isValid = true;
    if (this.didInit) this.sendState();
  }

  /** Applies the user's choice, made in the field or in the list. */
  private choose(value: unknown) {
    if (this.choice.isSame(value)) return;
    this.setValue(value);
    this.markOptions();
    this.zuvChange.emit({ value });
  }

  private get shouldFilter(): boolean {
    return this.filter || this.filterAt <= this.selectOptionElementList.length;
  }

  // Public methods

  /** Opens the list. */
  @Method()
  async open(): Promise<void> {
    if (this.disabled) return;
    await this.list.open(() => this.createList(), openedFrom(this.host));
  }

  /** Closes the list and leaves the value as it is. */
  @Method()
  async close(): Promise<void> {
    await this.list.close();
  }

  /** Reads the options again. */
  @Method()
  async update(): Promise<void> {
    this.updateOptionsList();
    forceUpdate(this);
  }

  /** The open list is left with Tab, like that of a native select. */
  @Method()
  async isSingleSelectListBox(): Promise<boolean> {
    return this.isListBox;
  }

  /** Shows the avatar of an option in the row of the field. */
  @Method()
  async updateAvatar({ avatarSrc, avatarInitials, avatarColor }: OptionAvatar): Promise<void> {
    const avatar = this.findAvatar();
    if (!avatar) return;
    if (avatarSrc) avatar.src = avatarSrc;
    if (avatarInitials) Object.assign(avatar, { src: null, initials: avatarInitials });
    if (avatarColor) avatar.color = avatarColor;
  }

  private findAvatar() {
    return this.host.closest('zuv-item')?.querySelector('zuv-avatar');
  }

  private showChosenAvatar(chosen?: SelectOption) {
    const avatar = this.findAvatar();
    // If no option has an avatar, the one in the field isn't about the choice.
    if (!avatar || !this.selectOptionElementList.some(hasAvatar)) return;
    // Someone without an avatar must not be shown with the previous person's.
    if (!chosen || !hasAvatar(chosen)) Object.assign(avatar, { src: null, initials: '' });
    else void this.updateAvatar(chosen.element as OptionAvatar);
  }

  // The list

  private get isListBox(): boolean {
    return !this.multiple && !this.shouldFilter && isWide();
  }

  private createList(): ListOverlay | Promise<ListOverlay> {
    this.updateOptionsList();
    this.menuOptions = this.selectOptionElementList.map(toRow);
    if (!isWide() && (this.tree || this.maxWidthMobile)) return this.createDialog();
    return this.list.createPopover({
      component: this.tree ? 'zuv-tree-menu-container' : 'zuv-menu-container',
      componentProps: this.listSettings,
      maxWidth: this.maxWidthDesktop,
      ariaLabel: this.ownName.label || null,
    });
  }

  private async createDialog() {
    const dialog = await this.list.renderDialog();
    await whenReady(dialog.querySelector<HTMLElement>(LISTS));
    return dialog;
  }

  private get commonSettings() {
    const { multiple, searchPlaceholder } = this;
    return {
      items: this.menuOptions,
      selectable: !multiple,
      multiple,
      searchPlaceholder,
      emptyLabel: this.emptyLabel ?? getNoOptionsText(),
      okString: this.okText,
      focusOnPresent: true,
    };
  }

  private get menuSettings() {
    return {
      ...this.commonSettings,
      filterable: this.shouldFilter,
      matchWidth: true,
      infiniteScroll: this.infiniteScroll,
      level: 1,
      isSelect: this.host,
      groupSelectedItems: this.groupSelectedItems,
      defaultHighlight: true,
    };
  }

  private get treeSettings() {
    const { filter, parentSelectable } = this;
    return { ...this.commonSettings, filterable: filter, parentSelectable, selectRef: this.host };
  }

  private get listSettings() {
    return this.tree ? this.treeSettings : this.menuSettings;
  }

  private get okText() {
    return this.okString || translateComponentText(tembraConfig.get('_t'), 'SELECT.OK_STRING.message', 'OK');
  }

  private get cancelText() {
    return (
      this.cancelString || translateComponentText(tembraConfig.get('_t'), 'SELECT.CANCEL_STRING.message', 'Cancel')
    );
  }

  private async prepareList(overlay: ListOverlay): Promise<void> {
    this.zuvPresented.emit();
    const list = overlay.querySelector<HTMLZuvMenuContainerElement>('zuv-menu-container');
    if (list && !isDialog(overlay)) await list.lockSize();
    await this.focusList(overlay);
    if (list) overlay.addEventListener('keyup', this.findRow);
    if (list && this.groupSelectedItems) spaceChosenRows(list, isDialog(overlay));
  }

  private async focusList(overlay: ListOverlay): Promise<void> {
    const settings = { byKey: this.byKey, hasSearch: overlay.querySelector('zuv-searchbar') !== null };
    await (this.tree ? focusTree : focusMenu)(overlay, settings);
    this.boundFocus();
  }

  private boundFocus(currentItem?: HTMLElement) {
    const { multiple } = this;
    const { overlay } = this.list;
    if (!overlay) return;
    const hasSearch = overlay.querySelector('zuv-searchbar') !== null;
    assignFirstAndLastChildElements(overlay, { hasSearch, multiple, currentItem });
  }

  /** In a tree Tab stops at the current row. */
  @Listen('zuvTreeItemSelected', { target: 'document' })
  protected onTreeItemSelected({ target }: Event) {
    if (this.tree && this.list.overlay?.contains(target as Node)) this.boundFocus(target as HTMLElement);
  }

  /** Adds options that have arrived while the list is open. What the user has ticked stays ticked. */
  private async refreshList(): Promise<void> {
    const { multiple } = this;
    const { overlay } = this.list;
    const ticked = overlay && multiple ? ((await readChoice(overlay)) as unknown[] | undefined) : undefined;
    this.menuOptions = this.selectOptionElementList.map(toRow);
    if (ticked) {
      // Options that the page has loaded again hold new records.
      const isTicked = (value: unknown) => ticked.some(other => compareOptionValues(value, other, this.compareWith));
      for (const row of this.menuOptions) row.selected = isTicked(row.value);
    }
    const list = overlay?.querySelector<HTMLZuvMenuContainerElement>(LISTS);
    // The popover gets its list only when all files have loaded.
    if (overlay && !list && !isDialog(overlay)) Object.assign(overlay, { componentProps: this.listSettings });
    if (!overlay || !list) return;
    if (!isDialog(overlay)) {
      list.items = this.menuOptions;
      if (!this.tree) list.filterable = this.shouldFilter;
      list.style.height = '';
    }
    await new Promise(requestAnimationFrame);
    if (overlay !== this.list.overlay) return;
    if (!isDialog(overlay)) fitSelectPopover(overlay);
    // The row that had the focus is gone, or there was none before.
    if (hasFocusInside(overlay)) this.boundFocus();
    else await this.focusList(overlay);
  }

  /** Only a row or the OK button passes on a choice; closing the list in any other way changes nothing. */
  private takeChoice(choice: unknown) {
    if (choice && typeof choice === 'object' && 'value' in choice) this.choose(choice.value);
    else this.zuvCancel.emit();
  }

  // Focus, keys and pointer

  @Listen('focus')
  protected onExternalFocus() {
    this.list.focus();
  }

  @Listen('blur')
  protected onExternalBlur() {
    this.list.blur();
  }

  private handleBlurred() {
    this.isValid = !this.required || !isEmptyValue(this.value);
    this.zuvBlur.emit();
  }

  @Listen('click')
  protected onClick({ target }: MouseEvent) {
    if (this.list.overlay?.contains(target as Node)) return;
    this.byKey = false;
    void this.open();
  }

  @Listen('keydown')
  protected onkeydown(event: KeyboardEvent) {
    if (event.target !== this.host || this.disabled) return;
    this.typeAhead.press(event);
    if (!this.list.isOpenedBy(event)) return;
    this.byKey = true;
    void this.open();
  }

  @Listen('keyup')
  protected findOptionKeyupListener(event: KeyboardEvent) {
    if (event.target !== this.host || this.disabled || this.list.isOpen) return;
    if (isPressedElsewhere(this.host, event)) return;
    const match = this.typeAhead.release(event, this.selectOptionElementList, this.currOption);
    if (!match) return;
    this.currOption = match;
    if (!this.multiple) this.choose(match.value);
  }

  /** Type-ahead in the open list, where letters move the focus. */
  private findRow = (event: Event) => {
    if (this.shouldFilter) return;
    const selectItems = Array.from(
      this.list.overlay!.querySelectorAll<HTMLZuvSelectItemElement>('zuv-select-item, zuv-checkbox'),
    );
    const rowOf = (option: SelectOption) => selectItems.find(({ value }) => value === option.value);
    const focused = selectItems.find(
      row => row === document.activeElement && !row.classList.contains('zuv-select-item-focus-hidden'),
    );
    const options = this.selectOptionElementList;
    const current = focused ? options.find(option => rowOf(option) === focused) : this.currOption;
    const match = this.typeAhead.release(event as KeyboardEvent, options, current);
    if (!match) return;
    this.currOption = match;
    void rowOf(match)?.setFocus();
  };

  @Listen('keydown', { target: 'document' })
  protected keyDownHandler(event: KeyboardEvent) {
    if (this.list.overlay?.contains(event.target as Node)) this.typeAhead.press(event);
  }

  @Watch('disabled')
  protected closeWhenDisabled() {
    if (this.disabled) void this.close();
  }

  // Reporting the field's state

  @Watch('required')
  protected reportRequired() {
    if (!this.required) this.isValid = true;
    if (this.didInit) this.zuvInputRequired.emit({ required: this.required });
  }

  @Watch('disabled')
  @Watch('error')
  @Watch('selectState')
  @Watch('placeholder')
  @Watch('isValid')
  protected followState() {
    if (this.didInit) this.sendState();
  }

  private sendState() {
    this.zuvStyle.emit(fieldStateOf(this));
  }

  private nameHost() {
    this.ownName.write(this.counter, this.texts.join(', '));
  }

  /** The labels of what is chosen. */
  private get texts(): string[] {
    return this.choice.getLabels(this.selectOptionElementList);
  }

  private get counter(): string | undefined {
    const { length } = this.texts;
    if (!this.multiple || !this.displayMultipleValues || length < 2) return undefined;
    return `${length} ${translateComponentText(tembraConfig.get('_t'), 'SELECT.MULTI_OVERFLOW.message', 'selected')}`;
  }

  // Drawing

  private renderValue() {
    const { texts } = this;
    if (!texts.some(text => text)) return this.placeholder;
    if (!this.displayMultipleValues) return texts.join(', ');
    return texts.flatMap((text, index) => [index > 0 && ', ', <span class="zuv-select-option">{text}</span>]);
  }

  /** The search field is cleared as the list opens: the page's form must not take that for a new value. */
  private keepInside = (event: Event) => {
    if (this.host.contains(event.target as Node)) event.stopPropagation();
  };

  private renderDialog() {
    const { tree, shouldFilter, maxWidthMobile, host } = this;
    return (
      <zuv-dialog
        cssClass={['zuv-menu', 'zuv-match-width']}
        contentType="menu"
        readyOk
        footerDivider
        headerDivider
        da={`zuv-dialog-for-select-with-id-${host.id || 'missing-id'}`}
        withButtonGroup
        trapFocus
        hasOk={this.multiple}
        hasHeader={shouldFilter && !tree}
        removeHeaderTop
        aria-label={this.ownName.label}
        cancelString={this.cancelText}
        okString={this.okText}
        maxWidth={tree && maxWidthMobile === 'max-content' ? '28rem' : maxWidthMobile || 'none'}
        key={`dialog-${this.list.dialogNumber}`}>
        <div slot="header-bottom-content" class={{ 'search-container-no-filter': !shouldFilter }}>
          {shouldFilter && !tree && (
            <zuv-searchbar
              class="zuv-menu-dialog-search"
              inputAriaLabel={translateComponentText(
                tembraConfig.get('_t'),
                'SELECT.SEARCH_ARIA_LABEL.message',
                'Search in the list of options below',
              )}
              isBorderless
              debounce={0}
              placeholder={this.searchPlaceholder}
              onZuvChange={this.keepInside}></zuv-searchbar>
          )}
        </div>
        <div class="list">{this.dialogInternals()}</div>
      </zuv-dialog>
    );
  }

  private dialogInternals() {
    if (this.tree) return <zuv-tree-menu-container {...this.treeSettings} inDialog></zuv-tree-menu-container>;
    return <zuv-menu-container {...this.menuSettings} dialog></zuv-menu-container>;
  }

  render() {
    const { disabled } = this;
    const value = this.renderValue();
    return (
      <Host
        role="button"
        tabindex={disabled ? '-1' : '0'}
        aria-haspopup={this.isListBox ? 'listbox' : 'dialog'}
        aria-expanded={this.list.isOpen ? 'true' : null}
        aria-disabled={disabled ? 'true' : null}
        aria-invalid={String(isInvalid(this))}
        aria-describedby={getDescription(this.host)}
        class={{
          'zuv-in-item': isInsideTag('zuv-item', this.host),
          'zuv-select-disabled': disabled,
          'has-value': !isEmptyValue(this.value),
          'zuv-has-placeholder': this.placeholder !== null,
          'has-focus': this.list.hasFocus,
          'zuv-small-font': this.smallFont,
        }}>
        <div
          // On one line, so that the values that fit can be counted.
          class={{ 'zuv-select-value': true, 'single-line': this.multiple && this.displayMultipleValues }}
          aria-hidden="true"
          data-selected-counter={this.counter}
          ref={box => (this.valueBox = box)}>
          <div class={{ 'select-text': true, 'select-placeholder': value === this.placeholder }}>{value}</div>
        </div>
        {/* No slot: the options stay where the page put them. Moving a thousand of them takes a second. */}
        {this.list.dialogNumber > 0 && this.renderDialog()}
      </Host>
    );
  }
}

const isDialog = (overlay: ListOverlay) => overlay.localName === 'zuv-dialog';

/** Whether the focus is in the list, its search field or a button, not just on the panel around them. */
function hasFocusInside(overlay: ListOverlay): boolean {
  const panel = overlay.querySelector('.dialog-wrapper, .popover-content');
  const { activeElement } = document;
  return !!panel && panel !== activeElement && panel.contains(activeElement);
}

function hasOption(node: Node): boolean {
  const tags = 'zuv-select-option, option';
  return isElementNode(node) && (node.matches(tags) || node.querySelector(tags) !== null);
}

function isSameList(before: SelectOption[], now: SelectOption[]): boolean {
  const isSame = (a: SelectOption, b: SelectOption) =>
    a.element === b.element && a.label === b.label && a.value === b.value && a.disabled === b.disabled;
  return before.length === now.length && before.every((option, index) => isSame(option, now[index]));
}

/** The line below the chosen rows leaves room for the scroll bar. */
function spaceChosenRows(list: HTMLElement, isInDialog: boolean) {
  const scroller = isInDialog ? list.parentElement : list.querySelector('zuv-select-item-group');
  if (!scroller || scroller.scrollHeight <= scroller.clientHeight) return;
  list.querySelector('.zuv-group-selected-items')?.classList.add('zuv-margin-xs-right');
}
