/*
 * Shows a message band whose type decides its icon, its class and how urgently screen readers
 * announce it, and folds it away or open. Whether the close button or the page changes `isOpen`,
 * the same path follows: the watcher emits the Will event and sets a flag, the next render starts
 * the animation, and the end of the animation emits the Did event. The first render is not
 * animated.
 */
import { Component, Event, type EventEmitter, Prop, State, Watch, h, Element } from '@stencil/core';
import {
  animateCollapse,
  animateExpand,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../../utils';

/**
 * Interrupts what a screen reader is saying, where `STATUS` waits for a pause.
 */
const ALERT = { role: 'alert', ariaLive: 'assertive', ariaAtomic: 'true', ariaRelevant: 'additions text' };
const STATUS = { role: 'status', ariaLive: 'polite', ariaAtomic: 'true', ariaRelevant: 'additions text' };

/**
 * Keyed by the `type` property, while `name` goes into the CSS class: "info" gives
 * `zuv-information-type`. `text` is the translation key for the icon's accessible name, used when
 * there is no `iconLabel`.
 */
const TYPES = {
  important: { name: 'important', icon: 'error-filled', text: 'BANNER.IMPORTANT.message', region: ALERT },
  warning: { name: 'warning', icon: 'warning', text: 'BANNER.WARNING.message', region: ALERT },
  success: { name: 'success', icon: 'status-finished', text: 'BANNER.SUCCESS.message', region: STATUS },
  info: { name: 'information', icon: 'info-filled', text: 'BANNER.INFO.message', region: STATUS },
};

/** Screen readers miss a message that is there from the start. */
const ANNOUNCEMENT_WAIT = 100;

/** A message in a coloured band, with actions in the slot "right". */
@Component({ tag: 'zuv-banner', styleUrl: 'zuv-banner.scss', shadow: true })
export class ZuvBanner {
  private wrapper!: HTMLElement;
  /**
   * Set once the first render is done; until then a change of `isOpen` is neither announced nor
   * animated.
   */
  private hasLoaded = false;
  private isFolding = false;

  @Element() private host!: HTMLElement;

  /** "important", "warning", "success" or "info". */
  @Prop() type = 'info';
  /** Name of an icon in place of the type's. */
  @Prop() icon?: string;
  /** Accessible name of the icon. */
  @Prop() iconLabel?: string;
  /** Label of the close button; without it there is none. */
  @Prop() closeButtonLabel?: string;
  /** A box inside a form or card, not a band across the page. */
  @Prop() inline = false;
  /**
   * Has no effect on an `inline` banner, which never gets the maximum width.
   */
  @Prop() noMaxWidth = false;
  /** White, whatever the type. */
  @Prop() surfaceLight = false;
  /** With `surfaceLight`. */
  @Prop() noBorder = false;
  /** Always puts the actions below the message. */
  @Prop() wrapping = false;
  /**
   * Mutable because the close button writes it as well as the page.
   */
  @Prop({ reflect: true, mutable: true }) isOpen = true;

  @State() private hasActions = false;

  @Event() zuvBannerDidLoad!: EventEmitter<void>;
  @Event() zuvBannerWillOpen!: EventEmitter<void>;
  @Event() zuvBannerDidOpen!: EventEmitter<void>;
  @Event() zuvBannerWillClose!: EventEmitter<void>;
  @Event() zuvBannerDidClose!: EventEmitter<void>;

  componentDidLoad() {
    trackComponentUsage(this.host);
    // A banner that is open from the start gets its height here, as no animation runs for it.
    if (this.isOpen) this.wrapper.style.height = 'auto';
    this.hasLoaded = true;
    this.zuvBannerDidLoad.emit();
  }

  /**
   * Runs before the render that the change causes, so the Will event goes out while the old state
   * is still drawn.
   */
  @Watch('isOpen')
  protected announceFold(isOpen: boolean) {
    if (!this.hasLoaded) return;
    this.isFolding = true;
    (isOpen ? this.zuvBannerWillOpen : this.zuvBannerWillClose).emit();
  }

  /**
   * Runs after every render, also for a change of `type` or `icon`, so it returns unless a fold is
   * waiting. The animation starts here and not in the watcher because the wrapper's classes, such
   * as `zuv-banner-hidden`, must fit the new state first.
   */
  componentDidRender() {
    if (!this.isFolding) return;
    // Cleared at once, or the next render would start the animation again.
    this.isFolding = false;
    if (this.isOpen) animateExpand(this.wrapper, true, () => this.zuvBannerDidOpen.emit());
    else animateCollapse(this.wrapper, () => this.zuvBannerDidClose.emit());
  }

  private close = () => {
    // Only the property changes here; the watcher and the next render do the rest, as when the
    // page sets it.
    this.isOpen = false;
  };

  private followActions = ({ target }: Event) => {
    // Counts text nodes, too, so even white space given to the slot would count as actions. While
    // the slot is empty, its container has the class `empty`.
    this.hasActions = (target as HTMLSlotElement).assignedNodes().length > 0;
  };

  render() {
    const { inline, surfaceLight, closeButtonLabel } = this;
    // An unknown type is shown as "info".
    const { name, icon, text, region } = TYPES[this.type as keyof typeof TYPES] ?? TYPES.info;
    return (
      <div
        class={{
          'zuv-banner-wrapper': true,
          [`zuv-${name}-type`]: true,
          'zuv-banner-white': surfaceLight,
          'zuv-banner-no-border': surfaceLight && this.noBorder,
          'zuv-banner-has-max-width': !inline && !this.noMaxWidth,
          'zuv-banner-inline': inline,
          'zuv-banner-wrapping': this.wrapping,
          'zuv-banner-hidden': !this.isOpen,
        }}
        ref={wrapper => (this.wrapper = wrapper!)}>
        <div class="zuv-banner-container">
          <zuv-live-region {...region} show timer={ANNOUNCEMENT_WAIT}>
            <div class="zuv-banner-left-container">
              <div class="zuv-icon-type-bg">
                <zuv-icon
                  name={this.icon || icon}
                  iconAriaLabel={this.iconLabel || translateComponentText(tembraConfig.get('_t'), text, '')}></zuv-icon>
              </div>
              <div class="zuv-banner-content">
                <slot></slot>
              </div>
            </div>
          </zuv-live-region>
          <div class={{ 'zuv-banner-right-slot': true, empty: !this.hasActions }}>
            <slot name="right" onSlotchange={this.followActions}></slot>
          </div>
          {closeButtonLabel && (
            <zuv-button
              class="close"
              iconOnly
              emphasis="low"
              aria-label={closeButtonLabel}
              parentIcon="close"
              onClick={this.close}></zuv-button>
          )}
        </div>
      </div>
    );
  }
}
