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
import { colorNameToToken, isPressedElsewhere, trackComponentUsage } from '../../../utils';

const OFF_COLOR = 'rgba(0, 0, 0, 0.4)';
const KEYS = ['Space', 'Enter'];

let switchCount = 0;

/** Turns something on or off at once. */
@Component({ tag: 'zuv-switch', styleUrl: 'zuv-switch.scss', scoped: true })
export class ZuvSwitch {
  private readonly inputId = `zuv-sw-${switchCount++}`;
  private nativeInput?: HTMLInputElement;
  private hasLoaded = false;

  @Element() private host!: HTMLElement;

  @Prop({ mutable: true }) checked = false;
  @Prop() disabled = false;
  /** Colour name of the track while the switch is on. */
  @Prop() color = 'action';
  /** Reported with each change, like `value`. */
  @Prop() name = this.inputId;
  @Prop() value = 'on';
  /** Id of the element that labels the switch; without it, the switch's own text does. */
  @Prop() labelledBy?: string;

  @State() private hasFocus = false;

  /** `checked` has changed, by the user or the page. */
  @Event() zuvChange!: EventEmitter<{ checked: boolean; name: string; value: string }>;

  componentWillLoad() {
    this.hasLoaded = true;
    if (!this.labelledBy) this.host.id ||= `${this.inputId}-label`;
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Watch('checked')
  protected reportChange(checked: boolean) {
    if (this.hasLoaded) this.zuvChange.emit({ checked, name: this.name, value: this.value });
  }

  @Method()
  async setFocus(): Promise<void> {
    this.hasFocus = true;
    this.nativeInput?.focus();
  }

  /** The native check box does not switch by itself: it follows `checked` with the next render. */
  @Listen('click')
  protected toggleByClick(event: MouseEvent) {
    event.preventDefault();
    if (!this.disabled) this.checked = !this.checked;
  }

  @Listen('keyup')
  protected toggleByKey(event: KeyboardEvent) {
    if (!KEYS.includes(event.code) || isPressedElsewhere(this.host, event)) return;
    event.preventDefault();
    this.checked = !this.checked;
  }

  /** On a native check box Enter would send the form around it. */
  @Listen('keydown')
  protected keepForm(event: KeyboardEvent) {
    if (event.code === 'Enter') event.preventDefault();
  }

  render() {
    const { checked, disabled, hasFocus } = this;
    return (
      <Host
        role="presentation"
        class={{ 'zuv-switch-wrapper': true, 'zuv-switch-has-focus': hasFocus, 'zuv-disabled': disabled }}>
        <div class="zuv-switch">
          <input
            type="checkbox"
            role="switch"
            id={this.inputId}
            aria-labelledby={this.labelledBy ?? this.host.id}
            aria-checked={String(checked)}
            disabled={disabled}
            checked={checked}
            onFocus={() => (this.hasFocus = true)}
            onBlur={() => (this.hasFocus = false)}
            ref={input => (this.nativeInput = input)}
          />
          <span
            class="zuv-track"
            style={{ backgroundColor: checked && !disabled ? colorNameToToken(this.color) : OFF_COLOR }}></span>
        </div>
      </Host>
    );
  }
}
