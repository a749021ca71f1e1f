/*
 * Draws a progress bar as an SVG rectangle whose width follows the share of `value` between `min`
 * and `max`. Changes of `value` and `max` pass through watchers, which store the new fraction and
 * announce completion; `render` then picks a layout from that fraction and the given texts.
 * `hasLoaded` separates the initial values from later changes. Cancelling pauses the bar, sends an
 * event and removes the element after a short delay.
 */
import {
  Component,
  Element,
  Event,
  type EventEmitter,
  forceUpdate,
  h,
  Host,
  Method,
  Prop,
  State,
  Watch,
} from '@stencil/core';
import {
  inheritAttributes,
  makeUniqueId,
  renderAnnouncementSpan,
  renderDescribedBySpan,
  renderLiveRegion,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../utils';
import { formatPercent, getFraction, getIndicatorColor, withdrawAnnouncement } from '../progress/progress';

/**
 * In ms, the time the bar stays in the page with its leaving class after a cancel.
 */
const LEAVE_TIME = 300;

/** A bar that fills with the progress of some work, with a title and a status where they are given. */
@Component({ tag: 'zuv-progress-linear', styleUrl: 'zuv-progress-linear.scss', shadow: true })
export class ZuvProgressLinear {
  @Element() private host!: HTMLElement;

  @Prop({ reflect: true }) value = 0;
  /** The value at which the work is complete. */
  @Prop() max = 1;
  /**
   * Shifts the fraction only; completion compares `value` with `max`.
   */
  @Prop() min = 0;
  /** Keeps the percentage where finished work shows a check mark. */
  @Prop() noCheck = false;
  /** The title above the bar. */
  @Prop() header?: string;
  /** Tells what is being worked on, such as a file name. */
  @Prop() status?: string;
  /** The bar alone, without percentage and status. */
  @Prop() default = false;
  /** Moves without a value. */
  @Prop() indeterminate = false;
  /** Stops all animations. */
  @Prop({ mutable: true }) paused = false;
  /** Describes the indicator for screen readers. */
  @Prop() description?: string;
  /** The user cannot cancel, and `dismiss` does nothing. */
  @Prop() nonDismissable = false;

  @State() animateLeave = false;

  /** The user has pressed the cancel button. */
  @Event() zuvCancel!: EventEmitter<void>;
  /** The value has reached `max`. */
  @Event() zuvComplete!: EventEmitter<void>;

  /**
   * Not a state, so setting it does not render by itself; the change of `value` that clears it
   * does.
   */
  hideLiveRegion = true;

  /**
   * Links the bar's `aria-describedby` to the span that holds the description.
   */
  private readonly progressbarId = makeUniqueId('linear-progressbar');
  private adjustedValue = 0;
  private attrs: Record<string, string | undefined> = { 'aria-label': undefined };
  private hasLoaded = false;
  private stopListening?: () => void;

  /**
   * The colour is looked up while rendering and is no property, so a new theme needs a forced
   * render. The subscription ends with each disconnection, so a bar that is moved does not listen
   * twice.
   */
  connectedCallback() {
    this.stopListening = tembraConfig.onChange('theme', () => void this.forceRender());
  }

  disconnectedCallback() {
    this.stopListening?.();
  }

  componentWillLoad() {
    this.measure();
  }

  /**
   * Runs before each render, so an `aria-label` given to the host later is picked up too.
   */
  componentWillRender() {
    this.attrs = inheritAttributes(this.attrs, this.host, { removeFromElement: true });
  }

  componentDidLoad() {
    this.hasLoaded = true;
    trackComponentUsage(this.host);
  }

  private measure() {
    this.adjustedValue = getFraction(this.value, this.min, this.max);
  }

  /**
   * Uses the raw value, so going past the end counts as well: 0.3 is complete when `max` is 0.2.
   */
  private get isComplete(): boolean {
    return this.value >= this.max;
  }

  @Watch('value')
  protected handleValue() {
    this.handleMax();
    // The initial value is not a change.
    if (!this.hasLoaded) return;
    this.hideLiveRegion = false;
    withdrawAnnouncement(this);
  }

  /**
   * The fraction is measured even before loading, so early values reach the first render; only the
   * event waits. Each later change that leaves `value` at or beyond `max` sends it again, as from
   * 1 to 1.2.
   */
  @Watch('max')
  protected handleMax() {
    this.measure();
    if (this.hasLoaded && this.isComplete) this.zuvComplete.emit();
  }

  /** Removes the indicator from the page. */
  @Method()
  async dismiss(): Promise<void> {
    // Checked here and not only at the button, since a page can call `dismiss` itself.
    if (!this.nonDismissable) this.host.remove();
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  /**
   * An arrow function, so that `this` holds when the button calls it. The event goes out while the
   * bar is still in the page; the removal follows after `LEAVE_TIME`.
   */
  private cancel = () => {
    this.paused = true;
    this.zuvCancel.emit();
    this.animateLeave = true;
    setTimeout(() => void this.dismiss(), LEAVE_TIME);
  };

  /**
   * The host's own `aria-label` wins. Otherwise "Downloading" and "pay.pdf" give "Downloading
   * pay.pdf"; without a header, `trim` drops the leading space.
   */
  private getLabel(): string | undefined {
    return this.attrs['aria-label'] ?? (this.status ? `${this.header ?? ''} ${this.status}`.trim() : this.header);
  }

  private renderCancelButton() {
    const label = translateComponentText(tembraConfig.get('_t'), 'PROGRESS_LINEAR.CANCEL.message', 'Cancel');
    return (
      <zuv-button id="attach" emphasis="low" iconOnly smallHover aria-label={label} onClick={this.cancel}>
        <zuv-icon name="close" slot="icon-only"></zuv-icon>
      </zuv-button>
    );
  }

  /**
   * The title is hidden from screen readers because `getLabel` puts it into the bar's name. The
   * check mark and the cancel button need a status: with a title alone, neither appears here.
   */
  private renderTitleRow() {
    return (
      <div class="header-row">
        <span class="header-label" aria-hidden="true">
          {this.header}
        </span>
        {this.status && (
          <div class="header-icon-button-wrapper">
            {this.isComplete ? (
              <zuv-icon name="checkmark"></zuv-icon>
            ) : (
              !this.nonDismissable && this.renderCancelButton()
            )}
          </div>
        )}
      </div>
    );
  }

  private renderBar() {
    const { indeterminate } = this;
    const color = getIndicatorColor();
    // Complete work fills exactly 100, however far `value` is past `max`, and a negative share
    // gives 0. With 0.3 of 0.5 the width is 60.
    const width = indeterminate ? 0 : this.isComplete ? 100 : Math.max(0, 100 * this.adjustedValue);
    // Undefined leaves the attribute out, which tells screen readers that the progress is unknown.
    const measured = (value: number) => (indeterminate ? undefined : value);
    const movingBar = (name: string) => (
      <div class={`indeterminate-bar-${name}`}>
        <span class="progress-indeterminate" style={{ borderColor: color }}></span>
      </div>
    );
    return (
      <div
        class="progress-linear-row"
        role="progressbar"
        aria-label={this.getLabel()}
        aria-valuenow={measured(this.value)}
        aria-valuemin={measured(this.min)}
        aria-valuemax={measured(this.max)}
        aria-describedby={this.progressbarId}>
        <div class="progress-linear-wrapper">
          <svg class="progress-linear-svg" width="100%" height="8" aria-hidden="true">
            <rect width="100%" height="8" rx="4" fill="#000" fill-opacity="0.15"></rect>
            <rect class="progress-linear-filled" height="8" rx="4" style={{ width: `${width}%`, fill: color }}></rect>
          </svg>
          {indeterminate && [movingBar('primary'), movingBar('secondary')]}
        </div>
      </div>
    );
  }

  private renderStatusRow(percentage: string) {
    return (
      <div class="status-row" data-automation="zuv-status-row">
        <span class="status-label">{this.status}</span>
        {!this.indeterminate && (
          <div class="status-box" data-automation="zuv-status-box">
            <span class="status-label" data-automation="zuv-percentage-label">
              {percentage}
            </span>
          </div>
        )}
      </div>
    );
  }

  private renderRightBox(percentage: string) {
    return (
      <div class="right-box" data-automation="zuv-right-box">
        {this.isComplete && !this.noCheck ? (
          <zuv-icon class="icon-checkmark" name="checkmark"></zuv-icon>
        ) : (
          <span class="percentage-label" data-automation="zuv-percentage-label">
            {percentage}
          </span>
        )}
      </div>
    );
  }

  /**
   * `default` wins over a status, but the title row is drawn by `render` and stays. With a status
   * the percentage goes below the bar, otherwise beside it.
   */
  private renderBody(percentage: string) {
    if (this.default) return this.renderBar();
    if (this.status) {
      return (
        <div>
          {this.renderBar()}
          {this.renderStatusRow(percentage)}
        </div>
      );
    }
    return (
      <div class="bar-row">
        {this.renderBar()}
        {!this.indeterminate && this.renderRightBox(percentage)}
      </div>
    );
  }

  render() {
    // Formatted once, so that the announcement and the visible label agree.
    const percentage = formatPercent(this.adjustedValue);
    return (
      <Host class={{ 'zuv-progress-paused': this.paused, 'zuv-animate-leave': this.animateLeave }}>
        {this.description && renderDescribedBySpan({ id: this.progressbarId }, this.description)}
        {renderLiveRegion(
          null,
          renderAnnouncementSpan({ show: !this.hideLiveRegion }, `${this.getLabel() ?? ''}, ${percentage}`),
        )}
        <div>
          {this.header && this.renderTitleRow()}
          {this.renderBody(percentage)}
        </div>
      </Host>
    );
  }
}
