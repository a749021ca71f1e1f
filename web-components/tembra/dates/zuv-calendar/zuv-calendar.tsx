/*
 * Draws one month as a table of `zuv-calendar-day` elements, below a head that changes the month.
 * `showMonth` is where the year and the month change after the start; it also picks the day for
 * Tab and brings removed marks back. Days report a choice by an event that bubbles up to this
 * element, which stores it and renders again. Arrow keys move the focus directly within the month;
 * across its edge the wanted date waits in `dateToFocus` until its new element has loaded. Limits
 * are compared as strings, which works because the dates are padded with zeros.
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
  forceUpdate,
  h,
} from '@stencil/core';
import {
  type TembraSettings,
  daysInMonth,
  parseIsoDate,
  chunkArray,
  tembraConfig,
  trackComponentUsage,
} from '../../utils';
import { followDateLanguage, formatDay, text, waitForDateLanguage } from '../date-language';
import { type DateTest, extendRange, getDefaultMaxDate, getDefaultMinDate, readDate, toIsoDate } from '../days';
import { type CalendarHead, type Grid, type HeadButtons, renderHead, renderMonths, renderYears } from './calendar-head';
import { ENGLISH_MONTHS, nameWeekday, shortenMonths } from './names';

type Moment = TembraSettings['moment'];

const WEEK = 7;
/**
 * Steps in days: up and down move by a week, which is one row of the table.
 */
const ARROWS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -WEEK, ArrowDown: WEEK };

/**
 * Counts the instances, so that the ids built from `calendarId` differ between the calendars of a
 * page.
 */
let calendars = 0;

/** The month view of `zuv-date-picker`. All its dates are "YYYY-MM-DD". It needs a `zuv-tembra-shell` in the page. */
@Component({ tag: 'zuv-calendar', styleUrl: 'zuv-calendar.scss', scoped: true })
export class ZuvCalendar {
  private readonly calendarId = `zuv-calendar-${calendars++}`;
  /**
   * Filled by the `ref` callbacks of the head, so it is empty until the first render is done.
   */
  private readonly buttons: HeadButtons = {};
  /** The day that gets the focus once its month has been drawn. */
  private dateToFocus?: string;
  /**
   * Set before a render and read after it, to notice that the focused arrow has become disabled.
   */
  private focusedArrow?: 'prev' | 'next';
  private stopFollowing?: () => void;

  @Element() private host!: HTMLElement;

  /**
   * An empty string sets no lower limit, since no date sorts before it.
   */
  @Prop() minDate = getDefaultMinDate();
  @Prop() maxDate = getDefaultMaxDate();
  /** The selected date; its month is shown first. */
  @Prop({ mutable: true }) defaultDate?: string;
  @Prop({ mutable: true }) startDate?: string;
  @Prop({ mutable: true }) endDate?: string;
  /** Chooses the end that belongs to `startDate`: earlier days are disabled. */
  @Prop() endPicker = false;
  /**
   * With a range, the marks come from `startDate` and `endDate`, and `daySelected` is left out of
   * account.
   */
  @Prop() isRange = false;
  @Prop() isFullScreen = false;
  /** Shows the numbers of the weeks. */
  @Prop() displayWeeks = false;
  @Prop() monthAriaLabel?: string;
  @Prop() yearAriaLabel?: string;
  @Prop() prevMonthAriaLabel?: string;
  @Prop() nextMonthAriaLabel?: string;
  /** True for dates that may not be chosen. */
  @Prop() disableDates?: DateTest;

  @State() private year = new Date().getFullYear();
  @State() private month = new Date().getMonth();
  /** The day that Tab reaches. */
  @State() private focusDay: number | null = null;
  /**
   * Kept apart from `defaultDate`, which may hold a date that can't be chosen; such a date is
   * shown but not selected.
   */
  @State() private daySelected?: string;
  @State() private shownGrid?: Grid;
  /** Days whose marks were removed, until the month is rendered anew. */
  @State() private isUnmarked?: (date: string) => boolean;

