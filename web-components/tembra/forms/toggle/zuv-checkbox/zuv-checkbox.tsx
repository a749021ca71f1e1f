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
import { KeyCode, isDarkBackground, makeUniqueId, trackComponentUsage } from '../../../utils';
import { type CheckedState, combineOptions, readState } from '../checked-state';
import { followNarrowScreen } from '../narrow-screen';
import type { CheckboxDetail } from '../zuv-checkbox-icon/zuv-checkbox-icon';

/** An entry in the list of a check box with `parent`. */
export interface ParentOption {
  checked?: boolean;
  disabled?: boolean;
  label?: string;
  value?: unknown;
}

export interface ParentDetail {
  checked: CheckedState;
  options: ParentOption[];
}

/**
 * A check box with its label. With `parent` it represents a list of `options`, which it shows below itself; its own
 * label then goes into the slot "parent".
 */
@Component({ tag: 'zuv-checkbox', styleUrl: 'zuv-checkbox.scss', scoped: true })
export class ZuvCheckbox {
  private readonly contentId = makeUniqueId('cb-content');
  private role = 'checkbox';
  private isOption = false;
  private isOnDark = false;
  private container?: HTMLElement;
  private box?: HTMLZuvCheckboxIconElement;
  /** The tabindex that the page set last, and the one that the element has now. */
  private pageTabIndex: string | null = null;
  private tabIndex?: string;
  private lastMouseOver?: Event;
  private stopFollowing?: () => void;

  @Element() private host!: HTMLElement;

  /** true, false, or "mixed" if the check box represents several items and only some are checked. */
  @Prop({ mutable: true }) checked: any = false;
  /** Sent with the form while the box is checked, together with `value` or "on". */
  @Prop() name?: string;
  /** Reported with each change. */
  @Prop() value?: any;
  @Prop({ reflect: true }) disabled = false;
  @Prop() fullWidth = false;
  @Prop() noRoundedCorners = false;
  /** Represents the list of `options`. */
  @Prop() parent = false;
  @Prop({ mutable: true }) options?: ParentOption[];
  /** Marks the row that represents others, also if a list has rendered it. */
  @Prop({ reflect: true, mutable: true }) isParent?: boolean;
  /** A row of a menu. */
  @Prop() isMenuCheckbox = false;
  /** A row of a menu in a dialog. */
  @Prop() isMenuDialogCheckbox = false;

  @State() private isMobile = false;

  /** The user has toggled the check box, or one of its `options`. */
  @Event() zuvCheckboxChanged!: EventEmitter<CheckboxDetail & { parent?: true; options?: ParentOption[] }>;
  @Event() zuvCheckboxDidLoad!: EventEmitter<{ element: HTMLElement }>;
  /** The pointer has moved onto the row. */
  @Event() zuvMousedOver!: EventEmitter<void>;
  @Event() zuvFocus!: EventEmitter<void>;
  @Event() zuvBlur!: EventEmitter<void>;

  connectedCallback() {
    this.stopFollowing = followNarrowScreen(isNarrow => (this.isMobile = isNarrow));
  }

  disconnectedCallback() {
    this.stopFollowing?.();
  }

  componentWillLoad() {
    this.isParent ??= this.parent;
    this.role =
      this.host.getAttribute('role') || (this.parent ? 'group' : this.isMenuCheckbox ? 'menuitem' : 'checkbox');
    this.isOption = this.role === 'option';
    this.host.id ||= makeUniqueId('cb');
    // Skipped for the rows of a menu: there can be many, and their list is always light.
    this.isOnDark = !this.isMenuCheckbox && isDarkBackground(this.host);
    this.followOptions();
  }

  componentWillRender() {
    const written = this.host.getAttribute('tabindex');
    if (written !== this.tabIndex) this.pageTabIndex = written;
    this.tabIndex = this.disabled || this.parent ? '-1' : (this.pageTabIndex ?? '0');
    if (written !== this.tabIndex) this.host.setAttribute('tabindex', this.tabIndex);
  }

