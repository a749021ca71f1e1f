import { Component, Element, Event, type EventEmitter, Host, Method, Prop, State, Watch, h } from '@stencil/core';
import { KeyCode, tembraConfig, trackComponentUsage, translateComponentText } from '../../../utils';
import { type FieldState, reportChanges, showText } from '../../field/field-state';

/** A search field without a frame; pages use `zuv-searchbar`. */
@Component({ tag: 'zuv-search', styleUrl: 'zuv-search.scss', scoped: true })
export class ZuvSearch {
  private nativeInput?: HTMLInputElement;
  private searchBar: HTMLZuvSearchbarElement | null = null;
  private labeledInputAriaLabel = '';
  private hasLoaded = false;
  private changes = reportChanges<{ value: string }>({ emit: detail => this.zuvChange.emit(detail) }, 0);

  @Element() private host!: HTMLElement;

  /** Accessible name of the button that empties the field. */
  @Prop() clearAriaLabel?: string;
  /** Milliseconds without a change after which `zuvChange` is sent. Enter and leaving the field send it at once. */
  @Prop() debounce = 250;
  @Prop() placeholder?: string;
  @Prop({ mutable: true }) value?: string | null = '';
  @Prop() disabled = false;
  /** The field sits on a dark surface. */
  @Prop() isDark = false;
  @Prop() inputAriaLabel?: string;
  /** Neither placeholder nor search button. */
  @Prop() isQuery = false;
  /** Shown above the text, instead of the placeholder. */
  @Prop() label = '';

  @State() private focused = false;

  /** `value` has changed, by the user or the page. */
  @Event() zuvChange!: EventEmitter<{ value: string }>;
  /** The user has typed; carries the native event, or nothing when the field was emptied with its button. */
  @Event() zuvSearchInput!: EventEmitter<InputEvent | undefined>;
  @Event() zuvSearchClear!: EventEmitter<void>;
  /** The focus has come by the keyboard. */
  @Event() zuvFocus!: EventEmitter<void>;
  @Event() zuvBlur!: EventEmitter<void>;
  /** @internal */
  @Event() zuvStyle!: EventEmitter<FieldState>;
  /** A key other than Tab was released in the field. */
  @Event() zuvTyping!: EventEmitter<void>;

