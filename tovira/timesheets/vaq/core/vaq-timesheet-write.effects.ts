/*
 * Sends changes of a timesheet to the API one after another through a write queue, and reports
 * each result with actions and toasts. An effect describes its change as a Write record, and the
 * write method does the rest: it guards against making the change twice, compares what the user
 * has seen where that matters, and turns the outcome into actions. Success and failure actions
 * both lead to the last effect, which reloads the timesheet on the screen. The effects are built
 * while the class fields are initialized, so the injected helpers have to come before them.
 */
import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action, type ActionCreator } from '@ngrx/store';
import { contentsOf } from '@tovira/core/http/contents-of';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { SeenHoursCheck, changeFailedToast, type SeenHours } from '@tovira/time';
import {
  vaqApiAddTimesheetDayNote,
  vaqApiAddTimesheetDayNoteFailure,
  vaqApiAddTimesheetDayNoteSuccess,
  vaqApiAddTimesheetEdit,
  vaqApiAddTimesheetEditFailure,
  vaqApiAddTimesheetEditNote,
  vaqApiAddTimesheetEditNoteFailure,
  vaqApiAddTimesheetEditNoteSuccess,
  vaqApiAddTimesheetEditSuccess,
  vaqApiAddTimesheetPunchNote,
  vaqApiAddTimesheetPunchNoteFailure,
  vaqApiAddTimesheetPunchNoteSuccess,
  vaqApiApproveTeamTimesheetsFailure,
  vaqApiApproveTeamTimesheetsSuccess,
  vaqApiCopyTimesheet,
  vaqApiCopyTimesheetFailure,
  vaqApiCopyTimesheetSuccess,
  vaqApiDeleteTimesheetEdit,
  vaqApiDeleteTimesheetEditFailure,
  vaqApiDeleteTimesheetEditSuccess,
  vaqApiProcessPunches,
  vaqApiProcessPunchesFailure,
  vaqApiProcessPunchesSuccess,
  vaqApiRejectTimesheet,
  vaqApiRejectTimesheetFailure,
  vaqApiRejectTimesheetSuccess,
  vaqApiReloadEmployeeTimesheet,
  vaqApiResolveIssue,
  vaqApiResolveIssueFailure,
  vaqApiResolveIssueSuccess,
  vaqApiSaveTimesheetPunch,
  vaqApiSaveTimesheetPunchFailure,
  vaqApiSaveTimesheetPunchSuccess,
  vaqApiSetScheduledShift,
  vaqApiSetScheduledShiftFailure,
  vaqApiSetScheduledShiftSuccess,
  vaqApiSetTimesheetStatus,
  vaqApiSetTimesheetStatusFailure,
  vaqApiSetTimesheetStatusSuccess,
  vaqApiSubmitTimesheet,
  vaqApiSubmitTimesheetDone,
  vaqApiSubmitTimesheetFailure,
  vaqApiSubmitTimesheetSuccess,
  vaqClockPunchesOf,
  vaqEmployeeTimesheetsRefresh,
  VaqTimeHelperService,
  vaqTimesheetKey,
  type VaqPunchRequest,
  type VaqTimesheet,
  type VaqTimesheetRef,
} from '@tovira/time/vaq';
import { titleLine } from '@tovira/ui/app-bar/title-line';
import { DateRangePipe, PlaDatePipe } from '@tovira/ui/formats/date.pipe';
import { map, mergeMap, type Observable } from 'rxjs';
import { injectEmployeeName } from './employee-name';
import { editsIn, editsLike, isResolvedBy, notesLike, punchesIn, punchesLike } from './already-saved';
import { dailyMinutesOf, seenHoursOf } from './totals';
import * as Select from './vaq-timesheet.selectors';
import { VaqTimesheetMessageService, VaqTimesheetService } from './vaq-timesheet.services';
import { toPickerValue } from './zoned-times';

/**
 * Describes one change for the write method. A change gives alikeIn if it adds a record, or isDone
 * if its result can be recognized in a timesheet; if both are present, alikeIn is used. With
 * neither, the request is sent without a check for an earlier save.
 */
