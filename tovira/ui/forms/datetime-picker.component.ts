import { Component, booleanAttribute, computed, inject, input, signal } from '@angular/core';
import { provideValueAccessor } from '@bindings/forms';
import { ZuvInput, ZuvInputContainer, ZuvLabel } from '@bindings/generated/elements';
import { DateFormatterService } from '@frame/ui/date-formatter.service';
import type { DateValue } from '../formats/local-days';
import { KitField } from './kit-field';
import { wallTimeOf, withOffset } from './zoned-time';

const PRESENTATIONS = {
  time: { type: 'time', format: 'shortTime' },
  'date-time': { type: 'datetime-local', format: 'short' },
};

/**
 * The field for a time in all forms: the platform's own, which a phone opens as its wheels or clock. The control gets
 * ISO text with the offset of `displayTimezone`, on the day of the value that it held, or today:
 * "2025-03-03T13:05:00-05:00". With `clockTime` it holds "13:05". Emptied, it gives "".
 */
@Component({
  selector: 'pla-datetime-picker',
  imports: [ZuvInput, ZuvInputContainer, ZuvLabel],
  providers: [provideValueAccessor(() => DatetimePickerComponent)],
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

    /* Until it is edited, the time is written as everywhere in the app, and not as the device would. */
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
export class DatetimePickerComponent extends KitField<string> {
  private readonly dates = inject(DateFormatterService);

  readonly presentation = input<keyof typeof PRESENTATIONS>('time');
  /** Such as "h:mm a" or "HH:mm"; the language's own without one. */
  readonly displayFormat = input<string | null>();
  /** A name, "utc" or an offset; the device's zone without one. */
  readonly displayTimezone = input<string | null>();
  readonly clockTime = input(false, { transform: booleanAttribute });

  private readonly value = signal<DateValue | null>(null);
  /** Gives a time its day, also after the field was emptied. */
  private lastValue: DateValue | null = null;

  private readonly wallTime = computed(() => wallTimeOf(this.value(), this.displayTimezone()));
  protected readonly type = computed(() => PRESENTATIONS[this.presentation()].type);
  /** What the platform's field holds: "13:05", or "2025-03-03T13:05". */
  protected readonly entry = computed(() => this.wallTime()?.slice(this.type() === 'time' ? 11 : 0) ?? '');
  private readonly pattern = computed(
    () =>
      this.displayFormat()?.replace(/[YDA]/g, letter => letter.toLowerCase()) ||
      PRESENTATIONS[this.presentation()].format,
  );
  /** As UTC, so that the device's own changes of time play no part. */
  protected readonly text = computed(() =>
    this.wallTime() ? this.dates.format(`${this.wallTime()}:00Z`, this.pattern(), 'UTC') : null,
  );

  writeValue(value: DateValue | null): void {
    this.lastValue = value;
    this.value.set(value);
  }

  protected take(entry: string): void {
    // The element also tells what was written into it.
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
