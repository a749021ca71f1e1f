import { Component, Element, Host, Prop, h } from '@stencil/core';
import { isDarkBackground, trackComponentUsage } from '../../../utils';

const ICONS: Record<string, string> = {
  info: 'info-filled',
  success: 'status-finished',
  warning: 'warning',
  error: 'error-filled',
};

/**
 * A line of help or error text under a form field, in the slot "message" of its `zuv-input-container`. The slot "end"
 * takes a trailing part such as a character count.
 */
@Component({ tag: 'zuv-assistive-message', styleUrl: 'zuv-assistive-message.scss', shadow: true })
export class ZuvAssistiveMessage {
  private hasOwnRole = false;

  @Element() private host!: HTMLElement;

  /** "info", "success", "warning" or "error"; without a type the message has no icon. */
  @Prop() type?: string;
  /** The field of the message is disabled. */
  @Prop() disabled = false;

  componentWillLoad() {
    this.hasOwnRole = this.host.hasAttribute('role');
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    const { type, disabled } = this;
    return (
      <Host
        // The frame's live region announces a text that changes; a message that is new counts there as an addition.
        role={type === 'error' && !this.hasOwnRole ? 'alert' : undefined}
        aria-disabled={disabled ? 'true' : null}
        class={{
          'zuv-assistive-message-with-type': !!type,
          [`zuv-assistive-message-${type}`]: !!type,
          'zuv-assistive-message-disabled': disabled,
          'zuv-on-dark': isDarkBackground(this.host),
        }}>
        {type && (
          <zuv-icon class="zuv-assistive-message-icon" role="presentation" name={ICONS[type]} size="s"></zuv-icon>
        )}
        <div class="zuv-assistive-content">
          <slot></slot>
        </div>
        <slot name="end"></slot>
      </Host>
    );
  }
}
