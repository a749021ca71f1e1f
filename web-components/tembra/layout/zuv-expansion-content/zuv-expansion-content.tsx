import { Component, Element, Event, type EventEmitter, Host, Method, Prop, h } from '@stencil/core';
import { animateCollapse, animateExpand, trackComponentUsage } from '../../utils';

/** A region that opens and closes with a height animation. */
@Component({ tag: 'zuv-expansion-content', styleUrl: 'zuv-expansion-content.scss', scoped: true })
export class ZuvExpansionContent {
  private container!: HTMLElement;
  /** Changes only when an animation has finished. */
  private isOpened = false;
  private movement?: 'expanding' | 'collapsing';

  @Element() private host!: HTMLElement;

  /** Whether it starts open. Later only the methods open and close it. */
  @Prop() open = false;

  @Event() zuvExpansionContentInit!: EventEmitter<HTMLElement>;
  @Event() zuvExpansionContentIsExpanding!: EventEmitter<void>;
  @Event() zuvExpansionContentIsCollapsing!: EventEmitter<void>;
  /** A change starts; `open` is the state before it. */
  @Event() zuvExpansionContentWillTrigger!: EventEmitter<{ open: boolean }>;
  /** A change has finished; `open` is the new state. */
  @Event() zuvExpansionContentWasTriggered!: EventEmitter<{ open: boolean }>;

  componentWillLoad() {
    this.isOpened = this.open;
    this.zuvExpansionContentInit.emit(this.host);
  }

  componentDidLoad() {
    if (!this.isOpened) Object.assign(this.container.style, { display: 'none', visibility: 'hidden' });
    trackComponentUsage(this.host);
  }

  @Method()
  async toggle(): Promise<void> {
    await (this.isOpened ? this.collapse(true) : this.expand(true));
  }

  /** With `force`, a running expansion is reversed. */
  @Method()
  async expand(force = false, animate = true): Promise<void> {
    if (this.movement === 'expanding') return force ? this.collapse() : undefined;
    this.movement = 'expanding';
    this.zuvExpansionContentIsExpanding.emit();
    this.zuvExpansionContentWillTrigger.emit({ open: this.isOpened });
    animateExpand(this.container, animate, () => this.finish(true));
  }

  /** With `force`, a running collapse is reversed. */
  @Method()
  async collapse(force = false, animate = true): Promise<void> {
    if (this.movement === 'collapsing') return force ? this.expand() : undefined;
    this.movement = 'collapsing';
    this.zuvExpansionContentIsCollapsing.emit();
    this.zuvExpansionContentWillTrigger.emit({ open: this.isOpened });
    animateCollapse(this.container, () => this.finish(false), animate);
  }

  @Method()
  async isOpen(): Promise<boolean> {
    return this.isOpened;
  }

  private finish(open: boolean) {
    this.movement = undefined;
    this.isOpened = open;
    // Set at once, not in the next render: listeners of the event read the host's class immediately.
    this.host.classList.toggle('zuv-expansion-content-open', open);
    this.host.classList.toggle('zuv-expansion-content-closed', !open);
    this.host.setAttribute('aria-hidden', String(!open));
    this.zuvExpansionContentWasTriggered.emit({ open });
  }

  render() {
    return (
      <Host
        class={this.isOpened ? 'zuv-expansion-content-open' : 'zuv-expansion-content-closed'}
        aria-hidden={String(!this.isOpened)}>
        <div class="zuv-expansion-content" ref={container => (this.container = container!)}>
          <slot></slot>
        </div>
      </Host>
    );
  }
}
