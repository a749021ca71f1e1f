import { Component, Element, Event, type EventEmitter, Host, Method, Prop, State, h } from '@stencil/core';
import { trackComponentUsage } from '../../../utils';
import type { FieldState } from '../../field/field-state';

/** A search field in its frame, with a filter button in the slot "filter". */
@Component({ tag: 'zuv-searchbar', styleUrl: 'zuv-searchbar.scss', scoped: true })
export class ZuvSearchbar {
  private search?: HTMLZuvSearchElement;
  /** The text in the field. A new `value` from the page gets there with the next render. */
  private fieldText?: string | null;

  @Element() private host!: HTMLElement;

  @Prop() inputAriaLabel?: string;
  /** Milliseconds without a change after which `zuvChange` is sent; 250 unless set. */
  @Prop() debounce?: number;
  @Prop() placeholder?: string;
  @Prop({ mutable: true }) value?: string | null;
  /** Accessible name of the button that empties the field. */
  @Prop() clearAriaLabel?: string;
  /** Shown above the text, instead of the placeholder. */
  @Prop() label = '';
  @Prop() isBorderless = false;
  /** "large" or "small". */
  @Prop() height?: string;
  @Prop() smallFont = false;
  /** A line before the filter button. */
  @Prop() hasDivider = false;
  @Prop() roundedBorder = false;
  /** The bar is on a dark surface. */
  @Prop() darkBackground = false;
  @Prop() disabled = false;
  /** Room for the slot "filter". */
  @Prop() hasFilter = false;
  /** Neither placeholder nor search button. */
  @Prop() isQuery = false;

  @State() private focused = false;

  /** `value` has changed, by the user or the page. */
  @Event() zuvChange!: EventEmitter<{ value: string }>;
  /** The field was emptied with its button. */
  @Event() zuvClear!: EventEmitter<void>;
  /** The user has typed; carries the native event, or nothing after a clear. */
  @Event() zuvInput!: EventEmitter<InputEvent | undefined>;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  /** Moves the focus into the field; with true it shows, as after a key. */
  @Method()
  async setFocus(visible = false): Promise<void> {
    await this.search?.setFocus();
    if (visible) this.focused = await this.hasFocus();
  }

  /** Whether the user is typing into the field. */
  @Method()
  async hasFocus(): Promise<boolean> {
    return (await this.getInputElement()).matches(':focus');
  }

  @Method()
  async getInputElement(): Promise<HTMLInputElement> {
    return this.search!.getInputElement();
  }

  @Method()
  async getSelectionStart(): Promise<number | null> {
    return this.search!.getSelectionStart();
  }

  @Method()
  async getSelectionEnd(): Promise<number | null> {
    return this.search!.getSelectionEnd();
  }

  private onZuvClear = () => {
    this.zuvClear.emit();
  };

  /** Updates `value` at once. Otherwise, emptying it while `zuvChange` is still delayed would change nothing. */
  private onZuvInput = ({ detail }: CustomEvent<InputEvent | undefined>) => {
    this.value = this.fieldText = this.search!.value;
    this.zuvInput.emit(detail);
  };

  /** Makes sure that listeners get each change once, and that the bar already has the text. */
  private onZuvChange = (event: CustomEvent<{ value: string }>) => {
    event.stopPropagation();
    // A delayed change must not replace the text that the page has set since.
    if (this.value !== this.fieldText) return;
    this.value = this.fieldText = event.detail.value;
    this.zuvChange.emit(event.detail);
  };

  private onStyleChange = ({ detail }: CustomEvent<FieldState>) => {
    this.focused = detail['focus'];
  };

  render() {
    const { height, disabled, darkBackground, focused, label, hasFilter } = this;
    this.fieldText = this.value;
    return (
      <Host
        class={{
          'zuv-searchbar-large-height': height === 'large',
          'zuv-searchbar-small-height': height === 'small',
          'zuv-searchbar-is-borderless': this.isBorderless,
          'zuv-searchbar-round-border': this.roundedBorder,
          'zuv-searchbar-dark-background': darkBackground,
          'zuv-searchbar-dark-background-focused': darkBackground && focused,
          'zuv-searchbar-disabled': disabled,
          'zuv-searchbar-has-focus': focused,
          'zuv-searchbar-is-labeled': !!label,
        }}>
        <div class="zuv-searchbar-wrapper">
          <div class="zuv-search-atom-wrapper">
            <zuv-search
              class={{ 'zuv-search-atom': true, 'zuv-search-small-font': this.smallFont }}
              inputAriaLabel={this.inputAriaLabel}
              debounce={this.debounce}
              placeholder={this.placeholder}
              value={this.value}
              clearAriaLabel={this.clearAriaLabel}
              label={label}
              disabled={disabled}
              isDark={darkBackground}
              isQuery={this.isQuery}
              onZuvSearchClear={this.onZuvClear}
              onZuvSearchInput={this.onZuvInput}
              onZuvChange={this.onZuvChange}
              onZuvStyle={this.onStyleChange}
              ref={search => (this.search = search)}></zuv-search>
            {this.hasDivider && (
              <zuv-divider
                class="zuv-search-divider"
                direction="vertical"
                hasMargin={false}
                disabled={disabled}></zuv-divider>
            )}
            {hasFilter && (
              <div class="filter-button">
                <slot name="filter"></slot>
              </div>
            )}
          </div>
        </div>
      </Host>
    );
  }
}
