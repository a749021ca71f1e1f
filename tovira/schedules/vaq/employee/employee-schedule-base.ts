/*
 * Holds the store selections that two schedule components have in common, and the two dialogs
 * either of them can open. Streams feed templates and one-time reads, while signals supply values
 * looked up at the moment a dialog opens. Both dialog components are imported on demand.
 */
import { inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { FormOpener } from '@tovira/ui';
import { combineLatest, filter, take } from 'rxjs';
import { dayInZone } from '../core/schedule-dates';
import * as Selectors from './employee-schedule.selectors';

/** Shared by the header and the body of the user's schedule. */
export abstract class EmployeeScheduleBase {
  protected readonly store = inject(Store);
  protected readonly forms = inject(FormOpener);

  protected readonly currentScheduleTeamId$ = this.store.select(Selectors.selectCurrentScheduleTeamId);
  protected readonly filterDateRange$ = this.store.select(Selectors.selectEmployeeDateRange);
  protected readonly timeZone$ = this.store.select(Selectors.selectEmployeeTimeZone);
  protected readonly loading$ = this.store.select(Selectors.selectEmployeeScheduleLoading);
  protected readonly teamConfig = this.store.selectSignal(Selectors.selectEmployeeTeamConfig);
  protected readonly teamManagerships = this.store.selectSignal(Selectors.selectTeamManagerships);

  viewChangeRequests(): void {
    // Waits for the first time zone that is set, so a click made before it has loaded opens the
    // dialog a little later; without take(1), a later change of zone would open it again.
    this.timeZone$.pipe(filter(Boolean), take(1)).subscribe(timezone => {
      void this.forms.open(
        () => import('../requests/change-requests.component').then(file => file.VaqChangeRequestsComponent),
        {
          teamManagerships: this.teamManagerships(),
          isManagerApprovalRequired: this.teamConfig()?.managerApprovalRequiredForShiftSwapEnabled,
          timezone,
        },
      );
    });
  }

  protected openCoworkers(teamName: string | undefined, initialDate?: string): void {
    combineLatest([this.filterDateRange$, this.timeZone$, this.currentScheduleTeamId$])
      .pipe(take(1))
      .subscribe(([range, timezone, scheduleTeamId]) => {
        // Nothing is awaited here: take(1) has used up the first combination, so a click while one
        // of the three is missing does nothing.
        if (!range || !timezone || !scheduleTeamId) return;
        // The same instant can fall on different dates in different zones, so the schedule's zone
        // decides the days.
        const [start, end] = [dayInZone(range.start, timezone), dayInZone(range.end, timezone)];
        void this.forms.open(
          () => import('./coworker-schedule.component').then(file => file.VaqCoworkerScheduleComponent),
          {
            start,
            end,
            teamName,
            scheduleTeamId,
            timezone,
            initialDate,
          },
        );
      });
  }
}
