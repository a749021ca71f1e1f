import { Component, Element, Host, Listen, Prop, State, Watch, h } from '@stencil/core';
import { KeyCode, makeInert, trackComponentUsage } from '../../utils';
import { isEscapeForPage } from '../manager';
import { isHorizontal } from '../zuv-drawer/placement';
import type { DrawerContentDetail } from '../zuv-drawer/zuv-drawer';

/** These handle Escape and return the focus themselves. */
const CLOSE_THEMSELVES = ['zuv-task-drawer', 'zuv-nav-drawer'];

/**
 * Lays out a `zuv-drawer` and the page content in the slot "base-main-content": side by side, or one over the other with
 * a backdrop between them.
 */
@Component({ tag: 'zuv-drawer-container', styleUrl: 'zuv-drawer-container.scss', scoped: true })
export class ZuvDrawerContainer {
  @Element() private host!: HTMLElement;

  /** The content can be used while a drawer covers it. */
  @Prop() disableInert = false;
  @Prop() showBackdrop = true;

  @State() private hasBackdrop = false;

  private backdrop?: HTMLElement;
  private readonly drawers = new Map<HTMLZuvDrawerElement, DrawerContentDetail>();
  private freeContent?: () => void;
  /** The element from which the user opened a drawer over the content. */
  private opener?: Element | null;
  private readonly sizes = new ResizeObserver(() => this.arrange(false));

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Listen('zuvBackdropTap')
  protected close(event: Event) {
    if (event.target !== this.backdrop) return;
    for (const [drawer, { currentVisualState }] of this.drawers) {
      if (currentVisualState !== 'push') void drawer.close();
    }
  }

  @Listen('keydown', { target: 'window' })
  protected onKeyDown(event: KeyboardEvent) {
    if (event.keyCode !== KeyCode.ESCAPE || !isEscapeForPage(event)) return;
    const owners = ['zuv-drawer-container', ...CLOSE_THEMSELVES].join(',');
    for (const drawer of this.drawers.keys()) {
      if (drawer.parentElement?.closest(owners) === this.host) void drawer.close();
    }
  }

  /** Sent when a drawer starts to open or close, or is placed differently. */
  @Listen('zuvDrawerAnimateContent')
  protected onDrawerAnimateContent(event: CustomEvent<DrawerContentDetail>) {
    const drawer = event.target as HTMLZuvDrawerElement;
    // Ignore drawers that belong to other containers in the content.
    if (drawer.closest('zuv-drawer-container') !== this.host) return;
    if (event.detail.isOpen) {
      this.drawers.set(drawer, event.detail);
      this.sizes.observe(drawer);
      drawer.addEventListener('zuvDrawerAnimateContent', this.forgetWhenGone);
    } else {
      this.forget(drawer);
    }
    this.arrange(event.detail.animate);
    if (!this.freeContent) this.returnFocus(drawer);
  }

  /** Returns the focus to the opener unless it has moved elsewhere: inert content couldn't keep it. */
  private returnFocus(drawer: HTMLElement) {
    const { opener } = this;
    this.opener = undefined;
    const { activeElement } = document;
    const isFree = !activeElement || activeElement === document.body || drawer.contains(activeElement);
    if (isFree && !this.drawers.size && opener instanceof HTMLElement && !drawer.closest(CLOSE_THEMSELVES.join())) {
      opener.focus();
    }
  }

  /** A drawer that was removed while open sends its event outside this container, so listen on the drawer itself. */
  private forgetWhenGone = ({ target }: Event) => {
    const drawer = target as HTMLZuvDrawerElement;
    if (drawer.isConnected && this.host.contains(drawer)) return;
    this.forget(drawer);
    this.arrange(false);
  };

  private forget(drawer: HTMLZuvDrawerElement) {
    this.drawers.delete(drawer);
    this.sizes.unobserve(drawer);
    drawer.removeEventListener('zuvDrawerAnimateContent', this.forgetWhenGone);
  }

  @Watch('disableInert')
  @Watch('showBackdrop')
  protected rearrange() {
    this.arrange(false);
  }

  private arrange(animate: boolean) {
    const content = this.host.querySelector<HTMLElement>(':scope > [slot="base-main-content"]');
    const room: Record<string, number> = { left: 0, right: 0, top: 0, bottom: 0 };
    let isCovered = false;
    for (const [drawer, { currentVisualState, position }] of this.drawers) {
      if (currentVisualState !== 'push') {
        isCovered = true;
      } else {
        const size = isHorizontal(position) ? drawer.offsetWidth : drawer.offsetHeight;
        room[position] = Math.max(room[position], size);
      }
    }
    this.hasBackdrop = isCovered && this.showBackdrop;
    this.coverContent(isCovered && !this.disableInert ? content : null);
    if (content) makeRoom(content, room, animate);
  }

  private coverContent(content: HTMLElement | null) {
    if (!!content === !!this.freeContent) return;
    this.freeContent?.();
    if (content?.contains(document.activeElement)) this.opener = document.activeElement;
    this.freeContent = content ? makeInert(content) : undefined;
  }

  render() {
    return (
      <Host>
        <slot></slot>
        <zuv-backdrop
          ref={backdrop => (this.backdrop = backdrop)}
          // The backdrop is always rendered, and would otherwise keep the page from scrolling.
          scrollable
          class={{
            'zuv-drawer-backdrop': this.hasBackdrop,
            'zuv-drawer-backdrop-hidden': !this.hasBackdrop,
          }}></zuv-backdrop>
        <slot name="base-main-content"></slot>
      </Host>
    );
  }
}

function makeRoom(content: HTMLElement, room: Record<string, number>, animate: boolean) {
  for (const [side, size] of Object.entries(room)) {
    const margin = size ? `${size}px` : '';
    if (content.style.getPropertyValue(`margin-${side}`) === margin) continue;
    content.style.transition = animate ? '' : 'none';
    content.style.setProperty(`margin-${side}`, margin);
  }
}