interface Write {
  request: Observable<unknown>;
  /**
   * Gets the original action, so whoever handles the result can tell which change it belongs to.
   */
  success: ActionCreator<string, (payload: { write: Action }) => Action>;
  /** The translation key of the toast. Its id is the persona's, unless there is a `toastId`. */
  toast: string;
  /**
   * Deleting two entries gives toasts with different ids, because the entry's id is used. Two
   * changes of status for one persona share the same id.
   */
  toastId?: string;
  toastHeader?: string;
  /**
   * Dispatched last, after the success action and the toast, and not at all after a failure.
   */
  after?: Action;
  failure: (payload: { write: Action; error: unknown }) => Action;
  logText: string;
  /**
   * If the write submits or approves the timesheet: what the user has seen of it. It isn't sent if that has changed, or if
   * a change that the user made before has failed.
   */
  seen?: SeenHours;
  /** If the change adds a record: finds matching ones in a timesheet. */
  alikeIn?: (timesheet: VaqTimesheet) => { id: unknown }[];
  /** A day of the pay period that will list the record, if it isn't the one on the screen. */
  listedOn?: string;
  /** If the change can't be made twice: whether a timesheet has it. */
  isDone?: (timesheet: VaqTimesheet) => boolean;
}

const NOTE_ADDED = 'vaq.ta.page.employee.timesheet.notes.addNote.success';

/** Changes that have a form show the error there. */
const hasNoForm = ({ type }: Action) =>
  [vaqApiSubmitTimesheet, vaqApiSetTimesheetStatus, vaqApiProcessPunches].some(write => write.type === type);

/** For changes without a form. */
export function injectFailureToast() {
  // inject works only in an injection context, so injectFailureToast has to be called from
  // something like a field initializer. The function it returns can be called at any later time.
  const texts = inject(VaqTimeHelperService);
  return (error: unknown) =>
    changeFailedToast(
      error,
      'vaq.ta.page.employee.timesheet.notification.error.save',
      texts.getErrorMessageTranslated(error, 'ta'),
    );
}

/** Changes an employee's timesheet: its entries, punches, notes and status. Then reloads it. */
@Injectable()
export class VaqTimesheetWriteEffects {
  private readonly actions$ = inject(Actions);
  private readonly store = inject(Store);
  private readonly failureToast = injectFailureToast();
  private readonly timesheets = inject(VaqTimesheetService);
  private readonly messages = inject(VaqTimesheetMessageService);
  private readonly settle = injectSettle();
  private readonly filters = this.store.selectSignal(Select.selectVaqEmployeeTimesheetsCurrentFilters);
  /**
   * createEffect runs its function immediately, so write() reads this field and actions$ while the
   * class is still being set up. Moved below the effects, both would be undefined there.
   */
  private readonly queueWrites = injectWriteQueue();
  /**
   * Tells the reload effect whether another period is on its way.
   */
  private readonly isMoving = this.store.selectSignal(Select.selectDateRangeLoading);
  private readonly employeeName = injectEmployeeName();
  private readonly ranges = inject(DateRangePipe);
  private readonly dates = inject(PlaDatePipe);
  /**
   * One instance serves submitting and approving alike; the timesheet's key tells the checks
   * apart.
   */
  private readonly hours = new SeenHoursCheck();

  /**
   * With a shown entry this changes an existing one, and the service gets what the user saw along
   * with the new values. Without it, an entry is added. A body without an id can only be
   * recognized by its day, day part and contents, so editsLike looks for a match; a body with an
   * id is sent without that check.
   */
  readonly vaqApiAddTimesheetEdit$ = this.write(vaqApiAddTimesheetEdit, ({ payload }) => ({
    request: payload.shown
      ? this.timesheets.changeTimesheetEdit(
          payload.date,
          payload.dayPartIndex,
          payload.addTimeBody,
          payload.shown,
          payload.timesheet,
        )
      : this.timesheets.addTimesheetEdit(
          payload.date,
          payload.dayPartIndex,
          payload.addTimeBody,
          payload.timesheet.personaId,
        ),
    success: vaqApiAddTimesheetEditSuccess,
    toast: 'vaq.ta.page.employee.timesheet.day.addTime.success',
    failure: vaqApiAddTimesheetEditFailure,
    logText: 'Unable to add the timesheet edit to the specified day',
    alikeIn: payload.addTimeBody.id ? undefined : editsLike(payload.date, payload.dayPartIndex, payload.addTimeBody),
  }));

