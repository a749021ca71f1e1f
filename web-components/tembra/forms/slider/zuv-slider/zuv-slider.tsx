/*
 * Lets the user pick a number or a range by pointer or by keyboard. The text properties are parsed
 * into two numeric states, and a slider with one thumb uses the upper one and holds the lower at
 * the minimum. Pointer and keys both end in `moveThumb`, which rounds, limits, stores and reports
 * a value, so `zuvChange` stands for moves by the user and not for new properties. The lower value
 * must not exceed the upper one, because the limits of each thumb come from the other.
 */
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
import { applyFocusVisible, createKzrLogger, inheritAttributes, trackComponentUsage } from '../../../utils';

/** A number, or with two thumbs the lower and the upper end. */
export type SliderValue = number | [number, number];

const DEFAULT_MAX = 100;
/**
 * Counts of steps, not values. The infinite ones survive the rounding in `moveThumb` and are then
 * cut to the limit of the thumb.
 */
const KEY_STEPS: Record<string, number> = {
  ArrowRight: 1,
  ArrowUp: 1,
  ArrowLeft: -1,
  ArrowDown: -1,
  PageUp: 10,
  PageDown: -10,
  End: Infinity,
  Home: -Infinity,
};

/**
 * If `min` is above `max`, the result is `max`. NaN passes through.
 */
const clamp = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max);

/**
 * Reads a leading number, so "12px" gives 12. Missing, unreadable or infinite text gives the
 * fallback.
 */
function toNumber(text: string | undefined, fallback: number): number {
  const number = parseFloat(text ?? '');
  return Number.isFinite(number) ? number : fallback;
}

/** Picks a number, or a range, on a track. Content beside the track goes into the slots "left" and "right". */
@Component({ tag: 'zuv-slider', styleUrl: 'zuv-slider.scss', shadow: { delegatesFocus: true } })
export class ZuvSlider {
  private readonly logger = createKzrLogger('zuv-slider');
  private trackEl!: HTMLElement;
  private label: string | null = null;
  /**
   * Aborting it removes all the document listeners of the current drag together.
   */
  private drag?: AbortController;

  @Element() private host!: HTMLElement;

  @Prop() max?: string;
  @Prop() min = '0';
  /** The initial value. Two numbers with a comma between them give two thumbs. */
  @Prop() value?: string;
  /** Shows the value above the thumb that is in use. */
  @Prop() valueLabelDisplay = false;
  /** Writes a value for its label, and for screen readers. */
  @Prop() formatHandler?: (value: number) => string;
  /** Into how many equal parts marks divide the track. */
  @Prop() ticks?: string;
  @Prop() step = '1';
  /** Only the values at the marks can be chosen. */
  @Prop() snapToTick = false;
  @Prop() disabled = false;
  @Prop() reducedPadding = false;

  @State() private isRange = false;
  /** With one thumb, the lower bound. */
  @State() private startValue = 0;
  @State() private endValue = 0;
  @State() private isEndActive = true;
  @State() private onDraging = false;

  /** The user has changed the value. */
  @Event() zuvChange!: EventEmitter<{ value: SliderValue }>;
  @Event() zuvDragStart!: EventEmitter<{ value: SliderValue }>;
  @Event() zuvDragEnd!: EventEmitter<{ value: SliderValue }>;
  @Event() zuvFocus!: EventEmitter<void>;

  componentWillLoad() {
    if (this.max === undefined) {
      this.logger.warn(
        'max is not defined and has been set to 100 as a default value. Please set a value for max prop',
      );
    }
    this.initializeValue();
  }

  componentWillRender() {
    // The previous label goes in as the starting value, because the attribute is taken off the
    // host and a later render may not find it there.
    this.label = inheritAttributes({ 'aria-label': this.label }, this.host, { removeFromElement: true })['aria-label'];
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    applyFocusVisible(this.host.shadowRoot!, true);
  }

  disconnectedCallback() {
    // The drag listeners sit on the document and would outlive the element. A drag cut off here
    // sends no `zuvDragEnd`.
    this.drag?.abort();
    this.onDraging = false;
  }

