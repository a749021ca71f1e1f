/*
 * Turns a value into the dash offset of an SVG circle, a percentage text and a spoken
 * announcement. Changes of size or value go through measure, which stores the fraction and offset
 * in plain fields for the next render to read. A value change after loading also fires the
 * completion event when due and opens the live region for a while. An indeterminate ring uses the
 * same drawing with a fixed value and hides its numbers.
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
} from '../../utils';
import { formatPercent, getFraction, getIndicatorColor, withdrawAnnouncement } from '../progress/progress';

/** Measures of the ring in pixels. */
const circleProperties = {
  large: { diameter: 96, stroke: 8, iconSize: 'xxxl' },
  medium: { diameter: 72, stroke: 6, iconSize: 'l' },
  small: { diameter: 40, stroke: 4, iconSize: 'm' },
};

const LEAVE_TIME = 300;
/** How much of the ring spins while the work cannot be measured. */
const SPINNING_VALUE = 0.15;

/**
 * Looks at own keys only, so a size such as "toString" is not taken for a known one.
 */
const isSize = (size: string): size is keyof typeof circleProperties => Object.hasOwn(circleProperties, size);

/** A ring that fills with the progress of some work, or spins while it cannot be measured. */
@Component({ tag: 'zuv-progress-circular', styleUrl: 'zuv-progress-circular.scss', shadow: true })
export class ZuvProgressCircular {
  @Element() private host!: HTMLElement;

  /** "small", "medium" or "large". */
  @Prop() size = 'large';
  /**
   * Mutable because the component itself writes the fixed value of an indeterminate ring here.
   */
  @Prop({ reflect: true, mutable: true }) value = 0;
  /** Spins without a value. */
  @Prop() indeterminate = false;
  /** Stops all animations. */
  @Prop() paused = false;
  /** Keeps the percentage where a finished ring shows a check mark. */
  @Prop() noCheck = false;
  /** The value at which the work is complete. */
  @Prop() max = 1;
  @Prop() min = 0;
  /** Describes the indicator for screen readers; an `aria-label` names it. */
  @Prop() description?: string;

  @State() animateLeave = false;

  /** The value has reached `max`. */
  @Event() zuvComplete!: EventEmitter<void>;

  /**
   * A plain field, so writing it redraws nothing. handleValue can rely on the render its value
   * change causes; hiding the region later needs a forced one.
   */
  hideLiveRegion = true;

  private readonly progressBarDescById = makeUniqueId('progress-bar');
  private adjustedValue = 0;
  private offset = 0;
  private circumference = 0;
  private circleClass = '';
  private iconSize = 'xxxl';
  private attrs: Record<string, string | undefined> = { 'aria-label': undefined };
  /**
   * Tells later changes of value from those made before the first render.
   */
  private hasLoaded = false;
  private stopListening?: () => void;

  connectedCallback() {
    // The theme is not state of this component, so its change needs a forced render to show.
    this.stopListening = tembraConfig.onChange('theme', () => void this.forceRender());
  }

  disconnectedCallback() {
    this.stopListening?.();
  }

  componentWillLoad() {
    // For a large ring, handleSize then gives an offset of 276 × 0.85 = 234.6, so 15% is drawn.
    if (this.indeterminate) this.value = SPINNING_VALUE;
    this.handleSize();
  }

  componentWillRender() {
    // The earlier result is passed in because the label has by then been taken off the host, where
    // a later render would not find it.
    this.attrs = inheritAttributes(this.attrs, this.host, { removeFromElement: true });
  }

  componentDidLoad() {
    this.hasLoaded = true;
    trackComponentUsage(this.host);
  }

  private get circle() {
    // An unknown size gets the measures of the large ring.
    return circleProperties[isSize(this.size) ? this.size : 'large'];
  }

