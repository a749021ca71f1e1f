import {
  Component,
  ElementRef,
  booleanAttribute,
  computed,
  forwardRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { NG_VALIDATORS, type ValidationErrors, type Validator } from '@angular/forms';
import { provideValueAccessor } from '@bindings/forms';
import { ZuvInput, ZuvInputContainer, ZuvLabel } from '@bindings/generated/elements';
import { LanguageService } from '@frame/language';
import { DateFormatterService } from '@frame/language/date-formatter.service';
import type { DateValue } from '../formats/local-days';
import { timePatternIn } from '../formats/time.pipes';
import { KitField } from './kit-field';
import { wallTimeOf, withOffset } from './zoned-time';

const INPUT_TYPES = { time: 'time', 'date-time': 'datetime-local' };

/**
 * The field for times in all forms. It uses the browser's native time input, which phones show as wheels or a clock.
 * The control's value is an ISO text with the offset of `displayTimezone`, such as "2025-03-03T13:05:00-05:00". Its
 * date is that of the previous value, or today. With `clockTime`, the value is just "13:05". If the field is cleared,
 * the value is "". While a part is missing, as in "07:00 --", it is "", too, and the control has the error `time`.
 */
@Component({
  selector: 'pla-datetime-picker',
  imports: [ZuvInput, ZuvInputContainer, ZuvLabel],
  providers: [
    provideValueAccessor(() => DatetimePickerComponent),
    { provide: NG_VALIDATORS, multi: true, useExisting: forwardRef(() => DatetimePickerComponent) },
  ],
  // There is no input event while a part is missing.
  host: { '(keyup)': 'checkEntry()', '(focusout)': 'checkEntry()' },
  template: `
    <zuv-input-container noBottomMargin>
      <zuv-label>{{ label() }}</zuv-label>
      <zuv-input
        [type]="type()"
        [value]="entry()"
        [attr.data-text]="text()"
        [attr.aria-describedby]="formItem?.messageId"
        [required]="isRequired()"
        [disabled]="isDisabled()"
        [error]="isWrong()"
        (zuvChange)="take($event.detail.value)"
        (zuvBlur)="onTouched()" />
    </zuv-input-container>
  `,
  styles: `
    :host {
      display: block;
    }

    /* Until the field is edited, it shows the time in the app's format, not the device's. */
    zuv-input[data-text]:not(.zuv-has-focus)::after {
      content: attr(data-text);
      position: absolute;
      inset: 0;
      overflow: hidden;
      white-space: nowrap;
      text-overflow: ellipsis;
      pointer-events: none;
    }

    zuv-input[data-text]:not(.zuv-has-focus) ::ng-deep input {
      color: transparent;
      -webkit-text-fill-color: transparent;
    }
  `,
})
export class DatetimePickerComponent extends KitField<string> implements Validator {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly dates = inject(DateFormatterService);
  private readonly languages = inject(LanguageService);

  readonly presentation = input<keyof typeof INPUT_TYPES>('time');
  /** Such as "h:mm a" or "HH:mm", which other languages than English follow as `plaTime` does. */
  readonly displayFormat = input<string | null>();
  /** A time zone name, "utc" or an offset. Defaults to the device's time zone. */
  readonly displayTimezone = input<string | null>();
  readonly clockTime = input(false, { transform: booleanAttribute });

  private readonly field = viewChild(ZuvInput);
  private readonly value = signal<DateValue | null>(null);
  private wasIncomplete = false;
  private onValidatorChange = () => {};
  /** Keeps the date for the next time that is entered, even if the field is cleared. */
  private lastValue: DateValue | null = null;

  private readonly wallTime = computed(() => wallTimeOf(this.value(), this.displayTimezone()));
  protected readonly type = computed(() => INPUT_TYPES[this.presentation()]);
  /** The value of the native input: "13:05", or "2025-03-03T13:05". */
  protected readonly entry = computed(() => this.wallTime()?.slice(this.type() === 'time' ? 11 : 0) ?? '');
  private readonly pattern = computed(() => this.displayFormat()?.replace(/[YDA]/g, letter => letter.toLowerCase()));
  protected readonly text = computed(() => {
    if (!this.wallTime()) return null;
    // In UTC, so that the device's daylight-saving changes have no effect.
    const format = (pattern: string) => this.dates.format(`${this.wallTime()}:00Z`, pattern, 'UTC');
    const time = format(timePatternIn(this.languages.getCurrentLanguage(), this.pattern() || undefined));
    return this.pattern() || this.type() === 'time' ? time : `${format('shortDate')}, ${time}`;
  });

  writeValue(value: DateValue | null): void {
    this.lastValue = value;
    this.value.set(value);
    // The native input's value is empty already, so it wouldn't notice the change.
    if (!value && this.isIncomplete) void this.field()?.clear();
  }

  registerOnValidatorChange(onChange: () => void): void {
    this.onValidatorChange = onChange;
  }

  validate(): ValidationErrors | null {
    this.wasIncomplete = this.isIncomplete;
    return this.wasIncomplete ? { time: true } : null;
  }

  private get isIncomplete(): boolean {
    return !!this.element.querySelector('input')?.validity.badInput;
  }

  protected checkEntry(): void {
    if (this.isIncomplete !== this.wasIncomplete) this.onValidatorChange();
  }

  protected take(entry: string): void {
    // The element also emits a change when its value is set.
    if (entry === this.entry()) return;
    const value = entry && this.isoOf(entry);
    this.lastValue = value || this.lastValue;
    this.value.set(value);
    this.onChange(value);
  }

  private isoOf(entry: string): string {
    if (this.clockTime()) return entry;
    const zone = this.displayTimezone();
    const day = wallTimeOf(this.lastValue || Date.now(), zone)?.slice(0, 11);
    return withOffset(this.type() === 'time' ? day + entry : entry, zone);
  }
}
