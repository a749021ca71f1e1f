/*
 * Answers the actions of the team page with server calls and turns their results into success or
 * failure actions. Opening the page loads the manager's settings, unless the user has pta. The
 * list's three load actions share one stream, in which a newer request replaces the one under way.
 * Approvals take another path: they go through the write queue, are compared with freshly loaded
 * timesheets, and end in a toast. A failed reload also gets a toast if the list has rows.
 */
import { Injectable, inject } from '@angular/core';
import { toastAbout } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { navigatedToPage } from '@frame/navigation';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { TIME_PRODUCT_FLAGS } from '@tovira/core/root/time-products';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { SeenHoursCheck, changeFailedToast, dangerToast, successToast } from '@tovira/time';
import { refusalOf } from '@tovira/ui/forms/refusal';
import {
  ApprovePtmTimesheets,
  ApprovePtmTimesheetsFail,
  ApprovePtmTimesheetsFailWithDesc,
  ApprovePtmTimesheetsSuccess,
  getPtmTeamFilters,
  getPtmTeamSummaries,
  getPtmTeamTimesheetManagerSettingsApprovalList,
  LoadMoreTeamSummaries,
  LoadPayCycleSummary,
  LoadPayCycleSummaryFail,
  LoadPayCycleSummarySuccess,
  LoadPtmApprovalListFail,
  LoadPtmApprovalListSuccess,
  LoadTeamSummaries,
  LoadTeamSummariesFail,
  LoadTeamSummariesSuccess,
  LoadTimesheetManagerSettings,
  LoadTimesheetManagerSettingsFail,
  LoadTimesheetManagerSettingsSuccess,
  ptmTimesheetsOf,
  ReloadTeamSummaries,
  ShowPtmTimesheet,
  type PtmTimesheet,
} from '@tovira/time/ptm';
import { exhaustMap, filter, forkJoin, map, switchMap, take, takeUntil, skip, type Observable } from 'rxjs';
import { seenPayOf } from '../employee/timesheet-totals';
import { PtmTimesheetService } from '../ptm-timesheet.service';
import { TeamTimesheetService } from './team-timesheet.service';

/** Loads what a manager sees of the team's timesheets, and sends their approvals. */
@Injectable()
export class PtmTeamTimesheetsEffects {
  /**
   * Keep the injected fields above the effects: fields are set from top to bottom, and
   * createEffect calls its function at once, so actions and queueWrites must exist by then.
   */
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly flags = inject(FeatureFlagsService);
  private readonly service = inject(TeamTimesheetService);
  private readonly timesheets = inject(PtmTimesheetService);
  private readonly settle = injectSettle();
  private readonly loadOn = injectLoadOn();
  private readonly queueWrites = injectWriteQueue();
  private readonly hours = new SeenHoursCheck();

  readonly selectors = {
    approvalList: this.store.selectSignal(getPtmTeamTimesheetManagerSettingsApprovalList),
    summaries: this.store.selectSignal(getPtmTeamSummaries),
  };

