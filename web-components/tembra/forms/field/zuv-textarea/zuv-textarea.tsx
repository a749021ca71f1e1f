import {
  Component,
  Element,
  Event,
  type EventEmitter,
  Host,
  Listen,
  Method,
  Prop,
  Watch,
  forceUpdate,
  h,
} from '@stencil/core';
import { makeUniqueId, trackComponentUsage } from '../../../utils';
import { ControlAria, type FieldState, reportChanges, showText } from '../field-state';

/**
 * A text field of several lines that grows with its text, up to "--zuv-textarea-max-height". Put it into a
 * `zuv-input-container`. The class "remove-extra-line" removes the free line under the text.
 */
@Component({ tag: 'zuv-textarea', styleUrl: 'zuv-textarea.scss', scoped: true })
export class ZuvTextarea {
  private readonly inputId = makeUniqueId('textarea');
  private readonly aria = new ControlAria();
  private nativeInput!: HTMLTextAreaElement;
  private hasLoaded = false;
  private sizeObserver?: ResizeObserver;
  private changes = reportChanges<{ value: string }>({ emit: detail => this.zuvChange.emit(detail) }, 0);

  @Element() private host!: HTMLElement;

  /** Draws the field as wrong; say why in a `zuv-assistive-message`. */
  @Prop() error = false;
  @Prop() autocapitalize = 'sentences';
  /** Milliseconds without typing after which `zuvChange` is sent. Leaving the field sends it at once. */
  @Prop() debounce = 0;
  @Prop() disabled = false;
  @Prop() maxlength?: number;
  @Prop() minlength?: number;
  @Prop() name = this.inputId;
  @Prop() placeholder?: string | null;
  @Prop() readonly = false;
  /** Marks the label of the field with an asterisk. */
  @Prop() required = false;
  @Prop() spellcheck = true;
  /** What the field shows. */
  @Prop({ reflect: true, mutable: true }) value?: string | null = '';
  @Prop() smallFont = false;
  /** Keeps the height that the page gives the element, and scrolls longer text. */
  @Prop() respectHeight = false;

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

  connectedCallback() {
    this.aria.follow(this.host, () => forceUpdate(this));
    // Lines also wrap differently once a hidden field appears or a font has loaded.
    this.sizeObserver = new ResizeObserver(this.fitInNextFrame);
    this.sizeObserver.observe(this.host);
  }

  disconnectedCallback() {
    this.aria.unfollow();
    this.sizeObserver?.disconnect();
    this.changes.flush();
  }

  componentWillLoad() {
    this.sendState();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
    this.reportRequired();
    this.applyDebounce();
    this.hasLoaded = true;
    this.fitHeight();
  }

  private get text() {
    return this.value ?? '';
  }

  @Watch('value')
  protected followValue() {
    if (!this.hasLoaded) return;
    showText(this.nativeInput, this.text);
    this.fitHeight();
    this.changes.emit({ value: this.text });
    this.sendState();
  }

  @Watch('required')
  protected reportRequired() {
    this.zuvInputRequired.emit({ required: this.required });
  }

  @Watch('debounce')
  protected applyDebounce() {
    this.changes.flush();
    this.changes = reportChanges(this.zuvChange, this.debounce);
  }

  @Watch('disabled')
  @Watch('readonly')
  @Watch('error')
  @Watch('placeholder')
  protected followState() {
    if (this.hasLoaded) this.sendState();
  }

  private sendState() {
    const { disabled } = this;
    this.zuvStyle.emit({
      interactive: true,
      input: true,
      textarea: true,
      'has-placeholder': !!this.placeholder,
      'has-value': !!this.text,
      'interactive-disabled': disabled,
      'zuv-invalid': this.error && !disabled,
      'is-disabled': disabled,
      'is-read-only': this.readonly,
    });
  }

  @Listen('resize', { target: 'window', passive: true })
  protected onResize() {
    if (this.hasLoaded) this.fitHeight();
  }

  @Watch('smallFont')
  @Watch('respectHeight')
  protected fitAfterRender() {
    this.fitInNextFrame();
  }

  private fitInNextFrame = () => void requestAnimationFrame(() => this.onResize());

  private fitHeight() {
    const { nativeInput, host } = this;
    if (this.respectHeight) {
      nativeInput.style.height = '100%';
      return;
    }
    // The page must not get shorter while the text is measured, or it would scroll.
    const { minHeight } = host.style;
    host.style.minHeight = `${host.offsetHeight}px`;
    nativeInput.style.height = '0';
    nativeInput.style.height = `${nativeInput.scrollHeight}px`;
    host.style.minHeight = minHeight;
  }

  @Method()
  async setFocus(): Promise<void> {
    this.nativeInput.focus();
  }

  @Method()
  async getInputElement(): Promise<HTMLTextAreaElement> {
    return this.nativeInput;
  }

  @Method()
  async getSelectionStart(): Promise<number> {
    return this.nativeInput.selectionStart;
  }

  @Method()
  async getSelectionEnd(): Promise<number> {
    return this.nativeInput.selectionEnd;
  }

  private takeText = (event: InputEvent) => {
    this.value = this.nativeInput.value;
    this.zuvInput.emit(event);
  };

  private handleFocus = () => this.zuvFocus.emit();

  private handleBlur = () => {
    this.changes.flush();
    this.zuvBlur.emit();
  };

  render() {
    return (
      <Host class={{ 'zuv-small-font': this.smallFont }}>
        <textarea
          class="native-textarea"
          {...this.aria.read(this.host, this.inputId)}
          aria-invalid={this.error ? 'true' : null}
          autoCapitalize={this.autocapitalize}
          disabled={this.disabled}
          maxLength={this.maxlength}
          minLength={this.minlength}
          name={this.name}
          placeholder={this.placeholder ?? ''}
          readOnly={this.readonly}
          required={this.required}
          spellcheck={this.spellcheck}
          value={this.text}
          onInput={this.takeText}
          onFocus={this.handleFocus}
          onBlur={this.handleBlur}
          ref={input => (this.nativeInput = input!)}></textarea>
      </Host>
    );
  }
}
