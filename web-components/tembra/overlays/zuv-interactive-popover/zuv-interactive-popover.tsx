import {
  Component,
  Element,
  Event,
  type EventEmitter,
  forceUpdate,
  Host,
  Listen,
  Method,
  Prop,
  State,
  h,
} from '@stencil/core';
import { getClassMap, KeyCode, trackComponentUsage, trapTabFocus } from '../../utils';
import {
  type AnimationBuilder,
  attachComponent,
  BACKDROP,
  closeLayer,
  closeWithSurroundings,
  detachComponent,
  type DismissDetail,
  dismissOverlay,
  eventToPromise,
  fitSelectPopover,
  followHiddenScrolling,
  type FrameworkDelegate,
  getStackingLevel,
  getZIndex,
  listEnterAnimation,
  moveFocusInto,
  type OverlayComponent,
  OverlayTurns,
  presentOverlay,
  returnFocus,
  sendViewEvent,
  whenReady,
} from '../manager';
import { interactivePopoverLeaveAnimation } from './animations';

/**
 * Shows a list, a menu or another element beside the element that the user pressed: a `component`, or what stands inside
 * the popover in the page. On narrow screens it covers the page.
 */
@Component({ tag: 'zuv-interactive-popover', styleUrl: 'zuv-interactive-popover.scss', scoped: true })
export class ZuvInteractivePopover implements OverlayComponent {
  @Element() el!: HTMLElement;

  /** A tag name or an element to show, when the popover has no content of its own. */
  @Prop() component?: string | HTMLElement | object | null;
  /** Given to the component. */
  @Prop() componentProps?: Record<string, unknown>;
  /** Adds views of a UI framework. */
  @Prop() delegate?: FrameworkDelegate;
  /** "select" or "menu". */
  @Prop() contentType = 'menu';
  /** Shows the popover, and places it. */
  @Prop() enterAnimation?: AnimationBuilder;
  /** The event that opened the popover. Its target gets the focus back, and the popover closes if it is removed. */
  @Prop({ mutable: true }) event?: Event;
  /** The element to open beside, if that isn't the target of the event. */
  @Prop({ mutable: true }) targetSource?: HTMLElement | null;
  /** Taps beside the content close the popover and reach nothing else. */
  @Prop() hasBackdrop = true;
  /** "small", "large" or "none". */
  @Prop() fixedHeight = 'none';
  /** CSS length. */
  @Prop() maxWidth?: string;
  @Prop() cssClass?: string | string[];
  @Prop() disableFullScreenOnBreakpoint = false;
  /** The popover covers windows that are narrower than this. */
  @Prop() fullScreenBreakpoint = 380;
  /** Where Tab goes after the last element. */
  @Prop() firstChildElement?: HTMLElement;
  /** Where Shift and Tab go from the first element. */
  @Prop() lastChildElement?: HTMLElement;
  /** Below 0 the popover does not count as presented. */
  @Prop() overlayIndex = 0;
  /** Raises the popover above others. */
  @Prop() indexModifier = 0;

  @State() presented = false;
  @State() private overlays = 0;

  @Event({ eventName: 'zuvPopoverWillPresent' }) willPresent!: EventEmitter<void>;
  @Event({ eventName: 'zuvPopoverDidPresent' }) didPresent!: EventEmitter<void>;
  @Event({ eventName: 'zuvPopoverWillDismiss' }) willDismiss!: EventEmitter<DismissDetail>;
  @Event({ eventName: 'zuvPopoverDidDismiss' }) didDismiss!: EventEmitter<DismissDetail>;

  animation?: OverlayComponent['animation'];
  private readonly turns = new OverlayTurns(this);
  /** The popover has content of its own in the page and can be shown again; otherwise it is removed when it closes. */
  private hasSlot = false;
  private slotWrapper?: HTMLElement;
  private popoverContent?: HTMLElement;
  private usersElement?: HTMLElement;
  private mustBePlaced = false;
  private showing?: AbortController;
  private readonly removals = new MutationObserver(records => {
    const target = this.event?.target;
    if (records.some(({ removedNodes }) => Array.from(removedNodes).some(node => node === target))) void this.dismiss();
  });

  /** If the popover is removed from the page while it is shown, it must release the focus. */
  disconnectedCallback() {
    queueMicrotask(() => {
      if (this.el.isConnected || !this.presented) return;
      closeLayer(this.el);
      void this.dismiss();
    });
  }

