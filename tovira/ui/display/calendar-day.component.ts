/*
 * Formats one date twice through the same date pipe, once for each line of the tile, and updates
 * both when the input changes.
 */
import { Component, computed, inject, input } from '@angular/core';
import { PlaDatePipe } from '../formats/date.pipe';
import type { DateValue } from '../formats/local-days';

/** A day as a small tile: its number over its weekday. */
@Component({
  selector: 'pla-calendar-day',
  template: `
    <h2>{{ dayOfMonth() }}</h2>
    <p>{{ dayOfWeek() }}</p>
  `,
  styles: `
    :host {
      display: grid;
      flex: none;
      place-content: center;
      width: 2.5rem;
      height: 2.5rem;
      text-align: center;
    }

    h2,
    p {
      margin: 0;
      line-height: 1.2;
    }

    h2 {
      font-size: 1.25rem;
      font-weight: 600;
    }

    p {
      color: var(--pla-quiet);
      font-size: 0.75rem;
    }
  `,
})
export class CalendarDayComponent {
  /**
   * The pipe class needs a provider. Listing it in the component's `imports` would not make it
   * injectable.
   */
  private readonly dates = inject(PlaDatePipe);

  readonly date = input<DateValue | null>();
  readonly dayOfMonth = computed(() => this.dates.transform(this.date(), 'd'));
  /**
   * The abbreviated weekday: in English, 5 March 2025 gives "5" above and "Wed" here. Neither call
   * passes a time zone, so the pipe's default applies.
   */
  readonly dayOfWeek = computed(() => this.dates.transform(this.date(), 'EEE'));
}
