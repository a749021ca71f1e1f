/*
 * Loads the configuration and the labor metrics of schedule teams when a screen asks for them.
 * Both effects split the actions by team, call the team service and let settle turn the outcome
 * into a loaded or a failure action. Those actions carry the team's id, so that results of several
 * teams can be told apart.
 */
import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import {
  AddNoteToScheduleDayFailure,
  ChangeScheduleStatusFailure,
  CopyScheduleFailure,
  CreateScheduleFailure,
  DeleteShiftFailure,
  LoadEmployeeScheduleTeamData,
  LoadEmployeeScheduleTeamExtras,
  LoadScheduleTeamConfigFailure,
  LoadScheduleTeamData,
  LoadScheduleTeamExtras,
  LoadScheduleTeamLaborMetricsFailure,
  ScheduleTeamConfigLoaded,
  ScheduleTeamLaborMetricsLoaded,
  UpsertShiftsFailure,
} from '@tovira/time/vaq';
import { groupBy, mergeMap, switchMap } from 'rxjs';
import { ScheduleEffectsBase } from './schedule-effects-base';
import { VaqScheduleTeamService } from './schedule.services';

/** The failures of a manager's changes to a team's schedule. */
export const TEAM_SCHEDULE_WRITE_FAILURES = [
  CreateScheduleFailure,
  CopyScheduleFailure,
  UpsertShiftsFailure,
  DeleteShiftFailure,
  AddNoteToScheduleDayFailure,
  ChangeScheduleStatusFailure,
] as const;

/** The effects shared by the employee's and the manager's screens. */
@Injectable()
export class VaqScheduleEffects extends ScheduleEffectsBase {
  private readonly teams = inject(VaqScheduleTeamService);

  /**
   * The inner switchMap has no source of its own: it is the function that mergeMap applies to the
   * stream of one team. Requests for A, B and A again leave B's and the second of A running. A
   * single switchMap over all actions would cancel B as well.
   */
  readonly loadConfiguration$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadScheduleTeamData, LoadEmployeeScheduleTeamData),
      groupBy(({ payload }) => payload.scheduleTeamId),
      mergeMap(
        switchMap(({ payload: { scheduleTeamId } }) =>
          this.settle(
            this.teams.getConfiguration(scheduleTeamId),
            config => ScheduleTeamConfigLoaded({ scheduleTeamId, config }),
            error => LoadScheduleTeamConfigFailure({ scheduleTeamId, error }),
            'Unable to load the configuration of the schedule team',
          ),
        ),
      ),
    ),
  );

  /**
   * Starts from the extras actions, so the metrics load, and may fail, apart from the
   * configuration.
   */
  readonly loadLaborMetrics$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadScheduleTeamExtras, LoadEmployeeScheduleTeamExtras),
      groupBy(({ payload }) => payload.scheduleTeamId),
      mergeMap(
        switchMap(({ payload: { scheduleTeamId } }) =>
          this.settle(
            this.teams.getLaborMetrics(scheduleTeamId),
            laborMetrics => ScheduleTeamLaborMetricsLoaded({ scheduleTeamId, laborMetrics }),
            error => LoadScheduleTeamLaborMetricsFailure({ scheduleTeamId, error }),
            'Unable to load the labor metrics of the schedule team',
          ),
        ),
      ),
    ),
  );
}
