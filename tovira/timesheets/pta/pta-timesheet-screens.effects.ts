import { Injectable, inject } from '@angular/core';
import { environment } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { SecondTries } from '@tovira/core/http/second-tries';
import { injectSettle } from '@tovira/core/state/settle';
import * as Pta from '@tovira/time';
import {
  EMPTY,
  concatMap,
  exhaustMap,
  expand,
  filter,
  forkJoin,
  groupBy,
  map,
  mergeMap,
  reduce,
  switchMap,
  type Observable,
} from 'rxjs';
import { entriesLike, repliesLike } from './made-entries';

type Write = ReturnType<(typeof Pta.ptaTimesheetWrites)[number]>;

const LOOKUP_PATHS: Record<Pta.PtaLookupField, string> = {
  TimeCode: Pta.PtaLookupPath.timecodes,
  HourType: Pta.PtaLookupPath.hourTypes,
  Job: Pta.PtaLookupPath.jobs,
  Project: Pta.PtaLookupPath.projects,
  Team: Pta.PtaLookupPath.teams,
  Department: Pta.PtaLookupPath.departments,
  Docket: Pta.PtaLookupPath.dockets,
};

function lookupSource({ entryType, entryField }: Pta.PtaLookupKey): [fieldName: string, path: string] {
  if (entryType === 'AbsentLta') return [Pta.PtaTimesheetElement.lta, Pta.PtaLookupPath.absenceCodes];
  const isPremiumCode = entryType === 'Premiums' && entryField === 'TimeCode';
  return [
    Pta.ptaFieldElement(entryType, entryField),
    isPremiumCode ? Pta.PtaLookupPath.premiumCodes : LOOKUP_PATHS[entryField],
  ];
}

/** No toast after a saved entry: the day shows it, and a toast would cover the button of the next form. */
const SAVED = [null, 'pta.timesheets.save_failed'] as const;
const authorizationTexts = (authorized: boolean) =>
  [
    authorized ? 'pta.timesheets.authorized' : 'pta.timesheets.unauthorized',
    'pta.timesheets.authorize_failed',
  ] as const;

/** Of the other writes their forms tell how they failed. */
const WITHOUT_FORM = [Pta.SetPtaAbsent, Pta.AuthorizePtaWorkSummaries, Pta.AuthorizePtaTeam];

