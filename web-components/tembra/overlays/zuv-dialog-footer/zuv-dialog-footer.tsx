import { Component, Element, Host, Prop, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** The buttons of a dialog at the end of their row: "button1" (Cancel) and "button2" (Ok). */
@Component({ tag: 'zuv-dialog-footer', styleUrl: 'zuv-dialog-footer.scss', scoped: true })
export class ZuvDialogFooter {
  @Element() private host!: HTMLElement;

  /** A rule over the footer. */
  @Prop() divider = false;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    return (
      <Host class={{ 'zuv-dialog-footer-container': true, 'zuv-dialog-horizontal-rule': this.divider }}>
        <zuv-button-group noMargin rightAlign>
          {/* This box is needed because the group would hide a button with a slot name that it doesn't know. */}
          <div class="place">
            <slot name="button1" />
          </div>
          <div class="place">
            <slot name="button2" />
          </div>
        </zuv-button-group>
      </Host>
    );
  }
}
