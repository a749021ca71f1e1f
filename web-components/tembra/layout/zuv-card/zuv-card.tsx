import { Component, Element, Host, Listen, Prop, State, h } from '@stencil/core';
import { KeyCode, getPlainAttributes, isPressedElsewhere, trackComponentUsage } from '../../utils';

/** A raised surface that groups related content. With `href` the whole surface is a link. */
@Component({ tag: 'zuv-card', styleUrl: 'zuv-card.scss', scoped: true })
export class ZuvCard {
  private link?: HTMLAnchorElement;
  private defaultRole = 'region';
  private pageTabIndex = '0';
  private renderedTabIndex?: string;

  @Element() private host!: HTMLElement;

  /** Address of an image across the top. */
  @Prop() src?: string;
  @Prop() alt?: string;
  /** Address that a click or Enter follows. */
  @Prop() href?: string;
  /** A CSS length, in place of the image's ratio to the card's width. */
  @Prop() imageHeight?: string;
  /** Takes the full height of its container. */
  @Prop({ reflect: true }) fitContent = false;
  /** A border in place of the shadow. */
  @Prop() hasBorder = false;
  @Prop() hasSmallRadius = false;
  @Prop() surfaceDarker = false;
  /** "none", "s" or "l". */
  @Prop() padding = 'none';
  /** The card is for reading only: no tab stop, and no raised look on hover. */
  @Prop() nonActionable = false;

  @State() pressed = false;

  componentWillLoad() {
    if (this.href) this.defaultRole = 'link';
  }

  componentWillRender() {
    // The card also writes this attribute: only a value other than its own comes from the page.
    const found = this.host.getAttribute('tabindex');
    if (found !== null && found !== this.renderedTabIndex) this.pageTabIndex = found;
    this.renderedTabIndex = this.nonActionable ? '-1' : this.pageTabIndex;
    this.host.setAttribute('tabindex', this.renderedTabIndex);
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Listen('click')
  protected followLink() {
    if (this.href) this.link?.click();
  }

  @Listen('keyup')
  protected followLinkByKey(event: KeyboardEvent) {
    if (event.keyCode !== KeyCode.ENTER || event.target !== this.host) return;
    if (!isPressedElsewhere(this.host, event)) this.followLink();
  }

  @Listen('touchstart', { passive: true })
  protected press() {
    this.pressed = true;
  }

  @Listen('touchend', { passive: true })
  protected release() {
    this.pressed = false;
  }

  render() {
    const { src, href, imageHeight, hasBorder } = this;
    return (
      <Host
        role={this.host.getAttribute('role') ?? this.defaultRole}
        class={{
          'zuv-card': true,
          'zuv-fit-content': this.fitContent,
          'zuv-pressed': this.pressed,
          'zuv-has-link': !!href,
          'zuv-no-hover': hasBorder,
          'zuv-non-actionable': this.nonActionable,
          'zuv-bordered': hasBorder,
          zuv_sys_color_surface_darker: this.surfaceDarker,
          [`zuv-padding-${this.padding}`]: true,
          'zuv-has-small-radius': this.hasSmallRadius,
        }}>
        <div class="zuv-card-wrapper">
          <div class="zuv-card-border"></div>
          {src && (
            <div
              key="image"
              class="zuv-card-img-container"
              style={imageHeight ? { height: imageHeight, padding: '0' } : {}}>
              <img class="zuv-card-img" src={src} alt={this.alt ?? ''} />
            </div>
          )}
          {href && (
            <a
              key="link"
              {...getPlainAttributes({ href })}
              class="zuv-card-link"
              tabindex="-1"
              aria-hidden="true"
              ref={link => (this.link = link)}></a>
          )}
          <slot></slot>
        </div>
      </Host>
    );
  }
}
