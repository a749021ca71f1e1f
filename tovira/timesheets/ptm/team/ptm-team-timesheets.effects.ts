import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { navigatedToPage } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { injectSettle } from '@tovira/core/state/settle';
import * as Time from '@tovira/time';
import { exhaustMap, filter, map, mergeMap, switchMap, take, takeUntil, skip, type Observable } from 'rxjs';
import { teamTimesheetFlags } from '../../pages/timesheet-flags';
import { TeamTimesheetService } from './team-timesheet.service';

/** Loads what a manager sees of the team's timesheets, and sends their approvals. */
@Injectable()
export class PtmTeamTimesheetsEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly flags = inject(FeatureFlagsService);
  private readonly service = inject(TeamTimesheetService);
  private readonly settle = injectSettle();

  readonly selectors = {
    approvalList: this.store.selectSignal(Time.getPtmTeamTimesheetManagerSettingsApprovalList),
    summaries: this.store.selectSignal(Time.getPtmTeamSummaries),
  };

  readonly navigatedToTeamTimesheets$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('TeamTimesheetsPage'),
      switchMap(() => this.ifLeadsTeam()),
      // With pta the page shows nothing else.
      switchMap(() => this.flags.hasAny(teamTimesheetFlags.pta).pipe(take(1))),
      filter(hasPta => !hasPta),
      map(() => Time.LoadTimesheetManagerSettings()),
    ),
  );

  readonly loadManagerSettings$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadTimesheetManagerSettings),
      switchMap(() =>
        this.settle(this.service.getManagerSettings(), Time.LoadTimesheetManagerSettingsSuccess, () =>
          Time.LoadTimesheetManagerSettingsFail(),
        ),
      ),
    ),
  );

  /** For a manager who comes to a timesheet by another way than the team's list. */
  readonly loadPtmTimesheetApprovalListFromTeamMembers$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ShowPtmTimesheet),
      filter(({ payload }) => payload.empId !== null && !this.selectors.approvalList()),
      switchMap(() => this.ifLeadsTeam()),
      exhaustMap(() =>
        this.settle(
          this.service.getTeamMembers(),
          members =>
            Time.LoadPtmApprovalListSuccess(members.flatMap(({ empId, canApprove }) => (canApprove ? empId : []))),
          () => Time.LoadPtmApprovalListFail(),
        ),
      ),
    ),
  );

  readonly loadPayCycleSummary$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadPayCycleSummary),
      switchMap(({ payload }) =>
        this.settle(this.service.getPayCycleSummary(payload), Time.LoadPayCycleSummarySuccess, () =>
          Time.LoadPayCycleSummaryFail(),
        ),
      ),
    ),
  );

  readonly loadTeamSummaries$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadTeamSummaries, Time.LoadMoreTeamSummaries, Time.ReloadTeamSummaries),
      switchMap(({ type, payload }) => {
        const { page, pageSize } = payload;
        const request =
          type === Time.ReloadTeamSummaries.type ? { ...payload, page: 1, pageSize: page * pageSize } : payload;
        return this.settle(
          this.service.getTeamSummaries(request),
          answer => Time.LoadTeamSummariesSuccess({ ...answer, page, appends: request.page > 1 }),
          () => Time.LoadTeamSummariesFail(),
        ).pipe(takeUntil(this.store.select(Time.getPtmTeamFilters).pipe(skip(1))));
      }),
    ),
  );

  /** What the list doesn't tell: its rows stay, and are those of before. */
  readonly reloadFail$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadTeamSummaries, Time.LoadMoreTeamSummaries, Time.ReloadTeamSummaries),
      switchMap(({ type }) =>
        type !== Time.ReloadTeamSummaries.type ? [] : this.actions.pipe(ofType(Time.LoadTeamSummariesFail)),
      ),
      filter(() => !!this.selectors.summaries()?.length),
      map(() => Time.dangerToast()),
    ),
  );

  readonly approveTimesheets$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ApprovePtmTimesheets),
      mergeMap(({ payload }) =>
        this.settle(
          this.service.approve(payload),
          ({ failures }) =>
            failures.length
              ? approvalFailure(null, failures.map(({ description }) => description).join(' '))
              : Time.ApprovePtmTimesheetsSuccess(),
          error => approvalFailure(error, Time.refusalOf(error)),
        ),
      ),
    ),
  );

  readonly approveTimesheetsSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ApprovePtmTimesheetsSuccess),
      map(() => Time.successToast('mobile.ptm.timesheets.approved')),
    ),
  );

  readonly approveTimesheetsFail$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ApprovePtmTimesheetsFail),
      map(({ payload }) => Time.changeFailedToast(payload.error, 'mobile.ptm.timesheets.approveFailed')),
    ),
  );

  readonly approveTimesheetsFailWithDesc$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ApprovePtmTimesheetsFailWithDesc),
      map(({ payload }) => Time.dangerToast(payload.description)),
    ),
  );

  private ifLeadsTeam(): Observable<unknown> {
    return this.flags.isOn('PTM_TEAM_TIMESHEET_VIEW').pipe(take(1), filter(Boolean));
  }
}

const approvalFailure = (error: unknown, description?: string) =>
  description ? Time.ApprovePtmTimesheetsFailWithDesc({ description }) : Time.ApprovePtmTimesheetsFail({ error });
