/*
 * Shows one schedule entry compactly, for use wherever a shift is listed. The first line holds the
 * times, or "full day". For the second line the first match wins: several details, then an
 * absence, then the job of the first detail. If none applies, that line is left out.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { PtaTimePipe, type PtaScheduleShift } from '@tovira/time/pta';
import { hasMultipleDetails, isFullDay, isOffShift, offCode } from './schedule-entries';

/** An entry in two lines: its times, then its job or the kind of absence. */
@Component({
  selector: 'pta-shift-lines',
  imports: [PtaTimePipe, TranslatePipe],
  template: `
    @let entry = shift();
    <span class="times">
      @if (isFullDay()) {
        {{ 'pta.schedule.full_day' | translate }}
      } @else {
        <span>{{ { date: entry.startTime, withMeridiem: true } | ptaTime }}</span> –
        <span>{{ { date: entry.endTime, withMeridiem: true } | ptaTime }}</span>
      }
    </span>
    @if (hasMultipleDetails()) {
      <span class="what">{{ 'pta.schedule.multiple_details' | translate }}</span>
    } @else if (isOffShift()) {
      <span class="what">{{ offCode() ?? ('pta.schedule.off' | translate) }}</span>
    } @else if (entry.details?.[0]?.job?.locName; as job) {
      <span class="what">{{ job }}</span>
    }
  `,
  styles: `
    :host {
      display: grid;
      line-height: 1.4;
    }

    .times {
      font-weight: 600;
    }

    .times span {
      white-space: nowrap;
    }

    .what {
      color: var(--pla-quiet);
      font-size: 0.875rem;
      overflow-wrap: anywhere;
    }
  `,
})
export class PtaShiftLinesComponent {
  readonly shift = input.required<PtaScheduleShift>();

  /**
   * Inside the arrow function, `isFullDay` is the imported function, while the member of the same
   * name is reached only through `this`. The same goes for the three fields below.
   */
  protected readonly isFullDay = computed(() => isFullDay(this.shift()));
  protected readonly isOffShift = computed(() => isOffShift(this.shift()));
  /**
   * May have no value even for an absence, in which case the template falls back to the general
   * text for being off.
   */
  protected readonly offCode = computed(() => offCode(this.shift()));
  protected readonly hasMultipleDetails = computed(() => hasMultipleDetails(this.shift()));
}
