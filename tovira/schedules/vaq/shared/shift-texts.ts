import { Injectable, inject } from '@angular/core';
import { VaqTimeHelperService, type VaqChoice, type VaqShift } from '@tovira/time/vaq';
import { PlaDatePipe } from '@tovira/ui';
import { dayInZone, deviceTimeZone } from '../core/schedule-dates';

export interface LaborMetricEntry extends VaqChoice {
  /** The code of the metric. */
  key: string;
}

export const laborMetricEntriesOf = (lmMap: VaqShift['lmMap']): LaborMetricEntry[] =>
  Object.entries(lmMap).flatMap(([key, choice]) => (choice ? [{ ...choice, key }] : []));

/** Describes a shift in words. */
@Injectable({ providedIn: 'root' })
export class VaqShiftTexts {
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly dates = inject(PlaDatePipe);

  /** Marks a start or end that isn't on the shift's day. */
  getTimeText(startTime: string, endTime: string, date: string, timeZone?: string | null): string {
    return this.vaqTimeHelperService.formatTimeBasedOffCurrentDate(startTime, endTime, date, timeZone);
  }

  getDateText(date: string): string {
    return this.dates.transform(date, 'materialDate');
  }

  getShiftDateTime({ startTime, endTime, ...shift }: VaqShift, timeZone?: string | null): string {
    // The shifts of requests come without the day of their schedule.
    const date = shift.date ?? dayInZone(startTime, timeZone ?? deviceTimeZone());
    return `${this.getDateText(date)}, ${this.getTimeText(startTime, endTime, date, timeZone)}`;
  }

  getLaborMetrics(lmMap: VaqShift['lmMap'], displayType?: string | null): string {
    return laborMetricEntriesOf(lmMap)
      .map(entry => this.vaqTimeHelperService.laborMetricDisplayFilter(entry, displayType))
      .join(' · ');
  }
}
