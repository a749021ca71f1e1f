import { Component, Element, Event, type EventEmitter, Host, Listen, Prop, h } from '@stencil/core';
import { createScrollBlocker, hostContext, trackComponentUsage } from '../../utils';

/** A click within this time after a touch, in ms, belongs to the same tap. */
const SAME_TAP = 2500;

/** The layer behind an overlay: it catches the taps that miss the overlay and keeps the page from scrolling. */
@Component({ tag: 'zuv-backdrop', styleUrl: 'zuv-backdrop.scss', shadow: true })
export class ZuvBackdrop {
  private lastClick = -10_000;
  private blocker = createScrollBlocker();
  private blocksScrolling = false;

  @Element() private host!: HTMLElement;

  /** If false, the layer is transparent but still catches taps. */
  @Prop() visible = true;
  /** Whether taps are reported. */
  @Prop() tappable = true;
  /** Keeps taps from the page underneath. */
  @Prop() stopPropagation = true;
  /** Lets the page scroll. Read once, when the backdrop appears. */
  @Prop() scrollable = false;

  @Event() zuvBackdropTap!: EventEmitter<void>;

  /** An overlay moves to the end of the page when it opens; its backdrop must still block scrolling there. */
  connectedCallback() {
    if (this.blocksScrolling) this.blocker.block();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.blocksScrolling = this.stopPropagation && !this.scrollable;
    if (this.blocksScrolling && this.host.isConnected) this.blocker.block();
  }

  disconnectedCallback() {
    this.blocker.destroy();
  }

  @Listen('touchstart', { passive: true })
  onTouchStart(event: TouchEvent) {
    this.lastClick = event.timeStamp;
    // If the overlay closes before the finger lifts, the touch would click whatever is underneath.
    const end = (lift: Event) => lift.cancelable && lift.preventDefault();
    if (this.tappable) event.target?.addEventListener('touchend', end, { once: true, passive: false });
    this.emitTap(event);
  }

  @Listen('click')
  onMouseDown(event: MouseEvent) {
    if (this.lastClick < event.timeStamp - SAME_TAP) this.emitTap(event);
  }

  private emitTap(event: Event) {
    if (this.stopPropagation) event.stopPropagation();
    if (this.tappable) this.zuvBackdropTap.emit();
  }

  render() {
    return (
      <Host
        tabindex="-1"
        class={{
          'zuv-backdrop-hide': !this.visible,
          'zuv-backdrop-no-tappable': !this.tappable,
          'zuv-backdrop-of-menu': hostContext('.zuv-menu-popover', this.host),
        }}></Host>
    );
  }
}
