import { Component, Element, Event, type EventEmitter, Host, Listen, Method, Prop, State, h } from '@stencil/core';
import { readChoice } from '../../choices/read-choice';
import {
  getClassMap,
  inheritAttributes,
  KeyCode,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
  trapTabFocus,
} from '../../utils';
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
  moveFocusInto,
  type OverlayComponent,
  OverlayTurns,
  PagePanel,
  presentOverlay,
  sendViewEvent,
  whenReady,
} from '../manager';
import { dialogEnterAnimation, dialogLeaveAnimation } from './animations';

/**
 * A panel in the middle of the screen with a header, content and buttons. The content is the element's own,
 * a `text`, or a `component`. Content for the header's lower row goes into the slot "header-bottom-content".
 */
@Component({ tag: 'zuv-dialog', styleUrl: 'zuv-dialog.scss', scoped: true })
export class ZuvDialog implements OverlayComponent {
  @Element() el!: HTMLElement;

  /** Below 0 the dialog does not count as presented. */
  @Prop() overlayIndex: number | null = null;
  /** Adds views of a UI framework. */
  @Prop() delegate?: FrameworkDelegate;
  /** Shown with its own Cancel and Ok. */
  @Prop() text = '';
  /** What the dialog shows when it has neither content of its own nor a text: a tag name or an element. */
  @Prop() component: string | HTMLElement | object | null = null;
  /** Given to the component, together with `dialog`. */
  @Prop() componentProps?: Record<string, unknown>;
  /** Handlers for events of the component. */
  @Prop() componentEvents?: Record<string, EventListener>;
  @Prop() cssClass?: string | string[];
  /** Automation id. */
  @Prop() da = '';
  /** Shows Cancel and Ok below the content. */
  @Prop({ mutable: true }) withButtonGroup = false;
  /** The title, also read out for the dialog. */
  @Prop() header = '';
  /** "text", "menu" or "custom". */
  @Prop() contentType = 'text';
  /** Escape closes the dialog. */
  @Prop() keyboardClose = true;
  @Prop() enterAnimation?: AnimationBuilder = dialogEnterAnimation;
  @Prop() leaveAnimation?: AnimationBuilder;
  /** A tap beside the dialog closes it. */
  @Prop() backdropDismiss = true;
  @Prop() showBackdrop = true;
  @Prop() animated = true;
  @Prop() menuOptions?: any;
  /** The element that the dialog was opened from. */
  @Prop({ mutable: true }) targetSource?: HTMLElement;
  @Prop() selectHandler?: (...args: unknown[]) => unknown;
  @Prop() name?: string;
  @Prop() hasOk = true;
  /** Ok can be pressed. */
  @Prop({ mutable: true }) readyOk = false;
  @Prop() okString = 'Ok';
  @Prop() hasCancel = true;
  @Prop() cancelString = 'Cancel';
  /** Called with the label of the pressed button, before the dialog closes. */
  @Prop() buttonsHandler?: (label?: string, event?: Event) => void;
  @Prop() closeAriaLabel = 'close';
  /** Id of the first element that Tab reaches; the focus then stays between it and the last one. */
  @Prop() firstElementId?: string;
  @Prop() lastElementId?: string;
  @Prop() firstChildElement?: HTMLElement;
  @Prop() lastChildElement?: HTMLElement;
  /** Keeps the focus in the dialog. */
  @Prop() trapFocus = false;
  @Prop() headerDivider = false;
  @Prop() footerDivider = false;
  @Prop() hasHeader = true;
  /** Leaves out the title and the close button. */
  @Prop() removeHeaderTop = false;
  /** The dialog stays where it was declared while it is shown. */
  @Prop() disableAppend = false;
  /** The page around the dialog can be used while it is shown. */
  @Prop() disableInert = false;
  /** Raises the dialog above others. */
  @Prop() indexModifier = 0;
  /** CSS length. */
  @Prop() maxWidth?: string;

  @State() presented = false;
  /** Stays on the screen until it has faded out. */
  @State() private isShown = false;
  @State() private overlays = 0;

