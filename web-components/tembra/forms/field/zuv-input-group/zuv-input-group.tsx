import { Component, Element, h } from '@stencil/core';
import { trackComponentUsage } from '../../../utils';

/** Lays out the frames of several form fields in lines. */
@Component({ tag: 'zuv-input-group', styleUrl: 'zuv-input-group.scss', shadow: true })
export class ZuvInputGroup {
  @Element() private host!: HTMLElement;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    return <slot></slot>;
  }
}
