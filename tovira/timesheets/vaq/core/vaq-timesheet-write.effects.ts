import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action, type ActionCreator } from '@ngrx/store';
import { changeFailedToast } from '@tovira/time';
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
  vaqEmployeeTimesheetsRefresh,
  VaqTimeHelperService,
  type VaqTimesheet,
} from '@tovira/time/vaq';
import { EMPTY, map, mergeMap, type Observable } from 'rxjs';
import { editsLike, notesLike, punchesLike } from './made-records';
import { injectSettle } from '@tovira/core/state/settle';
import * as Select from './vaq-timesheet.selectors';
import { VaqTimesheetMessageService, VaqTimesheetService } from './vaq-timesheet.services';

interface Write {
  request: Observable<unknown>;
  success: ActionCreator<string, (payload: { write: Action }) => Action>;
  /** The translation key of the toast. Its id is the persona's, unless there is a `toastId`. */
  toast: string;
  toastId?: string;
  after?: Action;
  failure: (payload: { write: Action; error: unknown }) => Action;
  logText: string;
  /** If the change adds a record: finds matching ones in a timesheet. */
  alikeIn?: (timesheet: VaqTimesheet) => { id: string }[];
}

const NOTE_ADDED = 'vaq.ta.page.employee.timesheet.notes.addNote.success';

const FAILED_CHANGES = [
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
] as const;

/** Changes an employee's timesheet: its entries, punches, notes and status. Then reloads it. */
@Injectable()
export class VaqTimesheetWriteEffects {
  private readonly actions$ = inject(Actions);
  private readonly store = inject(Store);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly timesheets = inject(VaqTimesheetService);
  private readonly messages = inject(VaqTimesheetMessageService);
  private readonly settle = injectSettle();
  private readonly filters = this.store.selectSignal(Select.selectVaqEmployeeTimesheetsCurrentFilters);
  private readonly isMoving = this.store.selectSignal(Select.selectDateRangeLoading);
  private readonly aggregateDays = this.store.selectSignal(Select.selectVaqCurrentEmployeeTimesheetAggregateDays);

  readonly vaqApiAddTimesheetEdit$ = this.write(vaqApiAddTimesheetEdit, ({ payload }, personaId) => ({
    request: this.timesheets.addTimesheetEdit(payload.date, payload.dayPartIndex, payload.addTimeBody, personaId),
    success: vaqApiAddTimesheetEditSuccess,
    toast: 'vaq.ta.page.employee.timesheet.day.addTime.success',
    failure: vaqApiAddTimesheetEditFailure,
    logText: 'Unable to add the timesheet edit to the specified day',
    alikeIn: payload.addTimeBody.id ? undefined : editsLike(payload.date, payload.dayPartIndex, payload.addTimeBody),
  }));

  readonly vaqApiDeleteTimesheetEdit$ = this.write(vaqApiDeleteTimesheetEdit, ({ payload }, personaId) => ({
    request: this.timesheets.cancelTimesheetEdit(payload.date, payload.dayPartIndex, payload.editId, personaId),
    success: vaqApiDeleteTimesheetEditSuccess,
    toast: 'vaq.ta.page.employee.timesheet.editHistory.type.deleted',
    toastId: payload.editId,
    failure: vaqApiDeleteTimesheetEditFailure,
    logText: 'Unable to delete the timesheet edit',
  }));

  readonly vaqApiSaveTimesheetPunch$ = this.write(vaqApiSaveTimesheetPunch, ({ payload: { request } }, personaId) => ({
    request: this.timesheets.savePunch(request, personaId),
    success: vaqApiSaveTimesheetPunchSuccess,
    toast: request.deleted
      ? 'vaq.ta.page.employee.timesheet.editHistory.type.deleted'
      : 'vaq.ta.page.employee.timesheet.punch.saved',
    toastId: request.id,
    failure: vaqApiSaveTimesheetPunchFailure,
    logText: 'Unable to save the punch',
    alikeIn: request.id ? undefined : punchesLike(request),
  }));