  /** The calendar has been drawn without a default date. */
  @Event() zuvDatePickerResize!: EventEmitter<void>;

  connectedCallback() {
    this.stopFollowing = followDateLanguage(() => forceUpdate(this));
  }

  /**
   * `connectedCallback` subscribes anew whenever the element is attached, so each removal has to
   * end the subscription.
   */
  disconnectedCallback() {
    this.stopFollowing?.();
  }

  /**
   * Stencil holds back the first render until this promise is settled, so the texts are ready by
   * then. A watcher doesn't run for the initial value, hence the direct call. It comes before
   * `showMonthOf`, which prefers the selected day as the one for Tab.
   */
  async componentWillLoad() {
    await waitForDateLanguage();
    this.selectDefaultDate();
    this.showMonthOf(readDate(this.defaultDate) ?? this.nearestToToday);
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    if (!this.defaultDate) this.zuvDatePickerResize.emit();
  }

  /** A button loses the focus as soon as it is disabled, so the focused one is remembered before the render. */
  componentWillRender() {
    this.focusedArrow = (['prev', 'next'] as const).find(arrow => this.buttons[arrow]?.matches(':focus-within'));
  }

  componentDidRender() {
    const { focusedArrow, buttons } = this;
    if (!focusedArrow || !buttons[focusedArrow]?.disabled) return;
    // If "next" is disabled on reaching the last month, "previous" takes the focus. With both
    // disabled, the button for the years does.
    const other = buttons[focusedArrow === 'next' ? 'prev' : 'next'];
    requestAnimationFrame(() => void (other?.disabled ? buttons.years : other)?.setFocus());
  }

  @Watch('defaultDate')
  protected selectDefaultDate() {
    // A date outside the limits or ruled out by `disableDates` selects nothing. The month on show
    // doesn't change here, even if the new date lies in another one.
    const date = readDate(this.defaultDate);
    this.daySelected = date && !this.isDisabled(date) && !this.isUnavailable(date) ? date : undefined;
  }

  /** The selected date, or in a range the ends that are set. */
  @Method()
  async getDateSelected(): Promise<string | string[] | undefined> {
    // A range gives an array of none, one or two dates, with the start before the end.
    return this.isRange ? [this.startDate, this.endDate].filter((date): date is string => !!date) : this.daySelected;
  }

  /** Focuses a date, in its month; without one, the day that Tab reaches. */
  @Method()
  async focusDate(date?: string): Promise<void> {
    const wanted = date ? readDate(date) : this.focusDay && this.dateOf(this.focusDay);
    if (!wanted) return;
    this.shownGrid = undefined;
    const day = this.days.find(day => day.date === wanted);
    // A day that is already drawn can be focused now, and any older wish is dropped. Otherwise the
    // date is kept for `handleDayLoad`, and the promise is fulfilled before the focus has moved.
    this.dateToFocus = day ? undefined : wanted;
    if (!day) return this.showMonthOf(wanted);
    // A table that was covered by a grid can only take the focus once it is visible again.
    if (day.closest('.invisible')) await new Promise(resume => requestAnimationFrame(() => setTimeout(resume)));
    await this.focusOn(day);
  }

  /** Fits the calendar into a height in pixels. */
  @Method()
  async changeHeight(height: number | undefined): Promise<void> {
    // The empty string removes the inline limit, whereas a height of 0 is applied as "0px".
    this.host.style.maxHeight = height === undefined ? '' : `${height}px`;
  }

  /** Clears the selected days; with a date, all except that date and the ends of the range. */
  @Method()
  async clearSelected(date?: string): Promise<void> {
    // Removes marks without changing the stored dates; a new choice or another month brings them
    // back. A call with a date does nothing in range mode or while one of the ends is missing.
    const { startDate, endDate } = this;
    if (!date) this.isUnmarked = () => true;
    else if (startDate && endDate && !this.isRange) this.isUnmarked = day => ![date, startDate, endDate].includes(day);
  }