  readonly vaqApiDeleteTimesheetEdit$ = this.write(vaqApiDeleteTimesheetEdit, ({ payload }) => ({
    request: this.timesheets.cancelTimesheetEdit(
      payload.date,
      payload.dayPartIndex,
      payload.editId,
      payload.timesheet.personaId,
    ),
    success: vaqApiDeleteTimesheetEditSuccess,
    toast: 'vaq.ta.page.employee.timesheet.editHistory.type.deleted',
    toastId: payload.editId,
    failure: vaqApiDeleteTimesheetEditFailure,
    logText: 'Unable to delete the timesheet edit',
    // The deletion counts as made once no entry in the timesheet has this id, whether this request
    // removed it or an earlier one did.
    isDone: sheet => !editsIn(sheet).some(({ id }) => id === payload.editId),
  }));

  /**
   * Three cases meet here. A punch without an id is new and is recognized by its contents; a
   * deleted one is done when its id is gone; any other change is sent without either check. For
   * listedOn, the punch's day in its own time zone, or in UTC if it has none, is sorted with the
   * start of the period, and the earlier one is taken. ISO days sort correctly as text: in a
   * period from the 10th, a punch of the 9th gives the 9th, and one of the 12th gives the 10th.
   */
  readonly vaqApiSaveTimesheetPunch$ = this.write(
    vaqApiSaveTimesheetPunch,
    ({ payload: { request, shown, timesheet } }) => ({
      request: shown
        ? this.timesheets.changePunch(request, shown, timesheet)
        : this.timesheets.savePunch(request, timesheet.personaId),
      success: vaqApiSaveTimesheetPunchSuccess,
      toast: request.deleted
        ? 'vaq.ta.page.employee.timesheet.editHistory.type.deleted'
        : 'vaq.ta.page.employee.timesheet.punch.saved',
      toastId: request.id,
      toastHeader: this.otherDateOf(request),
      failure: vaqApiSaveTimesheetPunchFailure,
      logText: 'Unable to save the punch',
      alikeIn: request.id ? undefined : punchesLike(request),
      // On the first day of a period, users also add punches of the evening before.
      listedOn: [
        toPickerValue(request.timestamp, request.timeZone ?? 'UTC').slice(0, 10),
        timesheet.startDate,
      ].sort()[0],
      isDone: request.deleted ? sheet => !punchesIn(sheet).some(({ id }) => id === request.id) : undefined,
    }),
  );

  /**
   * A manager's note needs the persona id of the timesheet's owner, while the user's own note goes
   * through a request without one. A note is recognized by its contents, so a repeated attempt can
   * find the one already saved. The notes to entries and punches below work the same way.
   */
  readonly vaqApiAddTimesheetDayNote$ = this.write(
    vaqApiAddTimesheetDayNote,
    ({ payload: { addDayNote, isManager, timesheet } }) => ({
      request: isManager
        ? this.messages.saveNoteToTimesheetDay(addDayNote, timesheet.personaId)
        : this.messages.saveNoteToMyTimesheetDay(addDayNote),
      success: vaqApiAddTimesheetDayNoteSuccess,
      toast: NOTE_ADDED,
      failure: vaqApiAddTimesheetDayNoteFailure,
      logText: 'Unable to add note to the day',
      alikeIn: notesLike(addDayNote),
    }),
  );

  readonly vaqApiAddTimesheetEditNote$ = this.write(
    vaqApiAddTimesheetEditNote,
    ({ payload: { addEditNote, isManager, timesheet } }) => ({
      request: isManager
        ? this.messages.saveNoteToTimesheetEdit(addEditNote, timesheet.personaId)
        : this.messages.saveNoteToMyTimesheetEdit(addEditNote),
      success: vaqApiAddTimesheetEditNoteSuccess,
      toast: NOTE_ADDED,
      failure: vaqApiAddTimesheetEditNoteFailure,
      logText: 'Unable to add note to the edit',
      alikeIn: notesLike(addEditNote),
    }),
  );

