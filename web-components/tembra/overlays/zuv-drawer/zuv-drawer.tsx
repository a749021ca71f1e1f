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
import { ScreenBreakpoint, prefersReducedMotion, trackComponentUsage, trapTabFocus } from '../../utils';
import { getPresentedOverlays } from '../manager';
import { applyDrawerPlacement, isHorizontal } from './placement';
import { whileReplaced } from './replacement';

export interface DrawerEventDetail {
  /** "push", "overlay" or "full-screen" */
  currentVisualState: string;
}

/** The details that the container needs to place the content. */
export interface DrawerContentDetail extends DrawerEventDetail {
  position: string;
  isOpen: boolean;
  animate: boolean;
}

/** A panel that slides in from an edge of the element that holds it. */
@Component({ tag: 'zuv-drawer', styleUrl: 'zuv-drawer.scss', scoped: true })
export class ZuvDrawer {
  @Element() private host!: HTMLElement;

  /** Whether it starts open. To open or close it later, use the methods. */
  @Prop() isOpen = false;
  /** "left", "right", "top" or "bottom" */
  @Prop() position = 'left';
  @Prop({ mutable: true }) width?: string;
  @Prop({ mutable: true }) height?: string;
  /** "push" (beside the content), "overlay", "full-screen", or "responsive": as the window has room. */
  @Prop() visualState = 'responsive';
  /** Window width in px from which a responsive drawer is beside the content. */
  @Prop() pushBreakpoint: number = ScreenBreakpoint.XXXL;
  /** Window width in px below which a responsive drawer in mobile mode fills the screen. */
  @Prop() overlayBreakpoint: number = ScreenBreakpoint.XS;
  @Prop() isMobileMode = false;
  /** Over the content, the drawer is placed relative to the window instead of its frame. */
  @Prop() isOverlayPositionedTop = true;

  @State() private currentVisualState = '';
  @State() private _isOpen = false;

  @Event() zuvDrawerWillOpen!: EventEmitter<DrawerEventDetail>;
  @Event() zuvDrawerDidOpen!: EventEmitter<DrawerEventDetail>;
  @Event() zuvDrawerWillClose!: EventEmitter<DrawerEventDetail>;
  @Event() zuvDrawerDidClose!: EventEmitter<DrawerEventDetail>;
  /** For the container around the drawer. */
  @Event() zuvDrawerAnimateContent!: EventEmitter<DrawerContentDetail>;

  private isClosed = false;
  private isAnimating = false;
  private firstFocusableChildElement?: HTMLElement;
  private lastFocusableChildElement?: HTMLElement;
  /** The page's header, while the drawer covers it. */
  private mainHeaderEl?: HTMLElement;
  private isPlaced = false;
  private setPlaced!: () => void;
  private readonly placed = new Promise<void>(resolve => (this.setPlaced = resolve));

  connectedCallback() {
    // The drawer may be back with its page, or be in another container. If it was moving, it ends in the other state.
    if (this.isPlaced && this._isOpen !== this.isAnimating) this.animateDrawerContent(false, true);
  }

  disconnectedCallback() {
    // Moving the element within the document disconnects it for a moment, too.
    queueMicrotask(() => {
      if (this.host.isConnected) return;
      this.uncoverHeader();
      this.animateDrawerContent(false, false);
    });
  }

  componentWillLoad() {
    this.width ??= isHorizontal(this.position) ? '300px' : '100%';
    this.height ??= isHorizontal(this.position) ? '100%' : '300px';
    this.currentVisualState = this.getCurrentVisualState();
    this._isOpen = this.isOpen;
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this._isOpen = this.isClosed = this.isOpen;
    this.toggle(false, false);
    this.isPlaced = true;
    this.setPlaced();
  }

  /** Opens a closed drawer and closes an open one; does nothing while it moves. */
  @Method()
  async triggerDrawer(animate = true, animateContent = true): Promise<void> {
    if (!this.isPlaced) await this.placed;
    this.toggle(animate, animateContent);
  }

  @Method()
  async open(animate = true, animateContent = true): Promise<void> {
    if (!this.isPlaced) await this.placed;
    if (!this._isOpen) this.toggle(animate, animateContent);
  }

  @Method()
  async close(animate = true, animateContent = true): Promise<void> {
    if (!this.isPlaced) await this.placed;
    if (this._isOpen) this.toggle(animate, animateContent);
  }

  /** Whether the drawer is open; while it moves, whether it was open before. */
  @Method()
  async isDrawerOpen(): Promise<boolean> {
    return this._isOpen;
  }