  @Method()
  async clearDaySelected(): Promise<void> {
    // `defaultDate` stays as it is, so a later choice of the same date doesn't trigger its
    // watcher.
    this.daySelected = undefined;
  }

  /** Shows a month, from 0 to 11, with the day that Tab is to reach. */
  @Method()
  async setDateGrid(year: number, month: number, focusDay: number | null = null): Promise<void> {
    this.showMonth(year, month);
    // Has to follow `showMonth`, which picks a day of its own and would overwrite this one.
    this.focusDay = focusDay;
  }

  @Method()
  async setNextMonth(): Promise<void> {
    // The month may become 12 here, which `showMonth` turns into January of the next year. The
    // limits aren't checked; at the last month the button is disabled instead.
    this.showMonth(this.year, this.month + 1);
  }

  @Method()
  async setPrevMonth(): Promise<void> {
    this.showMonth(this.year, this.month - 1);
  }

  @Method()
  async resetCalendar(): Promise<void> {
    // The month on show stays.
    this.defaultDate = this.startDate = this.endDate = this.daySelected = undefined;
  }

  private get days() {
    // Reads the days that are drawn, in the order of their dates, so day 1 is at index 0. After a
    // change of month these are still the old ones until the next render.
    return Array.from(this.host.querySelectorAll('zuv-calendar-day'));
  }

  private get dayNumbers() {
    // `daysInMonth` counts months from 1, `month` from 0: April is 3 here and 4 there, which gives
    // the numbers 1 to 30.
    return Array.from({ length: daysInMonth(this.month + 1, this.year) }, (_, index) => index + 1);
  }

  /** An empty `max-date` sets no limit. */
  private get latest() {
    // Without the fallback each date would sort after the empty string and be disabled.
    return this.maxDate || getDefaultMaxDate();
  }

  /** The day nearest to today within the bounds: the calendar must not open on a month without a day to choose. */
  private get nearestToToday() {
    // Correct only while `year` and `month` still hold their initial values, so this getter
    // belongs before the first `showMonth`.
    const today = this.dateOf(new Date().getDate());
    const earliest = this.endPicker && this.startDate && this.startDate > this.minDate ? this.startDate : this.minDate;
    // With today at 2024-05-20 and the earliest day at 2024-06-03, the calendar opens on June.
    return today < earliest ? earliest : today > this.latest ? this.latest : today;
  }

  private get hasPrevMonth() {
    // Day 0 is the last day of the month before: for March 2024 that is 2024-02-29, and a
    // `minDate` of that very day still leaves the month open. `startDate` isn't considered, not
    // even for an end picker.
    return this.dateOf(0) >= this.minDate;
  }

  private get hasNextMonth() {
    return toIsoDate(this.year, this.month + 1, 1) <= this.latest;
  }

  private dateOf(day: number) {
    return toIsoDate(this.year, this.month, day);
  }

  private isDisabled(date: string) {
    // The start itself stays enabled, so a range may begin and end on the same day.
    const isBeforeStart = this.endPicker && !!this.startDate && date < this.startDate;
    return date < this.minDate || date > this.latest || isBeforeStart;
  }

  private isUnavailable(date: string) {
    // The page's test gets a `Date`, and is asked only about days within the limits. Unlike a
    // disabled day, an unavailable one can still take the focus.
    return !this.isDisabled(date) && !!this.disableDates?.(parseIsoDate(date));
  }

  /**
   * Accepts a month just outside 0 to 11: 12 in 2024 becomes 0 in 2025, and -1 becomes 11 in 2023.
   * Year and month must be set before `getFocusableDay`, which builds its dates from them.
   */
  private showMonth(year: number, month: number) {
    this.year = year + Math.floor(month / 12);
    this.month = (month + 12) % 12;
    this.focusDay = this.getFocusableDay();
    this.isUnmarked = undefined;
  }

