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
  forceUpdate,
  h,
} from '@stencil/core';
import {
  KeyCode,
  ScreenBreakpoint,
  applyFocusVisible,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../utils';
import { type Step, countedSteps } from '../zuv-process/steps';

export interface ProcessMenuSelection {
  step: string;
  /** The step's index among the counted steps, from 0. */
  index: number;
  processItem: HTMLZuvProcessItemElement;
}

/** A `zuv-process` in one line that says how far the user is, and opens it: beside the line, or as a dialog when narrow. */
@Component({ tag: 'zuv-process-menu', styleUrl: 'zuv-process-menu.scss', scoped: true })
export class ZuvProcessMenu {
  @Element() private host!: HTMLElement;

  /** The dialog's heading; for a non-linear process also the line's text. */
  @Prop() header = '';
  @Prop() isNonLinear = false;

  @State() private isVisible = false;
  @State() private showTopPadding = true;

  /** The process shows, after it was opened by a key. */
  @Event() zuvProcessOpened!: EventEmitter<void>;
  /** Sent when the process no longer shows. */
  @Event() zuvProcessMenuItemSelected!: EventEmitter<ProcessMenuSelection>;

  private items: Step[] = [];
  private overlay?: HTMLZuvDialogElement | HTMLZuvPopoverElement;
  private trigger!: HTMLElement;
  /** Contains the process, and is moved into the overlay together with it. */
  private container?: HTMLElement;
  private home!: HTMLElement;
  private dialog!: HTMLZuvDialogElement;
  private popover!: HTMLZuvPopoverElement;

  componentWillLoad() {
    this.countItems();
  }

  componentDidLoad() {
    applyFocusVisible(document, true);
    trackComponentUsage(this.host);
    this.countItems();
  }

  /** The index of the selected step; -1 if there is none. */
  @Method()
  async getCurrentItemIndex(): Promise<number> {
    return this.items.findIndex(item => item.isSelected);
  }

  @Method()
  async next(): Promise<void> {
    await this.process?.next();
  }

  @Method()
  async setCurrentItemComplete(): Promise<void> {
    await this.process?.setCurrentItemComplete();
  }

  @Method()
  async setCurrentItemInProgress(): Promise<void> {
    await this.process?.setCurrentItemInProgress();
  }

  @Method()
  async resetCurrentItem(): Promise<void> {
    await this.process?.resetCurrentItem();
  }

  /** Starts over from the first step. */
  @Method()
  async reset(): Promise<void> {
    await this.process?.resetItems();
    forceUpdate(this);
  }

  /** Resets the step at an index; the first step stays. */
  @Method()
  async resetItem(index: number): Promise<void> {
    if (index > 0) await this.items[index]?.resetItem();
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  /** Call it after taking steps away. */
  @Method()
  async syncContent(): Promise<void> {
    this.countItems();
  }

  @Listen('zuvProcessLoaded')
  protected handleProcessLoaded({ target }: CustomEvent<void>) {
    (target as HTMLZuvProcessElement).isNonLinear = this.isNonLinear;
  }

  /** On the window, because the dialog is outside the menu. */
  @Listen('zuvProcessItemLoaded', { target: 'window' })
  @Listen('zuvProcessItemStatusChanged', { target: 'window' })
  protected handleItemChange({ target, type }: CustomEvent<void>) {
    if (!this.content.contains(target as Node)) return;
    if (type === 'zuvProcessItemLoaded') this.countItems();
    else forceUpdate(this);
  }

  @Listen('zuvProcessItemSelected', { target: 'window' })
  protected async handleSelection({ target, detail: { step } }: CustomEvent<{ step: string }>) {
    if (!this.content.contains(target as Node)) return;
    // Sub-steps that have been opened count only while the process shows.
    if (this.isVisible) this.countItems();
    const index = this.items.findIndex(item => item.step === step);
    await this.overlay?.dismiss();
    forceUpdate(this);
    if (index >= 0) this.zuvProcessMenuItemSelected.emit({ step, index, processItem: this.items[index] });
  }

  @Listen('resize', { target: 'window', passive: true })
  protected handleResize() {
    if (this.overlay === this.popover) void this.popover.dismiss();
  }

  @Listen('keydown')
  protected handleKeyDown(event: KeyboardEvent) {
    event.stopPropagation();
    // The popover listens on the document, which this key event no longer reaches.
    if (event.keyCode === KeyCode.ESCAPE) void this.overlay?.dismiss();
    if (event.target !== this.host || ![KeyCode.ENTER, KeyCode.SPACE].includes(event.keyCode)) return;
    event.preventDefault();
    void this.open(true);
  }

  /** Screen readers click on the host itself. */
  @Listen('click')
  protected handleClick({ target }: MouseEvent) {
    if (target !== this.host && !this.trigger.contains(target as Node)) return;
    void (this.overlay ? this.overlay.dismiss() : this.open(false));
  }

  private get content(): HTMLElement {
    return this.container ?? this.host;
  }

  private get process() {
    return this.content.querySelector('zuv-process');
  }

  private countItems() {
    this.items = countedSteps(this.content, this.isNonLinear);
    forceUpdate(this);
  }

  private async open(didOpenViaKeyboard: boolean) {
    if (this.overlay) return;
    const container = this.container!;
    const isMobile = window.innerWidth < ScreenBreakpoint.XS;
    const overlay = (this.overlay = isMobile ? this.dialog : this.popover);
    Object.assign(
      container.style,
      isMobile ? { overflow: 'hidden scroll' } : { width: `${this.trigger.clientWidth}px` },
    );
    overlay.querySelector(isMobile ? '.dialog-slot-wrapper' : '.popover-slot-wrapper')!.append(container);
    const first = container.querySelector('.zuv-process-container')?.firstElementChild;
    if ([first, container.firstElementChild].some(element => element?.localName === 'zuv-label'))
      this.showTopPadding = false;
    // Set at once, not in the next render: the overlay measures its content and looks for the first element to focus.
    container.classList.add('process-container-is-visible');
    this.isVisible = true;

    void overlay.onDidDismiss().then(() => {
      this.overlay = undefined;
      this.isVisible = false;
      container.removeAttribute('style');
      container.classList.remove('process-container-is-visible');
      this.home.append(container);
    });
    const isPresented = overlay.onDidPresent();
    void (isMobile ? this.dialog.present() : this.popover.present(this.host));
    await isPresented;
    if (didOpenViaKeyboard && this.overlay) this.zuvProcessOpened.emit();
  }

  render() {
    const { items, isVisible } = this;
    const text = (name: string, english: string) =>
      translateComponentText(tembraConfig.get('_t'), `PROCESS_MENU.${name}.message`, english);
    const index = items.findIndex(item => item.isSelected);
    const done = this.isNonLinear ? items.filter(item => item.isCompleted).length : index + 1;
    const [current, final] = items.length ? [items[index]?.step ?? '', items.at(-1)!.step] : ['0', '0'];
    const label = this.isNonLinear
      ? this.header
      : [text('STEP_LABEL', 'Step'), current, text('OF', 'of'), final].join(' ');
    return (
      <Host role="button" aria-label={label} aria-haspopup="true" aria-expanded={String(isVisible)} tabindex="0">
        <div class="zuv-menu-container" ref={trigger => (this.trigger = trigger!)}>
          <zuv-label class="label">{label}</zuv-label>
          <zuv-progress-linear
            class="progress"
            aria-hidden="true"
            default
            value={done / (items.length || 1)}></zuv-progress-linear>
          <zuv-icon class="menu-icon" name="menu-caret-down" size="m"></zuv-icon>
        </div>
        <zuv-dialog
          class="process-menu"
          header={this.header}
          headerDivider
          contentType="custom"
          ref={dialog => (this.dialog = dialog!)}>
          {/* Keeps the dialog in the page: a dialog without content is removed when it closes. */}
          <div></div>
        </zuv-dialog>
        <zuv-popover
          class="process-menu"
          position="bottom-start"
          padding="none"
          offset={3}
          ref={popover => (this.popover = popover!)}></zuv-popover>
        <div ref={home => (this.home = home!)}>
          <div
            role="menu"
            ref={container => (this.container = container)}
            class={{
              'process-container': true,
              'process-container-is-visible': isVisible,
              'process-container-has-top-padding': isVisible && this.showTopPadding,
            }}>
            <slot></slot>
          </div>
        </div>
      </Host>
    );
  }
}
