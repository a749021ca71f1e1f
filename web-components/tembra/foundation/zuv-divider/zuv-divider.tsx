import { Component, Element, Host, Prop, h } from '@stencil/core';
import { getSurfaceBehind, isColorDark, isColorLight, trackComponentUsage } from '../../utils';

/** A thin line between pieces of content. */
@Component({ tag: 'zuv-divider', styleUrl: 'zuv-divider.scss', scoped: true })
export class ZuvDivider {
  @Element() private host!: HTMLElement;

  /** "horizontal" or "vertical". */
  @Prop() direction = 'horizontal';
  /** "light" or "dark" surface; "none" looks at the parent's background. */
  @Prop() bg = 'none';
  /** A stronger line on a light surface. */
  @Prop() darker = false;
  /** The neighbours of a vertical line are disabled: it is not drawn stronger. */
  @Prop() disabled = false;
  @Prop() hasMargin = true;

  private isBgLight = false;
  private isBgDark = false;

  componentWillRender() {
    this.setColor();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  private setColor() {
    if (this.bg === 'none') {
      const background = getSurfaceBehind(this.host);
      this.isBgLight = isColorLight(background);
      this.isBgDark = isColorDark(background);
    } else {
      this.isBgLight = this.bg === 'light';
      this.isBgDark = this.bg === 'dark';
    }
  }

  render() {
    return (
      <Host
        class={{
          'zuv-on-light': this.isBgLight,
          zuv_sys_color_text_highEmphasis_onDark: this.isBgDark,
          'zuv-horizontal-divider': this.direction === 'horizontal',
          'zuv-vertical-divider': this.direction === 'vertical',
          'zuv-darker': this.darker,
          'zuv-disabled': this.disabled,
          'zuv-divider-has-margin': this.hasMargin,
        }}>
        <div class={`divider divider-${this.direction}`}></div>
      </Host>
    );
  }
}