  componentDidRender() {
    // The box toggles itself on a click, but the page may have reset the row since.
    if (this.box && this.box.checked !== this.checked) this.box.checked = this.checked;
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    if (!this.parent || !this.isParent) this.zuvCheckboxDidLoad.emit({ element: this.host });
  }

  @Watch('options')
  protected followOptions() {
    if (this.parent && this.options) this.checked = combineOptions(this.options);
  }

  @Method()
  async setFocus(): Promise<void> {
    if (this.isParent && !this.isOption) this.container?.querySelector<HTMLElement>('zuv-checkbox')?.focus();
    else this.host.focus();
  }

  private get detail(): CheckboxDetail {
    return { checked: readState(this.checked), label: this.host.innerText.trim(), value: this.value };
  }

  @Listen('click')
  protected toggle(event: MouseEvent) {
    event.stopPropagation();
    if (this.parent || this.disabled) return;
    this.checked = !readState(this.checked);
    this.zuvCheckboxChanged.emit(this.detail);
  }

  /** Keys on a link or button in the label are meant for that. */
  @Listen('keydown')
  protected handleKeyDown(event: KeyboardEvent) {
    const { keyCode, target, repeat } = event;
    if (target !== this.host || (keyCode !== KeyCode.SPACE && keyCode !== KeyCode.ENTER)) return;
    event.preventDefault();
    if (!repeat) this.host.click();
  }

  @Listen('zuvCheckboxParent')
  protected takeOptions({ detail }: CustomEvent<ParentDetail>) {
    if (!this.parent || this.disabled) return;
    this.options = detail.options;
    this.checked = detail.checked;
    this.zuvCheckboxChanged.emit({ ...this.detail, parent: true, options: this.options });
  }

  @Listen('mouseover', { passive: true })
  protected reportPointer(event: MouseEvent) {
    if (event === this.lastMouseOver) return;
    this.lastMouseOver = event;
    this.zuvMousedOver.emit();
  }

  @Listen('focus')
  protected reportFocus() {
    this.zuvFocus.emit();
  }

  @Listen('blur')
  protected reportBlur() {
    this.zuvBlur.emit();
  }

  private renderParent() {
    const { disabled, options, fullWidth, noRoundedCorners } = this;
    return (
      <zuv-checkbox-parent
        {...{ disabled, options, fullWidth, noRoundedCorners }}
        ref={(parent?: HTMLElement) => (this.container = parent)}>
        <slot name="parent"></slot>
      </zuv-checkbox-parent>
    );
  }

  private renderRow() {
    return (
      <div class="zuv-checkbox-item-container" ref={container => (this.container = container)}>
        <zuv-checkbox-icon
          role="none"
          checked={this.checked}
          parent={this.parent}
          disabled={this.disabled}
          stopPropagation={false}
          stopEmission
          name={this.name}
          value={this.value}
          ref={box => (this.box = box)}></zuv-checkbox-icon>
        <div class="checkbox-content" id={this.contentId}>
          <slot></slot>
        </div>
      </div>
    );
  }

  render() {
    const { disabled, fullWidth, noRoundedCorners, isMenuCheckbox, isOption, parent } = this;
    const isChecked = String(readState(this.checked) !== false);
    return (
      <Host
        role={this.role}
        aria-selected={isOption ? isChecked : null}
        aria-checked={parent || isMenuCheckbox ? null : isChecked}
        aria-disabled={disabled ? 'true' : null}
        class={{
          interactive: true,
          'zuv-option-checkbox': isOption,
          'zuv-menu-dialog-checkbox': this.isMenuDialogCheckbox,
          'zuv-item-disabled': disabled,
          'zuv-checkbox-full-width': fullWidth || isMenuCheckbox || noRoundedCorners || this.isMobile,
          'zuv-checkbox-no-rounded-corners': noRoundedCorners,
          'zuv-checkbox-parent': !!this.isParent && !parent,
          'zuv-on-dark': this.isOnDark,
        }}>
        {parent ? this.renderParent() : this.renderRow()}
      </Host>
    );
  }
}