  private showMonthOf(date: string) {
    const day = parseIsoDate(date);
    this.showMonth(day.getFullYear(), day.getMonth());
  }

  /**
   * Tries the number of the chosen day, then today's number, then the days in order, and takes the
   * first that can be chosen. Only the number counts: with 2024-05-17 chosen, June prefers the
   * 17th. A missing choice becomes NaN, which matches no day. If all enabled days are unavailable
   * the first of them is taken, and null if the whole month is disabled.
   */
  private getFocusableDay(): number | null {
    const reachable = this.dayNumbers.filter(day => !this.isDisabled(this.dateOf(day)));
    const chosen = this.isRange ? this.startDate : this.daySelected;
    const favourites = [Number(chosen?.slice(-2)), new Date().getDate(), ...reachable];
    const choosable = favourites.find(day => reachable.includes(day) && !this.isUnavailable(this.dateOf(day)));
    return choosable ?? reachable[0] ?? null;
  }

  private async focusOn(day: HTMLZuvCalendarDayElement | undefined) {
    if (!day || day.disabled) return;
    this.focusDay = day.day;
    // Set on the elements directly, because the render that follows from `focusDay` comes later
    // than the call of `setFocus`. Exactly one day stays reachable by Tab.
    for (const other of this.days) other.focusable = other === day;
    await day.setFocus();
  }

  @Listen('zuvDayLoaded')
  protected handleDayLoad({ target }: Event) {
    const day = target as HTMLZuvCalendarDayElement;
    if (day.date !== this.dateToFocus) return;
    // Cleared first, so that a later render of the same day doesn't pull the focus back.
    this.dateToFocus = undefined;
    void this.focusOn(day);
  }

  @Listen('zuvDateSelected')
  protected handleDaySelection({ detail: { date } }: CustomEvent<{ date: string }>) {
    // Setting `defaultDate` runs its watcher, which works out `daySelected` again. The direct
    // assignment is needed when the same date is chosen after `clearDaySelected`: `defaultDate`
    // doesn't change then, and the watcher stays silent.
    if (this.isRange) [this.startDate, this.endDate] = extendRange(this, date);
    else this.defaultDate = this.daySelected = date;
    this.focusDay = parseIsoDate(date).getDate();
    this.isUnmarked = undefined;
  }

  @Listen('zuvItemCanceled')
  protected handleItemCanceled() {
    this.closeGrid();
  }

  private closeGrid() {
    // Goes before the reset, because `shownGrid` tells which button gets the focus back.
    if (this.shownGrid) void this.buttons[this.shownGrid]?.setFocus();
    this.shownGrid = undefined;
  }

  private choose(year: number, month: number) {
    this.showMonth(year, month);
    this.closeGrid();
  }

  /**
   * An arrow function, so that `this` holds when it is passed on as a listener. Other keys return
   * before `preventDefault` and keep their usual effect.
   */
  private handleKeyEvent = (event: KeyboardEvent) => {
    const from = (event.target as Element).closest('zuv-calendar-day')?.day;
    const step = ARROWS[event.key];
    if (!from || !step) return;
    event.preventDefault();
    const { days } = this;
    // Stops at the edge of the month first: from the 28th of 31 days, down leads to 31 rather than
    // 35. Only from the edge itself does the next press leave the month, and then by a single day,
    // whether the step was a day or a week.
    const to = Math.min(Math.max(from + step, 1), days.length);
    if (to !== from) return void this.focusOn(days[to - 1]);
    if (!(step > 0 ? this.hasNextMonth : this.hasPrevMonth)) return;
    const neighbour = this.dateOf(from + Math.sign(step));
    // Needed besides the check of the month: in an end picker the day before the start is disabled
    // although the earlier month can be opened.
    if (!this.isDisabled(neighbour)) void this.focusDate(neighbour);
  };

  private getMonthYear(offset = 0) {
    // The first exists in all months; a 31st would slip into the month after a shorter one.
    return formatDay(toIsoDate(this.year, this.month + offset, 1), 'MMMM YYYY');
  }