  readonly navigatedToTeamTimesheets$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('TeamTimesheetsPage'),
      switchMap(() => this.ifLeadsTeam()),
      // For users with pta, the page only shows pta.
      switchMap(() => this.flags.hasAny(TIME_PRODUCT_FLAGS.TeamTimesheetsPage.PTA).pipe(take(1))),
      filter(hasPta => !hasPta),
      map(() => LoadTimesheetManagerSettings()),
    ),
  );

  readonly loadManagerSettings$ = this.loadOn(
    LoadTimesheetManagerSettings,
    () => this.service.getManagerSettings(),
    LoadTimesheetManagerSettingsSuccess,
    () => LoadTimesheetManagerSettingsFail(),
  );

  /** For managers who open a timesheet from elsewhere than the team's list. */
  readonly loadPtmTimesheetApprovalListFromTeamMembers$ = createEffect(() =>
    this.actions.pipe(
      ofType(ShowPtmTimesheet),
      filter(({ payload }) => payload.empId !== null && !this.selectors.approvalList()),
      switchMap(() => this.ifLeadsTeam()),
      exhaustMap(() =>
        this.settle(
          this.service.getTeamMembers(),
          members => LoadPtmApprovalListSuccess(members.flatMap(({ empId, canApprove }) => (canApprove ? empId : []))),
          error => LoadPtmApprovalListFail({ error }),
        ),
      ),
    ),
  );

  readonly loadPayCycleSummary$ = this.loadOn(
    LoadPayCycleSummary,
    ({ payload }) => this.service.getPayCycleSummary(payload),
    LoadPayCycleSummarySuccess,
    () => LoadPayCycleSummaryFail(),
  );

  readonly loadTeamSummaries$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadTeamSummaries, LoadMoreTeamSummaries, ReloadTeamSummaries),
      switchMap(({ type, payload }) => {
        // A reload asks for all loaded pages as one: three pages of 20 rows become page 1 of 60.
        // The success action still gets page 3 from the payload, so the list keeps its place.
        const { page, pageSize } = payload;
        const request =
          type === ReloadTeamSummaries.type ? { ...payload, page: 1, pageSize: page * pageSize } : payload;
        // Rows are appended only from requested page 2 on, so a reload replaces them, however many
        // pages it covers. An answer for old filters is dropped: the store emits the present
        // filters at once, which skip(1) passes over, and the next change ends the wait.
        return this.settle(
          this.service.getTeamSummaries(request),
          answer => LoadTeamSummariesSuccess({ ...answer, page, appends: request.page > 1 }),
          error => LoadTeamSummariesFail({ error }),
        ).pipe(takeUntil(this.store.select(getPtmTeamFilters).pipe(skip(1))));
      }),
    ),
  );

  /** The list doesn't show this error, because it keeps its old rows. */
  readonly reloadFail$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadTeamSummaries, LoadMoreTeamSummaries, ReloadTeamSummaries),
      switchMap(({ type }) =>
        type !== ReloadTeamSummaries.type ? [] : this.actions.pipe(ofType(LoadTeamSummariesFail)),
      ),
      filter(() => !!this.selectors.summaries()?.length),
      map(() => dangerToast()),
    ),
  );

  /**
   * The server can answer normally and still refuse timesheets, so a list with reasons counts as a
   * failure and its reasons are joined into one text. The last function tells the write queue
   * whose timesheets the approval concerns.
   */
  readonly approveTimesheets$ = createEffect(() =>
    this.actions.pipe(
      ofType(ApprovePtmTimesheets),
      this.queueWrites(
        (write, ifSaved) =>
          this.settle(
            ifSaved(this.approve(write.payload)),
            failures =>
              failures?.length
                ? approvalFailure(write, null, failures.join(' '))
                : ApprovePtmTimesheetsSuccess({ write }),
            error => approvalFailure(write, error, refusalOf(error)),
          ),
        ({ payload }) => payload.timesheets.map(({ empId }) => ptmTimesheetsOf(empId)),
      ),
    ),
  );

  readonly approveTimesheetsSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(ApprovePtmTimesheetsSuccess),
      map(({ payload }) => toastAbout(payload.write, successToast('mobile.ptm.timesheets.approved'))),
    ),
  );

  readonly approveTimesheetsFail$ = createEffect(() =>
    this.actions.pipe(
      ofType(ApprovePtmTimesheetsFail),
      map(({ payload: { write, error } }) =>
        toastAbout(write, changeFailedToast(error, 'mobile.ptm.timesheets.approveFailed')),
      ),
    ),
  );

  readonly approveTimesheetsFailWithDesc$ = createEffect(() =>
    this.actions.pipe(
      ofType(ApprovePtmTimesheetsFailWithDesc),
      map(({ payload }) => toastAbout(payload.write, dangerToast(payload.description))),
    ),
  );

  /**
   * Needs at least one timesheet: the first one's date is used for the whole check, and forkJoin
   * completes without a value for an empty list. If one timesheet can't be loaded, latest$ fails
   * as a whole.
   */
  private approve({ seen, timesheets, approvalStatusId }: ReturnType<typeof ApprovePtmTimesheets>['payload']) {
    const latest$ = forkJoin(timesheets.map(key => this.timesheets.getTimesheet(key)));
    // A timesheet that already has the wanted status gets null instead of the pay to compare.
    const seenOf = (sheet: PtmTimesheet) => (sheet.statusId === approvalStatusId ? null : seenPayOf(sheet));
    // Object keys are strings, so the ids are too, and employee 7 has to be compared as '7'. The
    // approval goes out only for timesheets whose ids are handed to the last function.
    return this.hours.sendSeen(
      timesheets[0].date,
      seen,
      latest$.pipe(map(sheets => Object.fromEntries(sheets.map(sheet => [sheet.empId, seenOf(sheet)])))),
      ids =>
        this.service.approve({ timesheets: timesheets.filter(key => ids.includes(`${key.empId}`)), approvalStatusId }),
    );
  }

  /**
   * Emits once for a user with the flag and otherwise completes without a value, so that the steps
   * after it don't run. If take(1) came after the filter, this would wait for the flag to be
   * turned on later.
   */
  private ifLeadsTeam(): Observable<unknown> {
    return this.flags.isOn('PTM_TEAM_TIMESHEET_VIEW').pipe(take(1), filter(Boolean));
  }
}

/**
 * An empty description counts as none: the general failure action is used then, and it carries the
 * error, which is null when the server has answered with a single reason without text.
 */
const approvalFailure = (write: Action, error: unknown, description?: string) =>
  description ? ApprovePtmTimesheetsFailWithDesc({ write, description }) : ApprovePtmTimesheetsFail({ write, error });
