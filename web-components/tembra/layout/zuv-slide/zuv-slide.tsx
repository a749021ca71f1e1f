import { Component, Element, Host, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** One slide of a `zuv-carousel`, with whatever the page puts in. */
@Component({ tag: 'zuv-slide', styleUrl: 'zuv-slide.scss' })
export class ZuvSlide {
  @Element() private host!: HTMLElement;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    return <Host class="swiper-slide swiper-zoom-container"></Host>;
  }
}
