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
import { createKzrLogger, isValidIsoDate, trackComponentUsage } from '../../utils';
import { DateValidationCode } from '../date-codes';
import { followDateLanguage, text, waitForDateLanguage } from '../date-language';
import { type DateTest, readDate } from '../days';
import {
  LENGTH,
  NO_SEGMENTS,
  SEGMENTS,
  type Segment,
  type Segments,
  getLayout,
  joinDate,
  pad,
  splitDate,
  stepSegment,
  validate,
} from './segments';

/** Otherwise WebKit puts the cursor where the user has tapped, and a full field takes no more digits. */
const keepSelected = (event: MouseEvent) => event.preventDefault();

const ISO_SHAPE = /^\d{4}-\d{2}-\d{2}$/;

/** Fields for the day, the month and the year, in the order of the page's date format. Pages use `zuv-input` of type "date". */
@Component({ tag: 'zuv-date-input-text', styleUrl: 'zuv-date-input-text.scss', shadow: { delegatesFocus: true } })
export class ZuvDateInputText {
  private readonly logger = createKzrLogger('date-input');
  private readonly inputs: Partial<Record<Segment, HTMLInputElement>> = {};
  private innerValues = NO_SEGMENTS;
  /** The value is being emptied because the entry is wrong: the entry stays for the user to correct. */
  private isMarking = false;
  /** The key that is down has deleted text. If that leaves a field empty, the user wants to type into it. */
  private hasErased = false;
  private stopFollowing?: () => void;

  @Element() private host!: HTMLElement;

  @Prop() inputAriaLabel?: string;
  @Prop() dayAriaLabel?: string;
  @Prop() monthAriaLabel?: string;
  @Prop() yearAriaLabel?: string;
  @Prop({ reflect: true }) disabled = false;
  @Prop() readonly = false;
  /** Draws the field as wrong; set by its owner. */
  @Prop() error = false;
  @Prop() required = false;
  @Prop() minDate = '1900-01-01';
  @Prop() maxDate = '2100-12-31';
  /** The entry is known to be wrong; the element sets it. */
  @Prop({ mutable: true }) invalid = false;
  /** "YYYY-MM-DD", or empty. */
  @Prop({ reflect: true, mutable: true }) value = '';
  /** True for dates that may not be chosen. */
  @Prop() disableDates?: DateTest;

  @State() private empty = true;

  /** `value` has changed, or the same value was typed again. */
  @Event() zuvDateInputValueChanged!: EventEmitter<string>;
  /** Carries a `DateValidationCode`. */
  @Event() zuvDateInputInvalid!: EventEmitter<string>;
  @Event() zuvDateInputCleared!: EventEmitter<void>;

  connectedCallback() {
    this.stopFollowing = followDateLanguage(() => forceUpdate(this));
  }

  disconnectedCallback() {
    this.stopFollowing?.();
  }

