import {
  autoUpdate,
  computePosition,
  flip,
  limitShift,
  type Middleware,
  offset,
  type Placement,
  shift,
} from '@floating-ui/dom';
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
import { isElementNode, makeOthersInert, tembraConfig, trackComponentUsage, translateComponentText } from '../../utils';
import {
  closeLayer,
  closeWithSurroundings,
  type DismissDetail,
  eventToPromise,
  getStackingLevel,
  getZIndex,
  isTopLayer,
  moveFocusInto,
  openLayer,
  PRESENTED,
  returnFocus,
} from '../manager';
import { getFallbackPlacements } from './placements';

/** The smallest distance between the popover and the window's edges, in px. */
const EDGE = 8;

/**
 * A small panel beside an element, which shows the popover's own content. On narrow screens it covers the page. Content
 * for the title goes into the slot "header".
 */
@Component({ tag: 'zuv-popover', styleUrl: 'zuv-popover.scss', scoped: true })
export class ZuvPopover {
  @Element() el!: HTMLElement;

  /** "top", "right", "bottom" or "left", alone or with "-start" or "-end". */
  @Prop() position = 'bottom';
  /** "absolute" or "fixed". */
  @Prop() positionStrategy: 'absolute' | 'fixed' = 'absolute';
  /** Pixels between the popover and the element beside it. */
  @Prop() offset = 8;
  /** Keeps the popover visible while the page scrolls. */
  @Prop() keepInView = false;
  /** "standard", or "custom" for content that brings its own size and spacing. */
  @Prop() type = 'standard';
  /** "small", "large" or "none". */
  @Prop() padding?: string;
  /** "small" or "large". */
  @Prop() fixedHeight?: string;
  @Prop() disableFullScreenOnBreakpoint = false;
  /** The popover covers windows that are narrower than this. */
  @Prop() fullScreenBreakpoint = 380;
  /** The element to open beside if `present` is called without one. */
  @Prop() targetSource: HTMLElement | null = null;
  /** The element inside that takes the focus first. */
  @Prop() initialFocusSelector?: string;
  /** The focus stays where it is when the popover opens. */
  @Prop() disableInitialFocus?: boolean;
  /** Raises the popover above others. */
  @Prop() indexModifier = 0;
  @Prop() headerTitle?: string;
  @Prop() headerSubtitle?: string;
  @Prop() headerAvatarSrc?: string;
  @Prop() headerAvatarInitials?: string;
  @Prop() headerAvatarColor?: string;

  @State() presented = false;
  @State() private fullScreen = false;
  @State() private brokenPicture?: string;

  @Event() zuvPopoverWillPresent!: EventEmitter<void>;
  /** The popover was placed, for the first time or after its text has changed. */
  @Event() zuvPopoverDidPresent!: EventEmitter<HTMLElement>;
  @Event() zuvPopoverWillDismiss!: EventEmitter<DismissDetail>;
  @Event() zuvPopoverDidDismiss!: EventEmitter<DismissDetail>;

  private ownLabel: string | null = null;
  private headerSlot: Element | null = null;
  private fallbackPositions: Placement[] = [];
  private currentPosition?: Placement;
  /** The element beside the popover. */
  private trigger?: HTMLElement | null;
  /** Removes the listeners of the open popover; undefined while it is hidden. */
  private showing?: AbortController;
  /** Whether the current press began outside the popover. */
  private isPressOutside = false;

  /** If the popover is removed from the page while it is shown, it must release the focus. */
  disconnectedCallback() {
    queueMicrotask(() => {
      if (this.showing && !this.el.isConnected) void this.dismiss();
    });
  }

  componentWillLoad() {
    this.ownLabel = this.el.getAttribute('aria-label');
    this.headerSlot = this.el.querySelector(':scope > [slot="header"]');
    this.handlePosition();
  }

  componentDidLoad() {
    trackComponentUsage(this.el);
  }

  @Watch('position')
  protected handlePosition() {
    this.fallbackPositions = getFallbackPlacements(this.position);
    this.currentPosition = this.fallbackPositions[0];
  }

