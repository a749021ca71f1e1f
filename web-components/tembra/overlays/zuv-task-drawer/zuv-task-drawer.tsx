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
  h,
} from '@stencil/core';
import {
  KeyCode,
  ScreenBreakpoint,
  makeUniqueId,
  moveFocusTo,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../utils';
import { isEscapeForPage } from '../manager';
import { isBeingReplaced } from '../zuv-drawer/replacement';
import type { DrawerEventDetail } from '../zuv-drawer/zuv-drawer';

/**
 * A panel on the right for a task beside the page, such as choosing filters. Slots: "nav-header-left", "bottom" (both in
 * the header), "sticky-content" (under it) and the content itself, which scrolls.
 */
@Component({ tag: 'zuv-task-drawer', styleUrl: 'zuv-task-drawer.scss', scoped: true })
export class ZuvTaskDrawer {
  @Element() private host!: HTMLElement;

  /** Whether it starts open. Every later change toggles it, whatever the value. */
  @Prop() isOpen = false;
  /** Same as in `zuv-drawer`, like the next three. */
  @Prop() visualState = 'responsive';
  @Prop() width = '360px';
  @Prop() pushBreakpoint: number = ScreenBreakpoint.XXXL;
  @Prop() overlayBreakpoint: number = ScreenBreakpoint.XS;
  /** Placed relative to its frame instead of the window. */
  @Prop() isOverlayPositionedAbsolute = false;
  @Prop() heading = '';
  @Prop() subtitle = '';
  /** A back button in place of the close button. */
  @Prop() hasBackButton = false;
  @Prop() hideCloseButton = false;
  @Prop() closeButtonId?: string;
  @Prop() backButtonId?: string;
  @Prop() hasVerticalDivider = false;
  /** The light surface for the header, in place of the darker one. */
  @Prop() hasSurfaceLightNav = false;
  @Prop() hasResetButton = false;
  @Prop() disableResetButton = false;
  @Prop() resetButtonText?: string;
  @Prop() resetButtonAriaLabel?: string;
  @Prop() hasApplyButton = false;
  @Prop() disableApplyButton = false;
  @Prop() applyButtonText?: string;
  @Prop() applyButtonAriaLabel?: string;
  /** Inner space around the content. */
  @Prop() hasPadding = true;

  @State() private _isOpen = false;

  @Event() zuvTaskDrawerWillOpen!: EventEmitter<void>;
  @Event() zuvTaskDrawerDidOpen!: EventEmitter<DrawerEventDetail>;
  @Event() zuvTaskDrawerWillClose!: EventEmitter<void>;
  @Event() zuvTaskDrawerDidClose!: EventEmitter<DrawerEventDetail>;
  /** The page decides what the button does, like the next one. */
  @Event() zuvTaskDrawerResetButtonClicked!: EventEmitter<MouseEvent>;
  @Event() zuvTaskDrawerApplyButtonClicked!: EventEmitter<MouseEvent>;

  private readonly contentId = makeUniqueId('zuv-task-drawer-content');
  private drawer?: HTMLZuvDrawerElement;
  private header?: HTMLElement;
  private hasLeftNavSlot = false;
  private isAnimating = false;
  /** The last step towards opening or closing was made with the keyboard. */
  private enterSpacePressed = false;
  private previousActiveElement: Element | null = null;

  componentWillLoad() {
    this._isOpen = this.isOpen;
    this.hasLeftNavSlot = this.host.querySelector(':scope > [slot="nav-header-left"]') !== null;
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Watch('isOpen')
  protected handleIsOpenChange(isOpen: boolean, before: boolean) {
    if (isOpen === before) return;
    // A value set before the first render only decides how the drawer starts.
    if (this.drawer) void this.triggerDrawer();
    else this._isOpen = isOpen;
  }

  /** Opens a closed drawer and closes an open one; does nothing while it moves. */
  @Method()
  async triggerDrawer(animate = true, animateContent = true): Promise<void> {
    await this.drawer?.triggerDrawer(animate, animateContent);
  }

  @Method()
  async open(animate = true, animateContent = true): Promise<void> {
    await this.drawer?.open(animate, animateContent);
  }

  @Method()
  async close(animate = true, animateContent = true): Promise<void> {
    await this.drawer?.close(animate, animateContent);
  }

  @Method()
  async isDrawerOpen(): Promise<boolean> {
    return (await this.drawer?.isDrawerOpen()) ?? false;
  }

  /** Sets the two elements between which Tab wraps around while the drawer covers the page. */
  @Method()
  async setDrawerFirstAndLastFocusableChildren(first: HTMLElement, last: HTMLElement): Promise<void> {
    await this.drawer?.setFocusableChildElements(first, last);
  }

  @Listen('zuvNavBackButtonSelected')
  @Listen('zuvNavCloseButtonSelected')
  protected onCloseButtonSelected({ target }: Event) {
    if (target === this.header) void this.triggerDrawer();
  }

  @Listen('zuvDrawerWillOpen')
  protected onDrawerWillOpen({ target }: Event) {
    if (target !== this.drawer) return;
    this.isAnimating = true;
    if (!isBeingReplaced(target)) this.previousActiveElement = document.activeElement;
    this.zuvTaskDrawerWillOpen.emit();
  }

  @Listen('zuvDrawerDidOpen')
  protected onDrawerDidOpen({ target, detail }: CustomEvent<DrawerEventDetail>) {
    if (target !== this.drawer) return;
    this.isAnimating = false;
    this.zuvTaskDrawerDidOpen.emit(detail);
    const { previousActiveElement: previous } = this;
    if (isBeingReplaced(target) || !previous || previous === document.body) return;
    void moveFocusTo(this.enterSpacePressed ? this.host.querySelector('zuv-button') : this.drawer, true);
    this.enterSpacePressed = false;
  }

  @Listen('zuvDrawerWillClose', { capture: true })
  protected onDrawerWillClose({ target }: Event) {
    if (target !== this.drawer) return;
    this.isAnimating = true;
    this.zuvTaskDrawerWillClose.emit();
  }

  @Listen('zuvDrawerDidClose')
  protected onDrawerDidClose({ target, detail }: CustomEvent<DrawerEventDetail>) {
    if (target !== this.drawer) return;
    this.isAnimating = false;
    const wasReplaced = isBeingReplaced(target);
    if (!wasReplaced) this._isOpen = false;
    this.zuvTaskDrawerDidClose.emit(detail);
    // Checked before the timer, because the key may be released in the meantime.
    if (wasReplaced || !this.enterSpacePressed) return;
    // The page's own handlers come first.
    setTimeout(() => void moveFocusTo(this.previousActiveElement, true));
  }

  @Listen('keyup', { target: 'window' })
  protected onKeyUp({ keyCode }: KeyboardEvent) {
    if (keyCode === KeyCode.SPACE) this.enterSpacePressed = true;
    else if (keyCode === KeyCode.ENTER) this.enterSpacePressed &&= this.isAnimating;
  }

  @Listen('keydown', { target: 'window' })
  protected async onKeyDown(event: KeyboardEvent) {
    const { keyCode } = event;
    if (keyCode === KeyCode.ENTER || keyCode === KeyCode.SPACE) this.enterSpacePressed = true;
    else if (keyCode === KeyCode.ESCAPE && isEscapeForPage(event) && (await this.isDrawerOpen()))
      await this.triggerDrawer();
  }

  private renderButtons() {
    const text = (key: string, fallback: string) =>
      translateComponentText(tembraConfig.get('_t'), `TASK_DRAWER.${key}.message`, fallback);
    return (
      <div slot="right" class="buttons">
        {this.hasResetButton && (
          <zuv-button
            id="taskResetButton"
            emphasis="low"
            size="medium"
            noMinWidth
            disabled={this.disableResetButton}
            aria-label={this.resetButtonAriaLabel || text('RESET_BUTTON_ARIA_LABEL', 'Reset')}
            onClick={event => this.zuvTaskDrawerResetButtonClicked.emit(event)}>
            {this.resetButtonText || text('RESET_BUTTON_TEXT', 'Reset')}
          </zuv-button>
        )}
        {this.hasApplyButton && (
          <zuv-button
            id="taskApplyButton"
            size="medium"
            noMinWidth
            disabled={this.disableApplyButton}
            aria-label={this.applyButtonAriaLabel || text('APPLY_BUTTON_ARIA_LABEL', 'Apply')}
            onClick={event => this.zuvTaskDrawerApplyButtonClicked.emit(event)}>
            {this.applyButtonText || text('APPLY_BUTTON_TEXT', 'Apply')}
          </zuv-button>
        )}
      </div>
    );
  }

  private renderHeader() {
    return (
      <zuv-nav-header
        ref={header => (this.header = header)}
        class={this.hasSurfaceLightNav ? 'task-nav-header-surface-light' : 'task-nav-header'}
        aria-label="task-navigation"
        headerPriority={2}
        heading={this.heading}
        subtitle={this.subtitle}
        showMenuButton={false}
        showCloseButton={!this.hasBackButton && !this.hideCloseButton}
        showBackButton={this.hasBackButton}
        closeButtonId={this.closeButtonId}
        backButtonId={this.backButtonId}
        hasVerticalDivider={this.hasVerticalDivider}
        headerFor={this.contentId}
        disableTheming
        disableGradient>
        {this.hasLeftNavSlot && (
          <div slot="left" class="header-left">
            <slot name="nav-header-left"></slot>
          </div>
        )}
        {this.renderButtons()}
        <div slot="bottom">
          <slot name="bottom"></slot>
        </div>
      </zuv-nav-header>
    );
  }

  render() {
    return (
      <Host role="navigation">
        <zuv-drawer
          ref={drawer => (this.drawer = drawer)}
          // Lets the drawer take the focus when it was opened with a tap.
          tabindex="-1"
          isOpen={this._isOpen}
          isMobileMode
          position="right"
          visualState={this.visualState}
          width={this.width}
          pushBreakpoint={this.pushBreakpoint}
          overlayBreakpoint={this.overlayBreakpoint}
          isOverlayPositionedTop={!this.isOverlayPositionedAbsolute}>
          <zuv-divider
            class="zuv-left-divider zuv-no-margin-right zuv-no-margin-left"
            direction="vertical"></zuv-divider>
          <div class="zuv-task-drawer-sticky-content">
            {this.renderHeader()}
            <slot name="sticky-content"></slot>
          </div>
          <div
            id={this.contentId}
            class={{ 'task-drawer-content-container': true, 'content-no-padding': !this.hasPadding }}>
            <slot></slot>
          </div>
        </zuv-drawer>
      </Host>
    );
  }
}
