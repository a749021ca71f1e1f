import { Component, Element, Event, type EventEmitter, Host, Listen, Method, Prop, State, h } from '@stencil/core';
import { KeyCode, toSafeMarkup, trackComponentUsage } from '../../../utils';

/** How long a chosen row shows that it was pressed before the list closes. */
const PRESS_TIME = 300;
const PRESSED = 'zuv-item-selected-animation';
const FOCUS_HIDDEN = 'zuv-select-item-focus-hidden';

/** A row in the list of a select or menu. */
@Component({ tag: 'zuv-select-item', styleUrl: 'zuv-select-item.scss', scoped: true })
export class ZuvSelectItem {
  @Element() private host!: HTMLElement;

  @Prop() label?: string;
  /** Reported when the row is chosen. */
  @Prop() value?: any;
  /** The row is the chosen one. */
  @Prop({ reflect: true }) selected = false;
  @Prop() disabled = false;
  /** Marks the row with a check while it is selected. */
  @Prop() showCheckIcon = false;
  /** Keeps room for an icon before the label. */
  @Prop() showIcon = false;
  @Prop() icon?: string;
  @Prop() iconColor?: string;
  /** The row opens another menu; choosing it leaves the list open. */
  @Prop() hasSubMenu = false;
  /** A second line. */
  @Prop() metaLabel?: string;
  @Prop() avatarSrc?: string;
  @Prop() avatarInitials?: string;
  @Prop() avatarColor?: string;
  /** Text whose first occurrence in the label is bold. */
  @Prop() highlight?: string;
  /** Markup in place of the label. */
  @Prop() customLabel?: string;
  /** Looks like a link, and leaves the list open. */
  @Prop() isButton = false;
  @Prop() small = false;
  /** Attributes for the row, in place of its own. */
  @Prop() attrs: Record<string, unknown> | null = null;
  @Prop() name?: string;
  @Prop() divider?: boolean;
  @Prop() heading?: string;
  @Prop() inputId?: string;

  @State() private brokenPicture?: string;

  /** The row was chosen in a list that marks its choice. */
  @Event() zuvSelected!: EventEmitter<{ value: unknown }>;
  /** The row was chosen: the list closes. */
  @Event() zuvDismiss!: EventEmitter<{ value: unknown; originalEvent: MouseEvent }>;
  /** The pointer has moved onto the row. */
  @Event() zuvMousedOver!: EventEmitter<void>;

  private isPressed = false;
  private lastY?: number;
  private pressTimer?: ReturnType<typeof setTimeout>;
  private safeLabel = '';

