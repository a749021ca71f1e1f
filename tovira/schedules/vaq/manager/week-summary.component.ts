/*
 * Shows a total and a row for each day, all taken from the streams its parent passes in. The same
 * comparison decides on the warning for the total and for the days. The summary type only changes
 * how a day's warning looks: target hours get a line of text, the other types an icon and a
 * coloured figure.
 */
import { Component, Input } from '@angular/core';
import type { ScheduleRange } from '@tovira/time/vaq';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import type { Observable } from 'rxjs';

export type ScheduleSummaryType = 'COST' | 'COVERAGE' | 'TARGET_HOURS';

/** A formatted figure, and the numbers behind it. */
export interface SummaryValue {
  /**
   * The only part that is displayed; the two numbers below serve the comparison alone.
   */
  text: string;
  actual: number;
  required: number;
}

/** One figure of the week: its total, and each day's share. */
@Component({
  selector: 'vaq-week-summary',
  imports: [PlaForms, PlaSharedModule],
  template: `
    @let week = startEndDates$ | async;
    <pla-form hideSubmitButton [title]="headerValue | translate" [subtitle]="[week?.from, week?.to] | plaDateRange">
      @if (totalValue$ | async; as total) {
        <div class="pla-surface pla-divided">
          <div class="pla-row person">
            <strong>{{ total.text }}</strong>
            @if (isWarningIcon(total)) {
              <zuv-icon
                name="warning"
                color="var(--zuv_sys_color_text_warning_onLight)"
                role="img"
                [attr.aria-label]="'vaq.sched.page.schedule.compliance.warning' | translate" />
            }
          </div>
          @for (day of perDayValue$ | async; track day.date) {
            @let isWarning = isWarningIcon(day.value);
            <div class="pla-row person">
              <div>
                <p [class.warning]="isWarning && !isTargetHours">{{ day.value.text }}</p>
                @if (isWarning && isTargetHours) {
                  <p class="warning">{{ 'vaq.sched.domain.time.notEnoughHours' | translate }}</p>
                }
                <small>{{ day.date | plaDate: 'materialDate' }}</small>
              </div>
              @if (isWarning && !isTargetHours) {
                <zuv-icon
                  name="warning"
                  color="var(--zuv_sys_color_text_warning_onLight)"
                  role="img"
                  [attr.aria-label]="'vaq.sched.page.schedule.compliance.warning' | translate" />
              }
            </div>
          }
        </div>
      }
    </pla-form>
  `,
  styleUrl: '../shared/person-row.css',
  styles: `
    .person {
      justify-content: space-between;
    }

    .warning {
      color: var(--zuv_sys_color_text_warning_onLight);
    }
  `,
})
export class VaqWeekSummaryComponent {
  @Input({ required: true }) summaryType!: ScheduleSummaryType;
  @Input({ required: true }) headerValue!: string;
  /**
   * While this has no value, the days stay hidden too, because their stream is read inside the
   * block for the total.
   */
  @Input({ required: true }) totalValue$!: Observable<SummaryValue | undefined>;
  /**
   * The rows are tracked by `date`, so a date should occur once.
   */
  @Input({ required: true }) perDayValue$!: Observable<{ value: SummaryValue; date: string }[] | undefined>;
  @Input({ required: true }) startEndDates$!: Observable<Partial<ScheduleRange>>;
  /** If false, warns about values above the required one instead. */
  @Input() warningActualLessThanRequired = false;

  protected get isTargetHours(): boolean {
    return this.summaryType === 'TARGET_HOURS';
  }

  /**
   * Both comparisons are strict, so meeting the requirement exactly gives no warning. With 40
   * required, 38 warns if `warningActualLessThanRequired` is true and 42 does not; if it is false,
   * it is the other way round.
   */
  protected isWarningIcon({ actual, required }: SummaryValue): boolean {
    return this.warningActualLessThanRequired ? actual < required : actual > required;
  }
}
