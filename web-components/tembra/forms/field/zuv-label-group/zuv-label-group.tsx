import { Component, Element, h } from '@stencil/core';
import { trackComponentUsage } from '../../../utils';

/** Several `zuv-label` lines on top of each other, in the free width of a row. */
@Component({ tag: 'zuv-label-group', styleUrl: 'zuv-label-group.scss', scoped: true })
export class ZuvLabelGroup {
  @Element() private host!: HTMLElement;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    return <slot></slot>;
  }
}
