/*
 * Wraps a zuv-banner, adds two buttons and re-emits the inner banner's opening and closing events
 * under its own names. Control runs downwards through isOpen, which the page sets, and back up
 * through events that bubble from the inner banner. The bar's visibility follows what the inner
 * banner reports, not isOpen itself, and also the window width.
 */
import { Component, Event, type EventEmitter, h, Host, Listen, Prop, State } from '@stencil/core';

const MOBILE_WIDTH = 480;

/**
 * Inclusive, so a window of exactly 480 pixels counts as mobile.
 */
const isMobileWindow = () => window.innerWidth <= MOBILE_WIDTH;

/** A bar at the top of a page for a message that must not be overlooked. */
@Component({ tag: 'zuv-critical-banner', styleUrl: 'zuv-critical-banner.scss', shadow: true })
export class ZuvCriticalBanner {
  /** "important", "warning", "success" or "info". */
  @Prop() type = 'important';
  @Prop() actionLabel = '';
  @Prop() dismissLabel = '';
  @Prop() hideActionButton = false;
  @Prop() hideDismissButton = false;
  /** The buttons only send events; the page closes the banner by setting this to false. */
  @Prop() isOpen = true;

  /**
   * Starts false even though isOpen starts true: the bar stays hidden until the inner banner
   * announces its opening or the live region has loaded.
   */
  @State() innerBannerIsOpen = false;
  /**
   * Measured at creation so that the first render is already right; resize events keep it current.
   */
  @State() isMobile = isMobileWindow();

  @Event() zuvActionButtonClicked!: EventEmitter<void>;
  @Event() zuvDismissButtonClicked!: EventEmitter<void>;
  @Event() zuvCriticalBannerDidLoad!: EventEmitter<void>;
  @Event() zuvCriticalBannerWillOpen!: EventEmitter<void>;
  @Event() zuvCriticalBannerDidOpen!: EventEmitter<void>;
  @Event() zuvCriticalBannerWillClose!: EventEmitter<void>;
  @Event() zuvCriticalBannerDidClose!: EventEmitter<void>;

  private innerBanner?: HTMLZuvBannerElement;

  componentDidLoad() {
    this.zuvCriticalBannerDidLoad.emit();
  }

  /**
   * The state changes before the event goes out, so a listener on the page finds it already
   * updated.
   */
  @Listen('zuvBannerWillOpen')
  protected bannerWillOpen() {
    this.innerBannerIsOpen = true;
    this.zuvCriticalBannerWillOpen.emit();
  }

  @Listen('zuvBannerWillClose')
  protected bannerWillClose() {
    this.innerBannerIsOpen = false;
    this.zuvCriticalBannerWillClose.emit();
  }

  @Listen('zuvBannerDidOpen')
  protected bannerDidOpen() {
    this.zuvCriticalBannerDidOpen.emit();
  }

  @Listen('zuvBannerDidClose')
  protected bannerDidClose() {
    this.zuvCriticalBannerDidClose.emit();
  }

  @Listen('resize', { target: 'window', passive: true })
  protected onWindowResize() {
    this.isMobile = isMobileWindow();
  }

  @Listen('zuvLiveRegionDidLoad')
  protected onLiveRegionLoaded() {
    // Reads the state directly from the inner banner, which covers a banner that is open without
    // having sent an opening event. Before the ref is set the result is false.
    this.innerBannerIsOpen = !!this.innerBanner?.isOpen;
  }

  /**
   * Takes the emitter as a parameter, so both buttons share one template. A press emits and
   * changes no state here, which leaves closing to the page.
   */
  private renderButton(name: string, emphasis: string, label: string, report: EventEmitter<void>) {
    return (
      <zuv-button class={name} emphasis={emphasis} isDark size="medium" noMinWidth onClick={() => report.emit()}>
        {label}
      </zuv-button>
    );
  }

  render() {
    const { type, isOpen } = this;
    // The hidden class needs just one of two reasons: a mobile window, or an inner banner that is
    // not open. On a phone it is therefore set even while the banner is open.
    return (
      <Host
        class={{
          [`zuv-critical-banner-${type}`]: true,
          [`top-bar-${type}`]: true,
          'top-bar-hidden': this.isMobile || !this.innerBannerIsOpen,
        }}>
        <zuv-banner type={type} isOpen={isOpen} noMaxWidth ref={banner => (this.innerBanner = banner)}>
          <slot></slot>
          <div slot="right">
            {!this.hideDismissButton &&
              this.renderButton('zuv-dismiss-button', 'low', this.dismissLabel, this.zuvDismissButtonClicked)}
            {!this.hideActionButton &&
              this.renderButton('zuv-action-button', 'high', this.actionLabel, this.zuvActionButtonClicked)}
          </div>
        </zuv-banner>
      </Host>
    );
  }
}