/** Loads and writes what the timesheet screens show. The tables that they share with the clock come with `providePta`. */
@Injectable()
export class PtaTimesheetScreensEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly api = inject(Pta.PtaTimesheetsApiService);
  private readonly settle = injectSettle();
  private readonly replyTries = new SecondTries<Pta.PtaEmployeeTimesheet>();
  private readonly pageSize = inject(environment).defaultPageSize ?? 30;
  private readonly employee = this.store.selectSignal(Pta.selectPtaEmployeeTimesheets);
  private readonly team = this.store.selectSignal(Pta.selectPtaTeamTimesheets);

  readonly loadTimesheet$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.LoadPtaEmployeeTimesheet),
      groupBy(({ payload }) => Pta.ptaTimesheetId(payload)),
      mergeMap(
        switchMap(({ payload: params }) => {
          const { empName, startDate: from, endDate: to } = params;
          return this.settle(
            forkJoin([
              this.api.getEmployeeTimesheets(empName, from, to),
              this.api.getTimeAttestations(empName, from, to),
            ]),
            ([{ workSummaries }, attestations]) =>
              Pta.LoadPtaEmployeeTimesheetSuccess({
                params,
                timesheet: this.api.normalizeEmployeeTimesheet({ from, to, workSummaries }, empName, attestations),
              }),
            error => Pta.LoadPtaEmployeeTimesheetFail({ params, error }),
          );
        }),
      ),
    ),
  );

  readonly loadCodeSummary$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.LoadPtaCodeSummary),
      switchMap(({ payload: { empName, startDate, endDate } }) =>
        this.settle(
          this.api.getCodeSummary(empName, startDate, endDate),
          codeSummary => Pta.LoadPtaCodeSummarySuccess({ codeSummary }),
          error => Pta.LoadPtaCodeSummaryFail({ error }),
        ),
      ),
    ),
  );

  readonly loadTeams$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.LoadPtaManagedTeams),
      exhaustMap(() =>
        this.settle(
          this.api.getMainManagedTeams().pipe(
            expand(({ hasMore, index, entities }) =>
              hasMore && entities.length ? this.api.getMainManagedTeams(undefined, index + entities.length) : EMPTY,
            ),
            reduce((teams, { entities }) => [...teams, ...entities], [] as Pta.PtaTeam[]),
          ),
          teams => Pta.LoadPtaManagedTeamsSuccess({ teams }),
          error => Pta.LoadPtaManagedTeamsFail({ error }),
        ),
      ),
    ),
  );

  readonly addTeams$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.LoadPtaManagedTeamsSuccess),
      map(({ payload }) => Pta.PtaTimesheetTeamsLoaded({ teams: { entities: payload.teams } })),
    ),
  );

  readonly loadTeamTimesheets$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.LoadPtaTeamTimesheets, Pta.LoadMorePtaTeamTimesheets),
      switchMap(action => {
        const { query, rows } = this.team();
        if (!query) return EMPTY;
        const [index, max] = 'payload' in action ? [0, action.payload.max ?? 0] : [rows.next ?? 0, 0];
        return this.settle(
          this.teamRows(query, index, Math.max(max, this.pageSize)),
          rows => Pta.LoadPtaTeamTimesheetsSuccess({ ...rows, index }),
          error => Pta.LoadPtaTeamTimesheetsFail({ index, error }),
        );
      }),
    ),
  );

  /** Before the rows are drawn, or each of them would ask for its employee. */
  readonly addEmployees$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.LoadPtaTeamTimesheetsSuccess),
      map(({ payload: { employees } }) => Pta.AddPtaEmployees({ employees })),
    ),
  );

  readonly loadLookup$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.LoadPtaLookup, Pta.LoadMorePtaLookup),
      groupBy(({ payload }) => Pta.ptaLookupId(payload)),
      mergeMap(
        switchMap(({ payload: key }) => {
          const { next } = this.store.selectSignal(Pta.selectPtaLookup(key))();
          const { date, empId, wrksId, index = next ?? 0, max = this.pageSize } = key.parameters;
          const workDay = new Date(date).toISOString().slice(0, 10);
          return this.settle(
            this.api.getLookupData(
              ...lookupSource(key),
              this.employee().current?.empName,
              workDay,
              empId,
              wrksId,
              index,
              max,
            ),
            page => Pta.LoadPtaLookupSuccess({ ...key, page }),
            error => Pta.LoadPtaLookupFail({ ...key, error }),
          );
        }),
      ),
    ),
  );

  /** In their order. What still waits at a sign-out is not sent: it would go with the next user's token. */
  readonly write$ = createEffect(() =>
    this.actions.pipe(
      ofType(...Pta.ptaTimesheetWrites),
      concatMap((action: Write) => {
        if (!this.employee().pendingWrites) return EMPTY;
        const [send$, success, failure] = this.requestFor(action);
        const fail = (error?: unknown) => Pta.PtaTimesheetWriteFail({ write: action, translationKey: failure, error });
        return this.settle(
          this.onceOnly(action, send$),
          isDone => (isDone ? Pta.PtaTimesheetWriteSuccess({ write: action, translationKey: success }) : fail()),
          fail,
        ).pipe(mergeMap(outcome => [...this.reloadsAfter(action), outcome]));
      }),
    ),
  );

  readonly written$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.PtaTimesheetWriteSuccess),
      mergeMap(({ payload: { translationKey } }) => (translationKey ? [Pta.successToast(translationKey)] : [])),
    ),
  );

  readonly writeFailed$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.PtaTimesheetWriteFail),
      filter(({ payload }) => WITHOUT_FORM.some(({ type }) => type === payload.write.type)),
      map(({ payload }) => Pta.changeFailedToast(payload.error, payload.translationKey)),
    ),
  );

  readonly attest$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.SubmitPtaTimeApprovals, Pta.SendPtaAttestReply),
      mergeMap(({ payload: request }) =>
        this.settle(
          'attestApprovals' in request
            ? this.api.submitTimeApprovals(request.attestApprovals)
            : this.sendReply(request.sendWorkmailDto),
          response => Pta.PtaAttestRequestSuccess({ request, response }),
          error => Pta.PtaAttestRequestFail({ request, error }),
        ),
      ),
    ),
  );

  /** The server counts the employees that the client drops, so a whole page may come out empty: then the next is read. */
  private teamRows(
    { teamName, startDate, endDate, authStatus }: Pta.PtaTeamTimesheetsQuery,
    first: number,
    max: number,
  ) {
    const pageFrom = (index: number) =>
      this.api.getTeamTimesheets(teamName, startDate, endDate, index, max, authStatus).pipe(
        map(({ employeeTimesheets: { entities, requestedCount }, employeeLookups }) => ({
          timesheets: entities,
          employees: employeeLookups,
          nextIndex: index + requestedCount,
          hasMore: employeeLookups.length >= requestedCount,
        })),
      );
    // A few rows leave nothing to scroll, and only scrolling asks for more.
    return pageFrom(first).pipe(
      expand(page => (page.hasMore && page.timesheets.length < this.pageSize / 2 ? pageFrom(page.nextIndex) : EMPTY)),
      reduce((before, page) => ({
        ...page,
        timesheets: [...before.timesheets, ...page.timesheets],
        employees: [...before.employees, ...page.employees],
      })),
    );
  }

  /** The first try may have made the entry although its answer got lost. */
  private onceOnly(action: Write, send$: Observable<boolean>): Observable<boolean> {
    const alikeIn = entriesLike(action);
    return alikeIn ? this.api.addOnce(action, send$, alikeIn).pipe(map(isDone => isDone !== false)) : send$;
  }

  private sendReply(reply: Pta.PtaSendWorkmailRequest) {
    const send$ = this.api.sendAttestReply(reply);
    const { current } = this.employee();
    if (!current) return send$;
    const timesheet$ = this.api.getEmployeeTimesheets(current.empName, current.startDate, current.endDate);
    return this.replyTries.makeFromDialog(timesheet$, String(reply.attestationId), reply, send$, repliesLike(reply));
  }

  private requestFor(action: Write): readonly [request: Observable<boolean>, success: string | null, failure: string] {
    switch (action.type) {
      case Pta.SavePtaClocks.type:
        return [this.api.saveClocks(action.payload.clocks), ...SAVED];
      case Pta.SavePtaElapsedTimes.type:
        return [this.api.saveElapsedTimes(action.payload.elapsedTimes), ...SAVED];
      case Pta.SavePtaDetail.type:
        return [this.api.saveDetail(action.payload.detail), ...SAVED];
      case Pta.DeletePtaEntry.type:
        return [this.api.deleteEntry(action.payload), ...SAVED];
      case Pta.SetPtaAbsent.type:
        return [this.api.setWorkSummaryAbsentCode(action.payload.workSummaryId, action.payload.timecodeName), ...SAVED];
      case Pta.SetPtaPartialAbsent.type:
        return [this.api.setWorkSummaryAbsentLtaCode(action.payload.partialAbsentDto), ...SAVED];
      case Pta.UpdatePtaWorkSummaryComments.type:
        return [this.api.updateWorkSummaryComments(action.payload.workSummaryId, action.payload.comments), ...SAVED];
      case Pta.SubmitPtaWeeklyTimesheet.type:
        return [
          this.api.submitWeeklyTimesheets(action.payload.ptaWeeklyTimesheetSubmitDto),
          'pta.timesheets.submit_success',
          'pta.timesheets.submit_failed',
        ];
      case Pta.AuthorizePtaWorkSummaries.type: {
        const { workSummaryIds, authorized } = action.payload;
        return [this.api.authorizeWorkSummaries(workSummaryIds, authorized), ...authorizationTexts(authorized)];
      }
      case Pta.AuthorizePtaTeam.type: {
        const { query, authorized } = action.payload;
        return [
          this.api.teamAuthorize(query.teamName, query.startDate, query.endDate, authorized),
          ...authorizationTexts(authorized),
        ];
      }
    }
  }

  /** Also after a failure: the write may have arrived all the same. */
  private reloadsAfter({ type }: Write): Action[] {
    const [{ current }, { query, serverRows }] = [this.employee(), this.team()];
    if (type === Pta.AuthorizePtaTeam.type) return query ? [Pta.LoadPtaTeamTimesheets({ query, max: serverRows })] : [];
    return current ? [Pta.LoadPtaEmployeeTimesheet(current)] : [];
  }
}
