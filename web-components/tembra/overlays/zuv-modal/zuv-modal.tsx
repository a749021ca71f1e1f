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
import { trackComponentUsage } from '../../utils';
import {
  type AnimationBuilder,
  attachComponent,
  BACKDROP,
  detachComponent,
  type DismissDetail,
  dismissOverlay,
  eventToPromise,
  type FrameworkDelegate,
  getStackingLevel,
  getZIndex,
  hasFocusTrap,
  type OverlayComponent,
  OverlayTurns,
  PagePanel,
  presentOverlay,
  sendViewEvent,
  whenReady,
} from '../manager';
import { modalEnterAnimation, modalLeaveAnimation } from './animations';

/**
 * A panel above the page, or over the whole screen, for whatever stands inside the element or for a `component`. The
 * slots "modal-header" and "modal-footer" stay visible while the rest scrolls.
 */
@Component({ tag: 'zuv-modal', styleUrl: 'zuv-modal.scss', scoped: true })
export class ZuvModal implements OverlayComponent {
  @Element() el!: HTMLElement;

  /** Below 0 the modal does not count as presented. */
  @Prop() overlayIndex = 0;
  /** Adds views of a UI framework. */
  @Prop() delegate?: FrameworkDelegate;
  /** A tag name or an element to show instead of the modal's own content. */
  @Prop({ mutable: true }) component: string | HTMLElement | object | null = null;
  /** Given to the component, together with `modal`. */
  @Prop() componentProps?: Record<string, unknown>;
  @Prop() counter = 0;
  @Prop() keyboardClose = true;
  @Prop() enterAnimation?: AnimationBuilder;
  @Prop() leaveAnimation?: AnimationBuilder;
  @Prop() animated = true;
  /** A tap beside the panel closes the modal. */
  @Prop() backdropDismiss = true;
  @Prop() showBackdrop = true;
  /** Also traps the focus, like the next three. */
  @Prop() firstElementId?: string;
  @Prop() lastElementId?: string;
  @Prop() firstChildElement?: HTMLElement;
  @Prop() lastChildElement?: HTMLElement;
  /** Keeps the focus in the panel. */
  @Prop() trapFocus = false;
  /** Gives the panel its smallest size. */
  @Prop() hasDefaultSize = true;
  @Prop() isFullScreen = false;
  /** "xl", "s" or a CSS margin. */
  @Prop() margin = 'xl';
  /** The modal stays where it was declared while it is shown. */
  @Prop() disableAppend = false;
  /** The page around the modal can be used while it is shown. */
  @Prop() disableInert = false;
  /** A step back in the history closes the modal. */
  @Prop() dismissOnPopstate = false;
  /** The content scrolls between the slots "modal-header" and "modal-footer". */
  @Prop() autoScroll = false;
  @Prop() dismissOnEsc = true;
  /** Raises the modal above others. */
  @Prop() indexModifier = 0;
  /** A full-screen panel does not scroll by itself. */
  @Prop() noFullscreenScroll = false;
  /** The element that a trapped focus begins with. Looked up once, when the modal has loaded. */
  @Prop() initialFocusSelector?: string;
  /** A trapped focus begins nowhere. */
  @Prop() disableInitialFocus = false;

  @State() presented = false;
  /** Stays on the screen until it has faded out. */
  @State() private isShown = false;
  @State() private overlays = 0;

  @Event({ eventName: 'zuvModalWillPresent' }) willPresent!: EventEmitter<void>;
  @Event({ eventName: 'zuvModalDidPresent' }) didPresent!: EventEmitter<void>;
  @Event({ eventName: 'zuvModalWillDismiss' }) willDismiss!: EventEmitter<DismissDetail>;
  @Event({ eventName: 'zuvModalDidDismiss' }) didDismiss!: EventEmitter<DismissDetail>;
  /** Sent at the end of presenting, even if the animation was interrupted. */
  @Event() zuvModalAnimationEnter!: EventEmitter<void>;

  animation?: OverlayComponent['animation'];
  private readonly turns = new OverlayTurns(this);
  private page!: PagePanel;
  /** The modal has content of its own in the page and can be shown again; otherwise it is removed when it closes. */
  private hasSlot = false;
  private ariaLabel: string | null = null;
  private modalWrapper?: HTMLElement;
  private slotWrapper?: HTMLElement;
  private usersElement?: HTMLElement;
  private target?: EventTarget | null;
  private initialFocus?: HTMLElement | null;

  connectedCallback() {
    this.page ??= new PagePanel(this.el, 'zuv-modal-hidden', () => this.dismiss());
    if (this.el.getRootNode() !== document && !this.disableAppend) document.body.append(this.el);
    this.handlePopstateChanged();
  }

  disconnectedCallback() {
    window.removeEventListener('popstate', this.popstateListener);
    // Undefined if the element was moved while its code was loading: then this runs before `connectedCallback`.
    this.page?.disconnected(() => this.presented);
  }

  componentWillRender() {
    this.ariaLabel = this.el.getAttribute('aria-label') ?? this.ariaLabel;
  }

  componentDidRender() {
    this.hasSlot = this.isSlottedModal();
    this.el.removeAttribute('aria-label');
  }

  componentDidLoad() {
    trackComponentUsage(this.el);
    if (this.initialFocusSelector) this.initialFocus = this.el.querySelector<HTMLElement>(this.initialFocusSelector);
  }

  @Watch('dismissOnPopstate')
  protected handleDismissPopstateChanged() {
    this.handlePopstateChanged();
  }

  private handlePopstateChanged() {
    if (this.dismissOnPopstate && this.el.isConnected) window.addEventListener('popstate', this.popstateListener);
    else window.removeEventListener('popstate', this.popstateListener);
  }

