import { Component, Element, Host, Listen, Method, Prop, State, h } from '@stencil/core';
import { formatIsoDate, parseIsoDate, trackComponentUsage, makeUniqueId } from '../../utils';
import { formatDay, getPickerTitle, text, waitForDateLanguage } from '../date-language';
import { type DateInputted, type DateTest, extendRange, getDefaultMaxDate, getDefaultMinDate, readDate } from '../days';
import { fullScreenQuery } from '../picker-screens';

/**
 * Opened by a date field's calendar button: a calendar with Today, Clear and Done, and optional inputs above it. All
 * its dates are "YYYY-MM-DD". `presentDatePicker` puts it into an overlay.
 */
@Component({ tag: 'zuv-date-picker', styleUrl: 'zuv-date-picker.scss', scoped: true })
export class ZuvDatePicker {
  private readonly pickerId = makeUniqueId('date-picker');
  private calendarEl!: HTMLZuvCalendarElement;

  @Element() private host!: HTMLElement;

  /** The title in a modal. */
  @Prop() heading?: string;
  /** "Done" by default. */
  @Prop() doneLabel?: string;
  @Prop() minDate = getDefaultMinDate();
  @Prop() maxDate = getDefaultMaxDate();
  /** Selected when the picker opens. */
  @Prop() defaultDate?: string;
  /** Called by Done, and outside a modal by the choice of a single date. */
  @Prop() doneHandler: (selection: string | string[] | undefined) => unknown = () => {};
  @Prop() clearHandler?: () => unknown;
  /** True for dates that may not be chosen. */
  @Prop() disableDates?: DateTest;
  @Prop() startDate?: string;
  @Prop() endDate?: string;
  /** The picker belongs to the end date of two separate fields that form a range. */
  @Prop() isEndPicker = false;
  @Prop() showInput = false;
  @Prop() isRange = false;
  /** Shows the numbers of the weeks. */
  @Prop() displayWeeks = false;
  @Prop() monthAriaLabel?: string;
  @Prop() yearAriaLabel?: string;
  @Prop() prevMonthAriaLabel?: string;
  @Prop() nextMonthAriaLabel?: string;
  @Prop() startDateLabel?: string;
  @Prop() endDateLabel?: string;
  @Prop({ mutable: true }) isFullScreen = false;

  @State() private daySelected?: string;
  @State() private rangeStart?: string;
  @State() private rangeEnd?: string;
  @State() private error: string | null = null;

  async componentWillLoad() {
    await waitForDateLanguage();
    // The calendar marks this day: Done takes it.
    const date = this.defaultDay;
    const isChoosable =
      date &&
      date >= this.minDate &&
      date <= (this.maxDate || getDefaultMaxDate()) &&
      !this.disableDates?.(parseIsoDate(date));
    this.daySelected = isChoosable ? date : undefined;
    this.rangeStart = readDate(this.startDate);
    this.rangeEnd = readDate(this.endDate);
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    if (!this.isRange) this.writeInputs(this.daySelected);
  }

  /** The selected date, or in a range the ends that are set. */
  @Method()
  async getDateSelected(): Promise<string | string[] | undefined> {
    return this.isRange ? [this.rangeStart, this.rangeEnd].filter((date): date is string => !!date) : this.daySelected;
  }

  /** Moves the focus to a day, unless the user has already put it somewhere in the picker. */
  @Method()
  async focusCalendar(): Promise<void> {
    if (!this.host.matches(':focus-within')) await this.calendarEl?.focusDate();
  }

  private get modal() {
    return this.host.closest('zuv-modal');
  }

  private get inputs() {
    return Array.from(this.host.querySelectorAll('zuv-input'));
  }

  private get defaultDay() {
    const { isEndPicker, isRange } = this;
    const [start, end] = [readDate(this.startDate), readDate(this.endDate)];
    const ends = [isEndPicker && end, (!isEndPicker || isRange) && start, isRange && !this.startDate && end];
    return readDate(this.defaultDate) ?? (ends.find(Boolean) || undefined);
  }

  /** Writes the end first, so that a new start isn't checked against the old end. */
  private writeInputs(first?: string, second?: string) {
    const [start, end] = this.inputs;
    if (end) end.value = second ?? '';
    if (start) start.value = first ?? '';
  }

  @Listen('zuvDateSelected')
  protected onDateSelected({ detail: { date } }: CustomEvent<{ date: string }>) {
    if (this.isRange) {
      const range = extendRange({ startDate: this.rangeStart, endDate: this.rangeEnd }, date);
      [this.rangeStart, this.rangeEnd] = range;
      this.writeInputs(...range);
      return;
    }
    this.daySelected = date;
    this.writeInputs(date);
    if (!this.modal) this.doneHandler(date);
  }