  /** Shows the popover beside the element. Its did-present event follows once it is in place. */
  @Method()
  async present(target?: HTMLElement): Promise<void> {
    if (this.showing) return;
    const showing = new AbortController();
    this.showing = showing;
    this.fullScreen = !this.disableFullScreenOnBreakpoint && window.innerWidth < this.fullScreenBreakpoint;
    this.zuvPopoverWillPresent.emit();
    if (showing.signal.aborted) return;
    this.trigger = target ?? this.targetSource;

    const { el } = this;
    el.style.zIndex = getZIndex(getStackingLevel(el), this.indexModifier);
    el.style.display = 'flex';
    el.classList.add(PRESENTED);
    // The next render does the same, but the first placement is calculated before that.
    el.classList.toggle('zuv-popover-fullscreen', this.fullScreen);
    openLayer(el, () => this.dismiss());
    closeWithSurroundings(el, this.trigger, showing.signal, () => void this.dismiss());
    this.follow(showing.signal);
    const first = this.initialFocusSelector ? el.querySelector<HTMLElement>(this.initialFocusSelector) : undefined;
    moveFocusInto(el, el, { trap: true, first: this.disableInitialFocus ? false : first, preventScroll: true });
    if (this.fullScreen) showing.signal.addEventListener('abort', makeOthersInert(el));
  }

  /** Hides the popover. Its dismiss events are always sent. */
  @Method()
  async dismiss(data?: any, role?: string): Promise<void> {
    this.zuvPopoverWillDismiss.emit({ data, role });
    this.showing?.abort();
    this.showing = undefined;
    this.currentPosition = this.fallbackPositions[0];
    Object.assign(this.el.style, { transform: '', display: 'none' });
    this.el.classList.remove(PRESENTED);
    this.presented = false;
    returnFocus(this.el, this.trigger);
    closeLayer(this.el);
    this.zuvPopoverDidDismiss.emit({ data, role });
  }

  @Method()
  onWillPresent(): Promise<void> {
    return eventToPromise(this.el, 'zuvPopoverWillPresent');
  }