  readonly vaqApiAddTimesheetDayNote$ = this.write(
    vaqApiAddTimesheetDayNote,
    ({ payload: { addDayNote, isManager } }, personaId) => ({
      request: isManager
        ? this.messages.saveNoteToTimesheetDay(addDayNote, personaId)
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
    ({ payload: { addEditNote, isManager } }, personaId) => ({
      request: isManager
        ? this.messages.saveNoteToTimesheetEdit(addEditNote, personaId)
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
    ({ payload: { addPunchNote, isManager } }, personaId) => ({
      request: isManager
        ? this.messages.saveNoteToTimesheetPunch(addPunchNote, personaId)
        : this.messages.saveNoteToMyTimesheetPunch(addPunchNote),
      success: vaqApiAddTimesheetPunchNoteSuccess,
      toast: NOTE_ADDED,
      failure: vaqApiAddTimesheetPunchNoteFailure,
      logText: 'Unable to add note to the punch',
      alikeIn: notesLike(addPunchNote),
    }),
  );

  readonly vaqApiSubmitTimesheet$ = this.write(vaqApiSubmitTimesheet, (_, personaId, startDate) => ({
    request: this.timesheets.submitTimesheet(startDate, personaId, this.aggregateDays() ?? []),
    success: vaqApiSubmitTimesheetSuccess,
    toast: 'vaq.ta.page.employee.timesheet.notification.success.submit',
    after: vaqApiSubmitTimesheetDone(),
    failure: vaqApiSubmitTimesheetFailure,
    logText: 'Unable to submit the timesheet',
  }));

  readonly vaqApiSetTimesheetStatus$ = this.write(vaqApiSetTimesheetStatus, ({ payload }, personaId, startDate) => ({
    request: this.timesheets.setStatus(startDate, personaId, payload),
    success: vaqApiSetTimesheetStatusSuccess,
    toast:
      payload.status === 'APPROVED'
        ? 'vaq.ta.page.employee.timesheet.notification.success.approve'
        : 'vaq.ta.page.employee.timesheet.notification.success.unapprove',
    failure: vaqApiSetTimesheetStatusFailure,
    logText: 'Unable to change the status of the timesheet',
  }));

  readonly vaqApiRejectTimesheet$ = this.write(
    vaqApiRejectTimesheet,
    ({ payload: { reason } }, personaId, startDate) => ({
      request: this.timesheets.setStatus(startDate, personaId, { status: 'REJECTED', reason }),
      success: vaqApiRejectTimesheetSuccess,
      toast: 'vaq.ta.page.employee.timesheet.notification.success.reject',
      failure: vaqApiRejectTimesheetFailure,
      logText: 'Unable to reject the timesheet',
    }),
  );

  readonly vaqApiCopyTimesheet$ = this.write(vaqApiCopyTimesheet, ({ payload }, personaId, startDate) => ({
    request: this.timesheets.copyFrom(payload.fromDate, startDate, personaId),
    success: vaqApiCopyTimesheetSuccess,
    toast: 'vaq.ta.page.employee.timesheet.notification.success.copy',
    failure: vaqApiCopyTimesheetFailure,
    logText: 'Unable to copy the timesheet',
  }));

  readonly vaqApiResolveIssue$ = this.write(vaqApiResolveIssue, ({ payload }, personaId) => ({
    request: this.timesheets.resolveIssue(payload, personaId),
    success: vaqApiResolveIssueSuccess,
    toast: 'vaq.ta.page.manager.timesheet.issues.resolved',
    failure: vaqApiResolveIssueFailure,
    logText: 'Unable to resolve the issue',
  }));

  readonly vaqApiSetScheduledShift$ = this.write(
    vaqApiSetScheduledShift,
    ({ payload: { date, ...shift } }, personaId) => ({
      request: this.timesheets.setScheduledShift(date, shift, personaId),
      success: vaqApiSetScheduledShiftSuccess,
      toast: 'vaq.ta.page.employee.timesheet.day.scheduledShift.saved',
      failure: vaqApiSetScheduledShiftFailure,
      logText: 'Unable to set the scheduled shift',
    }),
  );

  readonly vaqApiProcessPunches$ = this.write(vaqApiProcessPunches, (_, personaId, startDate) => ({
    request: this.timesheets.processPunches(startDate, personaId),
    success: vaqApiProcessPunchesSuccess,
    toast: 'vaq.ta.page.employee.timesheet.notification.success.processPunches',
    failure: vaqApiProcessPunchesFailure,
    logText: 'Unable to process the punches',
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
        ...FAILED_CHANGES,
      ),
      mergeMap((): Action[] => {
        const { personaId, startDate, endDate } = this.filters();
        if (!personaId || !startDate || !endDate) return [];
        return [
          this.isMoving()
            ? vaqEmployeeTimesheetsRefresh()
            : vaqApiReloadEmployeeTimesheet({ personaId, startDate, endDate }),
        ];
      }),
    ),
  );

  /** Changes that have a form show the error there. */
  readonly tellFailedWrite$ = createEffect(() =>
    this.actions$.pipe(
      ofType(
        vaqApiSubmitTimesheetFailure,
        vaqApiSetTimesheetStatusFailure,
        vaqApiProcessPunchesFailure,
        vaqApiApproveTeamTimesheetsFailure,
      ),
      map(({ payload: { error } }) =>
        changeFailedToast(
          error,
          'vaq.ta.page.employee.timesheet.notification.error.save',
          this.vaqTimeHelperService.getErrorMessageTranslated(error, 'ta'),
        ),
      ),
    ),
  );

  /**
   * Creates an effect that changes the loaded timesheet. Writes don't cancel each other, and the outcome of each is
   * shown.
   */
  private write<Trigger extends Action & ((...args: never[]) => Action)>(
    trigger: Trigger,
    describe: (action: ReturnType<Trigger>, personaId: string, startDate: string) => Write,
  ) {
    return createEffect(() =>
      this.actions$.pipe(
        ofType(trigger.type),
        mergeMap((write): Observable<Action> => {
          const { personaId, startDate } = this.filters();
          if (!personaId || !startDate) return EMPTY;
          const { request, alikeIn, ...described } = describe(write as ReturnType<Trigger>, personaId, startDate);
          const toast = ShowToastLocalized({
            id: described.toastId ?? personaId,
            translationKey: described.toast,
            type: ToastType.Success,
          });
          return this.settle(
            alikeIn ? this.timesheets.addOnce(write, request, alikeIn) : request,
            () => described.success({ write }),
            error => described.failure({ write, error }),
            described.logText,
          ).pipe(
            mergeMap(outcome =>
              outcome.type === described.success.type ? [outcome, toast, described.after ?? []].flat() : [outcome],
            ),
          );
        }),
      ),
    );
  }
}
