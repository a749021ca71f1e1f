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
import { DateRangeValidationCode, DateRequiredCode } from '../../../dates/date-codes';
import type { DateInputted, DateTest } from '../../../dates/days';
import type { DatePickerResult } from '../../../dates/present-date-picker';
import { KeyCode, findFieldLabel, makeUniqueId, trackComponentUsage } from '../../../utils';
import { ControlAria, type FieldState, reportChanges, showText } from '../field-state';
import { CalendarButton } from './calendar-button';

const ERASING_KEYS = ['Backspace', 'Delete', 'Unidentified'];

/**
 * A single-line text field. Put it into a `zuv-input-container`, which draws its frame, with a `zuv-label`. Of type
 * "date" it holds "YYYY-MM-DD", and a `zuv-button` with the icon "calendar" in the same frame opens a date picker.
 */
@Component({ tag: 'zuv-input', styleUrl: 'zuv-input.scss', scoped: true })
export class ZuvInput {
  private readonly inputId = makeUniqueId('input');
  private readonly aria = new ControlAria();
  private attrs: Record<string, string | null> = {
    'aria-label': null,
    'aria-labelledby': null,
    'aria-describedby': null,
  };
  private nativeInput?: HTMLInputElement;
  private dateText?: HTMLZuvDateInputTextElement;
  private calendarButton?: CalendarButton;
  private hasLoaded = false;
  private isReflecting = false;
  /** The user has left the field with a value in it; with `clearOnEdit` the next edit starts afresh. */
  private didBlurAfterEdit = false;
  private changes = reportChanges<{ value: string }>({ emit: detail => this.zuvChange.emit(detail) }, 0);

  @Element() private host!: HTMLElement;

  /** Same as for a native input. "number" shows no arrows unless `showNumberIncrement` is set. */
  @Prop() type = 'text';
  /** What the field shows. */
  @Prop({ mutable: true }) value?: string | null = '';
  @Prop() name = this.inputId;
  @Prop() placeholder?: string | null;
  @Prop({ reflect: true }) disabled = false;
  @Prop() readonly = false;
  /** Marks the label of the field with an asterisk. */
  @Prop() required = false;
  /** Draws the field as wrong; say why in a `zuv-assistive-message`. */
  @Prop({ reflect: true }) error = false;
  /** Code of the error that the field itself has found in the entry. */
  @Prop({ reflect: true, mutable: true }) errorDetail: string | null = null;
  @Prop() autocapitalize = 'off';
  @Prop() autocomplete = 'off';
  /** "on" or "off". Not typed as text: on every other element it is a yes or no. */
  @Prop() autocorrect: any = 'off';
  @Prop() spellcheck = false;
  /** Keeps a password manager's button out of the field. */
  @Prop() ignoreLastpass = false;
  /** The on-screen keyboard: "numeric", "decimal", "email", ... */
  @Prop() inputmode?: string;
  @Prop() min?: string;
  @Prop() max?: string;
  @Prop() step?: string;
  @Prop() pattern?: string;
  @Prop() minlength?: number;
  @Prop() maxlength?: number;
  @Prop() size?: number;
  /** Offers a button that empties the field. */
  @Prop() clearInput = false;
  /** The first key typed after the user has come back replaces the whole text. */
  @Prop() clearOnEdit = false;
  /** Milliseconds without typing after which `zuvChange` is sent. Enter and leaving the field send it at once. */
  @Prop() debounce = 0;
  @Prop() showNumberIncrement = false;
  @Prop() smallFont = false;
  @Prop() clearButtonAriaLabel = 'Clear the Input.';
  /** The earliest date of a date field. A date of birth needs an earlier one than the default. */
  @Prop() minDate = '1990-01-01';
  /** The latest date of a date field. */
  @Prop() maxDate = '2030-12-31';
  /** True for dates that may not be chosen. */
  @Prop() disableDates?: DateTest;
  /** The date picker's date while the field is empty. */
  @Prop() defaultDate?: string;
  /** Start of the range that the date belongs to. */
  @Prop({ reflect: true }) startDate?: string;
  /** End of the range that the date belongs to. */
  @Prop({ reflect: true }) endDate?: string;
  /** The field holds the end of a range. */
  @Prop() isEndPicker?: boolean;
  /** The date picker shows the numbers of the weeks. */
  @Prop() displayWeeks = false;
  /** The date picker shows an input of its own. */
  @Prop() showInput = false;
  /** Passed to the date picker. */
  @Prop() label?: string;
  /** Called when the date picker closes; without a result when it was closed without Done or Clear. */
  @Prop() doneHandler?: (result?: DatePickerResult) => void;
  @Prop() monthAriaLabel = 'Month';
  @Prop() yearAriaLabel = 'Year';
  @Prop() prevMonthAriaLabel = 'Previous month';
  @Prop() nextMonthAriaLabel = 'Next month';

