import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import {
  AddNoteToScheduleDay,
  AddNoteToScheduleDayFailure,
  AddNoteToScheduleDaySuccess,
  AddNoteToScheduleDayWithoutPLS,
  ChangeScheduleStatus,
  ChangeScheduleStatusFailure,
  ChangeScheduleStatusSuccess,
  ChangeScheduleStatusWithoutPLS,
  CopySchedule,
  CopyScheduleFailure,
  CopyScheduleSuccess,
  CreateSchedule,
  CreateScheduleFailure,
  CreateScheduleSuccess,
  DeleteShift,
  DeleteShiftFailure,
  DeleteShiftSuccess,
  LoadScheduleTeamSchedules,
  LoadTeamSchedules,
  ScheduleTemplateSelected,
  UpsertShifts,
  UpsertShiftsFailure,
  UpsertShiftsSuccess,
  type ScheduleRange,
  type ScheduleTeamId,
  type VaqSchedule,
  type VaqScheduleStatus,
} from '@tovira/time/vaq';
import { EMPTY, map, mergeMap, type Observable } from 'rxjs';
import { calendarDatesOf } from '../core/schedule-dates';
import { ScheduleEffectsBase, toast } from '../core/schedule-effects-base';
import { VaqScheduleService } from '../core/schedule.services';
import { selectCurrentTeamSchedule, selectShownTeamWeek, selectTeamScheduleRange } from './team-schedule.selectors';

type TeamWeek = ScheduleTeamId & ScheduleRange;

/** A manager's changes to a team's schedule. Each one ends with a toast and a reload of the week. */
@Injectable()
export class VaqTeamScheduleChangeEffects extends ScheduleEffectsBase {
  private readonly schedules = inject(VaqScheduleService);
  private readonly schedule = this.store.selectSignal(selectCurrentTeamSchedule);
  private readonly range = this.store.selectSignal(selectTeamScheduleRange);
  private readonly week = this.store.selectSignal(selectShownTeamWeek);

  readonly createFromTemplate$ = createEffect(() =>
    this.actions.pipe(
      ofType(ScheduleTemplateSelected),
      map(({ payload }) => CreateSchedule(payload)),
    ),
  );

  readonly createSchedule$ = createEffect(() =>
    this.actions.pipe(
      ofType(CreateSchedule),
      mergeMap(({ payload: { templateId } }) =>
        this.inShownWeek(week =>
          this.settle(
            this.schedules.createSchedule({
              scheduleTeam: { id: week.scheduleTeamId },
              ...calendarDatesOf(week),
              ...(templateId && { template: { id: templateId } }),
            }),
            created => [
              CreateScheduleSuccess({ scheduleId: created }),
              toast('vaq.sched.mobile.page.schedule.create.successful', created.id),
              LoadTeamSchedules(week),
              LoadScheduleTeamSchedules({ scheduleTeamId: week.scheduleTeamId }),
            ],
            error => CreateScheduleFailure({ error }),
            'Unable to create the schedule for the requested dates',
          ),
        ),
      ),
    ),
  );

  readonly copySchedule$ = createEffect(() =>
    this.actions.pipe(
      ofType(CopySchedule),
      mergeMap(({ payload: { scheduleId, copyType } }) =>
        this.inShownWeek(week =>
          this.settle(
            this.schedules.copyScheduleWithoutPLS({
              schedule: { id: scheduleId },
              ...calendarDatesOf(week),
              copyType,
            }),
            copy => [
              CopyScheduleSuccess({ scheduleId: copy }),
              toast('vaq.sched.page.schedule.create.copySuccess', scheduleId),
              LoadTeamSchedules(week),
              LoadScheduleTeamSchedules({ scheduleTeamId: week.scheduleTeamId }),
            ],
            error => CopyScheduleFailure({ error }),
            'Unable to copy schedule',
          ),
        ),
      ),
    ),
  );

