import { Component, computed, inject, input, signal } from '@angular/core';
import { provideValueAccessor } from '@bindings/forms';
import { ZuvIcon, ZuvInput, ZuvInputContainer, ZuvLabel } from '@bindings/generated/elements';
import { DateFormatterService } from '@frame/ui/date-formatter.service';
import { ModalController, oneAtATime } from '@frame/ui/overlays';
import type { DateValue } from '../formats/local-days';
import { DisplayInputDirective } from './display-input.directive';
import { KitField } from './kit-field';
import { wallTimeOf, withOffset } from './zoned-time';

const DEFAULT_FORMATS = { time: 'shortTime', date: 'mediumDate', 'date-time': 'short' };

/**
 * A time of day, shown and picked in a zone. The control gets ISO text with that zone's offset, on the day of the value
 * that it held, or today: "2025-03-03T13:05:00-05:00".
 */
@Component({
  selector: 'pla-datetime-picker',
  imports: [DisplayInputDirective, ZuvIcon, ZuvInput, ZuvInputContainer, ZuvLabel],
  providers: [provideValueAccessor(() => DatetimePickerComponent)],
  template: `
    <zuv-input-container noBottomMargin>
      <zuv-label>{{ label() }}</zuv-label>
      <zuv-input
        plaDisplayInput
        [value]="text()"
        [placeholder]="placeholder()"
        [required]="isRequired()"
        [disabled]="isDisabled()"
        [error]="isWrong()" />
      <zuv-icon
        slot="end"
        aria-hidden="true"
        [name]="presentation() === 'time' ? 'time-outline' : 'calendar-outline'" />
    </zuv-input-container>
    <button
      type="button"
      class="down-arrow"
      aria-haspopup="dialog"
      [disabled]="isDisabled()"
      [attr.aria-label]="(label() ?? '') + ' ' + text()"
      [attr.aria-describedby]="formItem?.messageId"
      (click)="presentDatetimePicker()"></button>
  `,
  styleUrl: './picker-field.css',
  styles: 'button { width: 100%; background: none; }',
})
export class DatetimePickerComponent extends KitField<string> {
  private readonly modals = inject(ModalController);
  private readonly dates = inject(DateFormatterService);

  readonly presentation = input<keyof typeof DEFAULT_FORMATS>('time');
  /** Such as "h:mm a" or "HH:mm"; the language's own without one. */
  readonly displayFormat = input<string | null>();
  /** A name, "utc" or an offset; the device's zone without one. */
  readonly displayTimezone = input<string | null>();

  private readonly value = signal<DateValue | null>(null);
  private readonly wallTime = computed(() => wallTimeOf(this.value(), this.displayTimezone()));
  private readonly pattern = computed(
    () =>
      this.displayFormat()?.replace(/[YDA]/g, letter => letter.toLowerCase()) || DEFAULT_FORMATS[this.presentation()],
  );
  /** As UTC, so that the device's own changes of time play no part. */
  protected readonly text = computed(() =>
    this.wallTime() ? this.dates.format(`${this.wallTime()}:00Z`, this.pattern(), 'UTC') : '',
  );

  readonly presentDatetimePicker = oneAtATime(async () => {
    const wallTime = this.wallTime() ?? wallTimeOf(Date.now(), this.displayTimezone())!;
    const format = this.displayFormat();
    const modal = await this.modals.create({
      component: (await import('./datetime-dialog.component')).DatetimeDialogComponent,
      componentProps: {
        label: this.label()?.replace(/ \*$/, ''),
        value: wallTime,
        presentation: this.presentation(),
        hourCycle: format ? (format.includes('H') ? 'h23' : 'h12') : undefined,
      },
      cssClass: 'pla-datetime-modal',
      htmlAttributes: { 'aria-label': this.label() },
    });
    void modal.onWillDismiss<string>().then(({ data }) => {
      if (!data) return;
      const picked = withOffset(data.slice(0, 16), this.displayTimezone());
      this.value.set(picked);
      this.commit(picked);
    });
    await modal.present();
  });

  writeValue(value: DateValue | null): void {
    this.value.set(value);
  }
}
