/*
 * Keeps a start and an end date as strings and shows them in two date inputs inside one frame.
 * Typed dates, dates from the calendar, initial values and calls from the page all go through
 * `setDates`, which stores the date, writes both dates to the inputs and sends a debounced
 * `zuvRangeChange`. Errors come back from the inputs as codes, which are kept in `errors` and
 * rendered as messages. Dates may be set before the inputs exist; `componentDidLoad` then hands
 * them over.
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
import { debounceEmitter, trackComponentUsage, makeUniqueId } from '../../utils';
import { DateRangeValidationCode } from '../date-codes';
import { followDateLanguage, formatDay, text } from '../date-language';
import {
  type DateInputted,
  type DateRangeValue,
  type DateTest,
  getDefaultMaxDate,
  getDefaultMinDate,
  listDays,
} from '../days';

/**
 * Holds the stored dates as they are. Unlike `getDates`, it includes an end that lies before the
 * start.
 */
export interface DateRangeChange {
  start: string | null;
  end: string | null;
  /** The days from the start up to the end that `disableDates` refuses. */
  invalidDatesInRange: Date[];
}

/**
 * One `DateInputted` carries one date, so a whole range takes two calls of `setDates`; the wait
 * lets them end in one event.
 */
const CHANGE_WAIT = 50;
/**
 * The one error code that this component sets itself, because a single input cannot tell that the
 * range is reversed.
 */
const REVERSED = DateRangeValidationCode.EndDateBeforeStartDate;

/**
 * A field for a start and an end date, each "YYYY-MM-DD", typed or picked in a calendar. It shows its own error
 * messages; more go into the slots "message" and "assistive".
 */
@Component({ tag: 'zuv-date-range-picker', styleUrl: 'zuv-date-range-picker.scss', scoped: true })
export class ZuvDateRangePicker {
  private readonly pickerId = makeUniqueId('date-range-picker');
  /**
   * The arrow function looks up `zuvRangeChange` when it sends, so this field does not depend on
   * the event being ready when the instance is created.
   */
  private readonly changes = debounceEmitter<DateRangeChange>(
    { emit: detail => this.zuvRangeChange.emit(detail) } as EventEmitter<DateRangeChange>,
    CHANGE_WAIT,
  );
  /**
   * Both inputs are undefined until the first render, so code that can run earlier has to check
   * for them.
   */
  private startInput?: HTMLZuvInputElement;
  private endInput?: HTMLZuvInputElement;
  /**
   * Once true, later changes of the matching initial property are ignored.
   */
  private initialStartDateSet = false;
  private initialEndDateSet = false;
  private stopFollowing?: () => void;

  @Element() private host!: HTMLElement;

  /** Automation id. */
  @Prop() da = '';
  /** Read once; later use `setStartDate`. */
  @Prop() initialStartDate?: string;
  /** Read until it is valid; later use `setEndDate`. */
  @Prop() initialEndDate?: string;
  /** By default 20 years back. */
  @Prop() minDate = getDefaultMinDate();
  /** By default 20 years ahead. */
  @Prop() maxDate = getDefaultMaxDate();
  @Prop({ reflect: true }) disabled = false;
  @Prop({ reflect: true }) readOnly = false;
  @Prop({ reflect: true }) required = false;
  @Prop() hideCalendarButton = false;
  @Prop() calendarButtonAriaLabel?: string;
  @Prop() startInputHasError = false;
  @Prop() endInputHasError = false;
  /** Shows no labels. */
  @Prop() unlabeled = false;
  /** "fluid" or "fit-content". */
  @Prop() width = 'fluid';
  /** Without labels: "large", "medium" or "small". */
  @Prop() height = 'medium';
  /** The calendar shows inputs of its own. */
  @Prop() showInput = false;
  /** The calendar shows the numbers of the weeks. */
  @Prop() displayWeeks = false;
  /** True for dates that may not be chosen. */
  @Prop() disableDates?: DateTest;
  @Prop() startDateLabel?: string;
  @Prop() endDateLabel?: string;

