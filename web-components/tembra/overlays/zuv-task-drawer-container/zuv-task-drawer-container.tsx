import { Component, Element, Host, Prop, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** The frame of a page with task drawers. The page's content goes into the slot "task-main-content". */
@Component({ tag: 'zuv-task-drawer-container', styleUrl: 'zuv-task-drawer-container.scss', scoped: true })
export class ZuvTaskDrawerContainer {
  @Element() private host!: HTMLElement;

  /** Same as in `zuv-drawer-container`, like the next one. */
  @Prop() disableInert = false;
  @Prop() showBackdrop = true;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    const { width, height } = this.host.style;
    return (
      <Host>
        <zuv-drawer-container
          style={{ width, height }}
          disableInert={this.disableInert}
          showBackdrop={this.showBackdrop}>
          <div>
            <slot></slot>
          </div>
          <div slot="base-main-content">
            <slot name="task-main-content"></slot>
          </div>
        </zuv-drawer-container>
      </Host>
    );
  }
}