  async componentWillLoad() {
    await waitForDateLanguage();
    this.showValue();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  componentDidRender() {
    if (!this.hasFocus) this.writeFields();
  }

  @Watch('value')
  protected followValue() {
    if (!this.isMarking) this.showValue();
    this.zuvDateInputValueChanged.emit(this.value ?? '');
  }

  /** Checks the date again. */
  @Watch('minDate')
  @Watch('maxDate')
  protected followLimits() {
    if (this.isComplete) this.formDate(true);
  }

  @Method()
  async clear(): Promise<void> {
    this.erase();
  }

  /** Focuses the first field that is empty, or else the first. */
  @Method()
  async setFocus(): Promise<void> {
    const { fields } = this;
    (fields.find(({ value }) => !value) ?? fields[0])?.focus();
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  @Method()
  async getValues(): Promise<Segments> {
    return { ...this.innerValues };
  }

  @Method()
  async isEmpty(): Promise<boolean> {
    return this.empty;
  }

  private get fields() {
    return Array.from(this.host.shadowRoot!.querySelectorAll('input'));
  }

  private get hasFocus() {
    return !!this.host.shadowRoot?.activeElement;
  }

  private get isComplete() {
    return SEGMENTS.every(segment => this.innerValues[segment].length === LENGTH[segment]);
  }

  private get isEditable() {
    return !this.readonly && !this.disabled;
  }

  private setSegments(segments: Segments) {
    this.innerValues = segments;
    this.empty = SEGMENTS.every(segment => !segments[segment]);
  }

  private writeFields() {
    for (const segment of SEGMENTS) {
      const input = this.inputs[segment];
      if (input && input.value !== this.innerValues[segment]) input.value = this.innerValues[segment];
    }
  }

  private showValue() {
    const value = this.value ?? '';
    const date = readDate(value);
    if (value && !date) this.showUnreadable(value);
    else this.setSegments(date ? splitDate(date) : NO_SEGMENTS);
    const code = this.invalid ? validate(value, this.innerValues, this) : undefined;
    this.invalid = !!code;
    if (code) this.zuvDateInputInvalid.emit(code);
    if (!this.hasFocus) this.writeFields();
  }

  private showUnreadable(value: string) {
    const hasShape = ISO_SHAPE.test(value);
    this.logger.error(
      hasShape
        ? 'The ISO string must be a valid date.'
        : 'The value must be a string using ISO 8601 format (YYYY-MM-DD).',
    );
    this.invalid = true;
    this.setSegments(hasShape ? splitDate(value) : NO_SEGMENTS);
    this.writeFields();
    this.zuvDateInputInvalid.emit(DateValidationCode.InvalidDate);
  }

  private erase() {
    this.setSegments(NO_SEGMENTS);
    this.writeFields();
    this.invalid = false;
    this.value = '';
    this.zuvDateInputCleared.emit();
  }

  private readFields(): Segments {
    const read = (segment: Segment) => this.inputs[segment]!.value.replace(/\D/g, '').slice(0, LENGTH[segment]);
    return { day: read('day'), month: read('month'), year: read('year') };
  }

  /** Stores what the user has entered. A complete entry is validated at once. */
  private collect(segments: Segments) {
    this.setSegments(segments);
    this.writeFields();
    if (this.isComplete) this.checkEntry(false);
    else if (this.empty) this.erase();
  }

  /** The page may have set a date outside the limits. It stays until the user changes it. */
  private checkEntry(mark: boolean) {
    const isUnchanged = !!this.value && !this.invalid && joinDate(this.innerValues) === this.value;
    if (isUnchanged) this.zuvDateInputValueChanged.emit(this.value);
    else this.formDate(mark);
  }

  /** With `mark`, a wrong entry also replaces the previous date. */
  private formDate(mark: boolean) {
    const candidate = joinDate(this.innerValues);
    const code = validate(candidate, this.innerValues, this);
    if (!code) {
      this.invalid = false;
      if (candidate === this.value) this.zuvDateInputValueChanged.emit(candidate);
      else this.value = candidate;
      return;
    }
    this.zuvDateInputInvalid.emit(code);
    if (!mark) return;
    this.invalid = true;
    this.isMarking = true;
    this.value = '';
    this.isMarking = false;
  }

  private withZeros(): Segments {
    const { day, month, year } = this.innerValues;
    return { year, day: day && pad('day', day), month: month && pad('month', month) };
  }

  /** Reports a blur only when the focus leaves all three fields. */
  @Listen('blur', { capture: true })
  protected onBlur() {
    this.setSegments(this.withZeros());
    this.writeFields();
    if (this.isEditable && !this.empty) this.checkEntry(true);
  }

  /** The parts of an empty date aren't visible yet, so a tap on any of them starts with the first. */
  @Listen('mousedown', { passive: false })
  protected beginEntry(event: MouseEvent) {
    if (!this.isEditable || !this.empty || this.hasFocus) return;
    event.preventDefault();
    void this.setFocus();
  }

  private leaveField(segment: Segment) {
    if (segment !== 'year' && this.innerValues[segment].length === 1) this.collect(this.withZeros());
  }

  private takeInput(event: InputEvent, segment: Segment) {
    const field = this.inputs[segment]!;
    const endsSegment = /\d\D/.test(field.value);
    this.collect(this.readFields());
    const isFull = field.value.length === LENGTH[segment] && field.selectionStart === LENGTH[segment];
    if (event.inputType?.startsWith('delete')) this.hasErased = true;
    else if (isFull || endsSegment) this.moveFrom(field, 1);
  }

  /** A pasted date fills all three fields. */
  private takePaste = (event: ClipboardEvent) => {
    const pasted = event.clipboardData?.getData('text').trim() ?? '';
    const numbers = pasted.match(/\d+/g);
    if (numbers?.length !== SEGMENTS.length || !this.isEditable) return;
    event.preventDefault();
    const entries = getLayout().fields.map(({ segment }, index) => [segment, numbers[index].slice(0, LENGTH[segment])]);
    this.setSegments(isValidIsoDate(pasted) ? splitDate(pasted) : (Object.fromEntries(entries) as Segments));
    this.collect(this.withZeros());
  };

  /** Focuses the next or the previous field. False if there is none. */
  private moveFrom(field: HTMLInputElement, step: number): boolean {
    const { fields } = this;
    const neighbour = fields[fields.indexOf(field) + step];
    neighbour?.focus();
    neighbour?.select();
    return !!neighbour;
  }

  private handleKeyDown(event: KeyboardEvent, segment: Segment) {
    const { key } = event;
    if (key === 'Tab' && this.moveFrom(this.inputs[segment]!, event.shiftKey ? -1 : 1)) {
      event.preventDefault();
      event.stopPropagation();
    } else if ((key === 'ArrowUp' || key === 'ArrowDown') && this.isEditable) {
      event.preventDefault();
      this.collect(stepSegment(this.readFields(), segment, key === 'ArrowUp' ? 1 : -1));
      this.inputs[segment]!.select();
    }
  }

  private handleKeyUp({ key }: KeyboardEvent, segment: Segment) {
    const field = this.inputs[segment]!;
    const wasEmpty = !field.value && !this.hasErased;
    this.hasErased = false;
    if (!this.isEditable) return;
    if (key === 'ArrowRight') this.moveFrom(field, 1);
    else if (key === 'ArrowLeft' || (wasEmpty && ['Backspace', 'Delete'].includes(key))) this.moveFrom(field, -1);
  }

  private getLabel(segment: Segment) {
    if (segment === 'day') return this.dayAriaLabel ?? text('DATE_INPUT_TEXT.DAY_ARIA_LABEL.message', 'day');
    if (segment === 'month') return this.monthAriaLabel ?? text('DATE_INPUT_TEXT.MONTH_ARIA_LABEL.message', 'month');
    return this.yearAriaLabel ?? text('DATE_INPUT_TEXT.YEAR_ARIA_LABEL.message', 'year');
  }

  /** Doesn't render the text: a render must not overwrite what the user is typing. */
  private renderField(segment: Segment, placeholder: string) {
    const selectText = ({ currentTarget }: Event) => {
      if (this.host.shadowRoot?.activeElement === currentTarget) this.inputs[segment]?.select();
    };
    return (
      <span key={`${segment}-input`} class="segment" data-placeholder={placeholder}>
        <input
          class={`datetime-edit-field ${segment}-input`}
          data-automation={`zuv-date-input-text-${segment}`}
          type="text"
          inputMode="numeric"
          pattern="\d*"
          autoComplete="off"
          maxLength={LENGTH[segment]}
          placeholder={this.disabled ? '' : placeholder}
          disabled={this.disabled}
          readOnly={this.readonly}
          aria-label={this.getLabel(segment)}
          aria-required={this.required ? 'true' : undefined}
          aria-invalid={this.error ? 'true' : undefined}
          onInput={event => this.takeInput(event, segment)}
          onKeyDown={event => this.handleKeyDown(event, segment)}
          onKeyUp={event => this.handleKeyUp(event, segment)}
          onPaste={this.takePaste}
          onFocus={selectText}
          onClick={selectText}
          onMouseUp={keepSelected}
          onBlur={() => this.leaveField(segment)}
          ref={input => input && (this.inputs[segment] = input)}
        />
      </span>
    );
  }

  render() {
    const { disabled } = this;
    const { fields, separator } = getLayout();
    const hasSeparators = !disabled || !!this.value;
    return (
      <Host
        role="group"
        aria-label={this.inputAriaLabel ?? text('DATE_INPUT_TEXT.INPUT_ARIA_LABEL.message', 'date input')}
        tabindex={disabled ? '-1' : undefined}
        class={{
          'zuv-empty': this.empty,
          'zuv-disabled': disabled,
          'zuv-required': this.required,
          'zuv-input-is-readonly': this.readonly,
        }}>
        {fields.map(({ segment, placeholder }, index) => [
          index > 0 && hasSeparators && (
            <span key={`separator-${index}`} class="separate" aria-hidden="true">
              {separator}
            </span>
          ),
          this.renderField(segment, placeholder),
        ])}
      </Host>
    );
  }
}
