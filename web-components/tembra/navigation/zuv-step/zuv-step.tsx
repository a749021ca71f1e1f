import {
  Component,
  Element,
  Event,
  type EventEmitter,
  Host,
  Listen,
  Method,
  Prop,
  Watch,
  forceUpdate,
  h,
} from '@stencil/core';
import {
  KeyCode,
  getBrandOnLight,
  getSurfaceBehind,
  hostContext,
  isColorLight,
  isTag,
  trackComponentUsage,
} from '../../utils';

/** One step of a vertical sequence: its children are the title, the slot "content" the body that opens below it. */
@Component({ tag: 'zuv-step', styleUrl: 'zuv-step.scss', scoped: true })
export class ZuvStep {
  private content!: HTMLZuvExpansionContentElement;
  private mousedown = false;

  @Element() private host!: HTMLElement;

  /** The number in the marker. */
  @Prop() step?: number;
  /** Shown in place of the number. */
  @Prop() icon?: string;
  /** The user can go to this step. */
  @Prop() isActive = false;
  /** The current step. */
  @Prop() isSelected = false;
  @Prop() isCompleted = false;
  /** No line leads on from it. */
  @Prop() isFinal = false;
  /** The farthest step reached so far. */
  @Prop() farthest = false;
  @Prop() isSubStep = false;
  /** Only marks the step as open; `triggerContent` opens the body. */
  @Prop({ reflect: true }) open = false;
  /** The one tab stop of the sequence. */
  @Prop({ mutable: true }) tabbable = false;

  @Event() zuvStepLoaded!: EventEmitter<void>;
  @Event() zuvStepClicked!: EventEmitter<void>;
  @Event() zuvStepChanged!: EventEmitter<void>;

  componentWillLoad() {
    this.zuvStepLoaded.emit();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Watch('isActive')
  @Watch('isSelected')
  @Watch('isCompleted')
  protected reportChange() {
    this.zuvStepChanged.emit();
  }

  @Method()
  async triggerContent(open: boolean, animate = true): Promise<void> {
    // Closing isn't animated: the page gets short at once, so the browser scrolls up to where the next step begins.
    await (open ? this.content.expand(false, animate) : this.content.collapse(false, false));
  }

  @Method()
  async isOpen(): Promise<boolean> {
    return this.content.isOpen();
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  @Listen('keydown')
  protected handleKey(event: KeyboardEvent) {
    if (event.target !== this.host) return;
    if (event.keyCode === KeyCode.UP) this.moveTo(this.host.previousElementSibling, event);
    else if (event.keyCode === KeyCode.DOWN) this.moveTo(this.host.nextElementSibling, event);
    else if (event.keyCode === KeyCode.ENTER || event.keyCode === KeyCode.SPACE) {
      event.preventDefault();
      this.zuvStepClicked.emit();
    }
  }

  private moveTo(sibling: Element | null, event: KeyboardEvent) {
    if (!isTag(sibling, 'zuv-step')) return;
    event.preventDefault();
    const step = sibling as HTMLZuvStepElement;
    if (!step.isActive) return;
    this.tabbable = false;
    step.tabbable = true;
    step.focus();
  }

  @Listen('mousedown', { passive: true })
  protected noteMouseDown() {
    this.mousedown = true;
    // On the window: the mouse button may be released outside the step.
    window.addEventListener('mouseup', () => (this.mousedown = false), { once: true, capture: true });
  }

  @Listen('focus')
  protected refusePointerFocus() {
    if (this.mousedown) this.host.blur();
  }

  private choose = () => {
    if (this.isActive) this.zuvStepClicked.emit();
  };

  render() {
    const { isActive, isSelected, isCompleted, icon } = this;
    const brand = isColorLight(getSurfaceBehind(this.host)) ? getBrandOnLight() : null;
    return (
      <Host
        tabindex={this.tabbable ? '0' : '-1'}
        class={{
          'zuv-is-active': isActive,
          'zuv-is-final': this.isFinal,
          'zuv-is-open': this.open,
          'zuv-is-completed': isCompleted,
          'zuv-is-selected': isSelected,
          'zuv-is-sub-step': this.isSubStep,
          'zuv-is-farthest': this.farthest,
          'zuv-in-stepper': hostContext('zuv-stepper', this.host),
        }}>
        <zuv-expansion-panel class="panel">
          <zuv-expansion-trigger
            class={{ 'step-header': true, 'is-active': isActive, 'is-selected': isSelected }}
            onClick={this.choose}>
            <div class="step-button-area">
              <zuv-step-button
                class="step-button"
                isActive={isActive}
                disabled={!isActive}
                isCompleted={isCompleted && !isSelected}
                style={brand && isActive ? { backgroundColor: brand.background, color: brand.contrast } : {}}>
                {icon ? <zuv-icon name={icon} size="s"></zuv-icon> : this.step}
              </zuv-step-button>
            </div>
            <div class="header-content">
              <slot></slot>
            </div>
          </zuv-expansion-trigger>
          <zuv-expansion-content class="content-area" ref={content => (this.content = content!)}>
            <div>
              <slot name="content"></slot>
            </div>
          </zuv-expansion-content>
        </zuv-expansion-panel>
        <div
          class="bottom-connection-line"
          style={brand && isCompleted ? { backgroundColor: brand.background } : {}}></div>
      </Host>
    );
  }
}
