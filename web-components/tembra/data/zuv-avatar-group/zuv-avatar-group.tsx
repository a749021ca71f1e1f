/*
 * Shows slotted avatars up to a limit and a counter for the rest, all inside one link if an
 * address is set. A slot change recounts the children and aligns the avatars, and the new count,
 * being state, renders the counter again. Focus, Space and clicks that reach the host are passed
 * on to the inner link.
 */
import { Component, Element, Event, type EventEmitter, Host, Listen, Prop, State, Watch, h } from '@stencil/core';
import {
  applyFocusVisible,
  KeyCode,
  redirectShadowFocus,
  redirectSyntheticClick,
  trackComponentUsage,
} from '../../utils';
import { keepPageStill } from '../zuv-avatar/keep-page-still';

/** A row of avatars that shows a few and counts the rest. Name it with an `aria-label` when it is a link. */
@Component({ tag: 'zuv-avatar-group', styleUrl: 'zuv-avatar-group.scss', shadow: { delegatesFocus: true } })
export class ZuvAvatarGroup {
  @Element() private host!: HTMLElement;

  /** Makes the whole group one link. */
  @Prop() href?: string;
  /** Shows 3 avatars instead of 5. */
  @Prop({ reflect: true }) compact = false;

  @State() itemCount = 0;

  @Event() zuvFocus!: EventEmitter<void>;
  @Event() zuvBlur!: EventEmitter<void>;

  private maxItems = 5;
  private link?: HTMLElement;

  componentWillLoad() {
    // Watchers don't run for initial values, so the limit has to be set here before the first
    // render.
    this.changeLimit();
    this.countItems();
  }

  componentDidLoad() {
    applyFocusVisible(this.host.shadowRoot!, true);
    this.alignAvatars();
    trackComponentUsage(this.host);
  }

  @Watch('compact')
  protected changeLimit() {
    this.maxItems = this.compact ? 3 : 5;
  }

  private countItems() {
    // Counts direct children only: a wrapper holding several avatars is one item, although
    // alignAvatars reaches the avatars inside it.
    this.itemCount = this.host.childElementCount;
  }

  private alignAvatars() {
    for (const avatar of this.host.querySelectorAll('zuv-avatar')) {
      avatar.setAttribute('aria-hidden', 'true');
      avatar.size = 's';
      // Links must not nest, so the avatars lose their own, even when the group itself is no link.
      avatar.href = null;
    }
  }

  private takeInChildren = () => {
    this.countItems();
    this.alignAvatars();
  };

  @Listen('focus')
  protected focusHandler(event: FocusEvent) {
    if (this.link && !redirectShadowFocus(event, this.link)) this.zuvFocus.emit();
  }

  @Listen('blur')
  protected onBlur() {
    this.zuvBlur.emit();
  }

  @Listen('keyup')
  protected keyUpHandler({ keyCode }: KeyboardEvent) {
    // Browsers follow a focused link on Enter but not on Space, so Space needs this click.
    if (keyCode === KeyCode.SPACE) this.link?.click();
  }

  @Listen('click')
  protected handleClick(event: MouseEvent) {
    if (this.link) redirectSyntheticClick(event, this.link);
  }

  private renderContent() {
    // Zero or less means that everything fits and no counter is drawn: 3 avatars with a limit of 5
    // give -2.
    const further = this.itemCount - this.maxItems;
    return [
      <slot onSlotchange={this.takeInChildren}></slot>,
      further > 0 && (
        <div class="zuv-avatar-group-counter" aria-hidden="true">
          {further >= 100 ? '99+' : `+${further}`}
        </div>
      ),
    ];
  }

  render() {
    const { compact, host, href } = this;
    // An empty address still makes a link; only null and undefined don't.
    const isLink = href != null;
    return (
      <Host role={isLink ? undefined : 'presentation'} class={{ 'zuv-avatar-group-compact': compact }}>
        {isLink ? (
          <a
            class="avatar-group-wrapper"
            href={href}
            aria-label={host.getAttribute('aria-label') ?? undefined}
            onKeyDown={keepPageStill}
            ref={(link?: HTMLElement) => (this.link = link)}>
            {this.renderContent()}
          </a>
        ) : (
          <div class="avatar-group-wrapper">{this.renderContent()}</div>
        )}
      </Host>
    );
  }
}