  readonly vaqApiAddTimesheetPunchNote$ = this.write(
    vaqApiAddTimesheetPunchNote,
    ({ payload: { addPunchNote, isManager, timesheet } }) => ({
      request: isManager
        ? this.messages.saveNoteToTimesheetPunch(addPunchNote, timesheet.personaId)
        : this.messages.saveNoteToMyTimesheetPunch(addPunchNote),
      success: vaqApiAddTimesheetPunchNoteSuccess,
      toast: NOTE_ADDED,
      failure: vaqApiAddTimesheetPunchNoteFailure,
      logText: 'Unable to add note to the punch',
      alikeIn: notesLike(addPunchNote),
    }),
  );

  /**
   * The daily minutes in days are sent and also used to recognize a finished submission, so both
   * must come from the same action. As seen is set from the action, the latest timesheet is
   * compared before anything is sent. The extra action in after tells the rest of the state that
   * the submission is complete.
   */
  readonly vaqApiSubmitTimesheet$ = this.write(vaqApiSubmitTimesheet, ({ payload: { timesheet, days, seen } }) => ({
    request: this.timesheets.submitTimesheet(timesheet.startDate, timesheet.personaId, days),
    success: vaqApiSubmitTimesheetSuccess,
    toast: 'vaq.ta.page.employee.timesheet.notification.success.submit',
    after: vaqApiSubmitTimesheetDone(),
    seen,
    failure: vaqApiSubmitTimesheetFailure,
    logText: 'Unable to submit the timesheet',
    // The status alone isn't enough. If the timesheet was submitted with 480 minutes for a day and
    // the user now submits 450, it isn't done, and the new minutes are still sent.
    isDone: sheet => sheet.status === 'SUBMITTED' && contentsOf(dailyMinutesOf(sheet)) === contentsOf(days),
  }));

  /**
   * Only an approval confirms the hours that the user saw, so seen is dropped for other statuses
   * and they skip that comparison. Any status other than APPROVED gets the toast for taking an
   * approval back.
   */
  readonly vaqApiSetTimesheetStatus$ = this.write(
    vaqApiSetTimesheetStatus,
    ({ payload: { timesheet, status, seen } }) => ({
      request: this.timesheets.setStatus(timesheet.startDate, timesheet.personaId, { status }),
      seen: status === 'APPROVED' ? seen : undefined,
      success: vaqApiSetTimesheetStatusSuccess,
      toast:
        status === 'APPROVED'
          ? 'vaq.ta.page.employee.timesheet.notification.success.approve'
          : 'vaq.ta.page.employee.timesheet.notification.success.unapprove',
      failure: vaqApiSetTimesheetStatusFailure,
      logText: 'Unable to change the status of the timesheet',
      isDone: sheet => sheet.status === status,
    }),
  );

  /**
   * Separate from the other changes of status because it carries a reason. Its type isn't listed
   * in hasNoForm, so a failure adds no toast here.
   */
  readonly vaqApiRejectTimesheet$ = this.write(vaqApiRejectTimesheet, ({ payload: { timesheet, reason } }) => ({
    request: this.timesheets.setStatus(timesheet.startDate, timesheet.personaId, { status: 'REJECTED', reason }),
    success: vaqApiRejectTimesheetSuccess,
    toast: 'vaq.ta.page.employee.timesheet.notification.success.reject',
    failure: vaqApiRejectTimesheetFailure,
    logText: 'Unable to reject the timesheet',
    // A timesheet rejected for another reason doesn't count as done, so a corrected reason is
    // still sent.
    isDone: sheet => sheet.status === 'REJECTED' && sheet.rejectionReason === reason,
  }));

  /**
   * Copies from the period of fromDate into the one that starts at startDate. The contents of the
   * copied entries aren't known here, so editsIn is passed without narrowing, and any entry in the
   * target period counts as a match.
   */
  readonly vaqApiCopyTimesheet$ = this.write(vaqApiCopyTimesheet, ({ payload: { timesheet, fromDate } }) => ({
    request: this.timesheets.copyFrom(fromDate, timesheet.startDate, timesheet.personaId),
    success: vaqApiCopyTimesheetSuccess,
    toast: 'vaq.ta.page.employee.timesheet.notification.success.copy',
    failure: vaqApiCopyTimesheetFailure,
    logText: 'Unable to copy the timesheet',
    // A copy adds entries to a period that nothing else is changing.
    alikeIn: editsIn,
  }));

