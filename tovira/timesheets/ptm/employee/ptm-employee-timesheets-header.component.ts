import { Component, computed, inject, linkedSignal } from '@angular/core';
import { injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import {
  getPtmEmployeeTimesheet,
  getPtmEmployeeTimesheetDateRange,
  getPtmIsTeamMemberTimesheet,
} from '@tovira/time/ptm';
import { PlaSharedModule, dayAfter } from '@tovira/ui';
import { periodSteps } from '../../period-steps';

type Period = { start: string; end: string } | null;

/** The employee's name, and the arrows to the other periods. */
@Component({
  selector: 'ptm-employee-timesheets-header',
  imports: [PlaSharedModule],
  template: `
    <pla-app-bar
      [defaultHref]="isTeamMember() ? '/team-timesheets' : '/home'"
      [pageTitle]="'mobile.home.timesheets' | translate"
      [subtitle]="isTeamMember() ? timesheet()?.employeeName : null" />
    @if (lastPeriod(); as last) {
      <pla-date-range-toolbar
        [dateRange]="requested()"
        (moveBack)="move(last.start, -1)"
        (moveForward)="move(last.end, 1)" />
    }
  `,
})
export class PtmEmployeeTimesheetsHeaderComponent {
  private readonly store = inject(Store);
  private readonly day = injectQuery('currentDate');

  protected readonly timesheet = this.store.selectSignal(getPtmEmployeeTimesheet);
  protected readonly isTeamMember = this.store.selectSignal(getPtmIsTeamMemberTimesheet);
  /** Null while it loads. */
  protected readonly period = this.store.selectSignal(getPtmEmployeeTimesheetDateRange);
  /** Keeps the arrows while the next period loads, so that they don't lose the focus. */
  protected readonly lastPeriod = linkedSignal<Period, Period>({
    source: this.period,
    computation: (period, previous) => period ?? previous?.value ?? null,
  });

  /** While another period loads, the day on which it begins or ends. */
  protected readonly requested = computed(() => {
    const [last, day] = [this.lastPeriod(), this.day()];
    if (this.period() || !last || !day) return last;
    return periodSteps({ startDate: last.start, endDate: last.end }, day).requested;
  });

  protected move(from: string, days: number): void {
    this.day.set(dayAfter(from, days));
  }
}