  /**
   * Null stands for no date; `setDates` turns an empty string into null. The end may lie before
   * the start, so use `getDates` where a valid end is needed.
   */
  @State() private selectedStartDate: string | null = null;
  @State() private selectedEndDate: string | null = null;
  /**
   * A copy of the inputs' codes for rendering, where an empty string or null means no error.
   * `getErrorDetail` asks the inputs instead.
   */
  @State() private errors: Record<'startdate' | 'enddate', string | null> = { startdate: '', enddate: '' };

  /** Also sent for an end before the start: check `getErrorDetail`. */
  @Event() zuvRangeChange!: EventEmitter<DateRangeChange>;

  connectedCallback() {
    // Labels and messages are translated during the render, and a new language changes no state,
    // so the render has to be forced.
    this.stopFollowing = followDateLanguage(() => forceUpdate(this));
  }

  disconnectedCallback() {
    this.stopFollowing?.();
  }

  componentWillLoad() {
    // Watchers do not run for the first values, so they are called by hand. The start goes first,
    // as the end is checked against it.
    this.handleInitialStartDate(this.initialStartDate);
    this.handleInitialEndDate(this.initialEndDate);
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    // A form sets its dates before the inputs exist, so update them now.
    this.updateInputs();
    // Takes over codes that the inputs already have. The new object also causes another render,
    // after which `componentDidUpdate` lets the frame look for messages. Both inputs are rendered
    // unconditionally, so they exist here.
    this.errors = { startdate: this.startInput!.errorDetail, enddate: this.endInput!.errorDetail };
  }

  /** Lets the frame check for messages, as it makes room for them only when there are some. */
  componentDidUpdate() {
    void this.host.querySelector('zuv-input-container')?.forceRender();
  }

  @Watch('initialStartDate')
  protected handleInitialStartDate(date?: string) {
    // An empty value does not count as read, so a page may still supply the first date after
    // loading.
    if (!date || this.initialStartDateSet) return;
    this.initialStartDateSet = true;
    this.setDates({ date });
  }

  @Watch('initialEndDate')
  protected handleInitialEndDate(date?: string) {
    if (!date || this.initialEndDateSet) return;
    // The date has to be stored before `isReversed` can judge it. With a start of 2026-03-05, an
    // end of 2026-03-01 is stored but leaves the flag false, so a later 2026-03-20 is still taken,
    // and that one sets the flag.
    this.setDates({ date, end: true });
    this.initialEndDateSet = !this.isReversed;
  }

  @Method()
  async clearDates(): Promise<void> {
    // The end is emptied directly and the start through `setDates`, so both are null by the time
    // the inputs are updated and the event is prepared. The inputs are then cleared as well, since
    // text that is not a date is not stored here.
    this.selectedEndDate = null;
    this.setDates({ date: null });
    await Promise.all([this.startInput?.clear(), this.endInput?.clear()]);
  }

  /** The dates of the range, without the end while that has an error. */
  @Method()
  async getDates(): Promise<DateRangeValue> {
    // Just the result leaves out the end; `selectedEndDate` stays. An end of 2026-03-01 is null
    // here while the start is 2026-03-05, and returns once the start moves to 2026-03-01.
    const { end } = await this.getErrorDetail();
    return { startDate: this.selectedStartDate, endDate: end ? null : this.selectedEndDate };
  }

  @Method()
  async getError(): Promise<{ startInputError: boolean; endInputError: boolean }> {
    // The flag can also come from `startInputHasError` or `endInputHasError`, so true does not
    // imply a code in `getErrorDetail`.
    return { startInputError: !!this.startInput?.error, endInputError: !!this.endInput?.error };
  }

  /** The error codes of both entries. */
  @Method()
  async getErrorDetail(): Promise<{ start: string | null; end: string | null }> {
    // Before the first render there is no input to ask, so the end falls back to comparing the
    // stored dates.
    return {
      start: this.startInput?.errorDetail ?? null,
      end: this.endInput?.errorDetail ?? (this.isReversed ? REVERSED : null),
    };
  }

