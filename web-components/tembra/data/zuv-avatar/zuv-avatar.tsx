import { Component, Element, Event, type EventEmitter, Host, Listen, Prop, State, Watch, h } from '@stencil/core';
import {
  applyFocusVisible,
  getSurfaceBehind,
  isColorDark,
  KeyCode,
  redirectShadowFocus,
  redirectSyntheticClick,
  trackComponentUsage,
} from '../../utils';
import { keepPageStill } from './keep-page-still';

const PIXELS: Partial<Record<string, number>> = { xl: 96, l: 72, m: 40, s: 32, xs: 24 };
/** The first is now called "1". */
const OLD_COLOR_NAMES = ['blue', 'pink', 'purple', 'green', 'teal', 'yellow', 'orange'];
const DELAY_WITHOUT_OBSERVER = 200;

/** A person's picture or initials. The picture is downloaded once it comes into view. */
@Component({ tag: 'zuv-avatar', styleUrl: 'zuv-avatar.scss', shadow: { delegatesFocus: true } })
export class ZuvAvatar {
  @Element() private host!: HTMLElement;

  /** Address of the picture. Without one the initials show; so clear it when `zuvError` reports a broken picture. */
  @Prop() src?: string;
  /** Makes the avatar a link. */
  @Prop({ reflect: true }) href: string | null = null;
  /** "xl", "l", "m", "s" or "xs". */
  @Prop({ reflect: true }) size = 'm';
  @Prop({ reflect: true }) initials: string | null = '';
  /** The browser's hint for when to load the picture. */
  @Prop() loading = 'auto';
  /** The browser's hint for how to decode the picture. */
  @Prop() decoding = 'async';
  /** "1" to "7". */
  @Prop({ reflect: true }) color?: string;
  /** Accessible name of the link. */
  @Prop({ reflect: true }) avatarAriaLabel = '';

  @State() loadSrc?: string;
  @State() loadError?: () => void;
  @State() private isBroken = false;
  @State() private isOnDark = false;

  /** The picture has loaded. */
  @Event() zuvImgDidLoad!: EventEmitter<HTMLElement>;
  /** The picture could not be loaded. */
  @Event() zuvError!: EventEmitter<void>;
  @Event() zuvFocus!: EventEmitter<void>;
  @Event() zuvBlur!: EventEmitter<void>;

  private link?: HTMLElement;
  private observer?: IntersectionObserver;

  componentWillLoad() {
    this.checkColor();
    this.loadInView();
  }

  componentDidLoad() {
    applyFocusVisible(this.host.shadowRoot!, true);
    trackComponentUsage(this.host);
  }

  @Watch('src')
  protected replacePicture() {
    // Don't show the previous person's picture while the new one loads.
    this.loadSrc = undefined;
    this.loadError = undefined;
    this.loadInView();
  }

  private loadInView() {
    if (this.src == null) return;
    if (!('IntersectionObserver' in window)) {
      setTimeout(() => this.load(), DELAY_WITHOUT_OBSERVER);
      return;
    }
    this.observer?.disconnect();
    this.observer = new IntersectionObserver((entries, observer) => {
      if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
      observer.disconnect();
      this.load();
    });
    this.observer.observe(this.host);
  }

  private load() {
    this.loadError = () => {
      this.isBroken = true;
      this.zuvError.emit();
    };
    this.loadSrc = this.src;
  }

  private showPicture = () => {
    this.isBroken = false;
    this.zuvImgDidLoad.emit(this.host);
  };

  @Watch('color')
  protected checkColor() {
    const number = OLD_COLOR_NAMES.indexOf(this.color ?? '') + 1;
    if (number === 0) return;
    console.warn(
      `The color '${this.color}' set to an avatar component is deprecated and will be removed in the next major release, consider replace it with '${number}'.`,
    );
  }

  @Listen('focus')
  protected onFocus(event: FocusEvent) {
    if (!this.link) return;
    // Measured only now, for the focus ring: a table of thousands of avatars would be slow to draw.
    this.isOnDark = isColorDark(getSurfaceBehind(this.host));
    if (!redirectShadowFocus(event, this.link)) this.zuvFocus.emit();
  }

  @Listen('blur')
  protected onBlur() {
    this.zuvBlur.emit();
  }

  @Listen('keyup')
  protected keyUpHandler({ keyCode }: KeyboardEvent) {
    if (keyCode === KeyCode.SPACE) this.link?.click();
  }

  @Listen('click')
  protected handleClick(event: MouseEvent) {
    if (this.link) redirectSyntheticClick(event, this.link);
  }

  private renderContent() {
    const { decoding, initials, loading, loadSrc, size, src } = this;
    if (!src) return <div class="avatar-initials">{initials?.toUpperCase()}</div>;
    return (
      <div class={{ 'avatar-img': true, 'avatar-img-broken': this.isBroken }}>
        <img
          decoding={decoding as 'async'}
          loading={loading as 'lazy'}
          src={loadSrc}
          width={PIXELS[size]}
          height={PIXELS[size]}
          alt=""
          onLoad={this.showPicture}
          onError={this.loadError}
        />
      </div>
    );
  }

  render() {
    const { avatarAriaLabel, color, href, size, src } = this;
    return (
      <Host
        role={href ? undefined : 'presentation'}
        class={{
          [`zuv-avatar--${size}`]: true,
          'zuv-avatar--displayInitial': src == null,
          [`zuv-avatar-${color}`]: !!color,
          'zuv-focus-on-dark': this.isOnDark,
        }}>
        {href ? (
          <a
            href={href}
            aria-label={avatarAriaLabel}
            onKeyDown={keepPageStill}
            ref={(link?: HTMLElement) => (this.link = link)}>
            {this.renderContent()}
          </a>
        ) : (
          this.renderContent()
        )}
      </Host>
    );
  }
}