  componentWillLoad() {
    this.debounceChanged();
    this.searchBar = this.host.closest('zuv-searchbar');
    this.labeledInputAriaLabel = this.inputAriaLabel ? `${this.inputAriaLabel}, ` : '';
    this.hasLoaded = true;
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  private get getValue() {
    return this.value ?? '';
  }

  @Watch('debounce')
  protected debounceChanged() {
    this.changes.flush();
    this.changes = reportChanges(this.zuvChange, this.debounce);
  }

  @Watch('value')
  protected valueChanged() {
    if (!this.hasLoaded) return;
    const value = this.getValue;
    if (this.nativeInput) showText(this.nativeInput, value);
    this.changes.emit({ value });
  }

  @Method()
  async setFocus(): Promise<void> {
    this.nativeInput?.focus();
  }

  @Method()
  async getInputElement(): Promise<HTMLInputElement> {
    return this.nativeInput!;
  }

  @Method()
  async getSelectionStart(): Promise<number | null> {
    return this.nativeInput!.selectionStart;
  }

  @Method()
  async getSelectionEnd(): Promise<number | null> {
    return this.nativeInput!.selectionEnd;
  }

  private onInput = (event: InputEvent) => {
    this.value = this.nativeInput!.value;
    this.zuvSearchInput.emit(event);
  };

  private onFocus() {
    this.focused = true;
    this.zuvStyle.emit({ focus: true });
    this.zuvFocus.emit();
  }

  private onBlur = () => {
    // When users go from the field to a button, they expect it to use what they typed last.
    this.changes.flush();
    this.focused = false;
    this.zuvStyle.emit({ focus: false });
    this.zuvBlur.emit();
  };

  private searchNow = ({ keyCode }: KeyboardEvent) => {
    if (keyCode === KeyCode.ENTER) this.changes.flush();
  };

  private handleInputKey = ({ keyCode }: KeyboardEvent) => {
    if (keyCode === KeyCode.TAB) this.onFocus();
    else this.zuvTyping.emit();
  };

  private onClearInput(event?: Event) {
    this.zuvSearchClear.emit();
    this.nativeInput?.focus();
    // Else the press would take the focus away again, and a touch would come a second time as a click.
    event?.preventDefault();
    event?.stopPropagation();
    if (!this.getValue) return;
    this.value = '';
    this.zuvSearchInput.emit();
  }

  private clearByPointer = (event: Event) => this.onClearInput(event);

  /** Does nothing for the click that follows a press, which has already emptied the field. */
  private clearByClick = () => {
    if (this.getValue) this.onClearInput();
  };

  /** Enter acts on keyup, as Space does, because the button disappears once the field is empty. */
  private holdEnter = (event: KeyboardEvent) => {
    if (event.keyCode === KeyCode.ENTER) event.preventDefault();
  };

  private onKeyUp = (event: KeyboardEvent) => {
    if (event.keyCode !== KeyCode.SPACE && event.keyCode !== KeyCode.ENTER) return;
    event.preventDefault();
    this.onClearInput();
    void this.setFocus();
    this.focused = true;
  };

  private getPlaceholderText() {
    if (this.isQuery) return '';
    return this.placeholder || translateComponentText(tembraConfig.get('_t'), 'SEARCH.PLACEHOLDER.message', 'Search');
  }

  private renderInput() {
    const { label, disabled } = this;
    const input = (
      <input
        class="search-input"
        type="search"
        disabled={disabled}
        value={this.getValue}
        placeholder={label ? '' : this.getPlaceholderText()}
        aria-label={label ? `${this.labeledInputAriaLabel}${label}` : this.inputAriaLabel}
        autoComplete="off"
        onInput={this.onInput}
        onBlur={this.onBlur}
        onKeyDown={this.searchNow}
        onKeyUp={this.handleInputKey}
        ref={input => (this.nativeInput = input)}
      />
    );
    if (!label) return input;
    return (
      <zuv-input-container isLabeledSearch noBottomMargin class={{ 'zuv-input-container-is-disabled': disabled }}>
        <zuv-label onClick={() => this.nativeInput?.focus()}>{label}</zuv-label>
        {input}
      </zuv-input-container>
    );
  }

  private renderButton() {
    const { disabled, isDark } = this;
    if (this.getValue) {
      return (
        <zuv-button
          key="clear"
          iconOnly
          emphasis="low"
          disabled={disabled}
          isDark={isDark}
          smallHover={!!this.searchBar && this.searchBar.height !== 'large'}
          aria-label={
            this.clearAriaLabel || translateComponentText(tembraConfig.get('_t'), 'SEARCH.CLEAR.message', 'Clear')
          }
          onMouseDown={this.clearByPointer}
          onTouchStart={this.clearByPointer}
          onClick={this.clearByClick}
          onKeyDown={this.holdEnter}
          onKeyUp={this.onKeyUp}>
          <zuv-icon slot="icon-only" name="clear-empty" isDark={isDark}></zuv-icon>
        </zuv-button>
      );
    }
    if (!this.label || this.isQuery) return null;
    return (
      <zuv-button
        key="search"
        iconOnly
        emphasis="low"
        disabled={disabled}
        isDark={isDark}
        aria-label={translateComponentText(tembraConfig.get('_t'), 'SEARCH.PLACEHOLDER.message', 'Search')}>
        <zuv-icon slot="icon-only" name="search" isDark={isDark}></zuv-icon>
      </zuv-button>
    );
  }

  render() {
    const { label, disabled, isDark } = this;
    return (
      <Host
        class={{
          'zuv-has-value': !!this.getValue,
          'zuv-has-focus': this.focused,
          'zuv-is-disabled': disabled,
          'zuv-search-disabled': disabled,
          'zuv-is-dark': isDark,
          'zuv-labeled-search': !!label,
          'zuv-labeled-query-search': this.isQuery,
        }}>
        {!label && (
          <div class="icon-div">
            <zuv-icon icon="search" aria-hidden="true" class="search-search-icon" isDark={isDark}></zuv-icon>
          </div>
        )}
        <div class="input-div">{this.renderInput()}</div>
        <div class={{ 'clear-div': true, 'zuv-search-filter': !!this.searchBar?.hasFilter }}>{this.renderButton()}</div>
      </Host>
    );
  }
}
