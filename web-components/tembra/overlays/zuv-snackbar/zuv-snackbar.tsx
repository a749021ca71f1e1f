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
import { applyFocusVisible, hasMethod, tembraConfig, trackComponentUsage, translateComponentText } from '../../utils';
// Not from the manager's index: a message doesn't need the code that traps the focus in overlays.
import { DeclaredPlace } from '../manager/declared-place';
import { detachComponent } from '../manager/hosted-view';

/** In milliseconds, as long as the container's transition. */
const FADE_TIME = 150;

const SnackbarClasses = {
  OPEN: 'zuv-snackbar-open',
  FADE_IN: 'zuv-snackbar-fade-in',
  MULTI_LINE: 'zuv-snackbar-multi-line',
  NAV_OPEN: 'zuv-snackbar-nav-open',
} as const;

/** The state that the navigation drawer reports. */
interface DrawerState {
  state: boolean;
  /** The open drawer pushes the page aside instead of covering it. */
  isPushstate?: boolean;
}

/** A short message near the bottom of the window. Further buttons may stand inside the element. */
@Component({ tag: 'zuv-snackbar', styleUrl: 'zuv-snackbar.scss', shadow: { delegatesFocus: true } })
export class ZuvSnackbar {
  @Element() private host!: HTMLElement;

  /** Each text gets a line of its own. The list may be changed in place before `open`. */
  @Prop() messages: string[] = [];
  /** Milliseconds until the bar closes by itself; with 0 it stays. It also stays while the mouse or focus is on it. */
  @Prop() duration = 5000;
  /** Gives the bar a button with this label. */
  @Prop() actionLabel?: string;
  @Prop() hasDismissButton = false;
  @Prop() dismissAriaLabel?: string;
  /** The page is dark. */
  @Prop() isOnDark = false;
  /** While it is open, the bar is at the end of the page, where no box of the page cuts it off. */
  @Prop() appendToBody = false;
  /** The bar leaves the page when it closes. */
  @Prop() detatchOnDismiss = false;

  @State() private messageShown: string[] = [];
  @State() private phase: 'closed' | 'opening' | 'open' | 'closing' = 'closed';
  @State() private isBesideDrawer = false;

  /** The user pressed the action button. */
  @Event() zuvSnackBarAction!: EventEmitter<void>;
  /** The user pressed the dismiss button. */
  @Event() zuvSnackBarDismiss!: EventEmitter<void>;
  @Event() zuvSnackBarVisible!: EventEmitter<void>;
  @Event() zuvSnackBarHidden!: EventEmitter<void>;

  private place?: DeclaredPlace;
  private fadeTimer?: ReturnType<typeof setTimeout>;
  private closeTimer?: ReturnType<typeof setTimeout>;
  /** The element that had the focus before the bar's buttons. */
  private cameFrom?: EventTarget | null;

  /** Opening moves the bar to the end of the page, which disconnects it, too. It closes only if it was removed. */
  disconnectedCallback() {
    queueMicrotask(() => {
      if (this.host.isConnected || this.phase === 'closed') return;
      clearTimeout(this.fadeTimer);
      this.hide();
    });
  }

  componentDidLoad() {
    applyFocusVisible(this.host.shadowRoot!, true);
    trackComponentUsage(this.host);
  }

  componentDidRender() {
    if (this.phase !== 'opening') return;
    // Forces a layout, without which the container would not fade in.
    this.host.getBoundingClientRect();
    this.phase = 'open';
    this.fadeTimer = setTimeout(() => this.zuvSnackBarVisible.emit(), FADE_TIME);
  }

  /** Shows the messages as they are now. A bar that is open already shows them for the full time. */
  @Method()
  async open(): Promise<void> {
    this.messageShown = [...this.messages];
    this.closeLater();
    if (this.phase === 'closing') {
      clearTimeout(this.fadeTimer);
      this.phase = 'open';
    }
    if (this.phase !== 'closed') return;
    if (this.appendToBody) {
      this.place ??= new DeclaredPlace(this.host, () => void this.dismiss());
      this.place.leave();
    }
    this.phase = 'opening';
  }