  @Method()
  async openCalendar(): Promise<void> {
    // Works through the button, so nothing happens while `hideCalendarButton` or `readOnly` keeps
    // it from being rendered.
    this.host.querySelector<HTMLElement>('.zuv-start-calendar-button')?.click();
  }

  @Method()
  async setStartDate(date: string | null): Promise<void> {
    // Takes the same path as a typed date, so it sends `zuvRangeChange` too. Null empties the
    // field.
    this.setDates({ date });
  }

  @Method()
  async setEndDate(date: string | null): Promise<void> {
    this.setDates({ date, end: true });
  }

  @Method()
  async getInputs(): Promise<{ startInput?: HTMLZuvInputElement; endInput?: HTMLZuvInputElement }> {
    return { startInput: this.startInput, endInput: this.endInput };
  }

  @Listen('zuvDateInputted')
  protected handleDateInputted({ detail }: CustomEvent<DateInputted>) {
    this.setDates(detail);
  }

  @Listen('zuvErrorChange')
  protected onErrorChange({ target, detail }: CustomEvent<string | null>) {
    // A target other than the end input counts as the start. The object is replaced, not changed,
    // because Stencil renders again only for a new reference.
    this.errors = { ...this.errors, [target === this.endInput ? 'enddate' : 'startdate']: detail };
  }

  /** Report at once: the user may have left the field to press the button that sends the form. */
  @Listen('zuvBlur')
  protected reportAtOnce() {
    this.changes.flush();
  }

  private get isReversed() {
    const { selectedStartDate: start, selectedEndDate: end } = this;
    // Dates written as "YYYY-MM-DD" sort as text in the order of time: "2026-03-01" <
    // "2026-03-05". Equal dates are not reversed, nor is a range with a date missing.
    return !!start && !!end && end < start;
  }

  /**
   * Without `end` the date is the start. A reversed range is stored and sent like any other; it
   * only gets a warning and an error code. Storing comes first because the following steps read
   * both dates.
   */
  private setDates({ date, end }: DateInputted) {
    if (end) this.selectedEndDate = date || null;
    else this.selectedStartDate = date || null;
    if (this.isReversed) console.warn('[Date Range Picker] End date inputted should be after start date selected');
    this.updateInputs();
    this.emitRange();
  }

  /** Set at once, not in the next render: an input may open the calendar before that, and needs both dates. */
  private updateInputs() {
    const { startInput, endInput } = this;
    if (!startInput || !endInput) return;
    startInput.value = this.selectedStartDate ?? '';
    endInput.value = this.selectedEndDate ?? '';
    // Each input gets the whole range, not just its own date, because the calendar can be opened
    // from either.
    startInput.startDate = endInput.startDate = this.selectedStartDate ?? undefined;
    startInput.endDate = endInput.endDate = this.selectedEndDate ?? undefined;
    // Takes back no code but its own, so other errors of the end input stay. If the end is
    // 2026-03-01 and the start moves from 2026-03-05 to 2026-03-01, the range is no longer
    // reversed and the code goes.
    if (this.isReversed) endInput.errorDetail = REVERSED;
    else if (endInput.errorDetail === REVERSED) endInput.errorDetail = null;
  }

  private emitRange() {
    const { selectedStartDate: start, selectedEndDate: end, disableDates } = this;
    // Worked out now, with the dates and the test of this moment, not when the debounced event
    // leaves. The list is empty if a date or `disableDates` is missing.
    const invalidDatesInRange =
      disableDates && start && end ? listDays(start, end).filter(day => disableDates(day)) : [];
    this.changes.emit({ start, end, invalidDatesInRange });
  }

