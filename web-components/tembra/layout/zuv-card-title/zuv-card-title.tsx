import { Component, Element, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** Text in the style of a card's title. */
@Component({ tag: 'zuv-card-title', styleUrl: 'zuv-card-title.scss', shadow: true })
export class ZuvCardTitle {
  @Element() private host!: HTMLElement;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    return <slot></slot>;
  }
}
