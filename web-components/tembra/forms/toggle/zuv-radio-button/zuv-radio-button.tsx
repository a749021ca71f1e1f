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
import { KeyCode, isDarkBackground, trackComponentUsage } from '../../../utils';
import { followNarrowScreen } from '../narrow-screen';

let rowCount = 0;
/** True while a chosen row clears the others: they are cleared because the choice has moved, not by the page. */
let isMovingOn = false;

/** One of several choices, with its label. Rows with the same `name`, or in one `zuv-radio-group`, exclude each other. */
@Component({ tag: 'zuv-radio-button', styleUrl: 'zuv-radio-button.scss', scoped: true })
export class ZuvRadioButton {
  private readonly labelId = `zuv-rb-${rowCount++}`;
  private radioIcon?: HTMLZuvRadioIconElement;
  private hasLoaded = false;
  private isOnDark = false;
  private stopFollowing?: () => void;

  @Element() private host!: HTMLElement;

  @Prop({ reflect: true }) name?: string;
  @Prop() disabled = false;
  /** Changes with the user's choice, so that a page can undo it by setting false. */
  @Prop({ mutable: true }) checked = false;
  @Prop() value?: any;
  /** A row of a menu. */
  @Prop() isMenuRadio = false;
  @Prop() fullWidth = false;
  @Prop() noRoundedCorners = false;
  /** Stands beside other rows. */
  @Prop() isHorizontal = false;

  @State() private isMobile = false;

  /** The row was chosen, perhaps again. */
  @Event() zuvSelect!: EventEmitter<{ value: any; checked: true; focused: false }>;
  /** The page has given the row another `value`. */
  @Event() zuvRadioButtonValueChange!: EventEmitter<{ name?: string; oldValue: unknown; newValue: unknown }>;
  /** @internal */
  @Event() zuvRadioButtonCleared!: EventEmitter<void>;
  @Event() zuvBlur!: EventEmitter<void>;

  connectedCallback() {
    this.stopFollowing = followNarrowScreen(isNarrow => (this.isMobile = isNarrow));
  }

  disconnectedCallback() {
    this.stopFollowing?.();
  }

  componentWillLoad() {
    this.isOnDark = !this.isMenuRadio && isDarkBackground(this.host);
    this.hasLoaded = true;
    if (!this.checked) return;
    this.clearOthers();
    this.select();
  }

  componentDidRender() {
    // The mark checks itself on a click, but the page may have reset the row since.
    if (this.radioIcon && this.radioIcon.checked !== this.checked) this.radioIcon.checked = this.checked;
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Watch('value')
  protected reportValue(newValue: unknown, oldValue: unknown) {
    if (this.hasLoaded) this.zuvRadioButtonValueChange.emit({ name: this.name, oldValue, newValue });
  }

  @Watch('checked')
  protected followChecked(checked: boolean) {
    if (!this.hasLoaded) return;
    if (checked) this.clearOthers();
    else if (!isMovingOn) this.zuvRadioButtonCleared.emit();
  }

  @Method()
  async setFocus(): Promise<void> {
    await this.radioIcon?.setFocus();
  }

  private select(event?: Event) {
    event?.preventDefault();
    this.checked = true;
    this.zuvSelect.emit({ value: this.value, checked: true, focused: false });
  }

  /** Unchecks the other rows, as native radio buttons do. */
  private clearOthers() {
    const { name, host } = this;
    if (!name) return;
    const root = (host.closest('form') ?? host.getRootNode()) as ParentNode;
    isMovingOn = true;
    for (const other of root.querySelectorAll('zuv-radio-button')) {
      if (other !== host && other.name === name && other.closest('form') === host.closest('form')) {
        other.checked = false;
      }
    }
    isMovingOn = false;
  }

  @Listen('click')
  protected selectByClick(event: MouseEvent) {
    if (this.disabled) return;
    this.select(event);
    // As a native label does, so that the arrow keys continue from here. A text field in the row keeps the focus.
    if (event.detail && !this.isMenuRadio && !this.host.matches(':focus-within')) void this.setFocus();
  }

  @Listen('keydown')
  protected handleKeyDown(event: KeyboardEvent) {
    const isOnMark = this.radioIcon?.contains(event.target as Node);
    if (!isOnMark || (event.keyCode !== KeyCode.ENTER && event.keyCode !== KeyCode.SPACE)) return;
    event.stopPropagation();
    this.select(event);
  }

  @Listen('focusout')
  protected reportBlur({ target }: FocusEvent) {
    if (this.radioIcon?.contains(target as Node)) this.zuvBlur.emit();
  }

  render() {
    const { disabled, name, checked, value, labelId, noRoundedCorners } = this;
    return (
      <Host
        class={{
          'zuv-radio-item-disabled': disabled,
          'zuv-radio-horizontal': this.isHorizontal,
          'zuv-radio-full-width': this.fullWidth || this.isMenuRadio || this.isMobile,
          'zuv-radio-no-rounded-corners': noRoundedCorners,
          'zuv-on-dark': this.isOnDark,
        }}>
        <div class="zuv-radio-item-container">
          <zuv-radio-icon
            {...{ labelId, disabled, name, checked, value }}
            onZuvRadioIconChecked={event => this.select(event)}
            ref={icon => (this.radioIcon = icon)}></zuv-radio-icon>
          <label id={labelId} class="radio-content">
            <slot></slot>
          </label>
        </div>
      </Host>
    );
  }
}