  @Watch('value')
  protected initializeValue() {
    // "30,10" becomes 10 and 30. An unreadable part counts as the minimum, so without a `value`
    // the thumb starts there. Of more than two numbers, the two smallest are used.
    const values = String(this.value ?? '')
      .split(',')
      .map(text => toNumber(text, this.sliderMin))
      .sort((a, b) => a - b);
    this.isRange = values.length > 1;
    [this.startValue, this.endValue] = this.isRange ? values : [this.sliderMin, values[0]];
    this.keepInBounds();
  }

  /**
   * Also runs when a bound changes later. A value cut by a narrower bound stays cut when the bound
   * widens again, and the page gets no event.
   */
  @Watch('min')
  @Watch('max')
  protected keepInBounds() {
    const { sliderMin, sliderMax } = this;
    this.startValue = this.isRange ? clamp(this.startValue, sliderMin, sliderMax) : sliderMin;
    this.endValue = clamp(this.endValue, sliderMin, sliderMax);
  }

  @Method()
  async getValue(): Promise<SliderValue> {
    return this.current;
  }

  @Listen('focus')
  protected onFocus() {
    this.zuvFocus.emit();
  }

  private get current(): SliderValue {
    return this.isRange ? [this.startValue, this.endValue] : this.endValue;
  }

  private get sliderMin() {
    return toNumber(this.min, 0);
  }

  private get sliderMax() {
    return toNumber(this.max, DEFAULT_MAX);
  }

  private get segments() {
    return Math.floor(toNumber(this.ticks, 0));
  }

  /**
   * Snapping makes the distance between marks the step: 0 to 100 with 4 ticks gives 25, and `step`
   * is ignored. Otherwise the sign of `step` is dropped and 0 becomes 1, since `moveThumb` divides
   * by it.
   */
  private get stepSize() {
    if (this.snapToTick && this.segments > 0) return (this.sliderMax - this.sliderMin) / this.segments;
    return Math.abs(toNumber(this.step, 1)) || 1;
  }

  private getPosition(value: number) {
    // Gives a percentage of the track. When `min` equals `max`, 0 / 0 is NaN and turns into 0.
    return (100 * (value - this.sliderMin)) / (this.sliderMax - this.sliderMin) || 0;
  }

  /** A thumb stops at the other one. */
  private getLimits(isEnd: boolean): [number, number] {
    return isEnd ? [this.startValue, this.sliderMax] : [this.sliderMin, this.endValue];
  }

  private moveThumb(isEnd: boolean, target: number) {
    const { sliderMin, stepSize } = this;
    // Steps count from the minimum, not from zero: with a minimum of 5 and a step of 10, a target
    // of 22 gives 25. The limits apply after the rounding, so a maximum between two steps can
    // still be reached.
    const snapped = sliderMin + Math.round((target - sliderMin) / stepSize) * stepSize;
    // Three steps of 0.1 are 0.3.
    const value = clamp(Number(snapped.toFixed(10)), ...this.getLimits(isEnd));
    // Pointer moves within one step end here and send no event. NaN arises, for example, when
    // snapping with equal bounds, where the step is 0.
    if (Number.isNaN(value) || value === (isEnd ? this.endValue : this.startValue)) return;
    if (isEnd) this.endValue = value;
    else this.startValue = value;
    this.zuvChange.emit({ value: this.current });
  }

  /**
   * May lie outside the bounds when the pointer is beside the track; `moveThumb` cuts it.
   */
  private valueAt({ clientX }: PointerEvent) {
    const { left, width } = this.trackEl.getBoundingClientRect();
    return this.sliderMin + ((clientX - left) / width) * (this.sliderMax - this.sliderMin);
  }

  /**
   * The lower thumb doesn't exist without a range, and scrolling to the focused thumb would shift
   * the track under the pointer.
   */
  private activate(isEnd: boolean) {
    this.isEndActive = isEnd;
    this.host.shadowRoot!.querySelector<HTMLElement>(isEnd ? '#end' : '#start')?.focus({ preventScroll: true });
  }

