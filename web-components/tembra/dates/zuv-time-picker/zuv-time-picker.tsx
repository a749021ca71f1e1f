import { Component, Element, Event, type EventEmitter, Host, Prop, State, Watch, h } from '@stencil/core';
import { inheritAttributes, tembraConfig, trackComponentUsage } from '../../utils';
import { waitForDateLanguage } from '../date-language';
import { Clock } from './clock';

const DEFAULT_STEP = 30;
const INVALID_TIME = 'invalid_time';

/** A field for a time of day, typed or picked from a list. Put it into a `zuv-input-container`, with a `zuv-label`. */
@Component({ tag: 'zuv-time-picker', styleUrl: 'zuv-time-picker.scss', scoped: true })
export class ZuvTimePicker {
  private input?: HTMLZuvInputElement;
  private autocomplete?: HTMLZuvAutocompleteElement;
  private names: Record<string, string | null> = { 'aria-label': null, 'aria-labelledby': null };
  private hasFocus = false;
  private stopFollowing?: () => void;

  @Element() private host!: HTMLElement;

  /** "HH:mm", with `hasSeconds` "HH:mm:ss", on the 24-hour clock however it is shown. Empty for a wrong entry. */
  @Prop({ reflect: true, mutable: true }) value = '';
  @Prop({ attribute: 'is-24-hour' }) is24Hour = false;
  @Prop() hasSeconds = false;
  /** A pattern of the date library, such as "HH.mm", instead of the language's way. */
  @Prop() timeFormat?: string;
  /** The language whose way of writing times is used; by default the page's. */
  @Prop() languageFormat?: string;
  /** The platform's own time field. */
  @Prop() isNative = false;
  /** Minutes between the times of the list; 30 by default. */
  @Prop() step?: string;
  @Prop() placeholder?: string;
  @Prop() maxlength?: number;
  @Prop() minlength?: number;
  @Prop() smallFont = false;
  @Prop() readonly = false;
  @Prop({ reflect: true }) disabled = false;
  @Prop({ reflect: true }) error = false;

  @State() private inputContent = '';
  @State() private errorDetail: string | null = null;
  /** The field shows what the user is typing, which hasn't been read as a time yet. */
  @State() private isEdited = false;

  /** The user has typed; carries the native event. */
  @Event() zuvInput!: EventEmitter<InputEvent>;
  /** The user has picked a time, or has ended an entry with Enter or by leaving the field. */
  @Event() zuvChange!: EventEmitter<{ value: string }>;
  /** "invalid_time" for an entry that isn't a time; null once it is corrected. */
  @Event() zuvErrorChange!: EventEmitter<string | null>;
  @Event() zuvBlur!: EventEmitter<void>;
  @Event() zuvFocus!: EventEmitter<void>;

  connectedCallback() {
    this.stopFollowing = tembraConfig.onChange('language', () => this.followFormat());
  }

  disconnectedCallback() {
    this.stopFollowing?.();
  }

  async componentWillLoad() {
    this.names = inheritAttributes(this.names, this.host, { removeFromElement: true });
    if (this.timeFormat) await waitForDateLanguage();
    this.showValue();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Watch('value')
  protected followValue() {
    // A wrong entry empties the value, and stays for the user to correct.
    if (this.value || !this.errorDetail) this.showValue();
  }

  @Watch('is24Hour')
  @Watch('hasSeconds')
  @Watch('timeFormat')
  @Watch('languageFormat')
  protected followFormat() {
    if (!this.isEdited) this.followValue();
  }

  @Watch('errorDetail')
  protected reportError(code: string | null) {
    this.zuvErrorChange.emit(code);
  }

  private showValue() {
    const value = this.value ?? '';
    this.inputContent = this.isNative ? value : new Clock(this).format(value);
    if (this.input) this.input.value = this.inputContent;
    this.isEdited = false;
    this.errorDetail = null;
  }

  private take(time: string | undefined) {
    const value = time ?? '';
    const isNew = value !== (this.value ?? '');
    if (time === undefined) this.errorDetail = INVALID_TIME;
    this.value = value;
    this.isEdited = false;
    if (time !== undefined) this.showValue();
    if (isNew) this.zuvChange.emit({ value });
  }

  private takeEntry() {
    if (this.isEdited) this.take(this.inputContent.trim() && new Clock(this).parse(this.inputContent));
  }

  /** The inner field's events carry its text, which a form must not take for the time. */
  private instead =
    <T,>(react?: (detail: T) => unknown) =>
    (event: CustomEvent<T>) => {
      event.stopPropagation();
      react?.(event.detail);
    };

  private followText = ({ value }: { value: string }) => {
    if (value === this.inputContent) return;
    this.inputContent = value;
    if (this.isNative) this.take(value);
    else this.isEdited = true;
  };

  /** Enter takes what was typed, not the first time of the list that contains it: "2:00" is not "12:00". */
  private takeOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return;
    event.stopPropagation();
    this.takeEntry();
    void this.autocomplete?.dismiss();
  };

  private enter = () => {
    if (!this.hasFocus) this.zuvFocus.emit();
    this.hasFocus = true;
  };

  private leave = () => {
    this.hasFocus = false;
    this.takeEntry();
    this.zuvBlur.emit();
  };

  private get minutes() {
    return Math.round(Number(this.step)) > 0 ? Math.round(Number(this.step)) : undefined;
  }

  private renderInput() {
    const { isNative, minutes } = this;
    return (
      <zuv-input
        {...this.names}
        class={{ 'zuv-native-time-input': isNative }}
        type={isNative ? 'time' : 'text'}
        step={isNative ? String(minutes ? minutes * 60 : this.hasSeconds ? 1 : 60) : undefined}
        value={this.inputContent}
        placeholder={this.placeholder}
        maxlength={this.maxlength}
        minlength={this.minlength}
        smallFont={this.smallFont}
        readonly={this.readonly}
        disabled={this.disabled}
        error={this.error || !!this.errorDetail}
        onKeyDown={this.takeOnEnter}
        onZuvChange={this.instead(this.followText)}
        onZuvInput={this.instead((event: InputEvent) => this.zuvInput.emit(event))}
        onZuvFocus={this.instead(this.enter)}
        onZuvBlur={this.instead(isNative ? this.leave : undefined)}
        ref={input => input && (this.input = input)}></zuv-input>
    );
  }

  render() {
    if (this.isNative) return <Host>{this.renderInput()}</Host>;
    const clock = new Clock(this);
    const typed = this.isEdited ? this.inputContent.toLowerCase() : '';
    const options = clock
      .list(this.minutes ?? DEFAULT_STEP)
      .map(value => ({ value, label: clock.format(value), selected: value === this.value, highlight: typed }))
      .filter(({ label }) => label.toLowerCase().includes(typed));
    return (
      <Host>
        <zuv-autocomplete
          initialResults={this.readonly ? [] : options}
          hasMore={false}
          onZuvSelect={this.instead(({ value }: { value: string }) => this.take(value))}
          onZuvFocusedOut={this.leave}
          ref={autocomplete => (this.autocomplete = autocomplete)}>
          {this.renderInput()}
        </zuv-autocomplete>
      </Host>
    );
  }
}
