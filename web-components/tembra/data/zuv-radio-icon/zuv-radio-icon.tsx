import { Component, Element, Event, type EventEmitter, Host, Listen, Method, Prop, Watch, h } from '@stencil/core';
import { KeyCode, trackComponentUsage } from '../../utils';

export interface RadioIconDetail {
  value: any;
  text?: string;
  checked: boolean;
  focused: boolean;
}

/** The round mark of a single choice, without a label. It is unchecked only by its owner. */
@Component({ tag: 'zuv-radio-icon', styleUrl: 'zuv-radio-icon.scss', scoped: true })
export class ZuvRadioIcon {
  @Element() private host!: HTMLElement;

  /** Id of the element that labels the mark. */
  @Prop() labelId?: string;
  @Prop() name?: string;
  @Prop() disabled = false;
  @Prop({ reflect: true, mutable: true }) checked = false;
  /** Tab reaches the mark. */
  @Prop() focusable = true;
  @Prop() value?: any;

  /** The mark was checked or unchecked, by the user or by the page. Not sent inside a `zuv-radio-button`. */
  @Event() zuvSelect!: EventEmitter<RadioIconDetail>;
  /** The user has checked the mark with the arrow keys, Space or a screen reader. Focus alone doesn't check it. */
  @Event() zuvRadioIconChecked!: EventEmitter<{ checked: boolean }>;

  private nativeInput?: HTMLInputElement;
  private hasFocus = false;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Watch('checked')
  protected checkedChanged(checked: boolean) {
    if (this.nativeInput) this.nativeInput.checked = checked;
    if (this.host.parentElement?.classList.contains('zuv-radio-item-container')) return;
    this.zuvSelect.emit({ value: this.value, text: this.name, checked, focused: this.hasFocus });
  }

  @Method()
  async setFocus(): Promise<void> {
    this.nativeInput?.focus();
  }

  @Listen('click')
  protected handleOnClick() {
    if (!this.disabled && !this.checked) this.checked = true;
  }

  /** Passes the keys on to the native input, for an owner that has the focus itself. */
  @Listen('keydown')
  protected handleKeydown({ target, keyCode }: KeyboardEvent) {
    if (target === this.nativeInput || (keyCode !== KeyCode.ENTER && keyCode !== KeyCode.SPACE)) return;
    this.nativeInput?.dispatchEvent(new KeyboardEvent('keydown', { keyCode }));
  }

  private onFocus = () => {
    this.hasFocus = true;
  };

  private onBlur = () => {
    this.hasFocus = false;
  };

  /** The browser clicks the native input for the arrow keys, Space and screen readers. Touch and mouse don't reach it. */
  private onNativeClick = (event: MouseEvent) => {
    event.stopPropagation();
    this.checked = true;
    this.zuvRadioIconChecked.emit({ checked: true });
  };

  render() {
    const { disabled, checked } = this;
    return (
      <Host class={{ 'zuv-radio-icon-disabled': disabled }}>
        <input
          type="radio"
          tabIndex={disabled || !this.focusable ? -1 : 0}
          aria-labelledby={this.labelId}
          aria-checked={String(checked)}
          disabled={disabled}
          name={this.name}
          checked={checked}
          value={this.value}
          onClick={this.onNativeClick}
          onFocus={this.onFocus}
          onBlur={this.onBlur}
          ref={input => (this.nativeInput = input)}
        />
        <div class="zuv-radio-button-rippled"></div>
      </Host>
    );
  }
}
