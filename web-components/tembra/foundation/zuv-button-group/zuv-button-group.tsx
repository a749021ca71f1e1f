import { Component, Element, Host, Prop, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** A row of buttons that wraps when it is full. */
@Component({ tag: 'zuv-button-group', styleUrl: 'zuv-button-group.scss', scoped: true })
export class ZuvButtonGroup {
  @Element() private host!: HTMLElement;

  /** A row of icon buttons, which stand closer together. */
  @Prop() forIcons = false;
  /** More space around a row that stands inside running content. */
  @Prop({ reflect: true }) inlineSpacing = false;
  /** Space above only, for the row that closes a form. */
  @Prop({ reflect: true }) formSpacing = false;
  @Prop({ reflect: true }) rightAlign = false;
  @Prop({ reflect: true }) noBottomMargin = false;
  @Prop() noMargin = false;
  @Prop() noWrap = false;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  render() {
    return (
      <Host
        role="group"
        class={{
          'zuv-button-group-icon': this.forIcons,
          'zuv-button-group-no-margin': this.noMargin,
          'zuv-button-group-no-wrap': this.noWrap,
        }}>
        <slot></slot>
      </Host>
    );
  }
}
