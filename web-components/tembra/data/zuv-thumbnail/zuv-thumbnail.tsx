/*
 * Shows an image through `zuv-img` and marks it with a class while it can't be loaded.
 */
import { Component, Element, Prop, State, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** A small decorative picture beside a text. */
@Component({ tag: 'zuv-thumbnail', styleUrl: 'zuv-thumbnail.scss', shadow: true })
export class ZuvThumbnail {
  @Element() private host!: HTMLElement;

  @Prop() src?: string;
  @Prop() alt = '';

  /**
   * Set on a load error and cleared by the next successful load, so a new `src` that works removes
   * the `broken` class.
   */
  @State() private isBroken = false;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    return (
      <zuv-img
        class={{ broken: this.isBroken }}
        src={this.src}
        alt={this.alt}
        accessibilityRole="presentation"
        onZuvError={() => (this.isBroken = true)}
        onZuvImgDidLoad={() => (this.isBroken = false)}></zuv-img>
    );
  }
}