  @State() private hasFocus = false;
  @State() private empty = true;

  /** The user has typed; carries the native event. */
  @Event() zuvInput!: EventEmitter<InputEvent>;
  /** `value` has changed, by the user or the page. */
  @Event() zuvChange!: EventEmitter<{ value: string }>;
  @Event() zuvFocus!: EventEmitter<void>;
  @Event() zuvBlur!: EventEmitter<void>;
  /** @internal */
  @Event() zuvStyle!: EventEmitter<FieldState>;
  /** @internal */
  @Event() zuvInputRequired!: EventEmitter<{ required: boolean }>;
  @Event() zuvInputDidLoad!: EventEmitter<void>;
  @Event() zuvInputDidUnload!: EventEmitter<void>;
  /** `errorDetail` has changed. */
  @Event() zuvErrorChange!: EventEmitter<string | null>;
  /** The clear button was used. */
  @Event() zuvCleared!: EventEmitter<void>;
  /** A date field has a new value, or its picker has closed on a date. */
  @Event() zuvDateInputted!: EventEmitter<DateInputted>;
  @Event() zuvDatePickerWillOpen!: EventEmitter<void>;
  @Event() zuvDatePickerDidOpen!: EventEmitter<void>;
  @Event() zuvDatePickerWillClose!: EventEmitter<void>;
  @Event() zuvDatePickerDidClose!: EventEmitter<void>;

  connectedCallback() {
    this.aria.follow(this.host, () => forceUpdate(this));
    this.calendarButton?.attach();
  }

  disconnectedCallback() {
    this.aria.unfollow();
    this.calendarButton?.detach();
    this.changes.flush();
    if (this.hasLoaded) this.zuvInputDidUnload.emit();
  }

  componentWillLoad() {
    this.empty = !this.text;
    this.sendState();
  }

  componentWillRender() {
    this.attrs = this.aria.read(this.host, this.inputId);
    this.reflectValue();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.reportRequired();
    this.updateEmpty();
    this.didBlurAfterEdit = this.text !== '';
    this.applyDebounce();
    this.hasLoaded = true;
    this.prepareCalendar();
    // The initial value is not a valid date.
    if (this.isDate && this.errorDetail) {
      this.sendState();
      this.reportError(this.errorDetail);
    }
    this.zuvInputDidLoad.emit();
  }

  private get isDate() {
    return this.type === 'date';
  }

  private get text() {
    return this.value == null ? '' : String(this.value);
  }

  /** The attribute shows the value, but never a password. Writing it must not count as a new value. */
  private reflectValue() {
    const { value } = this;
    const shown = value == null || this.type === 'password' ? null : this.text;
    if (this.host.getAttribute('value') === shown) return;
    this.isReflecting = true;
    if (shown === null) this.host.removeAttribute('value');
    else this.host.setAttribute('value', shown);
    this.value = value;
    this.isReflecting = false;
  }

  @Watch('value')
  protected followValue() {
    if (this.isReflecting) return;
    if (this.dateText) this.dateText.value = this.text;
    if (!this.hasLoaded) return;
    if (this.nativeInput) showText(this.nativeInput, this.text);
    this.changes.emit({ value: this.text });
    if (this.isDate) this.reportDate();
    this.sendState();
    this.updateEmpty();
  }

  /** A number field shows "12e" and has no value for it: it is not empty. */
  private updateEmpty() {
    if (this.dateText) void this.dateText.isEmpty().then(empty => (this.empty = empty));
    else this.empty = !this.nativeInput?.value && !this.nativeInput?.validity.badInput;
  }

  @Watch('type')
  protected prepareCalendar() {
    if (!this.isDate || !this.hasLoaded) return;
    this.calendarButton ??= new CalendarButton(this.host as HTMLZuvInputElement, {
      willOpen: () => this.zuvDatePickerWillOpen.emit(),
      didOpen: () => this.zuvDatePickerDidOpen.emit(),
      clear: () => void this.clearForUser(),
      confirm: () => this.reportDate(),
      willClose: () => this.zuvDatePickerWillClose.emit(),
      didClose: () => this.zuvDatePickerDidClose.emit(),
    });
    this.calendarButton.attach();
  }

  private reportDate() {
    this.zuvDateInputted.emit({ date: this.text || null, end: !!this.isEndPicker });
  }

