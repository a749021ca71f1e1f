import { Component, Element, Host, Listen, Prop, h } from '@stencil/core';
import { applyFocusVisible, redirectShadowFocus, redirectSyntheticClick, trackComponentUsage } from '../../utils';

/** A picture with a label that is pressed as one button or followed as one link. */
@Component({ tag: 'zuv-image-button', styleUrl: 'zuv-image-button.scss', shadow: { delegatesFocus: true } })
export class ZuvImageButton {
  private control!: HTMLElement;

  @Element() private host!: HTMLElement;

  @Prop() noBackground = false;
  /** The label is beside the picture. */
  @Prop() horizontal = false;
  /** A link cannot be disabled. */
  @Prop({ reflect: true }) disabled = false;
  /** Makes it a link to this address. */
  @Prop() href?: string;
  /** As wide as its container. */
  @Prop() enableFluidSize = false;

  componentWillRender() {
    if (this.href && this.disabled) console.warn('HTML Anchor element cannot be disabled.', this.host);
  }

  componentDidLoad() {
    applyFocusVisible(this.host.shadowRoot!, true);
    trackComponentUsage(this.host);
  }

  @Listen('focus')
  protected passFocusOn(event: FocusEvent) {
    if (!this.disabled || this.href) redirectShadowFocus(event, this.control);
  }

  @Listen('click', { capture: true })
  protected passClickOn(event: MouseEvent) {
    // Only clicks on the host itself: a script's click on the picture already reaches the control.
    if (event.target === this.host && event.eventPhase !== event.NONE) redirectSyntheticClick(event, this.control);
  }

  render() {
    const Control = this.href ? 'a' : 'button';
    const settings = this.href ? { href: this.href } : { type: 'button', disabled: this.disabled };
    return (
      <Host class={{ 'zuv-fluid': this.enableFluidSize }}>
        <Control
          {...settings}
          class={{
            'zuv-image-button': true,
            'zuv-image-button-nobg': this.noBackground,
            'zuv-image-button-horizontal': this.horizontal,
            'zuv-image-button-enable-fluid-size': this.enableFluidSize,
          }}
          ref={(control?: HTMLElement) => (this.control = control!)}>
          <span class="zuv-image-button-image" aria-hidden="true">
            <span part="image">
              <slot name="image"></slot>
            </span>
          </span>
          <span class="zuv-image-button-label">
            <span part="label">
              <slot name="label"></slot>
              <slot></slot>
            </span>
          </span>
        </Control>
      </Host>
    );
  }
}
