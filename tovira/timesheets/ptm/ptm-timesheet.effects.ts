import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, createSelector, type Action } from '@ngrx/store';
import { injectSettle } from '@tovira/core/state/settle';
import * as Time from '@tovira/time';
import { combineLatest, filter, map, mergeMap, switchMap, take, takeUntil, type Observable } from 'rxjs';
import { PtmTimesheetService } from './ptm-timesheet.service';

const selectWanted = createSelector(
  Time.getPtmEmployeeCurrentTimesheetDay,
  Time.getPtmTeamTimesheetCurrentEmpId,
  Time.getPtmIsTeamMemberTimesheet,
  Time.getPtmApprovalListLoad,
  Time.selectPtmSettings,
  (date, empId, isTeamMember, approvalList, settings) => ({
    date,
    teamMember: isTeamMember ? empId : null,
    approvalList,
    // Without the user's own number, their own timesheet would be taken for a team member's.
    isPersonKnown: empId === null || settings.empId !== null || !!settings.empIdError,
  }),
);

type Write = ReturnType<
  | typeof Time.SavePtmTimeEntry
  | typeof Time.SavePtmEntryNotes
  | typeof Time.DeletePtmTimeEntry
  | typeof Time.SubmitPtmTimesheet
  | typeof Time.OpenPtmTimesheet
>;

/** Whether a form has sent the change, and tells how it failed. */
const hasForm = (write: Write) =>
  write.type === Time.SubmitPtmTimesheet.type ? !!write.payload.attestation : write.type !== Time.OpenPtmTimesheet.type;

/** Loads the timesheet that a page wants, and sends the changes to it. */
@Injectable()
export class PtmEmployeeTimesheetEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly flags = inject(FeatureFlagsService);
  private readonly service = inject(PtmTimesheetService);
  private readonly settle = injectSettle();
  private readonly period = this.store.selectSignal(Time.getPtmEmployeeTimesheetDateRange);

  /** Another person's opening has emptied the period, so that it loads too. */
  readonly loadEmployeeTimesheets$ = createEffect(() =>
    this.store
      .select(Time.getPtmTimesheetOpening)
      .pipe(
        switchMap(opening =>
          opening && !Time.isDayInPeriod(opening.currentDay, this.period()) ? this.allowedLoad() : [],
        ),
      ),
  );

  /** Also after a failed write: its answer may have been lost, or the timesheet changed by somebody else. */
  readonly refreshTimesheet$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.RefreshPtmTimesheet, ...Time.PTM_TIMESHEET_WRITE_ENDS),
      switchMap(() => this.allowedLoad()),
    ),
  );

  readonly fetchTimesheet$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadPtmMyTimesheet, Time.LoadPtmEmployeeTimesheet),
      switchMap(({ payload }) =>
        this.settle(this.service.getTimesheet(payload), Time.LoadPtmTimesheetSuccess, () =>
          Time.LoadPtmTimesheetFail(),
        ).pipe(takeUntil(this.otherTimesheetWanted())),
      ),
    ),
  );

  readonly saveTimeEntry$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.SavePtmTimeEntry),
      mergeMap(write => this.write(write, this.service.saveEntry(write.payload), 'mobile.ptm.timesheets.entrySaved')),
    ),
  );

  readonly saveNotes$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.SavePtmEntryNotes),
      mergeMap(write => this.write(write, this.service.saveNotes(write.payload), 'mobile.ptm.timesheets.entrySaved')),
    ),
  );

  readonly deleteTimeEntry$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.DeletePtmTimeEntry),
      mergeMap(write =>
        this.write(write, this.service.deleteEntry(write.payload), 'mobile.ptm.timesheets.entryDeleted'),
      ),
    ),
  );

  readonly submitTimesheet$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.SubmitPtmTimesheet),
      mergeMap(write => this.write(write, this.service.submit(write.payload), 'mobile.ptm.timesheets.submitted')),
    ),
  );

  readonly openTimesheet$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.OpenPtmTimesheet),
      mergeMap(write => this.write(write, this.service.open(write.payload), 'mobile.ptm.timesheets.opened')),
    ),
  );

  readonly changeSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ChangePtmTimesheetSuccess),
      map(({ payload }) => Time.successToast(payload.translationKey)),
    ),
  );

  readonly changeFail$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ChangePtmTimesheetFail),
      filter(({ payload }) => !hasForm(payload.write as Write)),
      map(({ payload }) => Time.changeFailedToast(payload.error, 'mobile.ptm.timesheets.changeFailed')),
    ),
  );

  /** What the user's rights allow for the wanted timesheet, as soon as they are known. */
  private allowedLoad(): Observable<Action> {
    return combineLatest([
      this.store.select(selectWanted),
      this.flags.isOn('PTM_MYSELF_TIMESHEET_VIEW'),
      this.flags.isOn('PTM_TEAM_TIMESHEET_VIEW'),
    ]).pipe(
      filter(
        ([{ isPersonKnown, teamMember, approvalList }, , leadsTeam]) =>
          isPersonKnown && (teamMember === null || !leadsTeam || !Time.isAwaited(approvalList)),
      ),
      take(1),
      mergeMap(([{ date, teamMember, approvalList }, mayViewOwn]): Action[] => {
        if (!date) return [];
        if (teamMember === null) return [mayViewOwn ? Time.LoadPtmMyTimesheet({ date }) : Time.NoPtmTimesheetLoad()];
        if (approvalList.value?.includes(teamMember))
          return [Time.LoadPtmEmployeeTimesheet({ date, empId: teamMember })];
        return [approvalList.error ? Time.LoadPtmTimesheetFail() : Time.NoPtmTimesheetLoad()];
      }),
    );
  }

  /** An opening that empties the timesheet: a late answer would stand under the wrong name or period. */
  private otherTimesheetWanted(): Observable<unknown> {
    return this.actions.pipe(
      ofType(Time.ShowPtmTimesheet),
      filter(() => !this.period()),
    );
  }

  private write(write: Action, request: Observable<unknown>, translationKey: string): Observable<Action> {
    return this.settle(
      request,
      () => Time.ChangePtmTimesheetSuccess({ write, translationKey }),
      error => Time.ChangePtmTimesheetFail({ write, error }),
    );
  }
}
