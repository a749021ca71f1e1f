/*
 * Connects the date range picker to Angular forms through two directives on the same element. One
 * writes start and end into the picker and passes its change events on as a `DateRange`; the other
 * asks the picker for its error codes and turns them into form errors. An error event from the
 * picker makes the form validate again.
 */
import { Directive, ElementRef, HostListener, forwardRef, inject } from '@angular/core';
import { AsyncValidator, NG_ASYNC_VALIDATORS, ValidationErrors } from '@angular/forms';
import { ZuvValueAccessor, detailOf, provideValueAccessor, syncControlClasses } from './value-accessor';

export interface DateRange {
  start: string | null;
  end: string | null;
  invalidDatesInRange?: unknown;
}

interface DateRangePicker extends HTMLElement {
  setStartDate(date: string | null): Promise<void>;
  setEndDate(date: string | null): Promise<void>;
  /** Codes of what is wrong with each entry; empty when nothing is. */
  getErrorDetail(): Promise<{ start?: string | null; end?: string | null }>;
}

@Directive({
  selector: 'zuv-date-range-picker',
  providers: [provideValueAccessor(() => ZuvDateRangeValueAccessor)],
})
export class ZuvDateRangeValueAccessor extends ZuvValueAccessor<DateRangePicker> {
  override writeValue(range: unknown): void {
    if (range) void this.writeRange(range as DateRange);
  }

  private async writeRange({ start, end }: DateRange): Promise<void> {
    // The setters are awaited in turn, so the control classes are synced only after both have
    // resolved.
    await this.host.setStartDate(start);
    await this.host.setEndDate(end);
    syncControlClasses(this.host);
  }

  @HostListener('zuvRangeChange', ['$event'])
  protected handleChange(event: Event): void {
    this.handleChangeEvent(detailOf<DateRange>(event));
  }
}

/** Reports the picker's own date errors as errors of the form: "start:<code>" and "end:<code>". */
@Directive({
  selector: 'zuv-date-range-picker',
  // Asynchronous because the picker returns a promise, which Angular ignores in synchronous validators.
  providers: [{ provide: NG_ASYNC_VALIDATORS, multi: true, useExisting: forwardRef(() => ZuvDateRangeValidator) }],
})
export class ZuvDateRangeValidator implements AsyncValidator {
  private readonly host = inject<ElementRef<DateRangePicker>>(ElementRef).nativeElement;
  /**
   * Does nothing until Angular registers its callback, so an earlier error event has no effect.
   */
  private onValidatorChange = () => {};

  async validate(): Promise<ValidationErrors> {
    const { start, end } = await this.host.getErrorDetail();
    // A start code of "tooEarly" gives the key "start:tooEarly" with the value true; an empty code
    // adds no key.
    return { ...(start && { [`start:${start}`]: true }), ...(end && { [`end:${end}`]: true }) };
  }

  registerOnValidatorChange(onValidatorChange: () => void): void {
    this.onValidatorChange = onValidatorChange;
  }

  @HostListener('zuvErrorChange')
  protected validateAgain(): void {
    // The picker's errors can change without a new form value, so the form has to be told.
    this.onValidatorChange();
  }
}