  @Watch('size')
  protected handleSize() {
    this.circleClass = `border-${this.size}`;
    // An unknown size keeps the previous icon size, at first "xxxl", while the class above still
    // carries the name as given.
    if (isSize(this.size)) this.iconSize = this.circle.iconSize;
    // The stroke is centred on its path, so the path's diameter is one stroke less than the
    // ring's: π × (96 − 8) = 276.46, rounded to 276. Must match the radius in renderRing.
    this.circumference = Math.round(Math.PI * (this.circle.diameter - this.circle.stroke));
    this.measure();
  }

  @Watch('value')
  protected handleValue() {
    this.measure();
    // The initial value is not a change.
    if (!this.hasLoaded) return;
    // Fires again for each further change at or beyond max: 1 and then 1.2 make two events.
    if (this.value >= this.max) this.zuvComplete.emit();
    this.hideLiveRegion = false;
    withdrawAnnouncement(this);
  }

  private measure() {
    this.adjustedValue = getFraction(this.value, this.min, this.max);
    // The offset is the part left undrawn: half done leaves 276 × 0.5 = 138. Beyond max it is 0,
    // whatever the fraction.
    this.offset = this.value > this.max ? 0 : this.circumference * (1 - this.adjustedValue);
  }

  /** Lets the indicator shrink away and removes it from the page. */
  @Method()
  async dismiss(): Promise<void> {
    this.animateLeave = true;
    // Gives the leaving animation its time before the host goes. The method does not wait for
    // this.
    setTimeout(() => this.host.remove(), LEAVE_TIME);
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  private renderCentre(percentage: string) {
    // The same test as for the completion event, so check mark and event agree.
    if (this.value >= this.max && !this.noCheck) {
      return <zuv-icon class={`icon-check-${this.size}`} name="checkmark" size={this.iconSize}></zuv-icon>;
    }
    return <span class={`percentage percentage-${this.size}`}>{percentage}</span>;
  }

  private renderRing() {
    const { diameter, stroke } = this.circle;
    const radius = diameter / 2;
    // Half a stroke less than the outer radius, 48 − 4 = 44 for large, keeps the stroke's outer
    // edge inside the view box.
    const measures = { cx: radius, cy: radius, r: radius - stroke / 2, fill: 'none', 'stroke-width': stroke };
    return (
      <svg viewBox={`0 0 ${diameter} ${diameter}`} aria-hidden="true">
        <circle class={`track ${this.circleClass}`} stroke-linecap="round" {...measures}></circle>
        <circle
          class={`${this.circleClass} circle-indicator`}
          stroke-linecap="round"
          stroke-dasharray={this.circumference}
          stroke-dashoffset={this.offset}
          style={{ stroke: `var(--zuv-progress-color, ${getIndicatorColor()})`, transformOrigin: 'center' }}
          {...measures}></circle>
      </svg>
    );
  }

  render() {
    const { description, indeterminate, progressBarDescById } = this;
    const { diameter } = this.circle;
    const label = this.attrs['aria-label'];
    const percentage = formatPercent(this.adjustedValue);
    // Undefined leaves the attribute out. A progressbar without a current value counts as
    // indeterminate, whereas the internal 0.15 would be read out as real progress.
    const measured = (value: number) => (indeterminate ? undefined : value);
    return (
      <Host
        style={{ width: `${diameter}px`, height: `${diameter}px` }}
        class={{
          'zuv-progress-paused': this.paused,
          'zuv-progress-indeterminate': indeterminate,
          'zuv-animate-leave': this.animateLeave,
        }}>
        {description && renderDescribedBySpan({ id: progressBarDescById }, description)}
        {renderLiveRegion(
          null,
          renderAnnouncementSpan({ show: !this.hideLiveRegion }, `${label ?? ''}, ${percentage}`),
        )}
        <div
          role="progressbar"
          aria-valuenow={measured(this.value)}
          aria-valuemin={measured(this.min)}
          aria-valuemax={measured(this.max)}
          aria-label={label}
          aria-describedby={progressBarDescById}>
          {!indeterminate && this.renderCentre(percentage)}
          {this.renderRing()}
        </div>
      </Host>
    );
  }
}
