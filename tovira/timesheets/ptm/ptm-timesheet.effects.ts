/*
 * Turns the wish to see a timesheet, and the changes to it, into requests and their results into
 * actions. Loading takes two steps: allowedLoad first picks an action by the user's permissions,
 * and fetchTimesheet$ then answers that action with the request. Changes pass through a write
 * queue, where requestFor supplies the service call and the success message of each. The period in
 * the store links the parts: opening a day loads only if the day lies outside it, and a cleared
 * period stops the request under way.
 */
import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { isAwaited } from '@frame/state/loadable';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, createSelector, type Action } from '@ngrx/store';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { SeenHoursCheck, changeFailedToast, successToast } from '@tovira/time';
import {
  ChangePtmTimesheetFail,
  ChangePtmTimesheetSuccess,
  DeletePtmTimeEntry,
  getPtmApprovalListLoad,
  getPtmEmployeeCurrentTimesheetDay,
  getPtmEmployeeTimesheetDateRange,
  getPtmIsTeamMemberTimesheet,
  getPtmTeamTimesheetCurrentEmpId,
  getPtmTimesheetOpening,
  isDayInPeriod,
  LoadPtmEmployeeTimesheet,
  LoadPtmMyTimesheet,
  LoadPtmTimesheetFail,
  LoadPtmTimesheetSuccess,
  NoPtmTimesheetLoad,
  OpenPtmTimesheet,
  PTM_TIMESHEET_WRITE_ENDS,
  ptmTimesheetsOf,
  RefreshPtmTimesheet,
  SavePtmEntryNotes,
  SavePtmTimeEntry,
  selectMyEmpId,
  selectPtmSettings,
  ShowPtmTimesheet,
  SubmitPtmTimesheet,
} from '@tovira/time/ptm';
import { combineLatest, filter, map, mergeMap, switchMap, take, takeUntil, type Observable } from 'rxjs';
import { seenHoursOf } from './employee/timesheet-totals';
import { PtmTimesheetService } from './ptm-timesheet.service';
import { injectPtmTimesheetTitle } from './wanted-timesheet';

/**
 * Gathers what allowedLoad decides on. In teamMember, null stands for the user's own timesheet. An
 * error in finding the employee number also counts as known, as otherwise the load would wait for
 * a number that isn't coming.
 */
const selectWanted = createSelector(
  getPtmEmployeeCurrentTimesheetDay,
  getPtmTeamTimesheetCurrentEmpId,
  getPtmIsTeamMemberTimesheet,
  getPtmApprovalListLoad,
  selectPtmSettings,
  (date, empId, isTeamMember, approvalList, settings) => ({
    date,
    teamMember: isTeamMember ? empId : null,
    approvalList,
    // Without the user's employee number, their own timesheet would be mistaken for a team member's.
    isPersonKnown: empId === null || settings.empId !== null || !!settings.empIdError,
  }),
);

/**
 * The switch in requestFor covers exactly these types. A type added here without a case there
 * doesn't compile, because the method would lack a return value.
 */
type Write = ReturnType<
  | typeof SavePtmTimeEntry
  | typeof SavePtmEntryNotes
  | typeof DeletePtmTimeEntry
  | typeof SubmitPtmTimesheet
  | typeof OpenPtmTimesheet
>;

/** Whether a form sent the change. It then shows the error itself. */
const hasForm = (write: Write) =>
  write.type === SubmitPtmTimesheet.type ? !!write.payload.attestation : write.type !== OpenPtmTimesheet.type;