  /** Hides the bar, if it is open. */
  @Method()
  async dismiss(): Promise<void> {
    if (!(await this.isOpen())) return;
    clearTimeout(this.closeTimer);
    clearTimeout(this.fadeTimer);
    this.phase = 'closing';
    this.giveFocusBack();
    this.fadeTimer = setTimeout(() => this.hide(), FADE_TIME);
  }

  @Method()
  async isOpen(): Promise<boolean> {
    return this.phase === 'opening' || this.phase === 'open';
  }

  /** A page may set the list only after it has called `open`. */
  @Watch('messages')
  protected showMessages() {
    if (this.phase === 'opening' || this.phase === 'open') this.messageShown = [...this.messages];
  }

  private closeLater() {
    clearTimeout(this.closeTimer);
    if (!(this.duration > 0)) return;
    this.closeTimer = setTimeout(() => {
      if (this.isInUse()) this.closeLater();
      else void this.dismiss();
    }, this.duration);
  }

  /** Whether the mouse or the focus is on the bar. The hover that remains after a tap doesn't count. */
  private isInUse(): boolean {
    const { host } = this;
    if (window.matchMedia('(hover: hover)').matches && host.matches(':hover')) return true;
    return [host, host.shadowRoot!].some(root => root.querySelector('.focus-visible'));
  }

  private hide() {
    clearTimeout(this.closeTimer);
    this.phase = 'closed';
    this.messageShown = [];
    this.place?.comeBack();
    this.zuvSnackBarHidden.emit();
    const isMadeInCode = this.host.classList.contains('zuv-overlay-controller');
    if (this.detatchOnDismiss || isMadeInCode) void detachComponent(undefined, this.host);
  }

  @Listen('focusin')
  protected noteFocus({ relatedTarget }: FocusEvent) {
    if (!(relatedTarget instanceof Node) || !this.host.contains(relatedTarget)) this.cameFrom = relatedTarget;
  }

  private giveFocusBack() {
    const { cameFrom } = this;
    if (this.host.matches(':focus-within') && cameFrom && hasMethod(cameFrom, 'focus')) cameFrom.focus();
  }

  @Listen('drawerStateChanged', { target: 'window' })
  protected handleDrawerOpen({ detail }: CustomEvent<DrawerState>) {
    this.isBesideDrawer = detail.state && !!detail.isPushstate;
  }

  private act = () => {
    // Ignore the second tap of a double tap: the bar is already fading out.
    if (this.phase === 'closing') return;
    this.zuvSnackBarAction.emit();
    void this.dismiss();
  };

  private close = () => {
    if (this.phase === 'closing') return;
    this.zuvSnackBarDismiss.emit();
    void this.dismiss();
  };

  render() {
    const { phase, messageShown, isOnDark, actionLabel, hasDismissButton } = this;
    const closeText = translateComponentText(tembraConfig.get('_t'), 'DIALOG.CLOSE_BUTTON_TEXT.message', 'Close');
    return (
      <Host
        class={{
          'zuv-snackbar': true,
          'zuv-on-body': this.appendToBody,
          [SnackbarClasses.OPEN]: phase !== 'closed',
          [SnackbarClasses.FADE_IN]: phase === 'open',
          [SnackbarClasses.MULTI_LINE]: messageShown.length > 1,
          [SnackbarClasses.NAV_OPEN]: this.isBesideDrawer,
        }}>
        <div
          class={{
            'zuv-snackbar-container': true,
            'zuv-snackbar-on-light': !isOnDark,
            'zuv-snackbar-on-dark': isOnDark,
            'zuv-snackbar-no-dismiss-button': !hasDismissButton,
          }}>
          <div class="snackbar-content" role="status">
            {messageShown.map(message => (
              <div>{message}</div>
            ))}
          </div>
          <div class="snackbar-actions">
            {actionLabel && (
              <zuv-button class="zuv-in-snackbar" emphasis="low" isDark={!isOnDark} onClick={this.act}>
                {actionLabel}
              </zuv-button>
            )}
            <slot />
            {hasDismissButton && (
              <zuv-button
                class="zuv-in-snackbar snackbar-dismiss-button"
                emphasis="low"
                iconOnly
                parentIcon="close"
                isDark={!isOnDark}
                aria-label={this.dismissAriaLabel || closeText}
                onClick={this.close}></zuv-button>
            )}
          </div>
        </div>
      </Host>
    );
  }
}