  /**
   * Taking the timesheet out of the payload leaves just the resolution, which is both sent and
   * used to recognize an issue that is already resolved.
   */
  readonly vaqApiResolveIssue$ = this.write(vaqApiResolveIssue, ({ payload: { timesheet, ...resolution } }) => ({
    request: this.timesheets.resolveIssue(resolution, timesheet.personaId),
    success: vaqApiResolveIssueSuccess,
    toast: 'vaq.ta.page.manager.timesheet.issues.resolved',
    failure: vaqApiResolveIssueFailure,
    logText: 'Unable to resolve the issue',
    isDone: isResolvedBy(resolution),
  }));

  /**
   * Gives neither alikeIn nor isDone, so write() sends the request as it is. The shift that the
   * user saw goes along with the new one.
   */
  readonly vaqApiSetScheduledShift$ = this.write(
    vaqApiSetScheduledShift,
    ({ payload: { timesheet, shift, shown } }) => ({
      request: this.timesheets.setScheduledShift(shift, shown, timesheet),
      success: vaqApiSetScheduledShiftSuccess,
      toast: 'vaq.ta.page.employee.timesheet.day.scheduledShift.saved',
      failure: vaqApiSetScheduledShiftFailure,
      logText: 'Unable to set the scheduled shift',
    }),
  );

  readonly vaqApiProcessPunches$ = this.write(vaqApiProcessPunches, ({ payload: { timesheet } }) => ({
    request: this.timesheets.processPunches(timesheet.startDate, timesheet.personaId),
    success: vaqApiProcessPunchesSuccess,
    toast: 'vaq.ta.page.employee.timesheet.notification.success.processPunches',
    failure: vaqApiProcessPunchesFailure,
    logText: 'Unable to process the punches',
    // Processing has no record of its own to look for; it counts as made when the timesheet has no
    // unprocessed punches left.
    isDone: sheet => !sheet.hasUnprocessedPunches,
  }));

  /**
   * Also after a failure: the change may have been saved anyway, and must not be made twice. If another period is
   * loading, reloads that one instead, so that the user isn't taken back.
   */
  readonly vaqTriggerEmployeeTimesheetLoadOnDataChange$ = createEffect(() =>
    this.actions$.pipe(
      ofType(
        vaqApiAddTimesheetEditSuccess,
        vaqApiDeleteTimesheetEditSuccess,
        vaqApiAddTimesheetDayNoteSuccess,
        vaqApiAddTimesheetEditNoteSuccess,
        vaqApiAddTimesheetPunchNoteSuccess,
        vaqApiSubmitTimesheetSuccess,
        vaqApiSaveTimesheetPunchSuccess,
        vaqApiSetTimesheetStatusSuccess,
        vaqApiRejectTimesheetSuccess,
        vaqApiCopyTimesheetSuccess,
        vaqApiResolveIssueSuccess,
        vaqApiSetScheduledShiftSuccess,
        vaqApiProcessPunchesSuccess,
        vaqApiAddTimesheetEditFailure,
        vaqApiDeleteTimesheetEditFailure,
        vaqApiAddTimesheetDayNoteFailure,
        vaqApiAddTimesheetEditNoteFailure,
        vaqApiAddTimesheetPunchNoteFailure,
        vaqApiSubmitTimesheetFailure,
        vaqApiSaveTimesheetPunchFailure,
        vaqApiSetTimesheetStatusFailure,
        vaqApiRejectTimesheetFailure,
        vaqApiCopyTimesheetFailure,
        vaqApiResolveIssueFailure,
        vaqApiSetScheduledShiftFailure,
        vaqApiProcessPunchesFailure,
        // The manager may have opened a member of the team meanwhile.
        vaqApiApproveTeamTimesheetsSuccess,
        vaqApiApproveTeamTimesheetsFailure,
      ),
      mergeMap((): Action[] => {
        // Read when the result arrives, so the timesheet now on the screen is reloaded, which may
        // be another than the one that was changed. If the persona or either end of the period is
        // missing, no action follows.
        const { personaId, startDate, endDate } = this.filters();
        if (!personaId || !startDate || !endDate) return [];
        // The reload names the period in the filters. The refresh names none: its effect goes by
        // the date requested last, so it repeats the load that is under way.
        return [
          this.isMoving()
            ? vaqEmployeeTimesheetsRefresh()
            : vaqApiReloadEmployeeTimesheet({ personaId, startDate, endDate }),
        ];
      }),
    ),
  );

