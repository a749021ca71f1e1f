import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import * as Time from '@tovira/time';
import { groupBy, map, mergeMap, switchMap } from 'rxjs';
import { ScheduleEffectsBase } from './schedule-effects-base';
import { VaqScheduleTeamService } from './schedule.services';

/** A manager's changes to a team's schedule that have failed. */
export const TEAM_SCHEDULE_WRITE_FAILURES = [
  Time.CreateScheduleFailure,
  Time.CopyScheduleFailure,
  Time.UpsertShiftsFailure,
  Time.DeleteShiftFailure,
  Time.AddNoteToScheduleDayFailure,
  Time.ChangeScheduleStatusFailure,
] as const;

/** What the employee's and the manager's screens share. */
@Injectable()
export class VaqScheduleEffects extends ScheduleEffectsBase {
  private readonly teams = inject(VaqScheduleTeamService);

  readonly loadConfiguration$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadScheduleTeamData, Time.LoadEmployeeScheduleTeamData),
      groupBy(({ payload }) => payload.scheduleTeamId),
      mergeMap(
        switchMap(({ payload: { scheduleTeamId } }) =>
          this.load(
            this.teams.getConfiguration(scheduleTeamId),
            config => Time.ScheduleTeamConfigLoaded({ scheduleTeamId, config }),
            'Unable to load the configuration of the schedule team',
            ({ error }) => Time.LoadScheduleTeamConfigFailure({ scheduleTeamId, error }),
          ),
        ),
      ),
    ),
  );

  readonly loadLaborMetrics$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadScheduleTeamExtras, Time.LoadEmployeeScheduleTeamExtras),
      groupBy(({ payload }) => payload.scheduleTeamId),
      mergeMap(
        switchMap(({ payload: { scheduleTeamId } }) =>
          this.load(
            this.teams.getLaborMetrics(scheduleTeamId),
            laborMetrics => Time.ScheduleTeamLaborMetricsLoaded({ scheduleTeamId, laborMetrics }),
            'Unable to load the labor metrics of the schedule team',
            ({ error }) => Time.LoadScheduleTeamLaborMetricsFailure({ scheduleTeamId, error }),
          ),
        ),
      ),
    ),
  );

  /** The forms have closed by the time a refusal comes. */
  readonly tellFailedWrite$ = createEffect(() =>
    this.actions.pipe(
      ofType(
        ...TEAM_SCHEDULE_WRITE_FAILURES,
        Time.AcknowledgeScheduleFailure,
        Time.SubmitScheduleChangeRequestFailure,
        Time.DecideScheduleChangeRequestFailure,
        Time.SaveAvailabilityFailure,
      ),
      map(({ payload }) => this.failureToast(payload.error)),
    ),
  );
}