/** Loads the timesheet that a page asks for, and sends the changes to it. */
@Injectable()
export class PtmEmployeeTimesheetEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly flags = inject(FeatureFlagsService);
  private readonly service = inject(PtmTimesheetService);
  private readonly settle = injectSettle();
  private readonly queueWrites = injectWriteQueue();
  private readonly title = injectPtmTimesheetTitle();
  private readonly period = this.store.selectSignal(getPtmEmployeeTimesheetDateRange);
  private readonly myEmpId = this.store.selectSignal(selectMyEmpId);
  /**
   * One instance serves all submissions, which are told apart by the key that requestFor passes.
   */
  private readonly hours = new SeenHoursCheck();

  /** Opening another person's timesheet has cleared the period, so that one loads too. */
  readonly loadEmployeeTimesheets$ = createEffect(() =>
    this.store
      .select(getPtmTimesheetOpening)
      .pipe(
        switchMap(opening => (opening && !isDayInPeriod(opening.currentDay, this.period()) ? this.allowedLoad() : [])),
      ),
  );

  /** Also after a failed write: its response may have been lost, or somebody else changed the timesheet. */
  readonly refreshTimesheet$ = createEffect(() =>
    this.actions.pipe(
      ofType(RefreshPtmTimesheet, ...PTM_TIMESHEET_WRITE_ENDS),
      switchMap(() => this.allowedLoad()),
    ),
  );

  /**
   * A newer load replaces the one under way. takeUntil belongs inside switchMap: there it ends a
   * single request, whereas outside it would end the effect, and no timesheet would load again.
   */
  readonly fetchTimesheet$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadPtmMyTimesheet, LoadPtmEmployeeTimesheet),
      switchMap(({ payload }) =>
        this.settle(this.service.getTimesheet(payload), LoadPtmTimesheetSuccess, error =>
          LoadPtmTimesheetFail({ error }),
        ).pipe(takeUntil(this.otherTimesheetWanted())),
      ),
    ),
  );

  /**
   * All five changes share this queue, which is told the timesheets concerned by the employee's
   * id. A failed submission with an attestation gives only ChangePtmTimesheetFail, while one
   * without it, or a failed opening, adds a toast, because no form is there to show the error.
   */
  readonly write$ = createEffect(() =>
    this.actions.pipe(
      ofType(SavePtmTimeEntry, SavePtmEntryNotes, DeletePtmTimeEntry, SubmitPtmTimesheet, OpenPtmTimesheet),
      this.queueWrites(
        (write, ifSaved) => {
          const [request, translationKey] = this.requestFor(write);
          return this.settle(
            write.type === SubmitPtmTimesheet.type ? ifSaved(request) : request,
            () => [ChangePtmTimesheetSuccess({ write }), successToast(translationKey)],
            error => [
              ChangePtmTimesheetFail({ write, error }),
              ...(hasForm(write) ? [] : [changeFailedToast(error, 'mobile.ptm.timesheets.changeFailed')]),
            ],
          );
        },
        ({ payload }) => ptmTimesheetsOf(payload.empId),
        this.title,
      ),
    ),
  );

  /**
   * Once the user's permissions are known, emits the action that loads the timesheet or says that they may not see it.
   */
  private allowedLoad(): Observable<Action> {
    // Waits until each source has a value. The approval list matters only for another person's
    // timesheet and a user who leads a team, so in other cases the filter doesn't hold out for it.
    // After take(1), later changes of the store don't load again.
    return combineLatest([
      this.store.select(selectWanted),
      this.flags.isOn('PTM_MYSELF_TIMESHEET_VIEW'),
      this.flags.isOn('PTM_TEAM_TIMESHEET_VIEW'),
    ]).pipe(
      filter(
        ([{ isPersonKnown, teamMember, approvalList }, , leadsTeam]) =>
          isPersonKnown && (teamMember === null || !leadsTeam || !isAwaited(approvalList)),
      ),
      take(1),
      mergeMap(([{ date, teamMember, approvalList }, mayViewOwn]): Action[] => {
        // No day is wanted, so there is nothing to load or to refuse.
        if (!date) return [];
        if (teamMember === null) return [mayViewOwn ? LoadPtmMyTimesheet({ date }) : NoPtmTimesheetLoad()];
        // The team permission isn't enough by itself: the employee must also be on the approval
        // list.
        if (approvalList.value?.includes(teamMember)) return [LoadPtmEmployeeTimesheet({ date, empId: teamMember })];
        const { error } = approvalList;
        // A list that failed to load says nothing about the permission, so its error is passed on.
        // Without an error, the employee isn't on the list, or there is no list, and the user may
        // not see the timesheet.
        return [error ? LoadPtmTimesheetFail({ error }) : NoPtmTimesheetLoad()];
      }),
    );
  }

  /** Emits when another timesheet is opened: a late response would be shown under the wrong name or period. */
  private otherTimesheetWanted(): Observable<unknown> {
    // Reducers run before effects, so period() already shows what ShowPtmTimesheet did to the
    // store. If the period is still there, the same timesheet stays open and its request may
    // finish.
    return this.actions.pipe(
      ofType(ShowPtmTimesheet),
      filter(() => !this.period()),
    );
  }

  /**
   * Pairs a change with its request and the message for its success. Each request also gets
   * timesheet$, by which the service can look at the timesheet as it is on the server.
   */
  private requestFor(write: Write): [request: Observable<unknown>, translationKey: string] {
    const { empId, date } = write.payload;
    // A change names its employee even if that is the user. For user 7, a change for 7 reads with
    // the date alone, and one for 9 reads with empId 9.
    const timesheet$ = this.service.getTimesheet(empId === this.myEmpId() ? { date } : { date, empId });
    switch (write.type) {
      case SavePtmTimeEntry.type:
        return [this.service.saveEntry(write.payload, timesheet$), 'mobile.ptm.timesheets.entrySaved'];
      case SavePtmEntryNotes.type:
        return [this.service.saveNotes(write.payload, timesheet$), 'mobile.ptm.timesheets.entrySaved'];
      case DeletePtmTimeEntry.type:
        return [this.service.deleteEntry(write.payload, timesheet$), 'mobile.ptm.timesheets.entryDeleted'];
      case SubmitPtmTimesheet.type: {
        // Takes seen out of the payload, so that it serves the comparison and isn't posted with
        // the submission.
        const { seen, ...submission } = write.payload;
        const submit$ = this.service.submit(submission, timesheet$);
        // Uses the same function that made seen on the page, so both sides have the same keys.
        // Whoever changes seenHoursOf changes both at once.
        const latest$ = timesheet$.pipe(map(seenHoursOf));
        // The key joins employee and start of the period, so the submissions of two periods or two
        // employees stay apart.
        return [this.hours.sendIfSeen(`${empId} ${date}`, seen, latest$, submit$), 'mobile.ptm.timesheets.submitted'];
      }
      case OpenPtmTimesheet.type:
        return [this.service.open(write.payload, timesheet$), 'mobile.ptm.timesheets.opened'];
    }
  }
}