  @Listen('zuvDateInputValueChanged')
  protected onDateChange({ detail: date }: CustomEvent<string>) {
    // An end before the start is reported by the range picker around the field.
    const hasOwnCode = !!this.errorDetail && this.errorDetail !== DateRangeValidationCode.EndDateBeforeStartDate;
    const isCorrected = hasOwnCode && !this.dateText?.invalid;
    if (isCorrected) this.errorDetail = null;
    if (date !== this.text) this.value = date;
    else if (isCorrected) this.reportDate();
  }

  @Listen('zuvDateInputInvalid')
  protected onDateInvalid({ detail: code }: CustomEvent<string>) {
    this.errorDetail = code;
  }

  @Listen('zuvDateInputCleared')
  protected onDateCleared() {
    this.errorDetail = null;
    this.empty = true;
  }

  private async checkRequiredDate() {
    const isEmpty = await this.dateText?.isEmpty();
    if (isEmpty && this.required && !this.text) this.errorDetail = DateRequiredCode.MissingValue;
  }

  private leaveDate = async () => {
    await this.checkRequiredDate();
    if (!this.dateText?.matches(':focus-within')) this.handleBlur();
  };

  @Watch('required')
  protected reportRequired() {
    this.zuvInputRequired.emit({ required: this.required });
    if (!this.required && this.errorDetail === DateRequiredCode.MissingValue) this.errorDetail = null;
  }

  @Watch('debounce')
  protected applyDebounce() {
    this.changes.flush();
    this.changes = reportChanges(this.zuvChange, this.debounce);
  }

  @Watch('errorDetail')
  protected reportError(errorDetail: string | null) {
    if (this.hasLoaded) this.zuvErrorChange.emit(errorDetail);
  }

  /** Also makes the frame check for a message that was added or removed together with the error. */
  @Watch('disabled')
  @Watch('readonly')
  @Watch('error')
  @Watch('errorDetail')
  @Watch('clearInput')
  @Watch('placeholder')
  protected followState() {
    if (this.hasLoaded) this.sendState();
  }

  private sendState() {
    const { disabled } = this;
    this.zuvStyle.emit({
      interactive: true,
      input: true,
      'has-placeholder': this.placeholder !== null,
      'has-value': !this.empty,
      'interactive-disabled': disabled,
      'zuv-invalid': (this.error || !!this.errorDetail) && !disabled,
      'is-disabled': disabled,
      'is-read-only': this.readonly,
      'has-input-clear': this.clearInput,
      'zuv-date-input': this.type === 'date',
    });
  }

  @Method()
  async setFocus(): Promise<void> {
    if (this.disabled) return;
    this.nativeInput?.focus();
    await this.dateText?.setFocus();
  }

  /** Moves the focus into a date field. */
  @Method()
  async setDateFocus(): Promise<void> {
    await this.setFocus();
  }

  @Method()
  async removeFocus(): Promise<void> {
    (this.dateText ?? this.nativeInput)?.blur();
  }

  /** In a date field, the part that has the focus, or else the first. */
  private get field(): HTMLInputElement {
    const parts = this.dateText?.shadowRoot;
    return (parts ? (parts.activeElement ?? parts.querySelector('input')) : this.nativeInput) as HTMLInputElement;
  }

  @Method()
  async getInputElement(): Promise<HTMLInputElement> {
    return this.field;
  }

  @Method()
  async getSelectionStart(): Promise<number | null> {
    return this.field.selectionStart;
  }

  @Method()
  async getSelectionEnd(): Promise<number | null> {
    return this.field.selectionEnd;
  }

  @Method()
  async setSelectionRange(start: number, end: number): Promise<void> {
    this.field.setSelectionRange(start, end);
  }

  /** Empties the field, including text that isn't a valid value. */
  @Method()
  async clear(): Promise<void> {
    this.eraseText();
    await this.dateText?.clear();
  }

  private async clearForUser() {
    const clearing = this.clear();
    this.zuvCleared.emit();
    await clearing;
    await this.checkRequiredDate();
  }

  private eraseText() {
    if (this.nativeInput) this.nativeInput.value = '';
    this.value = '';
    this.errorDetail = null;
    this.updateEmpty();
    this.changes.flush();
  }

  /** Listens on the native input's parent, so that an input mask on the input has formatted the text by then. */
  private takeText = (event: InputEvent) => {
    if (this.isDate) return this.updateEmpty();
    this.value = this.nativeInput!.value;
    this.updateEmpty();
    this.zuvInput.emit(event);
  };

  private handleFocus = () => {
    this.hasFocus = true;
    this.sendState();
    this.zuvFocus.emit();
  };