  private popstateListener = () => {
    if (this.presented) void this.dismiss();
  };

  /** Shows the modal; the target of the event that asked for it gets the focus back. */
  @Method()
  async present(event?: Event): Promise<void> {
    return this.turns.present(
      () => this.attachContent(event),
      async () => {
        await presentOverlay(this, modalEnterAnimation);
        this.zuvModalAnimationEnter.emit();
      },
    );
  }

  /** Hides the modal. Returns false if it was not presented. */
  @Method()
  async dismiss(data?: any, role?: string): Promise<boolean> {
    return this.turns.dismiss(async () => {
      const { hasSlot } = this;
      const isDismissed = await dismissOverlay(this, data, role, modalLeaveAnimation, undefined, hasSlot);
      if (!isDismissed) return false;
      this.isShown = false;
      if (!hasSlot) await detachComponent(this.delegate, this.usersElement);
      return true;
    });
  }

  @Method()
  onWillPresent(): Promise<void> {
    return eventToPromise(this.el, 'zuvModalWillPresent');
  }

  @Method()
  onDidPresent(): Promise<void> {
    return eventToPromise(this.el, 'zuvModalDidPresent');
  }

  @Method()
  onWillDismiss(): Promise<DismissDetail> {
    return eventToPromise(this.el, 'zuvModalWillDismiss');
  }

  @Method()
  onDidDismiss(): Promise<DismissDetail> {
    return eventToPromise(this.el, 'zuvModalDidDismiss');
  }

  private async attachContent(event?: Event) {
    this.target = event?.target;
    const { modalWrapper } = this;
    if (!modalWrapper) throw new Error('container is undefined');
    const props = { ...this.componentProps, modal: this.el };
    this.component ??= this.slotWrapper ?? null;
    const delegate = this.component === this.slotWrapper ? undefined : this.delegate;
    this.usersElement = await attachComponent(delegate, modalWrapper, this.component, [], props);
    await whenReady(this.usersElement);
  }

  private isSlottedModal(): boolean {
    return !(
      this.modalWrapper?.querySelector('modal-page') ||
      this.el.classList.contains('zuv-overlay-controller') ||
      typeof this.component === 'string' ||
      // A view of a UI framework is created anew each time the modal is shown.
      typeof this.component === 'function' ||
      this.componentProps
    );
  }

  @Listen('zuvModalWillPresent')
  @Listen('zuvModalDidPresent')
  @Listen('zuvModalWillDismiss')
  @Listen('zuvModalDidDismiss')
  protected lifecycle(event: CustomEvent) {
    if (event.target !== this.el) return;
    switch (event.type) {
      case 'zuvModalWillPresent':
        this.modalWillPresent();
        return sendViewEvent(this.usersElement, 'zuvViewWillEnter', event.detail);
      case 'zuvModalDidPresent':
        this.page.didPresent(this.modalWrapper!, !this.disableInert);
        return sendViewEvent(this.usersElement, 'zuvViewDidEnter', event.detail);
      case 'zuvModalWillDismiss':
        this.page.willDismiss(this.target);
        return sendViewEvent(this.usersElement, 'zuvViewWillLeave', event.detail);
      case 'zuvModalDidDismiss':
        this.isShown = false;
        this.page.didDismiss();
        return sendViewEvent(this.usersElement, 'zuvViewDidLeave', event.detail);
    }
  }

  private modalWillPresent() {
    this.isShown = true;
    // Read once: the modal's level must not rise when other overlays open above it.
    this.overlays = getStackingLevel(this.el);
    const trap = hasFocusTrap(this);
    const first = trap && this.disableInitialFocus ? false : trap ? this.initialFocus : undefined;
    this.page.willPresent(this.modalWrapper!, { trap, first }, this.hasSlot && !this.disableAppend, this.target);
  }

  /** A choice or a button in the content closes this modal, but no overlay around it. */
  @Listen('zuvDismiss')
  protected onDismiss(event: CustomEvent) {
    event.stopPropagation();
    event.preventDefault();
    void this.dismiss(event.detail);
  }

  @Listen('zuvBackdropTap')
  protected onBackdropTap(event: Event) {
    if ((event.target as Element).parentElement !== this.el) return;
    if (this.disableAppend) event.stopPropagation();
    void this.dismiss(undefined, BACKDROP);
  }

  leave() {
    if (this.dismissOnEsc) void this.dismiss();
  }

  render() {
    const { margin } = this;
    const hasOwnMargin = margin !== 'xl' && margin !== 's';
    return (
      <Host
        class={{
          'zuv-modal-hidden': !this.isShown,
          'zuv-modal-full-screen': this.isFullScreen,
          'zuv-modal-max-height': this.isFullScreen,
          'zuv-modal-auto-scroll': this.autoScroll,
          'zuv-modal-disable-fullscreen-autoscroll': this.noFullscreenScroll,
        }}
        style={{ zIndex: getZIndex(this.overlays, this.indexModifier) }}>
        {this.isShown && <zuv-backdrop visible={this.showBackdrop} tappable={this.backdropDismiss}></zuv-backdrop>}
        <div
          tabindex="-1"
          role="dialog"
          aria-modal="true"
          aria-label={this.ariaLabel}
          class={{
            'modal-wrapper': true,
            'modal-wrapper-default-size': this.hasDefaultSize,
            'modal-wrapper-xl-margin': margin === 'xl',
            'modal-wrapper-s-margin': margin === 's',
          }}
          style={{ margin: hasOwnMargin ? margin : '' }}
          ref={panel => (this.modalWrapper = panel)}>
          <slot name="modal-header" />
          <div class="modal-slot-wrapper" ref={content => (this.slotWrapper = content)}>
            <slot />
          </div>
          <slot name="modal-footer" />
        </div>
      </Host>
    );
  }
}
