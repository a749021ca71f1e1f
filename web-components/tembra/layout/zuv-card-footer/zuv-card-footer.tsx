import { Component, Element, Host, Listen, Prop, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';
import { containClick } from '../zuv-card/contain-click';

/** The last row of a card: buttons go into the slot "left", icons into "right". */
@Component({ tag: 'zuv-card-footer', styleUrl: 'zuv-card-footer.scss', scoped: true })
export class ZuvCardFooter {
  @Element() private host!: HTMLElement;

  /** Sticks to the bottom of a card that is taller than its content. */
  @Prop() fill = false;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Listen('click')
  protected keepClick(event: MouseEvent) {
    containClick(event, this.host);
  }

  render() {
    return (
      <Host class={{ 'zuv-fill': this.fill }}>
        <div class="zuv-card-footer-button-container">
          <slot name="left"></slot>
        </div>
        <div class="zuv-card-footer-icon-container">
          <slot name="right"></slot>
        </div>
      </Host>
    );
  }
}
