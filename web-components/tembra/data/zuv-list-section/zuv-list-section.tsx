import { Component, Element, Host, Prop, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** A heading inside a `zuv-list`; an action beside it goes into the slot "right". */
@Component({ tag: 'zuv-list-section', styleUrl: 'zuv-list-section.scss', scoped: true })
export class ZuvListSection {
  @Element() private host!: HTMLElement;

  /** A line above the heading. */
  @Prop() divider = true;
  /** "large" or "small". */
  @Prop() size = 'large';

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    return (
      <Host class={`zuv-list-section-${this.size}`}>
        {this.divider && <zuv-divider class="zuv-no-margin-top zuv-no-margin-bottom"></zuv-divider>}
        <div class="container">
          <div class="left-heading">
            <slot></slot>
          </div>
          <div class="right-button">
            <slot name="right"></slot>
          </div>
        </div>
      </Host>
    );
  }
}
