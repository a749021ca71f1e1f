/*
 * Draws one day as a button and turns a click on it into `zuvDateSelected`. Its marks and its tab
 * stop come in as properties; only whether the day is today is worked out here. A day is barred in
 * two ways: `disabled` switches the button off, while `unavailable` leaves it focusable and only
 * keeps a click from choosing it.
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
import { formatIsoDate, makeUniqueId, trackComponentUsage } from '../../utils';
import { text } from '../date-language';

/** One day of a `zuv-calendar`, which decides how it is marked. */
@Component({ tag: 'zuv-calendar-day', styleUrl: 'zuv-calendar-day.scss', scoped: true })
export class ZuvCalendarDay {
  private button?: HTMLButtonElement;

  @Element() private host!: HTMLElement;

  /** The day of the month. */
  @Prop({ reflect: true }) day: number | null = null;
  /** "YYYY-MM-DD". */
  @Prop({ reflect: true }) date: string | null = null;
  @Prop({ reflect: true }) selected: boolean | null = null;
  @Prop() inRange: boolean | null = null;
  /** The first day of the range. */
  @Prop() startDate: boolean | null = null;
  /** The last day of the range. */
  @Prop() endDate: boolean | null = null;
  /** Can neither be chosen nor take the focus. */
  @Prop({ reflect: true }) disabled: boolean | null = null;
  /** Cannot be chosen, but can take the focus. */
  @Prop() unavailable = false;
  /** The one day of its month that Tab reaches. */
  @Prop() focusable = false;
  @Prop() calendarDayAriaLabel?: string;

  @State() private currentDay = false;

  /**
   * Enter and Space on the button arrive as clicks too, so they are reported in the same way.
   */
  @Event() zuvDateSelected!: EventEmitter<{ date: string; eventMethod: 'click' }>;
  @Event() zuvDayLoaded!: EventEmitter<void>;

  componentWillLoad() {
    // An id set by the page is kept. There must be one before the first render, because the
    // button's id is built from it and the tooltip finds the button by that.
    this.host.id ||= makeUniqueId('calendar-day');
    // A watcher doesn't run for the initial value, so the first check is made here.
    this.checkCurrentDay();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    // By now the button exists, so a listener can call `setFocus` at once.
    this.zuvDayLoaded.emit();
  }

  @Watch('date')
  protected checkCurrentDay() {
    // Compared as text in the form "YYYY-MM-DD"; a null date never matches.
    this.currentDay = this.date === formatIsoDate(new Date());
  }

  @Method()
  async setFocus(): Promise<void> {
    // Does nothing on a day that isn't the tab stop, so `focusable` has to be set before this is
    // called.
    if (!this.disabled && this.focusable) this.button?.focus();
  }

  @Listen('click')
  protected onClickHandler() {
    const { date } = this;
    // The listener is on the host, so clicks beside the button count as well. That is why the
    // barred states are checked again here, and a cell without a date stays silent.
    if (date && !this.disabled && !this.unavailable) this.zuvDateSelected.emit({ date, eventMethod: 'click' });
  }

  render() {
    const { currentDay, selected, calendarDayAriaLabel: label } = this;
    // Both kinds look alike and get ", disabled" added to their label, but only `disabled` reaches
    // the button's own attribute. An unavailable day would otherwise lose the focus.
    const isBarred = !!this.disabled || this.unavailable;
    const buttonId = `${this.host.id}-button`;
    return (
      <Host
        role="presentation"
        class={{
          'zuv-day': true,
          'zuv-day-selectable': !isBarred,
          'zuv-selected': !!selected,
          'zuv-in-range': !!this.inRange,
          'zuv-current-day': currentDay,
          'zuv-range-start': !!this.startDate,
          'zuv-range-end': !!this.endDate,
          'zuv-disabled': isBarred,
          'zuv-unavailable': this.unavailable,
        }}>
        <button
          id={buttonId}
          class="zuv-calendar-day-button"
          type="button"
          aria-pressed={String(!!selected)}
          aria-current={currentDay ? 'date' : undefined}
          aria-label={label && isBarred ? `${label}, disabled` : label}
          tabindex={this.focusable ? 0 : -1}
          disabled={this.day === null || !!this.disabled}
          ref={button => (this.button = button)}>
          {this.day}
        </button>
        {(currentDay || selected) && (
          <zuv-tooltip
            hoverOnly
            for={buttonId}
            text={
              currentDay
                ? text('CALENDAR.CURRENT_DAY.message', 'Current day')
                : text('CALENDAR.SELECTED_DAY.message', 'Selected day')
            }></zuv-tooltip>
        )}
      </Host>
    );
  }
}
