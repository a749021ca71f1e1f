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
  h,
} from '@stencil/core';
import { ListField, isWide } from '../../../choices/list-field';
import type { ListOverlay } from '../../../choices/list-opener';
import { type DismissDetail, fitSelectPopover, openedFrom } from '../../../overlays/manager';
import {
  findFieldLabel,
  isInsideTag,
  syncFormHiddenInput,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../../utils';
import { type FieldState, getDescription } from '../../field/field-state';
import { FieldName } from '../field-name';
import { createSelectId } from '../select-id';
import { fieldStateOf, isInvalid } from '../select-state';
import { assignFirstAndLastChildElements } from '../zuv-select/select-list';
import { isEmptyValue } from '../zuv-select/select-option';

/** The role with which one of `dismissOnEvents` closes the overlay. */
const BY_CONTENT = 'content';

const splitNames = (names: string) => names.split(/[\s,]+/).filter(Boolean);
const text = (key: string, english: string) => translateComponentText(tembraConfig.get('_t'), key, english);

/**
 * A select whose list is the element's own content, usually a `zuv-tree`. The page keeps `value` and `selectText` up to
 * date. Put it into a `zuv-input-container`, with a `zuv-label`.
 */
@Component({ tag: 'zuv-select-custom', styleUrl: 'zuv-select-custom.scss', scoped: true })
export class ZuvSelectCustom {
  private readonly inputId = createSelectId();
  private fieldName!: FieldName;
  private readonly list = new ListField(() => this.host, {
    focused: () => this.zuvFocus.emit(),
    blurred: () => this.handleBlurred(),
    opened: overlay => this.handleOpened(overlay),
    closing: detail => this.handleClosing(detail),
    closed: wasOpen => this.handleClosed(wasOpen),
  });
  private showing = new AbortController();
  private byKey = false;
  /** Holds the content and the popover's panel while they are not shown. */
  private parking!: HTMLElement;
  private container!: HTMLElement;
  private panel!: HTMLElement;
  private didInit = false;

  @Element() private host!: HTMLElement;

  /** Sent with the form. */
  @Prop({ reflect: true }) value?: any;
  /** What the closed field shows. */
  @Prop() selectText?: string;
  /** Shown while there is no `selectText`. */
  @Prop() placeholder?: string;
  @Prop() name = this.inputId;
  /** Adds an OK button. */
  @Prop() multiple = false;
  @Prop() disabled = false;
  @Prop() error = false;
  /** "error" draws the field as wrong. */
  @Prop() selectState = 'secondary';
  /** Marks the label of the field with an asterisk, and the field as wrong when it is left empty. */
  @Prop() required = false;
  /** Names of the content's events that close the list, with commas between them. */
  @Prop() dismissOnEvents = '';
  /** Names of the content's events that are reported as `zuvChange`. */
  @Prop() changeOnEvents = '';
  /** Id of a message of the page that describes the field. */
  @Prop() ariaAlertId = '';
  @Prop() okString?: string;
  @Prop() cancelString?: string;
  /** Offers a search field; filtering the content is up to the page. */
  @Prop() filter = false;
  @Prop() searchPlaceholder?: string;
  @Prop() smallFont = false;
  /** CSS length; limits the list beside the field. */
  @Prop() maxWidthDesktop?: string;
  /** CSS length; limits the list on narrow screens. */
  @Prop() maxWidthMobile = 'max-content';

  @State() isValid = true;

  /** The text of the search field has changed. */
  @Event() zuvSearch!: EventEmitter<{ value?: string | null }>;
  /** The content has sent one of `changeOnEvents`. The value is that of the tree inside, or else the event's detail. */
  @Event() zuvChange!: EventEmitter<{ value: unknown }>;
  /** The list was closed without a choice. */
  @Event() zuvCancel!: EventEmitter<void>;
  /** OK was pressed; carries the value of the tree inside. */
  @Event() zuvAccept!: EventEmitter<{ value: unknown }>;
  @Event() zuvFocus!: EventEmitter<void>;
  @Event() zuvBlur!: EventEmitter<void>;
  /** @internal */
  @Event() zuvStyle!: EventEmitter<FieldState>;
  @Event() zuvPresented!: EventEmitter<void>;
  @Event() zuvDismissed!: EventEmitter<void>;
  /** @internal */
  @Event() zuvInputRequired!: EventEmitter<{ required: boolean }>;
  /** One of `dismissOnEvents` has closed the list; carries its detail. */
  @Event() zuvCustomDismiss!: EventEmitter<unknown>;

  componentWillLoad() {
    this.fieldName = new FieldName(this.host);
    this.sendState();
  }

  componentDidRender() {
    const { value } = this;
    syncFormHiddenInput(true, this.host, this.name, value == null ? null : String(value), this.disabled);
    const label = findFieldLabel(this.host);
    if (label) label.id = `${this.inputId}-lbl`;
    this.list.rendered();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.didInit = true;
    this.reportRequired();
    this.sendState();
  }

  disconnectedCallback() {
    // Moving the element within the document disconnects it for a moment, too.
    queueMicrotask(() => {
      if (!this.host.isConnected) void this.close();
    });
  }

  /** Opens the list: beside the field, or on a narrow screen in a dialog. Does nothing if it is disabled or open. */
  @Method()
  async open(event?: Event): Promise<HTMLElement | undefined> {
    if (this.disabled || this.list.isOpen) return undefined;
    this.byKey = event?.type === 'keydown';
    return this.list.open(() => this.createList(), openedFrom(this.host));
  }

  @Method()
  async close(): Promise<void> {
    await this.list.close();
  }

  private async createList(): Promise<ListOverlay> {
    this.showing.abort();
    this.showing = new AbortController();
    this.followContent(this.showing.signal);
    if (!isWide()) {
      const dialog = await this.list.renderDialog();
      dialog.querySelector('.dialog-place')!.append(this.container);
      return dialog;
    }
    // The popover is made at the end of the page: inside the field, later fields would be drawn over it.
    this.panel.querySelector('.zuv-popover-container')!.append(this.container);
    return this.list.createPopover({
      component: this.panel,
      cssClass: 'zuv-custom',
      maxWidth: this.maxWidthDesktop ?? 'none',
      ariaLabel: this.fieldName.text || null,
    });
  }

  private followContent(signal: AbortSignal) {
    const listen = (names: string, react: (detail: unknown) => unknown) => {
      for (const name of splitNames(names)) {
        this.container.addEventListener(name, event => react((event as CustomEvent).detail), { signal });
      }
    };
    listen(this.changeOnEvents, async detail => this.zuvChange.emit({ value: await this.readValue(detail) }));
    listen(this.dismissOnEvents, detail => this.list.overlay?.dismiss(detail, BY_CONTENT));
  }

  private async readValue(otherwise?: unknown): Promise<unknown> {
    const tree = this.container.querySelector('zuv-tree');
    return tree ? tree.getTreeValue() : otherwise;
  }

  private handleOpened(overlay: ListOverlay) {
    const { signal } = this.showing;
    this.zuvPresented.emit();
    const bound = (currentItem?: HTMLElement) =>
      assignFirstAndLastChildElements(overlay, { hasSearch: this.filter, multiple: this.multiple, currentItem });
    const changes = new MutationObserver(() => {
      if (overlay.localName !== 'zuv-dialog') fitSelectPopover(overlay);
      bound();
    });
    changes.observe(this.container, { childList: true, subtree: true });
    signal.addEventListener('abort', () => changes.disconnect());
    // In a tree Tab stops at the current row.
    this.container.addEventListener('zuvTreeItemSelected', ({ target }) => bound(target as HTMLElement), { signal });
    bound();
    void this.container.querySelector('zuv-tree-item')?.select(this.byKey);
  }

  private async handleClosing({ data, role }: DismissDetail) {
    this.showing.abort();
    if (role === BY_CONTENT) this.zuvCustomDismiss.emit(data);
    else if (data) this.zuvAccept.emit({ value: await this.readValue(data.value) });
    else this.zuvCancel.emit();
  }

  private handleClosed(wasOpen: boolean) {
    this.showing.abort();
    this.parking.append(this.container, this.panel);
    if (!wasOpen) return;
    if (document.activeElement === document.body) this.host.focus();
    this.zuvDismissed.emit();
  }

  private handleBlurred() {
    this.isValid = !this.required || !isEmptyValue(this.value);
    this.zuvBlur.emit();
  }

  @Listen('click')
  protected onClick(event: MouseEvent) {
    if (!this.list.overlay?.contains(event.target as Node)) void this.open(event);
  }

  @Listen('keydown')
  protected onkeydown(event: KeyboardEvent) {
    if (this.list.isOpenedBy(event)) void this.open(event);
  }

  @Listen('focus')
  protected onExternalFocus() {
    this.list.focus();
  }

  @Listen('blur')
  protected onExternalBlur() {
    this.list.blur();
  }

  @Watch('required')
  protected reportRequired() {
    if (!this.required) this.isValid = true;
    if (this.didInit) this.zuvInputRequired.emit({ required: this.required });
  }

  @Watch('value')
  @Watch('disabled')
  @Watch('error')
  @Watch('selectState')
  @Watch('isValid')
  protected followState() {
    if (!isEmptyValue(this.value)) this.isValid = true;
    if (this.disabled) void this.close();
    if (this.didInit) this.sendState();
  }

  private sendState() {
    this.zuvStyle.emit(fieldStateOf(this));
  }

  private get okText() {
    return this.okString || text('SELECT.OK_STRING.message', 'OK');
  }

  private reportSearch = (event: CustomEvent<{ value?: string | null }>) => {
    event.stopPropagation();
    this.zuvSearch.emit(event.detail);
  };

  private renderSearch(className: string, height?: string) {
    return (
      <zuv-searchbar
        class={className}
        isBorderless
        debounce={0}
        {...(height && { height })}
        placeholder={this.searchPlaceholder}
        inputAriaLabel={text('SELECT.SEARCH_ARIA_LABEL.message', 'Search in the list of options below')}
        onZuvChange={this.reportSearch}></zuv-searchbar>
    );
  }

  private renderPanel() {
    return (
      <div class="zuv-custom-select-popover-container" ref={panel => (this.panel = panel!)}>
        <div>
          {this.filter && [
            this.renderSearch('zuv-custom-select-search', 'large'),
            <zuv-divider hasMargin={false}></zuv-divider>,
          ]}
        </div>
        <div class="zuv-popover-container"></div>
        <zuv-divider hasMargin={false}></zuv-divider>
        {this.multiple && (
          <div class="zuv-select-footer">
            <zuv-button
              emphasis="low"
              data-automation="zuv-menu-container-button-ok"
              aria-label={this.okText}
              onClick={originalEvent => this.list.overlay?.dismiss({ originalEvent })}>
              {this.okText}
            </zuv-button>
          </div>
        )}
      </div>
    );
  }

  private renderDialog(label: string) {
    const { filter } = this;
    return (
      <zuv-dialog
        cssClass={['zuv-menu', 'zuv-match-width']}
        contentType="menu"
        da={`zuv-dialog-for-select-with-id-${this.host.id || 'missing-id'}`}
        aria-label={label}
        readyOk
        footerDivider
        withButtonGroup
        trapFocus
        removeHeaderTop
        hasOk={this.multiple}
        hasHeader={filter}
        okString={this.okText}
        cancelString={this.cancelString || text('SELECT.CANCEL_STRING.message', 'Cancel')}
        maxWidth={this.maxWidthMobile || 'none'}
        key={`dialog-${this.list.dialogNumber}`}>
        <div slot="header-bottom-content" class={{ 'search-container-no-filter': !filter }}>
          {filter && this.renderSearch('zuv-menu-dialog-search')}
        </div>
        <div class="dialog-place"></div>
      </zuv-dialog>
    );
  }

  render() {
    const { disabled, selectText } = this;
    const label = this.fieldName.text;
    return (
      <Host
        role="button"
        tabindex={disabled ? '-1' : '0'}
        aria-haspopup={this.multiple || this.filter || !isWide() ? 'dialog' : 'listbox'}
        aria-expanded={this.list.isOpen ? 'true' : null}
        aria-disabled={disabled ? 'true' : null}
        aria-label={label ? [label, selectText].filter(Boolean).join(': ') : null}
        aria-invalid={String(isInvalid(this))}
        aria-describedby={this.ariaAlertId || getDescription(this.host)}
        class={{
          'zuv-in-item': isInsideTag('zuv-item', this.host),
          'zuv-select-disabled': disabled,
          'has-value': !!this.value,
          'zuv-has-placeholder': this.placeholder !== null,
          'has-focus': this.list.hasFocus,
          'zuv-small-font': this.smallFont,
          'zuv-expanded': this.list.isOpen,
        }}>
        <div class={{ 'select-text': true, 'select-placeholder': !selectText }} aria-hidden={label ? 'true' : null}>
          {selectText || this.placeholder}
        </div>
        <div hidden ref={parking => (this.parking = parking!)}>
          {this.renderPanel()}
          <div class="zuv-container" ref={container => (this.container = container!)}>
            <slot></slot>
          </div>
        </div>
        {this.list.dialogNumber > 0 && this.renderDialog(label)}
      </Host>
    );
  }
}
