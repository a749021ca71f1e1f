import { Component, Element, h, Host, Prop } from '@stencil/core';
import { getSurfaceBehind, isColorDark, trackComponentUsage } from '../../utils';

interface Context {
  color: string;
  isDark: boolean;
}

/** A short value in a pill, or an icon followed by a label. */
@Component({ tag: 'zuv-badge', styleUrl: 'zuv-badge.scss', shadow: true })
export class ZuvBadge {
  @Element() private host!: HTMLElement;

  @Prop() value = '';
  /** Name of an icon; the badge then shows icon and label without a pill. */
  @Prop() icon?: string;
  @Prop() iconColor?: string;
  /** "brand", "action", "dark", "light", "important", or "parent" for the colour of the surface under the badge. */
  @Prop() color = 'brand';
  /** For "parent": the colour of the surface; without it the badge finds it. */
  @Prop() contextBackgroundColor?: string;
  /** For "parent", together with `contextBackgroundColor`: that surface is dark. */
  @Prop() isOnDark = false;

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  private getContext(): Context | undefined {
    if (this.color !== 'parent') return undefined;
    if (this.contextBackgroundColor) return { color: this.contextBackgroundColor, isDark: this.isOnDark };
    const color = getSurfaceBehind(this.host);
    return { color: String(color), isDark: isColorDark(color) };
  }

  private renderInteractiveBadge() {
    return <span class="zuv-badge-inner-text">{this.value}</span>;
  }

  private renderNoninteractiveBadge() {
    return [
      <zuv-icon class="zuv-badge-noninteractive-icon" name={this.icon} size="s" color={this.iconColor}></zuv-icon>,
      this.value ? <span class="zuv-badge-label">{this.value}</span> : <slot></slot>,
    ];
  }

  render() {
    const context = this.getContext();
    return (
      <Host
        class={{
          'zuv-badge-determinate': !!this.value && !this.icon,
          'zuv-badge-noninteractive': !!this.icon,
          [`zuv-color-${this.color}`]: !!this.color,
          'zuv-on-light': !!context && !context.isDark,
          zuv_sys_color_text_highEmphasis_onDark: !!context?.isDark,
        }}
        style={context && { borderColor: context.color, color: context.color }}>
        {this.icon ? this.renderNoninteractiveBadge() : this.renderInteractiveBadge()}
      </Host>
    );
  }
}
