/*
 * Shows a total of hours and, below it, a figure for each pay type, for either a whole period or
 * one day. `payPeriodView` picks the source of the details, and both figures prefer a ready-made
 * summary over adding up those details. Minutes become text only at the end, in `hours`.
 */
import { Component, computed, inject, input } from '@angular/core';
import {
  VaqTimeHelperService,
  type VaqTimesheet,
  type VaqTimesheetConfigGroup,
  type VaqTimesheetDay,
} from '@tovira/time/vaq';
import { PlaSharedModule } from '@tovira/ui';
import { minutesOf, totalsBy, type VaqMinutesSummary, type VaqTotal } from '../core/totals';
import { VaqEntryTextsService, type DurationOption } from '../core/vaq-entry-texts.service';

/** The hours of a period or a day, and their shares by pay type. */
@Component({
  selector: 'vaq-timesheet-summary-bar',
  imports: [PlaSharedModule],
  template: `
    <pla-figure [label]="'vaq.ta.page.employee.timesheet.summary.total' | translate">{{ hours(total()) }}</pla-figure>
    @if (payTypes().length) {
      <div class="pla-columns">
        @for (payType of payTypes(); track payType.item.code) {
          <pla-figure [label]="labelOf(payType)">{{ hours(payType.value) }}</pla-figure>
        }
      </div>
    }
  `,
  styles: `
    :host {
      --pla-figure-size: 2rem;
      display: block;
    }
    div {
      --pla-figure-size: 1rem;
      border-top: var(--pla-line);
    }
  `,
})
export class VaqTimesheetSummaryBarComponent {
  private readonly texts = inject(VaqEntryTextsService);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);

  /**
   * Switches between all days of `timesheet` and the single `timesheetDay`.
   */
  readonly payPeriodView = input.required<boolean>();
  /** The pay types of the period. A day shows its own share of them. */
  readonly payTypeSummaries = input<VaqTotal[] | null>();
  readonly timesheetConfigGroup = input<VaqTimesheetConfigGroup | null>();
  readonly timesheetMinutesSummary = input<VaqMinutesSummary | null>();
  readonly timesheet = input<VaqTimesheet | null>();
  readonly timesheetDay = input<VaqTimesheetDay | null>();
  readonly durationTimeFormatDisplayOption = input<DurationOption>();

  /**
   * Flattens the days of a period into one list, so that the sums below need not know the view. A
   * missing timesheet or day gives an empty list.
   */
  private readonly details = computed(
    () =>
      (this.payPeriodView() ? this.timesheet()?.days.flatMap(day => day.details) : this.timesheetDay()?.details) ?? [],
  );
  /**
   * A given summary wins in both views: 450 paid and 30 unpaid minutes make 480.
   */
  protected readonly total = computed(() => {
    const summary = this.timesheetMinutesSummary();
    return summary ? summary.paid + summary.unpaid : minutesOf(this.details());
  });
  /**
   * A day ignores the summaries of the period and adds up its own details. In a period, an empty
   * list of summaries still counts as given, so no columns appear.
   */
  protected readonly payTypes = computed(
    () => (this.payPeriodView() && this.payTypeSummaries()) || totalsBy('payType', this.details()),
  );

  protected hours(minutes: number): string {
    return this.texts.duration(minutes, this.durationTimeFormatDisplayOption());
  }

  protected labelOf({ item }: VaqTotal): string {
    return this.vaqTimeHelperService.laborMetricDisplayFilter(item, this.timesheetConfigGroup()?.payTypeDisplayType);
  }
}
