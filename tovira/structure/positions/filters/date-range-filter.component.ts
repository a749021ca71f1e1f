/*
 * Wraps a date range picker in an accordion panel for use inside the filter drawers. The value
 * stays in the picker: a drawer calls show to fill it in and read to fetch it when the user
 * applies, while edited only signals that something changed.
 */
import { Component, ElementRef, input, output, viewChild } from '@angular/core';
import { ZuvAccordion, ZuvAccordionPanel, ZuvDateRangePicker } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { LAST_DAY } from '@tovira/ui/forms/date-limit.directive';
import type { Bounds } from './drawer';

/** A panel with an optional start date and an optional end date. */
@Component({
  selector: 'bs-pa-date-range-filter',
  imports: [TranslatePipe, ZuvAccordion, ZuvAccordionPanel, ZuvDateRangePicker],
  template: `
    <zuv-accordion headingStyle="small">
      <zuv-accordion-panel [header]="heading()">
        <zuv-date-range-picker
          #picker
          minDate="1900-01-01"
          [maxDate]="maxDate"
          [startDateLabel]="'cxhr.positionStructure.positionHistory.fromLabel' | translate"
          [endDateLabel]="'cxhr.positionStructure.positionHistory.toLabel' | translate"
          (zuvRangeChange)="edited.emit()" />
      </zuv-accordion-panel>
    </zuv-accordion>
  `,
  styleUrl: './drawer.css',
})
export class DateRangeFilterComponent {
  readonly heading = input.required<string>();
  /**
   * Carries no value; a parent that needs the dates calls read.
   */
  readonly edited = output();

  /**
   * Reads the ElementRef because getDates, setStartDate and the other methods are called on the
   * custom element itself.
   */
  private readonly picker = viewChild.required<unknown, ElementRef<HTMLZuvDateRangePickerElement>>('picker', {
    read: ElementRef,
  });
  protected readonly maxDate = LAST_DAY;

  /** Reads the value from the date picker, whose change event comes late. Null while it shows an error. */
  async read(): Promise<Bounds | null> {
    const picker = this.picker().nativeElement;
    const error = await picker.getErrorDetail();
    // An empty date becomes undefined below, so a range with only an end comes back with no start,
    // which countRanges still counts as one filter.
    const { startDate: start, endDate: end } = await picker.getDates();
    return error.start || error.end ? null : { start: start || undefined, end: end || undefined };
  }

  /**
   * Clears first, because only the given bounds are set afterwards. Without that, showing a range
   * with only an end would leave the start of the previous range standing.
   */
  async show({ start, end }: Bounds): Promise<void> {
    const picker = this.picker().nativeElement;
    await picker.clearDates();
    if (start) await picker.setStartDate(start);
    if (end) await picker.setEndDate(end);
  }
}