  /**
   * Gives the label and the input as siblings for the frame; the pair for the end goes into its
   * second slot. The keys keep both inputs the same elements when `unlabeled` adds or removes
   * labels, so the refs and typed text survive.
   */
  private renderInput(kind: 'start' | 'end') {
    const isEnd = kind === 'end';
    const slot = isEnd ? 'second-input' : undefined;
    const date = isEnd ? this.selectedEndDate : this.selectedStartDate;
    const label = isEnd
      ? (this.endDateLabel ?? text('DATE_RANGE_PICKER.END_INPUT_ARIA_LABEL.message', 'End date'))
      : (this.startDateLabel ?? text('DATE_RANGE_PICKER.START_INPUT_ARIA_LABEL.message', 'Start date'));
    // With `da` set to "trip" the start input gets "zuv-start-date-input-trip"; without it the
    // name ends at "input".
    return [
      !this.unlabeled && (
        <zuv-label key={`${kind}-label`} slot={slot}>
          {label}
        </zuv-label>
      ),
      <zuv-input
        key={kind}
        slot={slot}
        type="date"
        aria-label={this.unlabeled ? label : undefined}
        data-automation={[`zuv-${kind}-date-input`, this.da].filter(Boolean).join('-')}
        isEndPicker={isEnd}
        disabled={this.disabled}
        readonly={this.readOnly}
        required={this.required}
        error={isEnd ? this.endInputHasError : this.startInputHasError}
        value={date ?? ''}
        defaultDate={date ?? undefined}
        minDate={this.minDate}
        maxDate={this.maxDate}
        disableDates={this.disableDates}
        displayWeeks={this.displayWeeks}
        showInput={this.showInput}
        ref={input => (isEnd ? (this.endInput = input) : (this.startInput = input))}></zuv-input>,
    ];
  }

  private renderError(kind: 'start' | 'end', code: string | null) {
    if (!code) return null;
    // Kind "end" and a code "x" give the key "DATE_RANGE_PICKER.END_X.message". All three dates
    // are passed whatever the code, and the text uses those it names: a reversed range names the
    // start, as in "The end date must be 03/05/2026 or later."
    const message = text(`DATE_RANGE_PICKER.${`${kind}_${code}`.toUpperCase()}.message`, `${kind} date: ${code}`, {
      start_date: formatDay(this.selectedStartDate, 'L'),
      min_date: formatDay(this.minDate, 'L'),
      max_date: formatDay(this.maxDate, 'L'),
    });
    return (
      <zuv-assistive-message key={kind} type="error" id={`${this.pickerId}-${kind}-error`}>
        {message}
      </zuv-assistive-message>
    );
  }

  /**
   * The class on the calendar button is what `openCalendar` searches for. The wrappers for
   * messages are rendered even when empty, which is why the frame has to check their content after
   * an update.
   */
  render() {
    const { disabled, readOnly } = this;
    return (
      <Host
        class={{
          'zuv-date-picker': true,
          'zuv-date-picker-disabled': disabled,
          'zuv-date-picker-read-only': readOnly,
        }}>
        <zuv-input-container
          doubleInput
          height={this.height}
          readOnly={readOnly}
          size={this.width === 'fit-content' ? 'fit-content' : 'maximum'}
          data-automation={this.da || undefined}>
          {this.renderInput('start')}
          {this.renderInput('end')}
          {!this.hideCalendarButton && !readOnly && (
            <zuv-button
              key="calendar"
              slot="container-end"
              class="zuv-start-calendar-button"
              data-automation="start-calendar-button"
              disabled={disabled}
              iconOnly
              parentIcon="calendar"
              smallHover={this.unlabeled}
              aria-label={
                this.calendarButtonAriaLabel ?? text('DATE_RANGE_PICKER.OPEN_CALENDAR.message', 'Choose date range')
              }></zuv-button>
          )}
          <div key="assistive" slot="assistive" class="assistive">
            <slot name="assistive"></slot>
          </div>
          <div key="errors" slot="message">
            {this.renderError('start', this.errors.startdate)}
            {this.renderError('end', this.errors.enddate)}
          </div>
          <div key="messages" slot="message">
            <slot name="message"></slot>
          </div>
        </zuv-input-container>
      </Host>
    );
  }
}
