import { Component, Element, Event, type EventEmitter, Host, Listen, Method, Prop, Watch, h } from '@stencil/core';
import { InputMask } from 'imask';
import { trackComponentUsage } from '../../../utils';
import { type MaskConfig, createCurrency, createNumber, createPercentage } from './config';
import { getZuvInputMaskConfig, isMaskNumber, removeNonAlpha, setInputType } from './utils';

export interface MaskedValues {
  /** The text as it is shown. */
  masked: string;
  /** Without the fixed characters, but with the minus of an amount. */
  unmasked: string;
  /** For amounts, percentages and custom numbers the number, or null while there is none; else as `unmasked`. */
  typed: string | number | null;
}

class LiveMask extends InputMask {
  /** The engine would move the caret behind the "$", and so undo a selection that comes with the focus. */
  override _onFocus() {}

  /** The base class only reads the field: the formatted text must also be written back to it. */
  override updateValue() {
    super.updateValue();
    this.updateControl();
  }
}

/** Formats what is typed into the `zuv-input`, or else the plain input, inside it. */
@Component({ tag: 'zuv-input-mask', styleUrl: 'zuv-input-mask.scss', scoped: true })
export class ZuvInputMask {
  private mask?: LiveMask;
  private customConfig?: MaskConfig;
  private hasFocus = false;
  private markReady!: () => void;
  private readonly ready = new Promise<void>(resolve => (this.markReady = resolve));

  @Element() private host!: HTMLElement;

  /**
   * "phone", "currency", "credit-card", "percentage" or "social-security"; "custom-number" and "custom-string" get their
   * options through `setMask`.
   */
  @Prop() maskType?: string;
  /** The number of decimals of an amount, a percentage or a custom number; 2 by default. */
  @Prop() toFixed?: string;
  /** With false the field shows its bare digits while it has the focus. */
  @Prop() persistMaskOnFocus = true;
  /** Disables the field inside. */
  @Prop() disabled = false;

  /** The mask has accepted a change. */
  @Event() zuvInputMaskChanged!: EventEmitter<MaskedValues>;
  /** The text fills the pattern. */
  @Event() zuvInputMaskComplete!: EventEmitter<MaskedValues>;

  async componentDidLoad() {
    trackComponentUsage(this.host);
    await this.host.querySelector('zuv-input')?.componentOnReady();
    if (this.disabled) this.followDisabled();
    this.markReady();
    this.applyMask();
  }

  /** Replaces the preset by options of the `imask` package. */
  @Method()
  async setMask(config: MaskConfig): Promise<void> {
    this.customConfig = config;
    await this.ready;
    this.applyMask();
  }

  @Method()
  async getDefaultMaskConfig(): Promise<MaskConfig | undefined> {
    return getZuvInputMaskConfig(this.maskType);
  }

  /** Formats a text that was written into the field directly. */
  @Method()
  async updateValue(): Promise<void> {
    (await this.getMaskElement()).updateValue();
  }

  @Method()
  async getMaskElement(): Promise<{ updateValue(): void }> {
    await this.ready;
    return { updateValue: () => this.takeText() };
  }

  @Method()
  async getMaskedValues(): Promise<MaskedValues> {
    await this.ready;
    return this.values;
  }

  private get input() {
    return this.host.querySelector('input');
  }

  private get field() {
    return this.host.querySelector('zuv-input') ?? this.input;
  }

  private get values(): MaskedValues {
    const masked = this.mask?.value ?? '';
    const digits = this.mask?.unmaskedValue ?? '';
    const unmasked = this.maskType === 'currency' && digits && masked.startsWith('-') ? `-${digits}` : digits;
    const number = parseFloat(unmasked);
    return { masked, unmasked, typed: !isMaskNumber(this.maskType) ? unmasked : Number.isNaN(number) ? null : number };
  }

  @Watch('disabled')
  protected followDisabled() {
    const { field } = this;
    if (field) field.disabled = this.disabled;
  }

  private getConfig(input: HTMLInputElement): MaskConfig {
    const { maskType } = this;
    const scale = this.toFixed ? Number(this.toFixed) : undefined;
    // Bare digits would lose the sign.
    const isBare = this.hasFocus && !this.persistMaskOnFocus && !input.value.startsWith('-');
    const generic = isBare ? getZuvInputMaskConfig(maskType, true) : undefined;
    if (this.customConfig || generic) return this.customConfig ?? generic!;
    if (maskType === 'currency') return createCurrency(scale, input);
    if (maskType === 'percentage') return createPercentage(scale);
    if (maskType === 'custom-number') return createNumber(scale);
    return getZuvInputMaskConfig(maskType) ?? { mask: /^.*$/ };
  }

  @Watch('maskType')
  @Watch('toFixed')
  protected applyMask() {
    const { input, field } = this;
    if (!input || !field) return;
    setInputType(this.maskType, field);
    field.classList.add('zuv-input-mask-subject');
    this.mask?.destroy();
    this.mask = new LiveMask(input, this.getConfig(input));
    this.mask.on('accept', () => {
      this.showText();
      this.zuvInputMaskChanged.emit(this.values);
    });
    this.mask.on('complete', () => this.zuvInputMaskComplete.emit(this.values));
    this.showText();
  }

  private takeText() {
    this.mask?.updateValue();
    this.showText();
  }

  private showText() {
    const { mask, field } = this;
    if (!mask || !field) return;
    // A lazy pattern would never get as far as the sign behind the number. Not while the user types: it pads the decimals.
    if (this.maskType === 'percentage' && 'lazy' in mask.masked && !this.input?.matches(':focus')) {
      const lazy = !removeNonAlpha(mask.value);
      if (mask.masked.lazy !== lazy) mask.updateOptions({ lazy } as never);
    }
    if ((field.value ?? '') !== mask.value) field.value = mask.value;
  }

  /** A text that the page writes into the field is reported once, when it has been formatted. */
  @Listen('zuvChange', { capture: true })
  protected formatWrittenText(event: CustomEvent<{ value: string }>) {
    if (!this.mask || this.input?.value === this.mask.value) return;
    this.takeText();
    if (event.detail.value !== this.mask.value) event.stopImmediatePropagation();
  }

  /** The engine notes the selection when a key goes down. Without this, a phone's "Paste" would add to what it replaces. */
  @Listen('beforeinput')
  protected noteSelection({ isComposing }: InputEvent) {
    if (!isComposing) this.mask?._saveSelection();
  }

  @Listen('zuvFocus')
  protected handleFocus() {
    this.hasFocus = true;
    if (!this.persistMaskOnFocus) this.applyMask();
  }

  @Listen('zuvBlur')
  protected handleBlur() {
    this.hasFocus = false;
    if (this.persistMaskOnFocus) this.showText();
    else this.applyMask();
  }

  render() {
    return <Host></Host>;
  }
}
