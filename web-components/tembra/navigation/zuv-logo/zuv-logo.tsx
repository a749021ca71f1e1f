import { Component, Element, Host, Listen, Prop, h } from '@stencil/core';
import {
  applyFocusVisible,
  makeUniqueId,
  redirectShadowFocus,
  redirectSyntheticClick,
  trackComponentUsage,
} from '../../utils';

/** The maker's logo or any other image: a picture, a link or a button. */
@Component({ tag: 'zuv-logo', styleUrl: 'zuv-logo.scss', shadow: { delegatesFocus: true } })
export class ZuvLogo {
  private readonly innerId = makeUniqueId('logo-button');
  private inner!: HTMLElement;

  @Element() private host!: HTMLElement;

  /** Makes the logo a link. */
  @Prop() href = '';
  /** Makes the logo a button when it has no `href`. */
  @Prop() interactive = false;
  @Prop() alt = '';
  @Prop() isOnDark = false;
  /** "dark" or "light": a surface of its own behind the logo. */
  @Prop() background?: string;
  /** Address of an image in place of the maker's logo. */
  @Prop() src?: string;
  /** Tooltip and accessible name of a link or button. */
  @Prop() tooltip?: string;

  componentDidLoad() {
    applyFocusVisible(this.host.shadowRoot!, true);
    trackComponentUsage(this.host);
  }

  private get isControl() {
    return !!this.href || this.interactive;
  }

  @Listen('click')
  protected handleClick(event: MouseEvent) {
    redirectSyntheticClick(event, this.inner);
  }

  @Listen('focus')
  protected handleFocus(event: FocusEvent) {
    if (this.isControl) redirectShadowFocus(event, this.inner);
  }

  private renderPicture() {
    if (this.src) return <img class="zuv-logo" src={this.src} alt={this.alt} />;
    const look = this.background || (this.isOnDark ? 'dark' : 'light');
    return <zuv-icon class="zuv-logo" size="logo" iconAriaLabel={this.alt} name={`zuv-logo-${look}`}></zuv-icon>;
  }

  render() {
    const { background, href, innerId, interactive, isControl, isOnDark, tooltip } = this;
    const Inner = href ? 'a' : interactive ? 'button' : 'div';
    return (
      <Host
        class={{
          zuv_sys_color_text_highEmphasis_onDark: isOnDark,
          'zuv-background-dark': background === 'dark',
          'zuv-background-light': background === 'light',
        }}>
        <Inner
          id={innerId}
          class="zuv-logo-container"
          ref={(inner?: HTMLElement) => (this.inner = inner!)}
          aria-label={(isControl && tooltip) || undefined}
          {...(href ? { href } : interactive ? { type: 'button' } : {})}>
          {this.renderPicture()}
        </Inner>
        {isControl && tooltip && (
          <zuv-tooltip for={innerId} text={tooltip} isDark={isOnDark || undefined}></zuv-tooltip>
        )}
      </Host>
    );
  }
}