  @Event({ eventName: 'zuvDialogWillPresent' }) willPresent!: EventEmitter<void>;
  @Event({ eventName: 'zuvDialogDidPresent' }) didPresent!: EventEmitter<void>;
  @Event({ eventName: 'zuvDialogWillDismiss' }) willDismiss!: EventEmitter<DismissDetail>;
  @Event({ eventName: 'zuvDialogDidDismiss' }) didDismiss!: EventEmitter<DismissDetail>;
  /** Sent right after will-present. */
  @Event() zuvDialogAnimationEnter!: EventEmitter<void>;
  /** The dialog was asked to close. */
  @Event() zuvDialogAnimationLeave!: EventEmitter<void>;

  animation?: OverlayComponent['animation'];
  private readonly turns = new OverlayTurns(this);
  private page!: PagePanel;
  /** The dialog has content of its own in the page and can be shown again; otherwise it is removed when it closes. */
  private hasSlot = false;
  private hasHeaderSlot = false;
  private ariaLabel: string | null = null;
  private panel?: HTMLElement;
  private content?: HTMLElement;
  private usersElement?: HTMLElement;
  private attachedEvents: [string, EventListener][] = [];
  private opener?: EventTarget | null;
  /** The data with which the close button closes the dialog. */
  private dataOK?: unknown;

  connectedCallback() {
    this.page ??= new PagePanel(this.el, 'zuv-dialog-hidden', () => this.dismiss());
  }

  disconnectedCallback() {
    // Undefined if the element was moved while its code was loading: then this runs before `connectedCallback`.
    this.page?.disconnected(() => this.presented);
  }

  componentWillRender() {
    const own = (slotted: Element) => slotted.closest('zuv-dialog') === this.el;
    this.hasHeaderSlot = Array.from(this.el.querySelectorAll('[slot="header-bottom-content"]')).some(own);
    const { ariaLabel } = inheritAttributes({ 'aria-label': this.ariaLabel }, this.el, {
      removeFromElement: true,
      camelCaseAttrs: true,
    });
    this.ariaLabel = ariaLabel;
  }

  componentDidLoad() {
    trackComponentUsage(this.el);
  }

  /** Shows the dialog. Pass the event that caused it, if there is one. */
  @Method()
  async present(event?: Event): Promise<void> {
    return this.turns.present(
      () => this.attachContent(event),
      () => {
        const shown = presentOverlay(this, dialogEnterAnimation, this.targetSource);
        this.zuvDialogAnimationEnter.emit();
        return shown;
      },
    );
  }

  /** Hides the dialog. Returns false if it was not presented. */
  @Method()
  async dismiss(data?: any, role?: string): Promise<boolean> {
    this.zuvDialogAnimationLeave.emit();
    return this.turns.dismiss(async () => {
      const isDismissed = await dismissOverlay(this, data, role, dialogLeaveAnimation, undefined, this.hasSlot);
      if (!isDismissed) return false;
      this.isShown = false;
      if (!this.hasSlot) {
        this.detachEvents();
        await detachComponent(this.delegate, this.usersElement);
      }
      return true;
    });
  }

  /** Moves the focus into the dialog. */
  @Method()
  async setFocus(): Promise<void> {
    if (this.panel) moveFocusInto(this.el, this.panel);
  }

  @Method()
  onWillPresent(): Promise<void> {
    return eventToPromise(this.el, 'zuvDialogWillPresent');
  }

  @Method()
  onDidPresent(): Promise<void> {
    return eventToPromise(this.el, 'zuvDialogDidPresent');
  }

  @Method()
  onWillDismiss(): Promise<DismissDetail> {
    return eventToPromise(this.el, 'zuvDialogWillDismiss');
  }

  @Method()
  onDidDismiss(): Promise<DismissDetail> {
    return eventToPromise(this.el, 'zuvDialogDidDismiss');
  }

  private async attachContent(event?: Event) {
    this.opener = event?.target;
    if (!this.targetSource && this.opener instanceof HTMLElement) this.targetSource = this.opener;
    const { panel } = this;
    if (!panel) throw new Error('container is undefined');
    this.hasSlot = this.isSlotted();

    let hosted = this.hasSlot ? this.content : this.component;
    let props: Record<string, unknown> = { ...this.componentProps, dialog: this.el };
    if (!this.hasSlot && (this.text || this.contentType === 'text')) {
      this.withButtonGroup = false;
      this.readyOk = true;
      hosted = createTextBody(this.text);
      props = {
        content: this.text,
        cancelString: this.hasCancel ? this.cancelString : '',
        okString: this.okString,
        buttonsHandler: this.buttonsHandler,
        interface: this.el,
      };
    }
    // The dialog's own parts are not views of a framework.
    const delegate = hosted === this.component ? this.delegate : undefined;
    this.usersElement = await attachComponent(delegate, panel, hosted, ['zuv-page'], props);
    if (!this.hasSlot) {
      this.styleContentComponent(this.usersElement);
      this.attachEvents(this.usersElement);
    }
    await whenReady(this.usersElement);
  }

