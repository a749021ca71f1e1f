/*
 * Turns a manager's write actions into service calls and their outcomes into further actions. The
 * writes enter the queue through `queueWrites`, and `settle` then maps the response to a success
 * action, a toast and reloads, or the error to a failure action. Every outcome carries the `write`
 * that it answers. Three views of the week are kept apart here: the one on the screen for reloads,
 * the one of the writes for the queue's title, and the schedule record for the queue's key.
 */
import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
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
  type VaqScheduleStatus,
} from '@tovira/time/vaq';
import { DateRangePipe } from '@tovira/ui/formats/date.pipe';
import { mergeMap, type Observable } from 'rxjs';
import { calendarDatesOf } from '../core/schedule-dates';
import { ScheduleEffectsBase, toast } from '../core/schedule-effects-base';
import { VaqScheduleService } from '../core/schedule.services';
import {
  selectScheduleRecord,
  selectShownTeamWeek,
  selectTeamTimeZone,
  selectWeekOfWrites,
} from './team-schedule.selectors';

/**
 * A manager's changes to a team's schedule. Each one ends with a toast and a reload of the week on the screen, which may
 * be another one by then.
 */
@Injectable()
export class VaqTeamScheduleChangeEffects extends ScheduleEffectsBase {
  private readonly queue = injectWriteQueue();
  private readonly schedules = inject(VaqScheduleService);
  private readonly ranges = inject(DateRangePipe);
  private readonly timeZone = this.store.selectSignal(selectTeamTimeZone);
  /**
   * Read again whenever a reload is built, which happens after the write has ended. That is how
   * the reload follows a manager who has moved to another week in the meantime.
   */
  private readonly week = this.store.selectSignal(selectShownTeamWeek);
  private readonly weekOfWrites = this.store.selectSignal(selectWeekOfWrites);
  private readonly recordOnScreen = this.store.selectSignal(selectScheduleRecord);

  /**
   * Sends nothing to the service itself: it completes the chosen template with the team and the
   * dates of the shown week and emits `CreateSchedule`, which `createSchedule$` then queues. The
   * team and dates are spread last, so they win over fields of the same name in the payload.
   */
  readonly createFromTemplate$ = createEffect(() =>
    this.actions.pipe(
      ofType(ScheduleTemplateSelected),
      mergeMap(({ payload }) => {
        const week = this.week();
        // An empty array makes `mergeMap` emit no action, so the choice of a template is dropped
        // while no week is shown.
        if (!week) return [];
        return [CreateSchedule({ ...payload, scheduleTeamId: week.scheduleTeamId, ...calendarDatesOf(week) })];
      }),
    ),
  );

  /**
   * The template is optional and is left undefined without an id. The toast is given the new
   * schedule's id, or the team's id if the response has none. A failure yields a toast as well as
   * the failure action.
   */
  readonly createSchedule$ = createEffect(() =>
    this.actions.pipe(
      ofType(CreateSchedule),
      this.queueWrites(write => {
        const { scheduleTeamId, startDate, endDate, templateId } = write.payload;
        return this.settle(
          this.schedules.createSchedule({
            scheduleTeam: { id: scheduleTeamId },
            startDate,
            endDate,
            template: templateId ? { id: templateId } : undefined,
          }),
          created => [
            CreateScheduleSuccess({ write, scheduleId: created }),
            toast('vaq.sched.mobile.page.schedule.create.successful', created?.id ?? scheduleTeamId),
            ...this.reloadWithList(),
          ],
          error => [CreateScheduleFailure({ write, error }), this.failureToast(error)],
          'Unable to create the schedule for the requested dates',
        );
      }),
    ),
  );

  /**
   * `copy` is whatever else the payload holds and is passed on unchanged next to the id of the
   * source schedule. Unlike creating, a failure here emits just the failure action, without a
   * toast.
   */
  readonly copySchedule$ = createEffect(() =>
    this.actions.pipe(
      ofType(CopySchedule),
      this.queueWrites(write => {
        const { scheduleId, scheduleTeamId, ...copy } = write.payload;
        return this.settle(
          this.schedules.copyScheduleWithoutPLS(scheduleTeamId, { schedule: { id: scheduleId }, ...copy }),
          created => [
            CopyScheduleSuccess({ write, scheduleId: created }),
            toast('vaq.sched.page.schedule.create.copySuccess', scheduleId),
            ...this.reloadWithList(),
          ],
          error => CopyScheduleFailure({ write, error }),
          'Unable to copy schedule',
        );
      }),
    ),
  );

  readonly saveShift$ = createEffect(() =>
    this.actions.pipe(
      ofType(UpsertShifts),
      this.queueWrites(write => {
        // `shown` decides between changing a shift and adding one, while `isNewShift` merely picks
        // the toast's text. The two are independent, so a caller has to set them consistently.
        const { shiftRequest, isNewShift, week, shown } = write.payload;
        return this.settle(
          shown
            ? this.schedules.changeShift(shiftRequest, week, shown, ({ startTime, endTime }) =>
                this.texts.formatTime(startTime, endTime, this.timeZone()),
              )
            : this.schedules.addShift(shiftRequest, week),
          () => [
            UpsertShiftsSuccess({ write }),
            ...this.tellAndReload(
              isNewShift
                ? 'vaq.sched.page.schedule.shift.notification.create.successful'
                : 'vaq.sched.page.schedule.shift.notification.update.successful',
            ),
          ],
          error => UpsertShiftsFailure({ write, error }),
          'Unable to upsert the shift',
        );
      }),
    ),
  );

