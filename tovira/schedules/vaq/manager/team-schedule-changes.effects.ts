import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import * as Time from '@tovira/time';
import { EMPTY, map, mergeMap, type Observable } from 'rxjs';
import { calendarDatesOf } from '../core/schedule-dates';
import { ScheduleEffectsBase, toast } from '../core/schedule-effects-base';
import { VaqScheduleService } from '../core/schedule.services';
import { selectCurrentTeamSchedule, selectShownTeamWeek, selectTeamScheduleRange } from './team-schedule.selectors';

type TeamWeek = Time.ScheduleTeamId & Time.ScheduleRange;

/** A manager's changes to a team's schedule. Each one ends with a toast and a reload of the week. */
@Injectable()
export class VaqTeamScheduleChangeEffects extends ScheduleEffectsBase {
  private readonly schedules = inject(VaqScheduleService);
  private readonly schedule = this.store.selectSignal(selectCurrentTeamSchedule);
  private readonly range = this.store.selectSignal(selectTeamScheduleRange);
  private readonly week = this.store.selectSignal(selectShownTeamWeek);

  readonly createFromTemplate$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ScheduleTemplateSelected),
      map(({ payload }) => Time.CreateSchedule(payload)),
    ),
  );

  readonly createSchedule$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.CreateSchedule),
      mergeMap(({ payload: { templateId } }) =>
        this.inShownWeek(week =>
          this.write(
            this.schedules.createSchedule({
              scheduleTeam: { id: week.scheduleTeamId },
              ...calendarDatesOf(week),
              ...(templateId && { template: { id: templateId } }),
            }),
            created => [
              Time.CreateScheduleSuccess({ scheduleId: created }),
              toast('vaq.sched.mobile.page.schedule.create.successful', created.id),
              Time.LoadTeamSchedules(week),
              Time.LoadScheduleTeamSchedules({ scheduleTeamId: week.scheduleTeamId }),
            ],
            'Unable to create the schedule for the requested dates',
            Time.CreateScheduleFailure,
          ),
        ),
      ),
    ),
  );

  readonly copySchedule$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.CopySchedule),
      mergeMap(({ payload: { scheduleId, copyType } }) =>
        this.inShownWeek(week =>
          this.write(
            this.schedules.copyScheduleWithoutPLS({
              schedule: { id: scheduleId },
              ...calendarDatesOf(week),
              copyType,
            }),
            copy => [
              Time.CopyScheduleSuccess({ scheduleId: copy }),
              toast('vaq.sched.page.schedule.create.copySuccess', scheduleId),
              Time.LoadTeamSchedules(week),
              Time.LoadScheduleTeamSchedules({ scheduleTeamId: week.scheduleTeamId }),
            ],
            'Unable to copy schedule',
            Time.CopyScheduleFailure,
          ),
        ),
      ),
    ),
  );

  readonly saveShift$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.UpsertShifts),
      mergeMap(({ payload: { shiftRequest, isNewShift } }) =>
        this.inShownWeek(week =>
          this.write(
            this.schedules.upsertShifts(shiftRequest),
            () => [
              Time.UpsertShiftsSuccess(),
              toast(
                isNewShift
                  ? 'vaq.sched.page.schedule.shift.notification.create.successful'
                  : 'vaq.sched.page.schedule.shift.notification.update.successful',
                week.scheduleTeamId,
              ),
              Time.LoadTeamSchedules(week),
            ],
            'Unable to upsert the shift',
            Time.UpsertShiftsFailure,
          ),
        ),
      ),
    ),
  );

  readonly deleteShift$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.DeleteShift),
      mergeMap(({ payload: { shiftId } }) =>
        this.inShownWeek(week =>
          this.write(
            this.schedules.deleteShift(shiftId),
            () => [
              Time.DeleteShiftSuccess(),
              toast('vaq.sched.page.schedule.shift.notification.delete.successful', week.scheduleTeamId),
              Time.LoadTeamSchedules(week),
            ],
            'Unable to delete the shift',
            Time.DeleteShiftFailure,
          ),
        ),
      ),
    ),
  );

  readonly addNote$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.AddNoteToScheduleDayWithoutPLS),
      mergeMap(({ payload: { scheduleId, dayId, comment } }) =>
        this.inShownWeek(week =>
          this.addNote(this.schedules.addNoteToScheduleDayWithoutPLS(scheduleId, dayId, comment), week),
        ),
      ),
    ),
  );

  readonly addNoteByTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.AddNoteToScheduleDay),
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
      ofType(Time.ChangeScheduleStatusWithoutPLS),
      mergeMap(({ payload: { postStatus } }) =>
        this.changeStatus(({ id }) => this.schedules.changeScheduleStatusWithoutPLS(id, postStatus)),
      ),
    ),
  );

  readonly changeStatusByTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ChangeScheduleStatus),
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
    return this.write(
      note$,
      () => [
        Time.AddNoteToScheduleDaySuccess(),
        toast('vaq.sched.page.request.scheduleChange.comment.successful', week.scheduleTeamId),
        Time.LoadTeamSchedules(week),
      ],
      'Unable to add note to the schedule day',
      Time.AddNoteToScheduleDayFailure,
    );
  }

  private changeStatus(send: (schedule: Time.VaqSchedule) => Observable<{ status: Time.VaqScheduleStatus }>) {
    const schedule = this.schedule();
    const range = this.range();
    if (!schedule || !range) return EMPTY;
    const scheduleTeamId = schedule.scheduleTeam.id;
    return this.write(
      send(schedule),
      statusUpdated => [
        Time.ChangeScheduleStatusSuccess({ statusUpdated }),
        toast('vaq.sched.page.schedule.status.successful', scheduleTeamId),
        Time.LoadTeamSchedules({ scheduleTeamId, ...range }),
      ],
      'Unable to change the status of the schedule',
      Time.ChangeScheduleStatusFailure,
    );
  }
}