  @Listen('zuvDateInputted')
  protected handleInput({ detail: { date, end } }: CustomEvent<DateInputted>) {
    if (!date) return;
    this.select(date, !!end);
    const day = parseIsoDate(date);
    void this.calendarEl.setDateGrid(day.getFullYear(), day.getMonth(), day.getDate());
  }

  @Listen('zuvCleared')
  @Listen('zuvDateInputCleared')
  protected handleInputCleared({ target }: Event) {
    this.select(undefined, !!(target as Element).closest('zuv-input')?.isEndPicker);
  }

  private select(date: string | undefined, isEnd: boolean) {
    if (!this.isRange) this.calendarEl.defaultDate = this.daySelected = date;
    else if (isEnd) this.calendarEl.endDate = this.rangeEnd = date;
    else this.calendarEl.startDate = this.rangeStart = date;
  }

  @Listen('zuvErrorChange')
  protected onErrorChange({ detail }: CustomEvent<string | null>) {
    this.error = detail;
  }

  /** Enter in an input does the same as Done. */
  @Listen('keydown')
  protected handleKeyDown(event: KeyboardEvent) {
    const input = (event.target as Element).closest('zuv-input');
    if (event.key !== 'Enter' || !input) return;
    // The same key press would also press the button that gets the focus back.
    event.preventDefault();
    void this.finish();
  }

  @Listen('zuvModalDidPresent', { target: 'document' })
  protected async onModalPresented({ target }: Event) {
    if (target === this.modal) await this.fitCalendar();
  }

  @Listen('resize', { target: 'window', passive: true })
  protected handleResize() {
    const { modal } = this;
    if (!modal) return;
    modal.isFullScreen = this.isFullScreen = fullScreenQuery.matches;
    // Measure after the new layout.
    requestAnimationFrame(() => setTimeout(() => void this.fitCalendar()));
  }

  private async fitCalendar() {
    await this.calendarEl?.changeHeight(this.getAvailableSpace());
  }

  /** The calendar's height plus the space that the window leaves around the modal. */
  private getAvailableSpace(): number | undefined {
    const panel = this.host.closest('.modal-wrapper');
    if (!panel) return undefined;
    const { marginTop, marginBottom } = getComputedStyle(panel);
    const footer = this.host.querySelector<HTMLElement>('.footer-buttons')!;
    const above = this.calendarEl.getBoundingClientRect().top - this.host.getBoundingClientRect().top;
    const inner = this.host.offsetHeight - Math.round(above) - footer.offsetHeight;
    const taken = this.host.offsetHeight + parseInt(marginTop, 10) + parseInt(marginBottom, 10);
    return inner + (this.isFullScreen ? 0 : window.innerHeight - taken);
  }

  /** Goes back to a wrong entry instead of closing: the selection still holds the last valid date. */
  private finish = async () => {
    // An input validates its entry on blur, and not every browser moves the focus to a pressed button.
    this.host.querySelector<HTMLElement>('.date-picker-done')?.focus();
    const wrongInput = this.inputs.find(({ errorDetail }) => errorDetail);
    if (wrongInput) await wrongInput.setFocus();
    else await this.doneHandler(await this.getDateSelected());
  };

  private clear = async () => {
    this.daySelected = this.rangeStart = this.rangeEnd = undefined;
    await Promise.all([this.calendarEl.resetCalendar(), ...this.inputs.map(input => input.clear())]);
    await this.clearHandler?.();
  };

  /** The header of a modal: the close button, the title and the chosen days. */
  private renderHeader(modal: HTMLZuvModalElement) {
    const { rangeStart, rangeEnd } = this;
    const name = (day?: string) => (day ? formatDay(day, 'll') : '…');
    const days = this.isRange ? [rangeStart, rangeEnd] : [this.daySelected];
    return (
      <header>
        <zuv-button
          class="date-picker-close"
          emphasis="low"
          iconOnly
          data-closes
          aria-label={text('DIALOG.CLOSE_BUTTON_TEXT.message', 'Close')}
          onClick={() => modal.dismiss()}>
          <zuv-icon slot="icon-only" name="close"></zuv-icon>
        </zuv-button>
        <div>
          <h2>{this.heading ?? getPickerTitle(this.isRange)}</h2>
          <p>{days.some(Boolean) && days.map(name).join(' – ')}</p>
        </div>
      </header>
    );
  }