  private beginDrag = (press: PointerEvent) => {
    // A second finger can't start another drag while one is going on.
    if (this.disabled || press.button !== 0 || this.onDraging) return;
    const pressed = this.valueAt(press);
    // Of 20 and 60 the middle is 40, so a press at 52 takes the upper thumb.
    this.activate(!this.isRange || pressed >= (this.startValue + this.endValue) / 2);
    this.onDraging = true;
    // Sent before the press moves the thumb, so it carries the old value.
    this.zuvDragStart.emit({ value: this.current });
    this.moveThumb(this.isEndActive, pressed);

    const { signal } = (this.drag = new AbortController());
    const follow = (event: PointerEvent) => {
      // Other fingers on the page neither move the thumb nor end the drag.
      if (event.pointerId !== press.pointerId) return;
      const target = this.valueAt(event);
      // If both thumbs are in the same place, move the one that can go that way.
      if (this.isRange && this.startValue === this.endValue) this.activate(target > this.endValue);
      this.moveThumb(this.isEndActive, target);
    };
    const end = ({ pointerId }: PointerEvent) => {
      if (pointerId !== press.pointerId) return;
      this.drag?.abort();
      this.onDraging = false;
      this.zuvDragEnd.emit({ value: this.current });
    };
    // Listening on the document keeps the drag going when the pointer leaves the track.
    document.addEventListener('pointermove', follow, { signal });
    document.addEventListener('pointerup', end, { signal });
    document.addEventListener('pointercancel', end, { signal });
  };

  private moveByKey(event: KeyboardEvent, isEnd: boolean) {
    const steps = KEY_STEPS[event.key];
    // Keys without an entry, such as Tab, keep their usual effect.
    if (!steps || this.disabled) return;
    event.preventDefault();
    this.moveThumb(isEnd, (isEnd ? this.endValue : this.startValue) + steps * this.stepSize);
  }

  private renderTicks() {
    const [from, to] = [this.getPosition(this.startValue), this.getPosition(this.endValue)];
    // Marks stand between the parts, not at the ends: 4 parts give 25, 50 and 75 percent. Without
    // ticks the length is -1, which `Array.from` treats as 0.
    return Array.from({ length: this.segments - 1 }, (_, index) => {
      const position = (100 * (index + 1)) / this.segments;
      return (
        <div
          class={{ tick: true, 'active-tick': position >= from && position < to }}
          data-index={index + 1}
          style={{ left: `${position}%` }}></div>
      );
    });
  }

  private renderThumb(isEnd: boolean) {
    const { disabled } = this;
    const value = isEnd ? this.endValue : this.startValue;
    // Screen readers hear the range that this thumb can reach: with 20 and 60 on 0 to 100, the
    // lower one has 0 to 60.
    const [min, max] = this.getLimits(isEnd);
    const isActive = isEnd === this.isEndActive;
    const formatted = this.formatHandler?.(value);
    const id = isEnd ? 'end' : 'start';
    return (
      <div
        key={id}
        id={id}
        class={{ 'thumb-container': true, active: isActive }}
        style={{ left: `${this.getPosition(value)}%` }}
        role="slider"
        tabindex={disabled ? undefined : 0}
        aria-label={this.label}
        aria-valuemin={min}
        aria-valuemax={max}
        aria-valuenow={value}
        aria-valuetext={formatted}
        aria-disabled={disabled ? 'true' : undefined}
        onFocus={() => (this.isEndActive = isEnd)}
        onKeyDown={event => this.moveByKey(event, isEnd)}>
        <div class={{ thumb: true, 'thumb-active': isActive && this.onDraging }} data-disabled={disabled}>
          {this.valueLabelDisplay && (
            <div class="value-label-container" aria-hidden="true">
              <span class="value-label">{formatted ?? value}</span>
            </div>
          )}
        </div>
      </div>
    );
  }

  render() {
    const { disabled } = this;
    // With one thumb `from` is 0, so the selected part begins at the left end.
    const [from, to] = [this.getPosition(this.startValue), this.getPosition(this.endValue)];
    return (
      <Host>
        <slot name="left"></slot>
        <div
          class={{ 'slider-container': true, 'slider-container-reduced-padding': this.reducedPadding }}
          data-disabled={disabled}
          onPointerDown={this.beginDrag}
          // The press would focus the first thumb, whichever one is dragged.
          onMouseDown={event => event.preventDefault()}>
          <div class="slider-track" ref={track => (this.trackEl = track!)}></div>
          <div
            class="slider-selected-track"
            data-disabled={disabled}
            style={{ left: `${from}%`, width: `${to - from}%` }}></div>
          {this.renderTicks()}
          {this.isRange && this.renderThumb(false)}
          {this.renderThumb(true)}
        </div>
        <slot name="right"></slot>
      </Host>
    );
  }
}