  componentWillRender() {
    this.hasSlot = this.hasOwnContent();
  }

  componentDidLoad() {
    trackComponentUsage(this.el);
  }

  componentDidRender() {
    if (!this.mustBePlaced) return;
    this.mustBePlaced = false;
    if (!this.isFullScreen()) fitSelectPopover(this.el);
  }

  /** Shows the popover beside the target, or else beside the target of the event. */
  @Method()
  async present(event?: Event, target?: HTMLElement): Promise<void> {
    return this.turns.present(
      () => this.attachContent(event, target),
      () => presentOverlay(this, listEnterAnimation, this.isFullScreen() ? undefined : this.getAnchor()),
    );
  }

  /** Hides the popover. Returns false if it was not presented. */
  @Method()
  async dismiss(data?: any, role?: string): Promise<boolean> {
    return this.turns.dismiss(async () => {
      const { hasSlot, event } = this;
      const isDismissed = await dismissOverlay(this, data, role, interactivePopoverLeaveAnimation, event, hasSlot);
      if (isDismissed && !hasSlot) await detachComponent(this.delegate, this.usersElement);
      return isDismissed;
    });
  }

  @Method()
  onWillPresent(): Promise<void> {
    return eventToPromise(this.el, 'zuvPopoverWillPresent');
  }

  @Method()
  onDidPresent(): Promise<void> {
    return eventToPromise(this.el, 'zuvPopoverDidPresent');
  }

  @Method()
  onWillDismiss(): Promise<DismissDetail> {
    return eventToPromise(this.el, 'zuvPopoverWillDismiss');
  }

  @Method()
  onDidDismiss(): Promise<DismissDetail> {
    return eventToPromise(this.el, 'zuvPopoverDidDismiss');
  }

  private async attachContent(event?: Event, target?: HTMLElement) {
    const { popoverContent } = this;
    if (!popoverContent) throw new Error('container is undefined');
    const hasSlot = this.hasOwnContent();
    this.hasSlot = hasSlot;
    if (this.maxWidth) popoverContent.style.maxWidth = this.maxWidth;
    this.usersElement = await attachComponent(
      hasSlot ? undefined : this.delegate,
      popoverContent,
      hasSlot ? this.slotWrapper : this.component,
      // The second class applies the element's own styles to the content.
      ['popover-viewport', `sc-${this.el.localName}`],
      this.componentProps,
    );
    await whenReady(this.usersElement);
    if (event) this.event = event;
    if (target) this.targetSource = target;
    // Tells others which element the popover belongs to. One declared in the page can be opened from several.
    const opener = this.event?.target;
    if (!hasSlot && !this.targetSource && opener instanceof HTMLElement) this.targetSource = opener;
  }

  private getAnchor(): EventTarget | null | undefined {
    return this.targetSource ?? this.event?.target;
  }

  private hasOwnContent(): boolean {
    if (this.el.classList.contains('zuv-overlay-controller')) return false;
    // Before the first render, the content is still a direct child of the element.
    if (!this.slotWrapper) return this.el.querySelector(':scope > *') !== null || !!this.el.textContent?.trim();
    return Array.from(this.slotWrapper.childNodes).some(
      node => node instanceof HTMLElement || (node instanceof Text && node.data.trim()),
    );
  }

  private isFullScreen(): boolean {
    return !this.disableFullScreenOnBreakpoint && window.innerWidth < this.fullScreenBreakpoint;
  }

  @Listen('zuvPopoverWillPresent')
  @Listen('zuvPopoverDidPresent')
  @Listen('zuvPopoverWillDismiss')
  @Listen('zuvPopoverDidDismiss')
  protected lifecycle(event: CustomEvent) {
    if (event.target !== this.el) return;
    switch (event.type) {
      case 'zuvPopoverWillPresent':
        this.overlays = getStackingLevel(this.el);
        this.watchAnchor();
        return sendViewEvent(this.usersElement, 'zuvViewWillEnter', event.detail);
      case 'zuvPopoverDidPresent':
        this.takeFocus();
        return sendViewEvent(this.usersElement, 'zuvViewDidEnter', event.detail);
      case 'zuvPopoverWillDismiss':
        this.removals.disconnect();
        this.showing?.abort();
        returnFocus(this.el, this.event?.target);
        return sendViewEvent(this.usersElement, 'zuvViewWillLeave', event.detail);
      case 'zuvPopoverDidDismiss':
        return sendViewEvent(this.usersElement, 'zuvViewDidLeave', event.detail);
    }
  }

