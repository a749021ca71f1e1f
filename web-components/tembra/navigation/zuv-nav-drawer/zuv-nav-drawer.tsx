import {
  Component,
  Element,
  Event,
  type EventEmitter,
  Host,
  Listen,
  Method,
  Prop,
  State,
  Watch,
  forceUpdate,
  h,
} from '@stencil/core';
import { isEscapeForPage } from '../../overlays/manager';
import { isBeingReplaced } from '../../overlays/zuv-drawer/replacement';
import {
  KeyCode,
  clearBackgroundColorCache,
  moveFocusTo,
  setScrollShadow,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../utils';

export interface NavDrawerState {
  /** Whether the drawer is open, or about to open. */
  state: boolean;
  /** What was given to `close`. */
  event?: unknown;
  /** The window has room for the drawer beside the page. */
  isPushstate: boolean;
  /** Only when the pin has changed. */
  isPinned?: boolean;
}

const STORAGE_KEY = 'ZuvNavDrawerState';
const PIN_BUTTON = 'pin-button';
const CLOSE_BUTTON = 'nav-top-right-button';
/** If the drawer has opened within this many ms after Enter or Space, the keyboard opened it. */
const KEY_TIME = 400;
const TOOLTIP_DELAY = 500;

/** The side panel for a page's navigation, with the slots "menu-top" and "menu-content". */
@Component({ tag: 'zuv-nav-drawer', styleUrl: 'zuv-nav-drawer.scss', scoped: true })
export class ZuvNavDrawer {
  private drawer?: HTMLZuvDrawerElement;
  private keyPressedAt = -Infinity;
  /** The drawer also reports an opening when it is first placed, and when a resize places it anew. */
  private isOpeningRequested = false;
  /** Opened with a pointer: the next Tab leads into the drawer. */
  private clickedOpen = false;
  private takesFocus = false;
  private isCloseKeyDown = false;
  private _changedColor = false;

  @Element() private host!: HTMLElement;

  /** Window width in px from which the drawer can be beside the page. */
  @Prop() windowSmallTrigger = 1366;
  @Prop() isDark = false;
  /** Beside the page, the drawer stays open when an entry is chosen. */
  @Prop({ mutable: true }) isPinned = false;
  /** Whether it starts open in a wide window; without it, as the user left it. */
  @Prop() startOpen: boolean | null = null;
  /** The row with the title and the buttons to pin and to close. */
  @Prop() hasNavHeader = true;
  /** The drawer is beside the page only while it is pinned. */
  @Prop() manualVisualState = false;
  @Prop() hidePin = false;

  /** Changes only when a move has ended. */
  @State() isOpen = false;
  @State() isPushstate = false;
  /** "none" while closed, so that nothing inside takes the focus. */
  @State() display = 'inherit';

  @Event() drawerStateChanged!: EventEmitter<NavDrawerState>;
  /** The user pressed Escape while the drawer covered the page, or used the close button with a key. */
  @Event() zuvClosedViaKeyboard!: EventEmitter<void>;

  componentWillLoad() {
    this.findPushstate();
    this.isOpen = this.isPushstate && (this.startOpen ?? wasLeftOpen());
    this.setAndEmitState(this.isOpen);
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    const firstItem = this.host.querySelector('zuv-nav-item');
    if (firstItem) firstItem.focusable = true;
    this.passLookOn();
    this.forceRenderUpdateChildren();
  }

  componentDidUpdate() {
    if (this._changedColor) this.forceRenderUpdateChildren();
    if (this.takesFocus) this.focusFirst();
    this._changedColor = this.takesFocus = false;
  }

  // Open and closed

  @Method()
  async open(): Promise<void> {
    if (!(await this.drawer?.isDrawerOpen())) this.setAndEmitState(true);
  }

  @Method()
  async close(event?: unknown): Promise<void> {
    if (await this.drawer?.isDrawerOpen()) this.setAndEmitState(false, event);
  }

  /** Sets whether there is room beside the page, until the window is resized, and reports it. */
  @Method()
  async setDrawerState(isPushstate: boolean): Promise<void> {
    this.isPushstate = isPushstate;
    this.report({ state: this.isOpen });
  }

  private setAndEmitState(state: boolean, event?: unknown) {
    // Don't toggle: Escape closes it twice, and with reduced motion the second call would open it again.
    if (state && this.drawer) this.isOpeningRequested = true;
    void (state ? this.drawer?.open() : this.drawer?.close());
    store(this.isOpen);
    this.report({ state, event });
  }

  private closeDrawer() {
    this.setAndEmitState(false);
  }

  private report(detail: Omit<NavDrawerState, 'isPushstate'>) {
    this.drawerStateChanged.emit({ ...detail, isPushstate: this.isPushstate });
  }

  private arrive(isOpen: boolean) {
    this.isOpen = isOpen;
    this.display = isOpen ? 'inherit' : 'none';
    store(isOpen);
    this.report({ state: isOpen });
  }

  @Listen('zuvDrawerWillOpen')
  protected handleWillOpen({ target }: Event) {
    if (target === this.drawer) this.display = 'inherit';
  }

  @Listen('zuvDrawerDidOpen')
  protected handledidOpen({ target }: Event) {
    if (target !== this.drawer) return;
    this.arrive(true);
    if (!this.isOpeningRequested) return;
    this.isOpeningRequested = false;
    // After the render: without an animation the content is not displayed yet.
    this.takesFocus = performance.now() - this.keyPressedAt < KEY_TIME;
    this.clickedOpen = !this.takesFocus;
    forceUpdate(this);
  }

  @Listen('zuvDrawerDidClose')
  protected handleDidClose({ target }: Event) {
    if (target !== this.drawer) return;
    if (!isBeingReplaced(target)) this.clickedOpen = false;
    this.arrive(false);
  }

  @Listen('zuvActionButtonClicked')
  @Listen('zuvMenuItemWithLinkClicked')
  protected handleMenuClick() {
    if ((this.isOpen && !this.isPushstate) || !this.isPinned) this.closeDrawer();
  }

  @Watch('isPinned')
  protected reportPin(isPinned: boolean) {
    this.report({ isPinned, state: this.isOpen, event: null });
  }

  // Beside the page or over it

  private findPushstate() {
    this.isPushstate = matchMedia(`(min-width: ${this.windowSmallTrigger}px)`).matches;
  }

  private get liesOverPage() {
    return !this.isPushstate || (this.manualVisualState && !this.isPinned);
  }

  private get visualState() {
    if (!this.manualVisualState) return 'responsive';
    return this.liesOverPage ? 'overlay' : 'push';
  }

  @Listen('resize', { target: 'window', passive: true })
  protected async handleResize() {
    this.findPushstate();
    const state = await this.drawer?.isDrawerOpen();
    if (state === undefined || state === this.isOpen) return;
    store(state);
    this.report({ state, event: null });
  }

  // Keys and focus

  @Listen('keydown', { target: 'window' })
  protected async onKeyDown(event: KeyboardEvent) {
    if (event.key === 'Enter' || event.key === ' ') {
      this.keyPressedAt = performance.now();
    } else if (event.key === 'Tab' && this.clickedOpen) {
      event.preventDefault();
      this.focusFirst();
      this.clickedOpen = false;
    } else if (event.keyCode === KeyCode.ESCAPE && this.liesOverPage && isEscapeForPage(event)) {
      await this.close();
      this.zuvClosedViaKeyboard.emit();
    }
  }

  private noteCloseKey = ({ keyCode }: KeyboardEvent) => {
    this.isCloseKeyDown = keyCode === KeyCode.ENTER || keyCode === KeyCode.SPACE;
  };

  /** Reported on the click, not on the key: Space causes no click if the focus has left the button before keyup. */
  private closeWithButton = ({ detail }: MouseEvent) => {
    this.closeDrawer();
    if (this.isCloseKeyDown && detail === 0) this.zuvClosedViaKeyboard.emit();
    this.isCloseKeyDown = false;
  };

  private getFirstFocusableElement(): HTMLElement | null {
    return (
      this.host.querySelector<HTMLElement>(`#${PIN_BUTTON}:not(.hide), #${CLOSE_BUTTON}`) ??
      this.host.querySelector<HTMLElement>('.options-menu-button')
    );
  }

  private focusFirst = () => void moveFocusTo(this.getFirstFocusableElement());

  private focusLastItem = () => {
    const stops = Array.from(this.host.querySelectorAll('zuv-nav-item')).filter(
      item => item.tabIndex !== -1 && getComputedStyle(item).visibility === 'visible',
    );
    void moveFocusTo(stops.at(-1));
  };

  // Looks

  @Watch('isDark')
  protected handleDarkChange() {
    clearBackgroundColorCache();
    this.passLookOn();
    this._changedColor = true;
  }

  /** Passes the look on to a menu that loads later than the drawer. */
  @Listen('zuvMenuLoaded')
  protected passLookOn() {
    const menu = this.host.querySelector('zuv-nav-menu');
    if (menu) menu.isDark = this.isDark;
  }

  /** These elements adapt their look to the surface behind them. */
  private forceRenderUpdateChildren() {
    for (const child of this.host.querySelectorAll<HTMLZuvButtonElement>('zuv-tab-bar, zuv-tab, zuv-button')) {
      void child.forceRender();
    }
  }

  /** With a tab bar between the header and the list, the tab bar shows the shadow. */
  @Listen('scroll', { capture: true })
  protected handleScroll({ target }: Event) {
    const list = this.host.querySelector('.zuv-menus-container');
    if (!list || target !== list) return;
    const hasShadow = list.scrollTop !== 0 && !this.host.querySelector('zuv-tab-bar');
    setScrollShadow(this.host.querySelector('.nav-header'), hasShadow);
  }

  private renderButtons() {
    const { isDark: dark, isPinned, isPushstate } = this;
    const translate = tembraConfig.get('_t');
    const pinText = isPinned
      ? translateComponentText(translate, 'NAVIGATION.UNPIN_NAVIGATION.message', 'Unpin')
      : translateComponentText(translate, 'NAVIGATION.PIN_NAVIGATION.message', 'Pin');
    const closeText = translateComponentText(translate, 'NAVIGATION.CLOSE_NAVIGATION.message', 'Close Menu');
    const pinClass = { 'nav-close-icon': true, hide: !isPushstate, dark };
    // No tabindex: a button reads it only once, and a closed drawer isn't displayed anyway.
    return (
      <div class="pin-btn">
        {!this.hidePin && (
          <zuv-button
            key="pin"
            id={PIN_BUTTON}
            class={pinClass}
            emphasis="low"
            iconOnly
            aria-label={pinText}
            onClick={() => (this.isPinned = !this.isPinned)}>
            <zuv-icon slot="icon-only" class={pinClass} name={isPinned ? 'pin-filled' : 'pin-empty'}></zuv-icon>
          </zuv-button>
        )}
        <div class="nav-button-divider"></div>
        {!this.hidePin && isPushstate && (
          <zuv-tooltip
            key="pin-tip"
            for={PIN_BUTTON}
            text={pinText}
            recentlyPresentedDelay={TOOLTIP_DELAY}></zuv-tooltip>
        )}
        <zuv-button
          key="close"
          id={CLOSE_BUTTON}
          class="nav-close-button"
          emphasis="low"
          iconOnly
          aria-label={closeText}
          onKeyDown={this.noteCloseKey}
          onClick={this.closeWithButton}>
          <zuv-icon slot="icon-only" class={{ 'nav-close-icon': true, dark }} name="close"></zuv-icon>
        </zuv-button>
        <zuv-tooltip
          key="close-tip"
          for={CLOSE_BUTTON}
          text={closeText}
          recentlyPresentedDelay={TOOLTIP_DELAY}></zuv-tooltip>
      </div>
    );
  }

  render() {
    const { isOpen, isDark, display } = this;
    return (
      <Host
        role="navigation"
        aria-label={translateComponentText(tembraConfig.get('_t'), 'NAVIGATION.ARIA_LABEL.message') || undefined}
        aria-hidden={String(!isOpen)}>
        <zuv-drawer
          ref={drawer => (this.drawer = drawer)}
          class={{ drawer: true, zuv_sys_color_text_highEmphasis_onDark: isDark, 'zuv-on-light': !isDark }}
          width="17.375rem"
          isOpen={isOpen}
          pushBreakpoint={this.windowSmallTrigger}
          visualState={this.visualState}>
          <div
            class="wrapper-nav-element"
            tabindex={isOpen && !this.isPushstate ? 0 : -1}
            onFocus={this.focusLastItem}></div>
          <div class="drawer-container" style={{ display }}>
            {this.hasNavHeader && (
              <div key="header" class="nav-header">
                <div class="nav-title">
                  <slot name="menu-top"></slot>
                </div>
                {this.renderButtons()}
              </div>
            )}
            <div key="content" class="nav-content" style={{ display }}>
              <div class="menu-content">
                <slot name="menu-content"></slot>
              </div>
            </div>
          </div>
          <zuv-divider
            class="edge zuv-no-margin-right zuv-no-margin-left"
            direction="vertical"
            bg={isDark ? 'dark' : 'light'}></zuv-divider>
          <div
            class="wrapper-nav-element"
            tabindex={isOpen && this.liesOverPage ? 0 : -1}
            onFocus={this.focusFirst}></div>
        </zuv-drawer>
      </Host>
    );
  }
}

function wasLeftOpen(): boolean {
  try {
    return sessionStorage.getItem(STORAGE_KEY) !== 'false';
  } catch {
    return true;
  }
}

function store(isOpen: boolean) {
  try {
    sessionStorage.setItem(STORAGE_KEY, JSON.stringify(isOpen));
  } catch {
    // The navigation still works if the browser blocks storage.
  }
}
