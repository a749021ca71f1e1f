import {
  Component,
  DOCUMENT,
  Directive,
  EventEmitter,
  Output,
  booleanAttribute,
  computed,
  forwardRef,
  inject,
  input,
  signal,
  type OnChanges,
  type Provider,
  type SimpleChanges,
  type Type,
} from '@angular/core';
import { NG_VALIDATORS, type ValidationErrors, type Validator } from '@angular/forms';
import { provideValueAccessor } from '@bindings/forms';
import { ZuvButton, ZuvIcon, ZuvInput, ZuvInputContainer, ZuvLabel } from '@bindings/generated/elements';
import { LanguageService, TranslatePipe } from '@frame/language';
import { movePoint } from '../formats/round-decimal';
import { KitField } from './kit-field';
import { decimalsOf, digitsOf, parseNumber } from './number-text';
import { selectText } from './select-text';

const imports = [TranslatePipe, ZuvButton, ZuvIcon, ZuvInput, ZuvInputContainer, ZuvLabel];

const provideNumericField = (field: () => Type<NumericInput>): Provider[] => [
  provideValueAccessor(field),
  { provide: NG_VALIDATORS, multi: true, useExisting: forwardRef(field) },
];

const optionalNumber = (value: unknown) => (value == null || value === '' ? null : Number(value));

/**
 * A field whose control's value is a number or null. It shows the formatted number, and a plain one while it is edited.
 * A number out of range (`min`, `max`) or with too many decimals (`decimals`) is an error and is never changed silently.
 */
@Directive()
export abstract class NumericInput extends KitField<number | null> implements Validator, OnChanges {
  private readonly languages = inject(LanguageService);
  private readonly isIphone = inject(DOCUMENT).documentElement.classList.contains('plt-ios');
  private onValidatorChange = () => {};

  /** Such as "1.2-2". */
  readonly digitsInfo = input<string | null>();
  /** The range of the number as displayed. */
  readonly minValue = input(null, { transform: optionalNumber });
  readonly maxValue = input(null, { transform: optionalNumber });
  /** Defaults to the app's language. */
  readonly locale = input<string | null>();
  readonly name = input('');
  readonly inputType = input('text');
  readonly showInfoIcon = input(false, { transform: booleanAttribute });
  readonly infoIconAriaLabel = input<string | null>();
  @Output() readonly infoIconClick = new EventEmitter<Event>();

  protected abstract readonly defaultDigits: string;
  private readonly value = signal<number | null>(null);
  /** The text while the field has the focus, and afterwards if it isn't a number. */
  private readonly typed = signal<string | null>(null);
  private isUnreadable = false;
  /** The form may set a number with more decimals than the field shows; only users are asked to correct theirs. */
  private readonly isOfUser = signal(false);

  private readonly digits = computed(() => digitsOf(this.digitsInfo() || this.defaultDigits));
  private readonly hasTooManyDecimals = computed(
    () => this.isOfUser() && decimalsOf(this.shownNumber() ?? 0) > this.digits().maximumFractionDigits,
  );
  protected readonly text = computed(() => this.typed() ?? this.format(this.shownNumber(), this.style()));
  /** The iPhone's numeric keypads have no minus key. */
  protected readonly keypad = computed(() => {
    if (this.isIphone && (this.minValue() ?? 0) < 0) return 'text';
    return this.digits().maximumFractionDigits ? 'decimal' : 'numeric';
  });

  protected style(): Intl.NumberFormatOptions {
    return {};
  }

  /** By how many places the decimal point is shifted for display: 2 for a percentage. */
  protected shift(): number {
    return 0;
  }

  ngOnChanges({ digitsInfo, minValue, maxValue }: SimpleChanges): void {
    if ([digitsInfo, minValue, maxValue].some(change => change && !change.firstChange))
      queueMicrotask(this.onValidatorChange);
  }

  writeValue(value: unknown): void {
    const number = optionalNumber(value);
    // If the screen writes the value back while the user is typing, keep the text, such as "1.".
    if (number !== null && number === this.value()) return;
    this.value.set(Number.isFinite(number) ? number : null);
    this.typed.set(null);
    this.isOfUser.set(false);
    this.isUnreadable = false;
  }