  private watchAnchor() {
    this.showing = new AbortController();
    const anchor = this.getAnchor();
    closeWithSurroundings(this.el, anchor, this.showing.signal, () => void this.dismiss());
    if (anchor instanceof HTMLElement) followHiddenScrolling(anchor, this.showing.signal, () => this.placeAgain());
    this.removals.observe(document.documentElement, { childList: true, subtree: true });
  }

  /** Called once the popover is in place: otherwise the page would scroll to its old position. */
  private takeFocus() {
    const listTakesFocus = this.componentProps?.['focusOnPresent'] as boolean | undefined;
    // These are suggestions below a field in which the user continues to type.
    if (listTakesFocus === false && !this.hasBackdrop) return;
    moveFocusInto(this.el, this.popoverContent!, {
      trap: true,
      first: listTakesFocus === undefined ? undefined : false,
    });
  }

  /** A choice in the content closes this popover, but no overlay around it. */
  @Listen('zuvDismiss')
  protected onDismiss(event: CustomEvent) {
    event.stopPropagation();
    event.preventDefault();
    void this.dismiss(event.detail);
  }

  @Listen('zuvBackdropTap')
  protected onBackdropTap(event: CustomEvent) {
    if ((event.target as Element).parentElement === this.el) void this.dismiss(undefined, BACKDROP);
  }

  /** Places the popover again, because the chosen value may have changed the field's height. */
  @Listen('zuvValueChanged')
  protected handleMultiSelectValueChange() {
    this.placeAgain();
  }

  @Listen('resize', { target: 'window', passive: true })
  protected handleResize() {
    this.placeAgain();
  }

  /** Keeps the list beside its field when the page scrolls, which users can do only without a backdrop. */
  @Listen('scroll', { target: 'document', capture: true, passive: true })
  protected followField({ target }: Event) {
    const anchor = this.getAnchor();
    if (anchor instanceof Node && (target as Node).contains(anchor)) this.placeAgain();
  }

  private placeAgain() {
    if (!this.presented) return;
    // An `enterAnimation` of the caller's own also positions the popover.
    this.mustBePlaced = (this.enterAnimation ?? listEnterAnimation) === listEnterAnimation;
    forceUpdate(this);
  }

  @Listen('keydown', { target: 'document' })
  protected keyDownHandler(event: KeyboardEvent) {
    if (!this.presented || event.keyCode !== KeyCode.TAB || !this.el.contains(event.target as Node)) return;
    void trapTabFocus(event, this.firstChildElement, this.lastChildElement, event.shiftKey);
  }

  leave() {
    void this.dismiss();
  }

  render() {
    const { hasSlot, presented, fixedHeight } = this;
    const isFullScreen = this.isFullScreen();
    return (
      <Host
        role="dialog"
        aria-modal="true"
        class={{
          'zuv-popover-hidden': !presented && hasSlot,
          'has-slot': hasSlot,
          ...getClassMap(this.cssClass),
          'zuv-popover-fixed-height': fixedHeight === 'small',
          'zuv-popover-fixed-large-height': fixedHeight === 'large',
          'zuv-popover-fullscreen': isFullScreen,
        }}
        style={{ zIndex: getZIndex(this.overlays, this.indexModifier) }}>
        {presented && this.hasBackdrop && !isFullScreen && (
          <zuv-backdrop class="popover-backdrop" tappable visible={false}></zuv-backdrop>
        )}
        <div class="popover-wrapper">
          <div
            tabindex="-1"
            class={{ 'popover-content': true, 'fullscreen-popover': isFullScreen }}
            data-automation="zuv-popover-content-slotted"
            ref={content => (this.popoverContent = content)}>
            {isFullScreen && (
              <zuv-nav-header
                isOverlay
                showMenuButton={false}
                showCloseButton
                onZuvNavCloseButtonSelected={() => this.dismiss()}></zuv-nav-header>
            )}
            <div class="popover-slot-wrapper" ref={wrapper => (this.slotWrapper = wrapper)}>
              <slot />
            </div>
          </div>
        </div>
      </Host>
    );
  }
}