  readonly saveShift$ = createEffect(() =>
    this.actions.pipe(
      ofType(UpsertShifts),
      mergeMap(({ payload: { shiftRequest, isNewShift } }) =>
        this.inShownWeek(week =>
          this.settle(
            this.schedules.upsertShifts(shiftRequest),
            () => [
              UpsertShiftsSuccess(),
              toast(
                isNewShift
                  ? 'vaq.sched.page.schedule.shift.notification.create.successful'
                  : 'vaq.sched.page.schedule.shift.notification.update.successful',
                week.scheduleTeamId,
              ),
              LoadTeamSchedules(week),
            ],
            error => UpsertShiftsFailure({ error }),
            'Unable to upsert the shift',
          ),
        ),
      ),
    ),
  );

  readonly deleteShift$ = createEffect(() =>
    this.actions.pipe(
      ofType(DeleteShift),
      mergeMap(({ payload: { shiftId } }) =>
        this.inShownWeek(week =>
          this.settle(
            this.schedules.deleteShift(shiftId),
            () => [
              DeleteShiftSuccess(),
              toast('vaq.sched.page.schedule.shift.notification.delete.successful', week.scheduleTeamId),
              LoadTeamSchedules(week),
            ],
            error => DeleteShiftFailure({ error }),
            'Unable to delete the shift',
          ),
        ),
      ),
    ),
  );

  readonly addNote$ = createEffect(() =>
    this.actions.pipe(
      ofType(AddNoteToScheduleDayWithoutPLS),
      mergeMap(({ payload: { scheduleId, dayId, comment } }) =>
        this.inShownWeek(week =>
          this.addNote(this.schedules.addNoteToScheduleDayWithoutPLS(scheduleId, dayId, comment), week),
        ),
      ),
    ),
  );

  readonly addNoteByTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(AddNoteToScheduleDay),
      mergeMap(({ payload: { scheduleTeam, dayId, comment } }) => {
        const range = this.range();
        if (!range) return EMPTY;
        const { startDate, endDate } = calendarDatesOf(range);
        return this.addNote(this.schedules.addNoteToScheduleDay(scheduleTeam, dayId, startDate, endDate, comment), {
          scheduleTeamId: scheduleTeam.id,
          ...range,
        });
      }),
    ),
  );

  readonly changeStatus$ = createEffect(() =>
    this.actions.pipe(
      ofType(ChangeScheduleStatusWithoutPLS),
      mergeMap(({ payload: { postStatus } }) =>
        this.changeStatus(({ id }) => this.schedules.changeScheduleStatusWithoutPLS(id, postStatus)),
      ),
    ),
  );

  readonly changeStatusByTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(ChangeScheduleStatus),
      mergeMap(({ payload: { postStatus } }) =>
        this.changeStatus(({ scheduleTeam, startDate, endDate }) =>
          this.schedules.changeScheduleStatus(scheduleTeam.id, postStatus, startDate, endDate),
        ),
      ),
    ),
  );

  /** Does nothing until a team and its week are shown. */
  private inShownWeek(change: (week: TeamWeek) => Observable<Action>): Observable<Action> {
    const week = this.week();
    return week ? change(week) : EMPTY;
  }

  private addNote(note$: Observable<void>, week: TeamWeek) {
    return this.settle(
      note$,
      () => [
        AddNoteToScheduleDaySuccess(),
        toast('vaq.sched.page.request.scheduleChange.comment.successful', week.scheduleTeamId),
        LoadTeamSchedules(week),
      ],
      error => AddNoteToScheduleDayFailure({ error }),
      'Unable to add note to the schedule day',
    );
  }

  private changeStatus(send: (schedule: VaqSchedule) => Observable<{ status: VaqScheduleStatus }>) {
    const schedule = this.schedule();
    const range = this.range();
    if (!schedule || !range) return EMPTY;
    const scheduleTeamId = schedule.scheduleTeam.id;
    return this.settle(
      send(schedule),
      statusUpdated => [
        ChangeScheduleStatusSuccess({ statusUpdated }),
        toast('vaq.sched.page.schedule.status.successful', scheduleTeamId),
        LoadTeamSchedules({ scheduleTeamId, ...range }),
      ],
      error => ChangeScheduleStatusFailure({ error }),
      'Unable to change the status of the schedule',
    );
  }
}