  @Method()
  onDidPresent(): Promise<HTMLElement> {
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

  /** Keeps the popover beside its element for as long as it is shown. */
  private follow(showing: AbortSignal) {
    if (this.fullScreen) {
      void this.updatePopover(showing, [], true);
      return;
    }
    let isFirst = true;
    const place = () => {
      // The element beside the popover was removed.
      if (this.trigger && !this.trigger.isConnected) return void this.dismiss();
      // Without enough room, the popover opens on another side. It then stays there, unless `keepInView` is set.
      void this.updatePopover(showing, this.getMiddleware(isFirst), isFirst);
      isFirst = false;
    };
    showing.addEventListener('abort', autoUpdate(this.getReference(), this.el, place));

    const changes = new MutationObserver(() => {
      this.handlePosition();
      void this.updatePopover(showing, this.getMiddleware(true), true);
    });
    changes.observe(this.el, { characterData: true, subtree: true });
    showing.addEventListener('abort', () => changes.disconnect());
  }

  /** The element to place the popover beside; by default, the one that it was declared in. */
  private getReference(): Element {
    return this.trigger ?? this.el.parentElement ?? document.body;
  }

  private getMiddleware(mustFlip: boolean): Middleware[] {
    const isScrollLocked = getComputedStyle(document.body).overflowY === 'hidden';
    const pageFits = document.body.scrollHeight < (window.visualViewport?.height ?? window.innerHeight);
    const isFixed = isScrollLocked || pageFits;
    const boundary = (isViewport: boolean) => (isViewport ? 'viewport' : 'document');
    return [
      offset(this.offset),
      ...(mustFlip || this.keepInView
        ? [flip({ fallbackPlacements: this.fallbackPositions, rootBoundary: boundary(isFixed) })]
        : []),
      shift({
        crossAxis: true,
        padding: EDGE,
        limiter: limitShift(),
        rootBoundary: boundary(isFixed || this.keepInView),
      }),
    ];
  }

  private async updatePopover(showing: AbortSignal, middleware: Middleware[], isPresenting: boolean) {
    if (!this.fullScreen) {
      const { x, y, placement } = await computePosition(this.getReference(), this.el, {
        placement: this.currentPosition,
        strategy: this.positionStrategy,
        middleware,
      });
      if (showing.aborted) return;
      Object.assign(this.el.style, { top: `${Math.round(y)}px`, left: `${Math.round(x)}px` });
      this.currentPosition = placement;
    }
    if (!isPresenting) return;
    // A caller that awaits `present` and only then listens for this event must not miss it.
    await new Promise(resolve => setTimeout(resolve));
    if (showing.aborted) return;
    this.presented = true;
    this.zuvPopoverDidPresent.emit(this.el);
  }

  /** A button on an overlay above closes it when the press begins; the click that follows does not mean this popover. */
  @Listen('pointerdown', { target: 'document', capture: true })
  protected notePress(event: PointerEvent) {
    this.isPressOutside = this.isOutside(event);
  }

  /** Closes the popover when the user clicks or focuses something else. The element beside it may close it itself. */
  @Listen('focusin', { target: 'document', capture: true })
  @Listen('click', { target: 'document', capture: true })
  protected handleActionOutside(event: UIEvent) {
    if (isTappableBackdrop(event.target)) return;
    const isByPointer = event.type === 'click' && event.detail > 0;
    if (this.isOutside(event) && (!isByPointer || this.isPressOutside)) void this.dismiss();
  }

  /** The backdrop belongs to an overlay or drawer below, which the same tap must not close as well. */
  @Listen('zuvBackdropTap', { target: 'document', capture: true })
  protected handleBackdropTap(event: Event) {
    if (!this.isOutside(event)) return;
    event.stopPropagation();
    void this.dismiss();
  }

  private isOutside(event: Event): boolean {
    if (!this.showing || !isTopLayer(this.el)) return false;
    const path = event.composedPath();
    return !path.includes(this.el) && !(this.trigger && path.includes(this.trigger));
  }

  @Listen('popstate', { target: 'window' })
  protected handlePopState() {
    if (this.showing) void this.dismiss();
  }

  private renderHeader() {
    const { headerAvatarSrc } = this;
    const closeText = translateComponentText(tembraConfig.get('_t'), 'DIALOG.CLOSE_BUTTON_TEXT.message', 'Close');
    return (
      <div class="popover-header-container">
        {(headerAvatarSrc || this.headerAvatarInitials) && (
          <zuv-avatar
            class="popover-header-avatar"
            src={headerAvatarSrc === this.brokenPicture ? undefined : headerAvatarSrc}
            initials={this.headerAvatarInitials}
            color={this.headerAvatarColor}
            onZuvError={() => (this.brokenPicture = headerAvatarSrc)}></zuv-avatar>
        )}
        <div class="popover-header-text-wrapper">
          <div class="popover-header-slot-wrapper">
            {this.headerTitle}
            <slot name="header" />
          </div>
          {this.headerSubtitle && <div class="popover-header-subtitle-wrapper">{this.headerSubtitle}</div>}
        </div>
        <zuv-button
          class="popover-header-close-btn"
          emphasis="low"
          iconOnly
          parentIcon="close"
          aria-label={closeText}
          onClick={() => this.dismiss()}></zuv-button>
      </div>
    );
  }

  render() {
    const { type, padding, fixedHeight, positionStrategy, fullScreen } = this;
    const title = this.headerTitle || this.headerSlot?.textContent;
    const label = this.ownLabel || title || undefined;
    const hasHeader = !!(
      title ||
      this.headerSlot ||
      this.headerSubtitle ||
      this.headerAvatarSrc ||
      this.headerAvatarInitials
    );
    return (
      <Host
        // With -1, Tab would skip everything inside.
        tabindex="0"
        role={label && 'dialog'}
        aria-label={label}
        class={{
          'zuv-popover-position-absolute': positionStrategy !== 'fixed',
          'zuv-popover-position-fixed': positionStrategy === 'fixed',
          'zuv-popover-custom': type === 'custom',
          'zuv-padding-small': padding === 'small',
          'zuv-padding-large': padding === 'large',
          'zuv-padding-standard': padding === undefined,
          'zuv-popover-fixed-small-height': fixedHeight === 'small',
          'zuv-popover-fixed-large-height': fixedHeight === 'large',
          'zuv-popover-fullscreen': fullScreen,
        }}>
        {(hasHeader || fullScreen) && this.renderHeader()}
        <div class="popover-slot-wrapper">
          <slot />
        </div>
      </Host>
    );
  }
}

/** Whether the target is a backdrop, which sends its own tap event after the focus has moved. */
function isTappableBackdrop(target: EventTarget | null): boolean {
  return isElementNode(target) && target.localName === 'zuv-backdrop' && (target as HTMLZuvBackdropElement).tappable;
}