  /** The date of a punch, unless it is the day on the screen. */
  private otherDateOf({ timestamp, timeZone }: VaqPunchRequest): string | undefined {
    // Formatted in the punch's own time zone. A punch at 23:30 on the 9th keeps that date, even if
    // it is already the 10th in UTC.
    const date = this.dates.transform(timestamp, 'materialDate', timeZone);
    // Both dates have the same format, so comparing the texts compares the days. Without a result,
    // the toast has no header.
    return date === this.dates.transform(this.filters().currentDate, 'materialDate') ? undefined : date;
  }

  /**
   * Fetches the timesheet anew, since the one in the store may be older than the hours to be
   * confirmed. If the change is already in it, latest$ gives null instead of hours: after a
   * submission that was saved but reported as failed, the status itself no longer matches what the
   * user saw. The decision is passed on as a stream, and sendIfSeen controls when it is sent.
   */
  private ifSeen(timesheet: VaqTimesheetRef, seen: SeenHours, decision$: Observable<unknown>, isDone: Write['isDone']) {
    const latest$ = this.timesheets
      .getTimesheet(timesheet.startDate, timesheet.personaId)
      .pipe(map(sheet => (isDone?.(sheet) ? null : seenHoursOf(sheet))));
    return this.hours.sendIfSeen(vaqTimesheetKey(timesheet), seen, latest$, decision$);
  }

  /** Creates an effect that changes a timesheet. */
  private write<Trigger extends Action & ((...args: never[]) => Action & { payload: { timesheet: VaqTimesheetRef } })>(
    trigger: Trigger,
    describe: (action: ReturnType<Trigger>) => Write,
  ) {
    // The function runs once to set up the stream, while describe runs for each queued action. The
    // queue gets three things: how to carry out a write, the keys it belongs to, and a title with
    // the employee and the period. A submission has a second key, that of the persona's clock
    // punches, which ties it to writes under that key as well.
    return createEffect(() =>
      this.actions$.pipe(
        ofType<ReturnType<Trigger>>(trigger.type),
        this.queueWrites(
          (write, ifSaved) => {
            const { request, seen, alikeIn, listedOn, isDone, ...described } = describe(write);
            const { timesheet } = write.payload;
            // The order matters: a new record is looked for by likeness, and only without alikeIn
            // is isDone considered. listedOn has an effect only in the first case.
            const checked = alikeIn
              ? this.timesheets.addOnce(write, request, alikeIn, listedOn)
              : isDone
                ? this.timesheets.changeOnce(timesheet, request, isDone)
                : request;
            // Built before the outcome is known, but dispatched only in the success branch below.
            const toast = ShowToastLocalized({
              id: described.toastId ?? timesheet.personaId,
              header: described.toastHeader,
              translationKey: described.toast,
              type: ToastType.Success,
            });
            // Only a write with seen goes through ifSaved, which connects it to the user's earlier
            // changes. The success action comes first, then the toast. flat() removes the empty
            // list that stands in for a missing after, so a submission gives three actions and
            // other changes two. A failure gives one action, plus a toast if no form can show the
            // error.
            return this.settle(
              seen ? ifSaved(this.ifSeen(timesheet, seen, checked, isDone)) : checked,
              () => [described.success({ write }), toast, described.after ?? []].flat(),
              error => [described.failure({ write, error }), ...(hasNoForm(write) ? [this.failureToast(error)] : [])],
              described.logText,
            );
          },
          ({ type, payload: { timesheet } }) => [
            vaqTimesheetKey(timesheet),
            // What is submitted must have the latest punches of the time clock.
            ...(type === vaqApiSubmitTimesheet.type ? [vaqClockPunchesOf(timesheet.personaId)] : []),
          ],
          () => titleLine(this.employeeName(), this.ranges.transform(this.filters())),
        ),
      ),
    );
  }
}
