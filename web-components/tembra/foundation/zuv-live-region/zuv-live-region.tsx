import { Component, Element, Event, type EventEmitter, Host, Prop, State, h } from '@stencil/core';
import { trackComponentUsage } from '../../utils';

/** Text that screen readers announce when it changes. */
@Component({ tag: 'zuv-live-region', styleUrl: 'zuv-live-region.scss', shadow: true })
export class ZuvLiveRegion {
  @Element() private host!: HTMLElement;

  @Prop() role: string | null = null;
  /** "polite" or "assertive". */
  @Prop() ariaLive: string | null = null;
  @Prop() ariaAtomic: string | null = null;
  @Prop() ariaRelevant: string | null = null;
  /** Shows the text on the screen too. */
  @Prop() show = false;
  /** Milliseconds to wait with the text after the first render: some screen readers miss what is there from the start. */
  @Prop() timer?: number;

  @State() private unloaded = false;

  /** The wait that `timer` asked for is over. */
  @Event() zuvLiveRegionDidLoad!: EventEmitter<void>;

  componentWillLoad() {
    this.unloaded = !!this.timer;
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    if (this.timer) setTimeout(this.loadContent, this.timer);
  }

  private loadContent = () => {
    this.unloaded = false;
    this.zuvLiveRegionDidLoad.emit();
  };

  render() {
    return (
      <Host role={this.role} aria-live={this.ariaLive} aria-atomic={this.ariaAtomic} aria-relevant={this.ariaRelevant}>
        <div
          // Not "visibility: hidden": Chrome never tells screen readers about bare text in a slot that was once hidden.
          inert={this.unloaded}
          class={{
            'zuv-live-region': true,
            'zuv-live-region-hidden': !this.show,
            'zuv-live-region-unloaded': this.unloaded,
          }}>
          <slot></slot>
          <slot name="message"></slot>
        </div>
      </Host>
    );
  }
}