  async componentWillRender(): Promise<void> {
    if (this.customLabel) this.safeLabel = await toSafeMarkup(this.customLabel);
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  /** Focuses the row; with false, without a focus ring. */
  @Method()
  async setFocus(visible = true): Promise<void> {
    this.host.classList.toggle(FOCUS_HIDDEN, !visible);
    this.host.focus({ preventScroll: !visible });
  }

  @Listen('click')
  protected choose(originalEvent: MouseEvent) {
    this.host.classList.add(PRESSED);
    // A second tap before the list has closed is the same choice.
    if (this.pressTimer !== undefined) return;
    this.pressTimer = setTimeout(() => {
      this.pressTimer = undefined;
      // The list may be shown again with the same rows.
      this.host.classList.remove(PRESSED);
      const { value, disabled, hasSubMenu } = this;
      if (disabled || hasSubMenu) return;
      if (this.showCheckIcon) this.zuvSelected.emit({ value });
      if (!this.isButton) this.zuvDismiss.emit({ value, originalEvent });
    }, PRESS_TIME);
  }

  /** A key that is still held from opening the list chooses nothing. */
  @Listen('keydown')
  protected pressByKey({ keyCode, repeat }: KeyboardEvent) {
    if (this.disabled || this.hasSubMenu || repeat) return;
    if (keyCode === KeyCode.ENTER || keyCode === KeyCode.SPACE) this.host.click();
  }

  @Listen('mousedown', { passive: true })
  protected beginPress(event: MouseEvent) {
    this.isPressed = true;
    // The user may release the mouse outside the row.
    document.addEventListener('mouseup', () => this.endPress(), { once: true, capture: true });
    if (this.isButton) event.stopPropagation();
  }

  @Listen('mouseup', { passive: true })
  protected endPress() {
    this.isPressed = false;
  }

  /** A pressed row does not keep the focus. */
  @Listen('focus')
  protected refuseFocus({ target }: FocusEvent) {
    if (this.isPressed) (target as HTMLElement).blur();
  }

  /** Ignores a list that scrolls under a mouse at rest: the user hasn't pointed at a row. */
  @Listen('mouseover', { passive: true })
  protected reportPointer({ y }: MouseEvent) {
    if (y !== this.lastY) this.zuvMousedOver.emit();
    this.lastY = y;
  }

  private get ownAttributes(): Record<string, unknown> {
    if (this.host.classList.contains('empty-state-item')) return { ...this.attrs };
    return {
      role: 'option',
      'aria-selected': this.host.getAttribute('aria-selected'),
      'aria-disabled': this.disabled ? 'true' : undefined,
      ...this.attrs,
    };
  }

  private renderLabel() {
    const { label = '', highlight } = this;
    if (this.customLabel) return <div class="custom-label" innerHTML={this.safeLabel}></div>;
    const start = highlight ? label.toLowerCase().indexOf(highlight.toLowerCase()) : -1;
    if (!highlight || start < 0) return label;
    const end = start + highlight.length;
    return [label.slice(0, start), <b>{label.slice(start, end)}</b>, label.slice(end)];
  }

  private renderMark() {
    const { avatarSrc, avatarInitials, avatarColor, showCheckIcon } = this;
    const hasAvatar = !!(avatarSrc || avatarInitials);
    if (!showCheckIcon && !hasAvatar) return null;
    return (
      <div class={{ 'zuv-icon-wrapper': true, 'zuv-has-avatar': hasAvatar }}>
        {showCheckIcon && <zuv-icon name="checkmark"></zuv-icon>}
        {hasAvatar && (
          <zuv-avatar
            src={avatarSrc === this.brokenPicture ? undefined : avatarSrc}
            initials={avatarInitials}
            color={avatarColor}
            size="xs"
            onZuvError={() => (this.brokenPicture = avatarSrc)}></zuv-avatar>
        )}
      </div>
    );
  }

  render() {
    const { disabled, icon, isButton, metaLabel, hasSubMenu } = this;
    return (
      <Host
        {...this.ownAttributes}
        class={{
          'zuv-ssi-is-disabled': disabled,
          'zuv-ssi-has-submenu': hasSubMenu,
          'zuv-ssi-select-item': this.showCheckIcon,
          'zuv-ssi-selected': this.selected,
          'zuv-select-small': this.small,
          'zuv-button': isButton,
        }}>
        <div class={{ 'single-select-wrapper': true, 'zuv-single-select-has-meta': !!metaLabel }}>
          {this.showIcon && !isButton && (
            <div class="menu-icon-wrapper">
              {icon && <zuv-icon name={icon} color={disabled ? 'disabled' : this.iconColor || 'black'}></zuv-icon>}
            </div>
          )}
          {this.renderMark()}
          <div class="zuv-single-select-inner-container">
            <label class="inner-label">
              {this.renderLabel()}
              {metaLabel && (
                <zuv-label type="tertiary" style={{ display: 'block' }}>
                  {metaLabel}
                </zuv-label>
              )}
              {isButton && <zuv-icon color="action" icon="paginate-right"></zuv-icon>}
            </label>
            {hasSubMenu && (
              <div class="accordion-icon-wrapper">
                <zuv-icon class="paginate-right-icon" name="menu-caret-right"></zuv-icon>
              </div>
            )}
          </div>
        </div>
      </Host>
    );
  }
}