  /** Over the content, Tab on the last element goes to the first, and Shift+Tab on the first to the last. */
  @Method()
  async setFocusableChildElements(first: HTMLElement, last: HTMLElement): Promise<void> {
    this.firstFocusableChildElement = first;
    this.lastFocusableChildElement = last;
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  @Listen('resize', { target: 'window', passive: true })
  protected onResize() {
    if (this.isPlaced && !this.isAnimating) this.setCurrentVisualState();
  }

  @Listen('keydown')
  protected handleKeyDown(event: KeyboardEvent) {
    const { firstFocusableChildElement: first, lastFocusableChildElement: last } = this;
    if (this.getCurrentVisualState() !== 'overlay' || !(event.target instanceof HTMLElement)) return;
    if (first instanceof HTMLElement && last instanceof HTMLElement) {
      void trapTabFocus(event, first, last, event.shiftKey);
    }
  }

  @Watch('visualState')
  protected handleVisualStateChange() {
    if (this.isPlaced && !this.isAnimating) this.followVisualState();
  }

  private getCurrentVisualState(): string {
    if (this.visualState !== 'responsive') return this.visualState;
    if (matchMedia(`(min-width: ${this.pushBreakpoint}px)`).matches) return 'push';
    const isNarrow = !matchMedia(`(min-width: ${this.overlayBreakpoint}px)`).matches;
    return this.isMobileMode && isNarrow ? 'full-screen' : 'overlay';
  }

  /**
   * Runs when the window was resized: a drawer over the content closes, unless the user is busy in it; one that stays
   * open is placed anew.
   */
  private setCurrentVisualState() {
    const previous = this.currentVisualState;
    const state = (this.currentVisualState = this.getCurrentVisualState());
    if (state === 'overlay' && this._isOpen && !this.checkIfContainsActiveElement()) this.toggle(true, true);
    else if (this.visualState !== 'responsive' || (state !== previous && this._isOpen)) this.placeAnew();
  }

  private checkIfContainsActiveElement(): boolean {
    const { activeElement } = this.host.getRootNode() as Document | ShadowRoot;
    // An overlay opened from the drawer is at the end of the page, and returns the focus when it closes.
    return this.host.contains(activeElement) || getPresentedOverlays(document).length > 0;
  }

  private toggle(animate: boolean, animateContent: boolean) {
    if (this.isAnimating) return;
    // These two are only equal before the drawer is placed for the first time.
    const open = this._isOpen === this.isClosed ? this._isOpen : !this._isOpen;
    this.move(open, animate, animateContent);
  }

  private move(open: boolean, mayAnimate: boolean, animateContent: boolean) {
    this.isAnimating = true;
    const animate = mayAnimate && !prefersReducedMotion();
    const detail = { currentVisualState: this.getCurrentVisualState() };
    this.announceStart(open, detail);
    this.place(open, animate, animateContent, () => {
      this.isAnimating = false;
      this._isOpen = open;
      this.isClosed = !open;
      if (!open) this.uncoverHeader();
      this.announceEnd(open, detail);
      // The window or the property may have changed while the drawer was moving.
      if (this._isOpen && this.getCurrentVisualState() !== detail.currentVisualState) this.followVisualState();
    });
  }

  /** Listeners see the drawer close and open again, or the other way round, but its content stays visible. */
  private placeAnew() {
    const open = this._isOpen;
    const detail = { currentVisualState: this.getCurrentVisualState() };
    whileReplaced(this.host, () => {
      this.announceStart(!open, detail);
      this.announceEnd(!open, detail);
      this.move(open, false, false);
    });
  }

  private followVisualState() {
    this.currentVisualState = this.getCurrentVisualState();
    if (this._isOpen) this.place(true, false, false);
  }

  private place(open: boolean, animate: boolean, animateContent: boolean, done = () => {}) {
    const state = this.getCurrentVisualState();
    this.animateDrawerContent(animate && animateContent, open);
    if (open && state !== 'push') this.coverHeader();
    else if (open) this.uncoverHeader();
    const { position } = this;
    const isFixed = this.isOverlayPositionedTop && state !== 'push';
    applyDrawerPlacement(this.host, { position, open, isFullScreen: state === 'full-screen', isFixed, animate }, done);
  }

  private announceStart(open: boolean, detail: DrawerEventDetail) {
    (open ? this.zuvDrawerWillOpen : this.zuvDrawerWillClose).emit(detail);
  }

  private announceEnd(open: boolean, detail: DrawerEventDetail) {
    (open ? this.zuvDrawerDidOpen : this.zuvDrawerDidClose).emit(detail);
  }

  private animateDrawerContent(animate: boolean, isOpen: boolean) {
    const currentVisualState = this.getCurrentVisualState();
    this.zuvDrawerAnimateContent.emit({ position: this.position, isOpen, currentVisualState, animate });
  }

  private coverHeader() {
    this.mainHeaderEl ??= findMainHeader(this.host);
    if (this.mainHeaderEl) this.mainHeaderEl.style.zIndex = '0';
  }

  private uncoverHeader() {
    if (this.mainHeaderEl) this.mainHeaderEl.style.zIndex = '';
    this.mainHeaderEl = undefined;
  }

  render() {
    const { _isOpen: isOpen, position } = this;
    return (
      <Host
        style={{ width: this.width!, height: this.height! }}
        class={{
          'zuv-drawer': true,
          [`zuv-drawer-${isHorizontal(position) ? 'horizontal' : 'vertical'}`]: true,
          [`zuv-drawer-${isOpen ? 'open' : 'closed'}-${position}`]: true,
          [`zuv-drawer-${this.getCurrentVisualState()}`]: isOpen && !this.isAnimating,
        }}></Host>
    );
  }
}

/** The header of the page that is on the screen: the apps keep pages that the user has left. */
function findMainHeader(drawer: HTMLElement): HTMLElement | undefined {
  return Array.from(document.querySelectorAll<HTMLElement>('zuv-nav-header')).find(
    header =>
      !header.closest('zuv-drawer, zuv-modal, zuv-dialog') &&
      !header.contains(drawer) &&
      header.getClientRects().length > 0,
  );
}
