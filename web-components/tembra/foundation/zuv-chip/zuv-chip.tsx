import {
  Component,
  Element,
  Event,
  type EventEmitter,
  h,
  Host,
  Listen,
  Method,
  Prop,
  State,
  Watch,
} from '@stencil/core';
import { assertHTMLElement, isInsideTag, trackComponentUsage } from '../../utils';

/** A pill that represents one item: a filter, a choice, a person. */
@Component({ tag: 'zuv-chip', styleUrl: 'zuv-chip.scss', scoped: true })
export class ZuvChip {
  @Element() private host!: HTMLElement;

  /** Properties for the chip's avatar, such as `initials`. */
  @Prop() avatarProps?: Record<string, unknown>;
  /** Picture of the chip's avatar. */
  @Prop() avatarSrc?: string;
  @Prop() disabled = false;
  /** Shows a close icon. The chip does not remove itself: listen for `zuvOnDismiss`. */
  @Prop() isDismissible = false;
  /** Accessible name of the close icon. */
  @Prop() dismissAriaLabel?: string;
  /** The close icon's `data-automation`. */
  @Prop() dismissAttribute?: string;
  /** Called after `zuvOnDismiss`. */
  @Prop() dismissHandler?: () => void;
  @Prop() error = false;
  /** Name of an icon before the text. */
  @Prop() icon = '';
  /** Looks as if it can be dragged; moving it is up to the page. */
  @Prop() isDraggable = false;
  /** The chip is for information only: it cannot be focused or pressed. */
  @Prop() nonActionable = false;
  @Prop({ reflect: true }) selected = false;
  /** Carried for the page; the chip does not use it. */
  @Prop({ reflect: true }) value?: any;

  @State() mousedown = false;
  @State() private brokenPicture?: unknown;

  /** The close icon was pressed. */
  @Event() zuvOnDismiss!: EventEmitter<void>;

  private container?: HTMLElement;
  private avatar: Record<string, unknown> = {};

  componentWillLoad() {
    this.handleAvatarProps();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.container?.addEventListener('focus', () => {
      if (!this.mousedown) return;
      (document.activeElement as HTMLElement | null)?.blur();
      this.host.blur();
    });
  }

  @Watch('avatarProps')
  protected handleAvatarProps() {
    if (this.avatarProps) this.avatar = { ...this.avatarProps };
  }

  @Listen('mousedown', { passive: true })
  protected press() {
    this.mousedown = true;
  }

  @Listen('mouseup', { passive: true })
  @Listen('mouseleave', { passive: true })
  protected release() {
    this.mousedown = false;
  }

  /** A chip pressed with the mouse keeps no focus, and so shows no ring. */
  @Listen('focus')
  protected focusHandler(event: FocusEvent) {
    if (!this.mousedown) return;
    const { target } = event;
    assertHTMLElement(target);
    target.blur();
    this.host.blur();
  }

  @Method()
  async setFocus(): Promise<void> {
    this.container?.focus();
  }

  private handleClearClick = (event: MouseEvent) => {
    event.stopPropagation();
    this.zuvOnDismiss.emit();
    this.dismissHandler?.();
  };

  private getHasAvatar(): boolean {
    return (!!this.avatarProps && Object.keys(this.avatar).length > 0) || !!this.avatarSrc;
  }

  private getHasIcon(): boolean {
    return !!this.icon || this.getHasAvatar();
  }

  private renderAvatar() {
    const { src, ...properties }: Record<string, unknown> = { src: this.avatarSrc, ...this.avatar };
    return h('zuv-avatar', {
      src: src === this.brokenPicture ? undefined : src,
      onZuvError: () => (this.brokenPicture = src),
      ...properties,
      class: { 'chip-avatar': true },
      size: 'xs',
    });
  }

  render() {
    const { disabled, nonActionable } = this;
    // The chip input moves between its chips and removes them by itself.
    const isInInput = isInsideTag('zuv-chip-input', this.host);
    // A dismissible chip already holds a button, which can't be inside another.
    const isButton = !nonActionable && !isInInput && !this.isDismissible;
    return (
      <Host
        aria-disabled={String(disabled)}
        disabled={disabled}
        data-no-set-pointer-events
        class={{
          'zuv-chip': true,
          'zuv-has-icon': this.getHasIcon(),
          'zuv-has-clear-icon': this.isDismissible,
          'zuv-chip-selected': this.selected,
          'zuv-chip-disabled': disabled,
          'zuv-chip-draggable': this.isDraggable,
          'zuv-chip-clicked': this.mousedown && !disabled && !nonActionable,
          'zuv-chip-nonactionable': nonActionable,
          'zuv-chip-error': this.error,
        }}>
        <div
          class="zuv_sys_color_chipBg_enabled"
          tabindex={disabled || nonActionable || isInInput ? -1 : 0}
          role={isButton ? 'button' : undefined}
          aria-disabled={isButton && disabled ? 'true' : undefined}
          aria-pressed={isButton && this.selected ? 'true' : undefined}
          ref={container => (this.container = container)}>
          <div class="chip-content">
            {this.icon && <zuv-icon class="icon-content" role="none" icon={this.icon}></zuv-icon>}
            <div class="custom-content">{this.getHasAvatar() && this.renderAvatar()}</div>
            <div class="text-content">
              <slot></slot>
            </div>
            {this.isDismissible && (
              <zuv-icon
                class="close-icon"
                size="sm"
                role="button"
                icon="close"
                iconAriaLabel={this.dismissAriaLabel}
                data-automation={this.dismissAttribute}
                tabindex={disabled || isInInput ? -1 : 0}
                onClick={this.handleClearClick}></zuv-icon>
            )}
          </div>
          <div class="hover-background"></div>
        </div>
      </Host>
    );
  }
}
