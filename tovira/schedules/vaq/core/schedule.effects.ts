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
  private readonly texts = inject(Time.VaqTimeHelperService);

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

  /** Forms tell their refusals themselves. */
  readonly tellFailedWrite$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.CreateScheduleFailure, Time.ChangeScheduleStatusFailure, Time.AcknowledgeScheduleFailure),
      map(({ payload: { error } }) =>
        Time.changeFailedToast(
          error,
          'vaq.sched.mobile.error.notSaved',
          this.texts.getErrorMessageTranslated(error, 'sched'),
        ),
      ),
    ),
  );
}