  private get monthLabel() {
    return this.monthAriaLabel ?? text('CALENDAR.MONTH_ARIA_LABEL.message', 'Month');
  }

  private get yearLabel() {
    return this.yearAriaLabel ?? text('CALENDAR.YEAR_ARIA_LABEL.message', 'Year');
  }

  /**
   * Made anew for each render, except for `buttons`, which is passed by reference so that the
   * elements arrive in this component.
   */
  private get head(): CalendarHead {
    const { calendarId, buttons, year, month, shownGrid, monthLabel, yearLabel } = this;
    const monthYear = (offset: number) => ({ monthYear: this.getMonthYear(offset) });
    return {
      ...{ calendarId, buttons, year, month, shownGrid, monthLabel, yearLabel },
      // The list of years needs a first and a last one.
      minDate: this.minDate || getDefaultMinDate(),
      maxDate: this.latest,
      arrows: {
        prev: {
          label:
            this.prevMonthAriaLabel ??
            text('CALENDAR.PREVIOUS_MONTH_ARIA_LABEL.message', 'Previous month', monthYear(-1)),
          disabled: !this.hasPrevMonth,
          onClick: () => this.setPrevMonth(),
        },
        next: {
          label: this.nextMonthAriaLabel ?? text('CALENDAR.NEXT_MONTH_ARIA_LABEL.message', 'Next month', monthYear(1)),
          disabled: !this.hasNextMonth,
          onClick: () => this.setNextMonth(),
        },
      },
      // A second click closes the grid, and a click on the other button switches over without
      // closing first.
      toggleGrid: grid => (this.shownGrid = shownGrid === grid ? undefined : grid),
      choose: (year, month) => this.choose(year, month),
    };
  }

  /**
   * Screen readers get the full name, while the short label is hidden from them. Day cells refer
   * to `id` in their `headers`, so both places must build it alike.
   */
  private renderColumnHeader(id: string, name: string, label: string) {
    return (
      <th key={id} scope="col" id={id} class="header-cell">
        <span class="calendar-sr-only">{name}</span>
        <span id={`${id}-label`} class="header-cell-text" aria-hidden="true">
          {label}
        </span>
        <zuv-tooltip hoverOnly selector={`#${id}-label`} text={name}></zuv-tooltip>
      </th>
    );
  }

  private renderDayRow(moment: Moment) {
    // With `true`, moment starts the list at the locale's first weekday, as `renderWeeks` does
    // with its columns. The full names below need the same order, since both are matched by index.
    const minimal = moment.weekdaysMin(true);
    return (
      <tr class="weekdays">
        {this.displayWeeks &&
          this.renderColumnHeader(
            `${this.calendarId}-weeks`,
            text('CALENDAR.WEEK_NUMBER.message', 'Week number'),
            text('CALENDAR.WEEK_NUMBER.message', 'Wk', { context: 'abbr' }),
          )}
        {moment.weekdays(true).map((full, column) => {
          const { name, label } = nameWeekday(full, minimal[column]);
          return this.renderColumnHeader(`${this.calendarId}-weekday-${column}`, name, label);
        })}
      </tr>
    );
  }

