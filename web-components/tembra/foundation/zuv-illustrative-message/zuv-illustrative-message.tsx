import { Component, Element, h, Host, Prop, State } from '@stencil/core';

/**
 * A title, a text, an action and an illustration, for empty states and similar notices.
 * Slots: "title", the default slot for the text, "action", "illustration".
 */
@Component({ tag: 'zuv-illustrative-message', styleUrl: 'zuv-illustrative-message.scss', shadow: true })
export class ZuvIllustrativeMessage {
  @Element() private host!: HTMLElement;

  /** "vertical" stacks the pieces. */
  @Prop() orientation = 'horizontal';

  @State() hasIllustration = false;

  componentWillLoad() {
    this.checkIllustrationSlot();
  }

  private checkIllustrationSlot = () => {
    this.hasIllustration = this.host.querySelector('[slot="illustration"]') !== null;
  };

  render() {
    return (
      <Host class={{ 'zuv-illustrative-message-vertical': this.orientation === 'vertical' }}>
        <div class="content">
          <slot name="title"></slot>
          <div class="message">
            <slot></slot>
          </div>
          <slot name="action"></slot>
        </div>
        <figure role="presentation" class={{ illustration: true, empty: !this.hasIllustration }}>
          <slot name="illustration" onSlotchange={this.checkIllustrationSlot}></slot>
        </figure>
      </Host>
    );
  }
}