  validate(): ValidationErrors | null {
    if (this.isUnreadable) return { number: true };
    const [actual, min, max] = [this.shownNumber(), this.minValue(), this.maxValue()];
    if (actual === null) return null;
    if (this.hasTooManyDecimals()) return { decimals: { max: this.digits().maximumFractionDigits, actual } };
    if (min !== null && actual < min) return { min: { min, actual, text: this.format(min, this.style()) } };
    if (max !== null && actual > max) return { max: { max, actual, text: this.format(max, this.style()) } };
    return null;
  }

  registerOnValidatorChange(onValidatorChange: () => void): void {
    this.onValidatorChange = onValidatorChange;
  }

  /** Ignores letters only before the first digit: without a character in the middle, "0:15" or "0h15" would become 15. */
  verifyKeyDown(event: KeyboardEvent): void {
    const isCharacter = event.key?.length === 1 && !event.ctrlKey && !event.metaKey;
    if (isCharacter && !/[\d.,:-]/.test(event.key) && !/\d/.test(this.typed() ?? '')) event.preventDefault();
  }

  handleValueChange(text: string): void {
    const number = parseNumber(text, this.language());
    this.typed.set(text);
    this.isUnreadable = Number.isNaN(number);
    this.isOfUser.set(true);
    this.value.set(number === null || this.isUnreadable ? null : movePoint(number, -this.shift()));
    this.onChange(this.value());
    if (this.formItem?.control()?.control?.updateOn === 'blur') this.formItem.clearErrors();
  }

  handleOnFocus(element: HTMLElement): void {
    if (this.typed() !== null) return;
    const plain = this.format(this.shownNumber(), { useGrouping: false });
    this.typed.set(plain);
    const field = element.querySelector('input');
    if (!field) return;
    field.value = plain;
    selectText(field);
  }

  handleOnBlur(): void {
    if (!this.isUnreadable) this.typed.set(null);
    this.onTouched();
  }

  private shownNumber(): number | null {
    const value = this.value();
    return value === null ? null : movePoint(value, this.shift());
  }

  private language(): string {
    return this.locale() || this.languages.getCurrentLanguage();
  }

  private format(number: number | null, style: Intl.NumberFormatOptions): string {
    const digits = this.digits();
    const maximumFractionDigits = this.hasTooManyDecimals() ? 20 : digits.maximumFractionDigits;
    const text = number?.toLocaleString(this.language(), { ...digits, maximumFractionDigits, ...style }) ?? '';
    // -0.001 is shown as "0", not as "-0".
    return text.replace(/^[-−](?=[^1-9]*$)/, '');
  }
}

@Component({
  selector: 'pla-decimal-input',
  imports,
  providers: provideNumericField(() => DecimalInputComponent),
  templateUrl: './numeric-input.html',
  styles: ':host { display: block; }',
})
export class DecimalInputComponent extends NumericInput {
  protected readonly defaultDigits = '1.0-2';
}

@Component({
  selector: 'pla-currency-input',
  imports,
  providers: provideNumericField(() => CurrencyInputComponent),
  templateUrl: './numeric-input.html',
  styles: ':host { display: block; }',
})
export class CurrencyInputComponent extends NumericInput {
  readonly currencyCode = input<string | null | undefined>('USD');
  /** "symbol", "symbol-narrow" or "code". */
  readonly display = input<string | null | undefined>('symbol-narrow');
  protected readonly defaultDigits = '1.2-2';

  protected override style(): Intl.NumberFormatOptions {
    const currency = this.currencyCode() ?? 'USD';
    if (!/^[a-z]{3}$/i.test(currency)) return {};
    const display = this.display();
    return {
      style: 'currency',
      currency,
      currencyDisplay: display === 'code' || display === 'symbol' ? display : 'narrowSymbol',
    };
  }
}

@Component({
  selector: 'pla-percent-input',
  imports,
  providers: provideNumericField(() => PercentInputComponent),
  templateUrl: './numeric-input.html',
  styles: ':host { display: block; }',
})
export class PercentInputComponent extends NumericInput {
  /** The control's value is a fraction: 0.0525 for 5.25 %. */
  readonly normalized = input(false, { transform: booleanAttribute });
  protected readonly defaultDigits = '1.0-2';

  protected override style(): Intl.NumberFormatOptions {
    return { style: 'unit', unit: 'percent' };
  }

  protected override shift(): number {
    return this.normalized() ? 2 : 0;
  }
}