  private isSlotted(): boolean {
    if (this.el.classList.contains('zuv-overlay-controller')) return false;
    return Array.from(this.content?.childNodes ?? []).some(
      node => node instanceof HTMLElement || (node instanceof Text && node.data.trim()),
    );
  }

  /** Long content scrolls between header and buttons; a text does so by itself. */
  private styleContentComponent({ localName, style }: HTMLElement) {
    if (localName !== 'zuv-dialog-text') Object.assign(style, { minHeight: '0', overflowY: 'auto' });
  }

  private attachEvents(hosted: HTMLElement) {
    this.attachedEvents = Object.entries(this.componentEvents ?? {});
    for (const [name, handler] of this.attachedEvents) hosted.addEventListener(name, handler);
  }

  private detachEvents() {
    for (const [name, handler] of this.attachedEvents) this.usersElement?.removeEventListener(name, handler);
    this.attachedEvents = [];
  }

  @Listen('zuvDialogWillPresent')
  @Listen('zuvDialogDidPresent')
  @Listen('zuvDialogWillDismiss')
  @Listen('zuvDialogDidDismiss')
  protected lifecycle(event: CustomEvent) {
    if (event.target !== this.el) return;
    switch (event.type) {
      case 'zuvDialogWillPresent':
        this.dialogWillPresent();
        return sendViewEvent(this.usersElement, 'zuvViewWillEnter', event.detail);
      case 'zuvDialogDidPresent':
        this.page.didPresent(this.panel!, !this.disableInert);
        return sendViewEvent(this.usersElement, 'zuvViewDidEnter', event.detail);
      case 'zuvDialogWillDismiss':
        this.page.willDismiss(this.opener);
        return sendViewEvent(this.usersElement, 'zuvViewWillLeave', event.detail);
      case 'zuvDialogDidDismiss':
        this.isShown = false;
        this.page.didDismiss();
        return sendViewEvent(this.usersElement, 'zuvViewDidLeave', event.detail);
      default:
        throw new Error('Received invalid dialog event type');
    }
  }

  private dialogWillPresent() {
    const { panel } = this;
    if (!panel) return;
    this.isShown = true;
    this.overlays = getStackingLevel(this.el);
    if (this.maxWidth) panel.style.maxWidth = this.maxWidth;
    const trap = hasFocusTrap(this);
    // Focusing a search field above a list would open the phone's keyboard: the select or menu sets the focus itself.
    const first = this.contentType === 'menu' ? panel : undefined;
    this.page.willPresent(panel, { trap, first }, this.hasSlot && !this.disableAppend, this.opener);
  }

  @Listen('keydown', { target: 'document' })
  protected handleKeyDown(event: KeyboardEvent) {
    if (!this.presented || event.keyCode !== KeyCode.TAB || !this.el.contains(event.target as Node)) return;
    const first = this.firstChildElement ?? this.findElement(this.firstElementId);
    const last = this.lastChildElement ?? this.findElement(this.lastElementId);
    void trapTabFocus(event, first, last, event.shiftKey);
  }

  leave() {
    if (this.keyboardClose) void this.dismiss();
  }

  private findElement(id: string | undefined): HTMLElement | undefined {
    return (id && this.el.querySelector<HTMLElement>(`#${CSS.escape(id)}`)) || undefined;
  }

  /** A choice or a button in the content closes this dialog, but no overlay around it. */
  @Listen('zuvDismiss')
  protected onDismiss(event: CustomEvent) {
    event.stopPropagation();
    event.preventDefault();
    if (this.presented) void this.dismiss(event.detail);
  }

  @Listen('zuvBackdropTap')
  protected onBackdropTap(event: Event) {
    if ((event.target as Element).parentElement !== this.el) return;
    event.stopPropagation();
    void this.dismiss(undefined, BACKDROP);
  }

