import { Component, Element, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** Text in the style of the line under a card's title. */
@Component({ tag: 'zuv-card-subtitle', styleUrl: 'zuv-card-subtitle.scss', shadow: true })
export class ZuvCardSubtitle {
  @Element() private host!: HTMLElement;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    return <slot></slot>;
  }
}