  private renderWeeks(moment: Moment) {
    // Counts the empty cells before the first. Adding a week avoids a negative result: a month
    // that begins on Sunday (0) in a locale that starts on Monday (1) gives (0 - 1 + 7) % 7 = 6.
    const offset = (parseIsoDate(this.dateOf(1)).getDay() - moment.localeData().firstDayOfWeek() + WEEK) % WEEK;
    const cells = [...Array<undefined>(offset), ...this.dayNumbers];
    return chunkArray(cells, WEEK).map((days, row) => {
      // The first moved on by whole weeks stays in its column and so falls into this row's week,
      // even past the end of the month. In September 2024, with weeks from Monday, the sixth row
      // asks for day 36, which is 6 October, in the week of 30 September.
      const number = moment(parseIsoDate(this.dateOf(1 + WEEK * row))).week();
      const weekId = this.displayWeeks ? `${this.calendarId}-week-${number}` : '';
      return (
        <tr class="week">
          {weekId && (
            <th scope="row" id={weekId} class="header-cell">
              <span class="calendar-sr-only">
                {text('CALENDAR.WEEK_NUMBER_LABEL.message', `Week ${number}`, { number })}
              </span>
              <span class="header-cell-text" aria-hidden="true">
                {number}
              </span>
            </th>
          )}
          {Array.from({ length: WEEK }, (_, column) => (
            <td class="day" headers={`${this.calendarId}-weekday-${column} ${weekId}`.trim()}>
              {this.renderDay(days[column])}
            </td>
          ))}
        </tr>
      );
    });
  }

  private renderDay(day: number | undefined) {
    // Cells before the first and after the last day have no number and stay empty.
    if (!day) return null;
    const { isRange, startDate, endDate } = this;
    const date = this.dateOf(day);
    const isMarked = !this.isUnmarked?.(date);
    const isStart = isRange && date === startDate;
    const isEnd = isRange && date === endDate;
    const isSelected = !isRange && date === this.daySelected;
    // The first match wins, so a range of a single day is read out as the start date.
    const suffix =
      (isSelected && text('CALENDAR.SELECTED_ARIA_LABEL.message', ', selected')) ||
      (isStart && text('CALENDAR.START_DATE_ARIA_LABEL.message', ', start date')) ||
      (isEnd && text('CALENDAR.END_DATE_ARIA_LABEL.message', ', end date')) ||
      '';
    // The date as key gives another month new elements instead of reused ones, and their loading
    // is what `focusDate` waits for.
    return (
      <zuv-calendar-day
        key={date}
        id={`${this.calendarId}-day${day}`}
        day={day}
        date={date}
        calendarDayAriaLabel={formatDay(date, 'LL') + suffix}
        focusable={day === this.focusDay}
        selected={isMarked && (isSelected || isStart || isEnd)}
        inRange={isMarked && isRange && !!startDate && !!endDate && date >= startDate && date <= endDate}
        startDate={isStart}
        endDate={isEnd}
        disabled={this.isDisabled(date)}
        unavailable={this.isUnavailable(date)}></zuv-calendar-day>
    );
  }

  render() {
    const moment = tembraConfig.get('moment');
    // Names, week numbers and the first weekday all come from moment, so nothing is drawn without
    // it.
    if (!moment) return <Host></Host>;
    const hasLocale = !!tembraConfig.get('momentLocale');
    const shortMonths = shortenMonths(hasLocale ? moment.monthsShort() : ENGLISH_MONTHS);
    const fullMonths = hasLocale ? moment.months() : ENGLISH_MONTHS;
    const labelId = `table-label-${this.calendarId}`;
    // The table is only made invisible while a grid is open, so its days remain in the page for
    // `focusDate` to find.
    const isCovered = !!this.shownGrid;
    // Read once, because the getter builds a new object at each access.
    const { head } = this;
    return (
      <Host class={{ 'zuv-calendar-fullscreen': this.isFullScreen, 'zuv-calendar-with-weeks': this.displayWeeks }}>
        {renderHead(head, shortMonths[this.month])}
        <div class={{ 'lower-container': true, covered: isCovered }}>
          <div class="scroll-content">
            {renderMonths(head, shortMonths, fullMonths)}
            {renderYears(head)}
            <p class="calendar-sr-only" id={labelId} aria-live="polite">
              {this.getMonthYear()}
            </p>
            <table
              class={{ calendar: true, invisible: isCovered }}
              aria-labelledby={labelId}
              onKeyDown={this.handleKeyEvent}>
              <thead>{this.renderDayRow(moment)}</thead>
              <tbody class="calendar-body">{this.renderWeeks(moment)}</tbody>
            </table>
          </div>
        </div>
      </Host>
    );
  }
}
