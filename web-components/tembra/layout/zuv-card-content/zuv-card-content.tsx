import { Component, Element, Listen } from '@stencil/core';
import { trackComponentUsage } from '../../utils';
import { containClick } from '../zuv-card/contain-click';

/** The body of a card. Clicks on its child elements don't reach the card. */
@Component({ tag: 'zuv-card-content', styleUrl: 'zuv-card-content.scss' })
export class ZuvCardContent {
  @Element() private host!: HTMLElement;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Listen('click')
  protected keepClick(event: MouseEvent) {
    containClick(event, this.host);
  }
}