  @Listen('done')
  protected onDone(event: CustomEvent) {
    void this.dismiss(event.detail);
  }

  @Listen('ready')
  protected onReady(event: CustomEvent) {
    this.dataOK = event.detail;
    this.readyOk = true;
  }

  private pressCancel = (event: MouseEvent | KeyboardEvent) => {
    if (!isPress(event)) return;
    event.preventDefault();
    if (!this.presented) return;
    this.buttonsHandler?.(this.cancelString, event);
    if (this.presented) void this.dismiss();
  };

  private pressOk = async (event: MouseEvent | KeyboardEvent) => {
    if (!isPress(event)) return;
    // Also keeps a mouse from taking the focus to the button, when it has just gone back to where it came from.
    event.preventDefault();
    // While the dialog fades out, a second tap would submit twice.
    if (this.readyOk === false || !this.presented) return;
    // Read the choice first: the handler may close the dialog and remove the list.
    const choice = readChoice(this.el);
    this.buttonsHandler?.(this.okString, event);
    const detail = { value: await choice, originalEvent: event };
    this.el.dispatchEvent(new CustomEvent('zuvDismiss', { bubbles: true, composed: true, cancelable: true, detail }));
  };

  private renderHeader() {
    const closeText = translateComponentText(tembraConfig.get('_t'), 'DIALOG.CLOSE_BUTTON_TEXT.message', 'Close');
    return (
      <zuv-dialog-header
        headerTitle={this.header}
        headerType={this.contentType}
        divider={this.headerDivider}
        removeHeaderTop={this.removeHeaderTop}>
        <zuv-button
          slot="cancel-noTitle"
          emphasis="low"
          iconOnly
          parentIcon="close"
          aria-label={this.closeAriaLabel}
          tooltipText={closeText}
          onClick={() => this.dismiss(this.dataOK)}></zuv-button>
        {this.hasHeaderSlot && (
          <div slot="bottom-content" class="bottom-content">
            <slot name="header-bottom-content" />
          </div>
        )}
      </zuv-dialog-header>
    );
  }

  private renderFooter() {
    return (
      <zuv-dialog-footer divider={this.footerDivider}>
        {this.hasCancel && (
          <zuv-button
            slot="button1"
            emphasis="mid"
            aria-label={this.cancelString}
            data-automation="zuv-dialog-button-cancel"
            onMouseDown={this.pressCancel}
            onKeyPress={this.pressCancel}>
            {this.cancelString}
          </zuv-button>
        )}
        {this.hasOk && (
          <zuv-button
            slot="button2"
            aria-label={this.okString}
            data-automation="zuv-dialog-button-ok"
            disabled={this.readyOk === false}
            onMouseDown={this.pressOk}
            onKeyPress={this.pressOk}>
            {this.okString}
          </zuv-button>
        )}
      </zuv-dialog-footer>
    );
  }

  render() {
    return (
      <Host
        data-automation={this.da || undefined}
        class={{ 'zuv-dialog-hidden': !this.isShown, ...getClassMap(this.cssClass) }}
        style={{ zIndex: getZIndex(this.overlays, this.indexModifier) }}>
        {this.isShown && (
          <zuv-backdrop
            class="zuv-dialog-backdrop"
            visible={this.showBackdrop}
            tappable={this.backdropDismiss}></zuv-backdrop>
        )}
        <div
          class="dialog-wrapper"
          role="dialog"
          aria-modal="true"
          tabindex="0"
          aria-label={this.ariaLabel || this.header || undefined}
          ref={panel => (this.panel = panel)}>
          {this.hasHeader && this.renderHeader()}
          <div class="dialog-slot-wrapper" ref={content => (this.content = content)}>
            <slot />
          </div>
          {this.withButtonGroup && this.renderFooter()}
        </div>
      </Host>
    );
  }
}

function createTextBody(text: string): HTMLElement {
  const body = document.createElement('zuv-dialog-text');
  body.append(text);
  body.style.whiteSpace = 'pre-line';
  return body;
}

function isPress(event: MouseEvent | KeyboardEvent): boolean {
  if (event instanceof MouseEvent) return event.button === 0;
  return event.keyCode === KeyCode.ENTER || event.keyCode === KeyCode.SPACE;
}