  /**
   * Uses the week inside the action, not the one on the screen, since the manager may have moved
   * on while the write waited in the queue.
   */
  readonly deleteShift$ = createEffect(() =>
    this.actions.pipe(
      ofType(DeleteShift),
      this.queueWrites(write =>
        this.settle(
          this.schedules.deleteShift(write.payload.shiftId, write.payload.week),
          () => [
            DeleteShiftSuccess({ write }),
            ...this.tellAndReload('vaq.sched.page.schedule.shift.notification.delete.successful'),
          ],
          error => DeleteShiftFailure({ write, error }),
          'Unable to delete the shift',
        ),
      ),
    ),
  );

  /**
   * Adds a note to a schedule that is known by its id; `addNoteByTeam$` is the counterpart for a
   * team and a date range. Both finish in `addNote` with the same success and failure actions, so
   * `write` is what tells them apart.
   */
  readonly addNote$ = createEffect(() =>
    this.actions.pipe(
      ofType(AddNoteToScheduleDayWithoutPLS),
      this.queueWrites(write => {
        const { scheduleId, dayId, comment, shown } = write.payload;
        return this.addNote(write, this.schedules.addNoteToScheduleDayWithoutPLS(scheduleId, dayId, comment, shown));
      }),
    ),
  );

  readonly addNoteByTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(AddNoteToScheduleDay),
      this.queueWrites(write => {
        const { scheduleTeam, dayId, startDate, endDate, comment } = write.payload;
        return this.addNote(
          write,
          this.schedules.addNoteToScheduleDay(scheduleTeam, dayId, startDate, endDate, comment),
        );
      }),
    ),
  );

  /**
   * The status changes are the writes that pass their request through `ifSaved`, which the queue
   * supplies, before settling it. `changeStatusByTeam$` does the same with a team and dates in
   * place of a schedule id.
   */
  readonly changeStatus$ = createEffect(() =>
    this.actions.pipe(
      ofType(ChangeScheduleStatusWithoutPLS),
      this.queueWrites((write, ifSaved) => {
        const { scheduleId, postStatus } = write.payload;
        const status$ = this.schedules.changeScheduleStatusWithoutPLS(
          scheduleId,
          postStatus,
          this.week()?.scheduleTeamId ?? '',
        );
        return this.changeStatus(write, ifSaved(status$));
      }),
    ),
  );

  readonly changeStatusByTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(ChangeScheduleStatus),
      this.queueWrites((write, ifSaved) => {
        const { scheduleTeamId, postStatus, startDate, endDate } = write.payload;
        const status$ = this.schedules.changeScheduleStatus(scheduleTeamId, postStatus, startDate, endDate);
        return this.changeStatus(write, ifSaved(status$));
      }),
    ),
  );

  /** All changes of a team's week wait for each other, so that it is posted with those that were made before. */
  private queueWrites<Write extends Action>(send: Parameters<typeof this.queue<Write>>[0]) {
    // The key and the title are passed as functions, so they are worked out when the queue calls
    // them and not when the effect is created.
    const titleOf = () => this.ranges.transform(this.weekOfWrites());
    return this.queue<Write>(send, () => this.recordOnScreen(), titleOf);
  }

  /**
   * For writes that leave the list of schedules as it is: the toast, then the reload of the shown
   * week alone.
   */
  private tellAndReload(messageKey: string): Action[] {
    return [toast(messageKey, this.week()?.scheduleTeamId ?? ''), ...this.reload()];
  }

  /**
   * Empty when no week is shown, so the success action and the toast still go out on their own.
   */
  private reload(): Action[] {
    const week = this.week();
    return week ? [LoadTeamSchedules(week)] : [];
  }

  /**
   * For creating and copying, which add a schedule: the team's list of schedules would be out of
   * date if just the week were loaded again.
   */
  private reloadWithList(): Action[] {
    const week = this.week();
    return week ? [LoadTeamSchedules(week), LoadScheduleTeamSchedules({ scheduleTeamId: week.scheduleTeamId })] : [];
  }

  private addNote(write: Action, note$: Observable<unknown>) {
    return this.settle(
      note$,
      () => [
        AddNoteToScheduleDaySuccess({ write }),
        ...this.tellAndReload('vaq.sched.page.request.scheduleChange.comment.successful'),
      ],
      error => AddNoteToScheduleDayFailure({ write, error }),
      'Unable to add note to the schedule day',
    );
  }

  /**
   * The default turns an undefined response into null, so `statusUpdated` is either an object or
   * null. As with creating, a failure also shows a toast.
   */
  private changeStatus(write: Action, status$: Observable<{ status: VaqScheduleStatus } | null | undefined>) {
    return this.settle(
      status$,
      (statusUpdated = null) => [
        ChangeScheduleStatusSuccess({ write, statusUpdated }),
        ...this.tellAndReload('vaq.sched.page.schedule.status.successful'),
      ],
      error => [ChangeScheduleStatusFailure({ write, error }), this.failureToast(error)],
      'Unable to change the status of the schedule',
    );
  }
}
