/*
 * Shows a period, a single day or both as text, followed by optional arrow buttons. It keeps no
 * date of its own: an arrow emits an event, and the text changes once the parent passes new
 * inputs. A range with both ends is formatted as a range, while one with a single known end
 * becomes a "from" or "until" sentence. The text is a polite live region, so screen readers
 * announce the new period after a tap.
 */
import { Component, booleanAttribute, computed, input, output } from '@angular/core';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { DateRangePipe, PlaDatePipe, endsOf, type DateRangeValue } from '../formats/date.pipe';
import type { DateValue } from '../formats/local-days';

/**
 * The period that a page shows, with arrows. The page changes the period when they are tapped. Put further buttons
 * inside.
 */
@Component({
  selector: 'pla-date-range-toolbar',
  imports: [DateRangePipe, PlaDatePipe, TranslatePipe, ZuvButton, ZuvIcon],
  template: `
    <div class="bar">
      <div class="text" aria-live="polite">
        @if (dateRange()) {
          <p>
            @if (openRange(); as open) {
              {{ open.key | translate: { date: open.day | plaDate: null : timeZone() } }}
            } @else {
              {{ dateRange() | plaDateRange: timeZone() }}
            }
          </p>
        }
        @if (date()) {
          <p>{{ date() | plaDate: 'materialDate' : timeZone() }}</p>
        }
      </div>
      @if (showPreviousArrow()) {
        <zuv-button
          emphasis="low"
          iconOnly
          [attr.aria-label]="(date() ? 'mobile.dateRange.previousDay' : 'mobile.dateRange.previous') | translate"
          [disabled]="disablePreviousArrow()"
          (zuvMenuTrigger)="back()">
          <zuv-icon slot="icon-only" name="paginate-left" flipRtl />
        </zuv-button>
      }
      @if (showNextArrow()) {
        <zuv-button
          emphasis="low"
          iconOnly
          [attr.aria-label]="(date() ? 'mobile.dateRange.nextDay' : 'mobile.dateRange.next') | translate"
          [disabled]="disableNextArrow()"
          (zuvMenuTrigger)="forward()">
          <zuv-icon slot="icon-only" name="paginate-right" flipRtl />
        </zuv-button>
      }
      <ng-content />
    </div>
  `,
  styleUrl: './stepper-bar.css',
})
export class DateRangeToolbarComponent {
  readonly dateRange = input<DateRangeValue | null>();
  /**
   * If set, the arrows are named after days instead of periods, even when a range is shown as
   * well.
   */
  readonly date = input<DateValue | null>();
  /**
   * Applies to the range, to an open range's one known day and to the single day alike.
   */
  readonly timeZone = input<string | null>();
  /**
   * Hiding an arrow takes its button out of the page, while the disabling inputs leave it in
   * place. With `booleanAttribute`, the bare attribute and "true" both mean true, and "false"
   * means false.
   */
  readonly showPreviousArrow = input(true, { transform: booleanAttribute });
  readonly showNextArrow = input(true, { transform: booleanAttribute });
  readonly disablePreviousArrow = input(false, { transform: booleanAttribute });
  readonly disableNextArrow = input(false, { transform: booleanAttribute });
  readonly moveBack = output();
  readonly moveForward = output();

  /** While a period is loading, the page may only know on which day it begins or ends. */
  protected readonly openRange = computed(() => {
    // Null tells the template to format the range as a whole, which happens when both ends are
    // known or neither is. With a start alone, the result holds the "from" key, and the template
    // fills the day into that sentence as `date`.
    const [start, end] = endsOf(this.dateRange() ?? []);
    if (start) return end ? null : { key: 'mobile.dateRange.from', day: start };
    return end ? { key: 'mobile.dateRange.until', day: end } : null;
  });

  /**
   * Does not look at `disablePreviousArrow`, which acts on the button alone, so a direct call
   * emits regardless.
   */
  back(): void {
    this.moveBack.emit();
  }

  forward(): void {
    this.moveForward.emit();
  }
}
