import { Component, Element, Host, Listen, Method, Prop, h } from '@stencil/core';
import { isEscapeForPage } from '../../overlays/manager';
import { KeyCode, debounce, trackComponentUsage } from '../../utils';
import type { NavDrawerState } from '../zuv-nav-drawer/zuv-nav-drawer';

const BUTTON = 'zuv-button';
const MAIN_AREA = 'zuv-main-parent-container';
const FOCUSABLE =
  'button, zuv-button:not([disabled]), [href], input, select, textarea, [tabindex]:not([tabindex="-1"])';
/** Delay until the content of an opening drawer is displayed, in ms. */
const OPENING_DELAY = 50;
/** Delay until the header's menu button comes back when a drawer beside the page closes, in ms. */
const RETURN_DELAY = 250;

/**
 * The frame of a page with a main navigation: the drawer (slots "menu-top" and "menu-content") and the page beside or
 * under it (slots "nav-header" and "main-content").
 */
@Component({ tag: 'zuv-side-nav', styleUrl: 'zuv-side-nav.scss', scoped: true })
export class ZuvSideNav {
  private drawer!: HTMLZuvNavDrawerElement;
  private pageContainer!: HTMLElement;
  private drawerIsOpen?: boolean;
  private wasOpenAtKeyDown = false;
  private readonly toggleSoon = debounce((byPointer: boolean) => void this.toggle(byPointer));

  @Element() private host!: HTMLElement;

  /** Window width in px from which the drawer can be beside the page. */
  @Prop() windowSmallTrigger = 1366;
  /** Beside the page, the drawer stays open when an entry is chosen. */
  @Prop() isPinned = false;
  /** The drawer is beside the page only while it is pinned. */
  @Prop() manualVisualState = false;
  @Prop() isDark = false;
  /** The drawer's row with the title and the buttons to pin and to close. */
  @Prop() hasNavHeader = true;
  /** Whether the drawer starts open in a wide window; without it, as the user left it. */
  @Prop() startOpen: boolean | null = null;
  @Prop() hidePin = false;
  @Prop() showSkipToMain = true;
  @Prop() skipToMainHref?: string;
  /** Called by the skip link, which then doesn't move the focus itself. */
  @Prop() skipToMainCallback?: () => void;
  /** The skip link only follows `skipToMainHref`. */
  @Prop() overrideSkipToMainDefault = false;
  /** The header shows no shadow when the main area is scrolled. */
  @Prop() noShadowOnScroll = false;

  componentDidLoad() {
    trackComponentUsage(this.host);
    const header = this.host.querySelector('zuv-nav-header');
    if (header && !this.noShadowOnScroll) header.headerFor = MAIN_AREA;
  }

  /** Opens the drawer, and moves the focus into it unless a pointer asked for it. */
  @Method()
  async open(byPointer = false): Promise<void> {
    await this.drawer.open();
    if (!byPointer) setTimeout(() => void this.drawer?.querySelector(BUTTON)?.setFocus(), OPENING_DELAY);
  }

  @Method()
  async toggle(byPointer = false): Promise<void> {
    await (this.drawerIsOpen ? this.close() : this.open(byPointer));
  }

  @Method()
  async close(): Promise<void> {
    await this.drawer.close();
  }

  /** The same as `close`. */
  @Method()
  async closeDrawer(): Promise<void> {
    await this.close();
  }

  @Method()
  async isOpen(): Promise<boolean | undefined> {
    return this.drawerIsOpen;
  }

  @Listen('drawerStateChanged')
  protected followDrawer({ target, detail }: CustomEvent<NavDrawerState>) {
    if (target === this.drawer) this.drawerIsOpen = detail.state;
  }

  @Listen('zuvNavMenuButtonSelected')
  protected openFromButton(event: CustomEvent<boolean>) {
    event.stopPropagation();
    this.toggleSoon(event.detail);
  }

  /** In the capture phase, before the drawer handles the key. */
  @Listen('keydown', { target: 'window', capture: true })
  protected noteDrawerState() {
    this.wasOpenAtKeyDown = !!this.drawerIsOpen;
  }

  @Listen('keydown', { target: 'window' })
  protected async keyUpHandler(event: KeyboardEvent) {
    if (event.keyCode !== KeyCode.ESCAPE || !this.drawerIsOpen || !this.isNarrow || !isEscapeForPage(event)) return;
    await this.closeDrawer();
    this.setFocustoFirstChild();
  }

  /** The drawer also reports Escape when it is already closed: then leave the focus where it is. */
  @Listen('zuvClosedViaKeyboard')
  protected setFocustoFirstChild() {
    if (!this.wasOpenAtKeyDown) return;
    const focus = () => void this.pageContainer?.querySelector(BUTTON)?.setFocus();
    if (this.isNarrow) focus();
    else setTimeout(focus, RETURN_DELAY);
  }

  private get isNarrow() {
    return window.innerWidth < this.windowSmallTrigger;
  }

  private skipToMain = () => {
    if (this.skipToMainCallback) this.skipToMainCallback();
    else this.host.querySelector(`#${MAIN_AREA}`)?.querySelector<HTMLElement>(FOCUSABLE)?.focus();
  };

  render() {
    const { startOpen, isDark, hasNavHeader, windowSmallTrigger, isPinned, manualVisualState, hidePin } = this;
    return (
      <Host>
        <zuv-drawer-container class="frame" disable-inert>
          <div>
            {this.showSkipToMain && (
              <zuv-skip-to-main
                href={this.skipToMainHref}
                skipToMainCallback={this.overrideSkipToMainDefault ? undefined : this.skipToMain}></zuv-skip-to-main>
            )}
          </div>
          <div>
            <zuv-nav-drawer
              ref={drawer => (this.drawer = drawer!)}
              {...{ startOpen, isDark, hasNavHeader, windowSmallTrigger, isPinned, manualVisualState, hidePin }}>
              <div slot="menu-top" class="menu-top">
                <slot name="menu-top"></slot>
              </div>
              <div slot="menu-content" class="menu-column">
                <slot name="menu-content"></slot>
                <slot name="link-button-content"></slot>
                <slot name="footer-content"></slot>
              </div>
            </zuv-nav-drawer>
          </div>
          <div>
            <slot name="secondary-drawer"></slot>
          </div>
          <div slot="base-main-content" class="page-container" ref={page => (this.pageContainer = page!)}>
            <slot name="nav-header"></slot>
            <div id={MAIN_AREA} class="main-area">
              <slot name="main-content"></slot>
            </div>
          </div>
        </zuv-drawer-container>
      </Host>
    );
  }
}