  private getDoneSuffix(): string {
    const name = (key: string, lead: string, day: string) => {
      const date = formatDay(day, 'LL');
      return text(key, lead + date, { date });
    };
    const nameStart = (day: string) =>
      name('DATE_PICKER.DONE_STARTDATE_SELECTED_LABEL.message', ', selected start date is ', day);
    const { isRange, rangeStart, rangeEnd, daySelected } = this;
    if (isRange && rangeStart) {
      const end =
        rangeEnd && name('DATE_PICKER.DONE_ENDDATE_SELECTED_LABEL.message', ', selected end date is ', rangeEnd);
      return nameStart(rangeStart) + (end ?? '');
    }
    if (isRange || !daySelected) return text('DATE_PICKER.DONE_NO_DATE_LABEL.message', ', no date selected');
    if (this.isEndPicker && rangeStart) return nameStart(rangeStart);
    return name('DATE_PICKER.DONE_DATE_SELECTED_LABEL.message', ', date selected is ', daySelected);
  }

  private renderInputs() {
    const { minDate, maxDate, disableDates, error } = this;
    const rules = { minDate, maxDate, disableDates };
    if (this.isRange) {
      return (
        <zuv-date-range-picker
          {...rules}
          hideCalendarButton
          initialStartDate={readDate(this.startDate)}
          initialEndDate={readDate(this.endDate)}
          startDateLabel={this.startDateLabel}
          endDateLabel={this.endDateLabel}></zuv-date-range-picker>
      );
    }
    const bounds = { min_date: formatDay(minDate, 'L'), max_date: formatDay(maxDate, 'L') };
    return (
      <zuv-input-container>
        <zuv-label>{text('DATE_PICKER.DATE_LABEL.message', 'Date')}</zuv-label>
        <zuv-input type="date" {...rules}></zuv-input>
        <div slot="message">
          {error && (
            <zuv-assistive-message type="error" id={`${this.pickerId}-error`}>
              {text(`DATE_PICKER.${error.toUpperCase()}.message`, `date: ${error}`, bounds)}
            </zuv-assistive-message>
          )}
        </div>
      </zuv-input-container>
    );
  }

  private renderFooter() {
    const todayId = `zuv-date-picker-${this.pickerId}`;
    const today = text('DATE_PICKER.TODAY_LABEL.message', 'Today');
    const done = this.doneLabel ?? text('DATE_PICKER.DONE_LABEL.message', 'Done');
    return (
      <div class="footer-buttons">
        <zuv-button
          id={todayId}
          class="date-picker-today"
          aria-label={today}
          emphasis="low"
          onClick={() => this.calendarEl.focusDate(formatIsoDate(new Date()))}>
          {today}
        </zuv-button>
        <zuv-tooltip hoverOnly for={todayId} text={text('DATE_PICKER.TODAY_TOOLTIP.message', 'Jump to today')} />
        <zuv-button-group noMargin noWrap>
          <zuv-button class="date-picker-clear" emphasis="mid" noMinWidth onClick={this.clear}>
            {text('DATE_PICKER.CLEAR_LABEL.message', 'Clear')}
          </zuv-button>
          <zuv-button
            class="date-picker-done"
            noMinWidth
            aria-label={done + this.getDoneSuffix()}
            onClick={this.finish}>
            {done}
          </zuv-button>
        </zuv-button-group>
      </div>
    );
  }

  render() {
    const { isFullScreen, displayWeeks, modal } = this;
    return (
      <Host
        class={{
          'zuv-shown': true,
          'zuv-in-modal': !!modal,
          'zuv-date-picker-fullscreen': isFullScreen,
          'zuv-with-weeks': displayWeeks,
        }}>
        {modal && this.renderHeader(modal)}
        {this.showInput && <div class="input-container">{this.renderInputs()}</div>}
        <zuv-calendar
          monthAriaLabel={this.monthAriaLabel ?? text('DATE_PICKER.MONTH_ARIA_LABEL.message', 'Month')}
          yearAriaLabel={this.yearAriaLabel ?? text('DATE_PICKER.YEAR_ARIA_LABEL.message', 'Year')}
          prevMonthAriaLabel={this.prevMonthAriaLabel}
          nextMonthAriaLabel={this.nextMonthAriaLabel}
          minDate={this.minDate}
          maxDate={this.maxDate}
          disableDates={this.disableDates}
          defaultDate={this.defaultDay}
          displayWeeks={displayWeeks}
          // The calendar follows the clicks by itself: given the range as it is now, it would take each click twice.
          startDate={readDate(this.startDate)}
          endDate={readDate(this.endDate)}
          endPicker={this.isEndPicker}
          isRange={this.isRange}
          isFullScreen={isFullScreen}
          ref={calendar => (this.calendarEl = calendar!)}></zuv-calendar>
        {this.renderFooter()}
      </Host>
    );
  }
}