  private handleBlur = () => {
    this.hasFocus = false;
    if (this.text) this.didBlurAfterEdit = true;
    this.sendState();
    this.changes.flush();
    this.zuvBlur.emit();
  };

  private handleKeyDown = (event: KeyboardEvent) => {
    // Enter submits the form around the field.
    if (event.keyCode === KeyCode.ENTER) this.changes.flush();
    if (event.keyCode !== KeyCode.TAB) this.checkClearOnEdit(event);
  };

  private checkClearOnEdit({ key, ctrlKey, metaKey }: KeyboardEvent) {
    const isEdit = !ctrlKey && !metaKey && (key.length === 1 || ERASING_KEYS.includes(key));
    if (!isEdit || this.readonly) return;
    if (this.clearOnEdit && this.didBlurAfterEdit) this.value = '';
    this.didBlurAfterEdit = false;
  }

  /** Pressing the clear button leaves the focus, and with it the button, where it is. */
  private keepFocus = (event: MouseEvent) => event.preventDefault();

  private clearByButton = (event: MouseEvent) => {
    void this.clearForUser();
    event.stopPropagation();
    event.preventDefault();
    void this.setFocus();
  };

  private renderDate() {
    const hasError = this.error || !!this.errorDetail;
    return (
      <zuv-date-input-text
        class={{ 'zuv-native-input': true, 'zuv-has-focus': this.hasFocus }}
        aria-labelledby={this.attrs['aria-labelledby']}
        aria-describedby={this.attrs['aria-describedby']}
        aria-invalid={hasError ? 'true' : undefined}
        inputAriaLabel={this.attrs['aria-label'] ?? undefined}
        value={this.text}
        required={this.required}
        disabled={this.disabled}
        readonly={this.readonly}
        error={hasError}
        minDate={this.minDate}
        maxDate={this.maxDate}
        disableDates={this.disableDates}
        onFocus={this.handleFocus}
        onBlur={this.leaveDate}
        ref={dateText => (this.dateText = dateText)}></zuv-date-input-text>
    );
  }

  private renderText() {
    const { type, disabled, readonly } = this;
    return (
      <input
        class={{ 'zuv-native-input': true, 'zuv-monospace': type === 'password' }}
        // Until the page says otherwise. Without this, Chrome calls a required time invalid as long as it is empty.
        aria-invalid="false"
        {...this.attrs}
        // Set as an attribute: web views that support the property take it for a boolean, and "off" would mean true.
        {...{ 'attr:autocorrect': this.autocorrect }}
        data-lpignore={String(this.ignoreLastpass)}
        disabled={disabled}
        autoCapitalize={this.autocapitalize}
        autoComplete={this.autocomplete}
        inputMode={this.inputmode}
        min={this.min}
        max={this.max}
        minLength={this.minlength}
        maxLength={this.maxlength}
        name={this.name}
        pattern={this.pattern}
        placeholder={this.placeholder ?? ''}
        readOnly={readonly}
        required={this.required}
        spellcheck={this.spellcheck}
        step={this.step}
        size={this.size}
        type={type}
        value={this.text}
        onBlur={this.handleBlur}
        onFocus={this.handleFocus}
        onKeyDown={this.handleKeyDown}
        ref={input => (this.nativeInput = input)}
      />
    );
  }

  render() {
    const { type, disabled, readonly } = this;
    const hasClearButton = this.clearInput && !this.empty && !readonly && !disabled;
    return (
      <Host
        aria-disabled={disabled ? 'true' : null}
        data-date-value={type === 'date' ? this.text : null}
        class={{
          'zuv-has-value': !this.empty,
          'zuv-has-focus': this.hasFocus,
          'zuv-input-is-readonly': readonly,
          'zuv-input-is-disabled': disabled,
          'zuv-small-font': this.smallFont,
          'zuv-date-input': type === 'date',
          'zuv-show-increment': this.showNumberIncrement,
          'zuv-time-input': type === 'time',
        }}>
        <div class="input-inner-container" onInput={this.takeText}>
          {this.isDate ? this.renderDate() : this.renderText()}
          {hasClearButton && (
            <div class="zuv-clear-icon-container" onMouseDown={this.keepFocus}>
              <zuv-button
                class="zuv-input-clear-icon"
                aria-label={this.clearButtonAriaLabel}
                tabindex="-1"
                emphasis="low"
                iconOnly
                smallHover={!findFieldLabel(this.host)}
                type="button"
                onClick={this.clearByButton}>
                <zuv-icon slot="icon-only" name="clear-empty"></zuv-icon>
              </zuv-button>
            </div>
          )}
        </div>
      </Host>
    );
  }
}
