/*
 * Turns the actions of the timesheet screens into requests and their answers into further actions.
 * Loads read their position from the store, while writes pass through a queue that is given the
 * timesheets they change. `requestFor` picks the request and the toast texts for a write, and
 * `reloadsAfter` fetches the affected data again whatever the outcome. Submitting and authorizing
 * can first compare the hours the user saw with those on the server, through `ifSeen` and
 * `ifTeamSeen`.
 */
import { Injectable, inject } from '@angular/core';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { isSame } from '@tovira/core/http/is-same';
import { unlessDone } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import { injectPageSize } from '@tovira/core/page-size';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { SeenHoursCheck, changeFailedToast, successToast, type SeenHours } from '@tovira/time';
import {
  AddPtaEmployees,
  AuthorizePtaTeam,
  AuthorizePtaWorkSummaries,
  canBeAuthorized,
  DeletePtaEntry,
  LoadMorePtaLookup,
  LoadMorePtaTeamTimesheets,
  LoadPtaCodeSummary,
  LoadPtaCodeSummaryFail,
  LoadPtaCodeSummarySuccess,
  LoadPtaEmployeeTimesheet,
  LoadPtaEmployeeTimesheetFail,
  LoadPtaEmployeeTimesheetSuccess,
  LoadPtaLookup,
  LoadPtaLookupFail,
  LoadPtaLookupSuccess,
  LoadPtaManagedTeams,
  LoadPtaManagedTeamsFail,
  LoadPtaManagedTeamsSuccess,
  LoadPtaTeamTimesheets,
  LoadPtaTeamTimesheetsFail,
  LoadPtaTeamTimesheetsSuccess,
  minutesById,
  minutesByName,
  PtaAttestRequestFail,
  PtaAttestRequestSuccess,
  ptaFieldElement,
  ptaLookupId,
  PtaLookupPath,
  PtaTimesheetElement,
  ptaTimesheetId,
  PtaTimesheetsApiService,
  ptaTimesheetsOf,
  PtaTimesheetTeamsLoaded,
  PtaTimesheetWriteFail,
  ptaTimesheetWrites,
  PtaTimesheetWriteSuccess,
  SavePtaClocks,
  SavePtaDetail,
  SavePtaElapsedTimes,
  selectPtaEmployeeTimesheets,
  selectPtaLookup,
  selectPtaTeamTimesheets,
  SendPtaAttestReply,
  SetPtaAbsent,
  SetPtaPartialAbsent,
  SubmitPtaTimeApprovals,
  SubmitPtaWeeklyTimesheet,
  UpdatePtaWorkSummaryComments,
  type PtaEmployeeTimesheet,
  type PtaLookupField,
  type PtaLookupKey,
  type PtaSeenDays,
  type PtaSendWorkmailRequest,
  type PtaTeam,
  type PtaTeamTimesheetsQuery,
} from '@tovira/time/pta';
import { titleLine } from '@tovira/ui/app-bar/title-line';
import { DateRangePipe } from '@tovira/ui/formats/date.pipe';
import { formatValidationIssues } from '@tovira/ui/forms/validation-issues';
import {
  EMPTY,
  exhaustMap,
  expand,
  forkJoin,
  groupBy,
  map,
  mergeMap,
  reduce,
  switchMap,
  throwError,
  type Observable,
} from 'rxjs';
import { PtaDayChangesService } from './day-changes.service';
import { areAuthorizedIn, entriesLike, repliesLike } from './already-saved';
import { injectPtaTimesheetTitle } from './shown-timesheet';

/**
 * The union of the actions that the listed creators make, so `requestFor` can narrow it by `type`.
 */
type Write = ReturnType<(typeof ptaTimesheetWrites)[number]>;

/**
 * Typed as a `Record`, so a new lookup field doesn't compile until it has a path here.
 */
const LOOKUP_PATHS: Record<PtaLookupField, string> = {
  TimeCode: PtaLookupPath.timecodes,
  HourType: PtaLookupPath.hourTypes,
  Job: PtaLookupPath.jobs,
  Project: PtaLookupPath.projects,
  Team: PtaLookupPath.teams,
  Department: PtaLookupPath.departments,
  Docket: PtaLookupPath.dockets,
};

/**
 * For `AbsentLta` the field is ignored. Premiums differ from other entries only in their time
 * codes: `Premiums` with `TimeCode` reads `premiumCodes`, but `Premiums` with `Job` reads `jobs`
 * as usual.
 */
function lookupSource({ entryType, entryField }: PtaLookupKey): [fieldName: string, path: string] {
  if (entryType === 'AbsentLta') return [PtaTimesheetElement.lta, PtaLookupPath.absenceCodes];
  const isPremiumCode = entryType === 'Premiums' && entryField === 'TimeCode';
  return [
    ptaFieldElement(entryType, entryField),
    isPremiumCode ? PtaLookupPath.premiumCodes : LOOKUP_PATHS[entryField],
  ];
}

/** No toast after saving an entry: the day shows it, and a toast would cover the next form's button. */
const SAVED = [null, 'pta.timesheets.save_failed'] as const;
/**
 * Gives the success text and then the failure text, in the order in which `requestFor` spreads
 * them. `leavesOut` matters only when authorizing.
 */
const authorizationTexts = (authorized: boolean, leavesOut = false) =>
  [
    !authorized
      ? 'pta.timesheets.unauthorized'
      : leavesOut
        ? 'pta.timesheets.authorized_partly'
        : 'pta.timesheets.authorized',
    'pta.timesheets.authorize_failed',
  ] as const;

/** These submit or authorize the days as they are. They aren't sent if a change that the user made before has failed. */
const SENDS_ON = [SubmitPtaWeeklyTimesheet, AuthorizePtaWorkSummaries, AuthorizePtaTeam];

/** All other writes have a form, which shows the error. */
const WITHOUT_FORM = [SetPtaAbsent, AuthorizePtaWorkSummaries, AuthorizePtaTeam];

/** Loads and writes what the timesheet screens show. The tables that they share with the clock come with `providePta`. */
@Injectable()
export class PtaTimesheetScreensEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly api = inject(PtaTimesheetsApiService);
  private readonly changes = inject(PtaDayChangesService);
  private readonly settle = injectSettle();
  /**
   * `exhaustMap` ignores further requests while one is running, so the paged load of the teams
   * isn't started twice or restarted halfway.
   */
  private readonly loadOnceOn = injectLoadOn(run => exhaustMap(run));
  private readonly loadOn = injectLoadOn();
  private readonly queueWrites = injectWriteQueue();
  private readonly employeeTitle = injectPtaTimesheetTitle();
  private readonly ranges = inject(DateRangePipe);
  private readonly replyTries = new SecondTries<PtaEmployeeTimesheet>();
  private readonly pageSize = injectPageSize();
  /**
   * One instance serves both `ifSeen` and `ifTeamSeen`, which tell their checks apart by the key
   * they pass.
   */
  private readonly hours = new SeenHoursCheck();
  private readonly employee = this.store.selectSignal(selectPtaEmployeeTimesheets);
  private readonly team = this.store.selectSignal(selectPtaTeamTimesheets);

  /**
   * A newer load cancels an older one only if both have the same `ptaTimesheetId`; others run side
   * by side. A single `switchMap` without the groups would drop the load of one timesheet when
   * another is requested. `forkJoin` waits for both answers, so if either request fails, the whole
   * load fails and no timesheet appears without its attestations.
   */
  readonly loadTimesheet$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadPtaEmployeeTimesheet),
      groupBy(({ payload }) => ptaTimesheetId(payload)),
      mergeMap(
        switchMap(({ payload: params }) => {
          const { empName, startDate: from, endDate: to } = params;
          return this.settle(
            forkJoin([
              this.api.getEmployeeTimesheets(empName, from, to),
              this.api.getTimeAttestations(empName, from, to),
            ]),
            ([{ workSummaries }, attestations]) =>
              LoadPtaEmployeeTimesheetSuccess({
                params,
                timesheet: this.api.normalizeEmployeeTimesheet({ from, to, workSummaries }, empName, attestations),
              }),
            error => LoadPtaEmployeeTimesheetFail({ params, error }),
          );
        }),
      ),
    ),
  );

  readonly loadCodeSummary$ = this.loadOn(
    LoadPtaCodeSummary,
    ({ payload: { empName, startDate, endDate } }) => this.api.getCodeSummary(empName, startDate, endDate),
    codeSummary => LoadPtaCodeSummarySuccess({ codeSummary }),
    error => LoadPtaCodeSummaryFail({ error }),
  );

  /**
   * `expand` requests page after page: one with index 0 and 50 entities is followed by one from
   * index 50. The check for an empty page matters, because the index wouldn't advance and the same
   * request would repeat forever. `reduce` emits once after the last page, so an error on a later
   * page discards the teams read before it.
   */
  readonly loadTeams$ = this.loadOnceOn(
    LoadPtaManagedTeams,
    () =>
      this.api.getMainManagedTeams().pipe(
        expand(({ hasMore, index, entities }) =>
          hasMore && entities.length ? this.api.getMainManagedTeams(undefined, index + entities.length) : EMPTY,
        ),
        reduce((teams, { entities }) => [...teams, ...entities], [] as PtaTeam[]),
      ),
    teams => LoadPtaManagedTeamsSuccess({ teams }),
    error => LoadPtaManagedTeamsFail({ error }),
  );

  /**
   * Passes the loaded teams on in the shape that the other action expects, with the list under
   * `entities`.
   */
  readonly addTeams$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadPtaManagedTeamsSuccess),
      map(({ payload }) => PtaTimesheetTeamsLoaded({ teams: { entities: payload.teams } })),
    ),
  );

  /**
   * One `switchMap` handles both actions, so a fresh load cancels a running request for more rows.
   * Otherwise rows of the former query could arrive after the new ones.
   */
  readonly loadTeamTimesheets$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadPtaTeamTimesheets, LoadMorePtaTeamTimesheets),
      switchMap(action => {
        // NgRx runs the reducers before the effects, so this state already reflects the action.
        const { query, rows } = this.team();
        if (!query) return EMPTY;
        // Only the fresh load has a payload. It starts at 0 and may ask for more than a page, to
        // restore a list that was already scrolled: with `max` 120 and a page size of 50 it
        // requests 120 rows. Loading more continues at `rows.next` with a `max` of 0, which
        // `Math.max` below raises to the page size.
        const [index, max] = 'payload' in action ? [0, action.payload.max ?? 0] : [rows.next ?? 0, 0];
        return this.settle(
          this.teamRows(query, index, Math.max(max, this.pageSize)),
          rows => LoadPtaTeamTimesheetsSuccess({ ...rows, index }),
          error => LoadPtaTeamTimesheetsFail({ index, error }),
        );
      }),
    ),
  );

  /** Must happen before the rows are rendered, or each row would request its employee. */
  readonly addEmployees$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadPtaTeamTimesheetsSuccess),
      map(({ payload: { employees } }) => AddPtaEmployees({ employees })),
    ),
  );

  /**
   * The groups keep lookups with different ids from cancelling each other, while a repeated
   * request for the same id replaces the one before.
   */
  readonly loadLookup$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadPtaLookup, LoadMorePtaLookup),
      groupBy(({ payload }) => ptaLookupId(payload)),
      mergeMap(
        switchMap(({ payload: key }) => {
          const { next } = this.store.selectSignal(selectPtaLookup(key))();
          // An `index` in the key wins over the position in the store, and a lookup without either
          // starts at 0. The defaults apply to undefined only.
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
            page => LoadPtaLookupSuccess({ ...key, page }),
            error => LoadPtaLookupFail({ ...key, error }),
          );
        }),
      ),
    ),
  );

  /**
   * The queue gets three functions: one that sends the write, one that names the timesheets it
   * changes, and one that gives a title. Reload actions are emitted before the outcome in both
   * branches. Success shows a toast only if `requestFor` gave a text for it, and failure only for
   * the writes in `WITHOUT_FORM`.
   */
  readonly write$ = createEffect(() =>
    this.actions.pipe(
      ofType(...ptaTimesheetWrites),
      this.queueWrites(
        (write: Write, ifSaved) => {
          const [send$, success, failure] = this.requestFor(write);
          const request$ = this.onceOnly(write, send$);
          return this.settle(
            SENDS_ON.some(({ type }) => type === write.type) ? ifSaved(request$) : request$,
            () => [
              ...this.reloadsAfter(write),
              PtaTimesheetWriteSuccess({ write }),
              ...(success ? [successToast(success)] : []),
            ],
            error => [
              ...this.reloadsAfter(write),
              PtaTimesheetWriteFail({ write, error }),
              ...(WITHOUT_FORM.some(({ type }) => type === write.type) ? [changeFailedToast(error, failure)] : []),
            ],
          );
        },
        write => this.changedBy(write),
        write => (write.type === AuthorizePtaTeam.type ? this.teamTitle() : this.employeeTitle()),
      ),
    ),
  );

  /**
   * Only approvals are wrapped in `ifSaved`, because they confirm the days as they stand; a reply
   * is sent regardless of earlier changes. The queue function and the keys are the same as in
   * `write$`.
   */
  readonly attest$ = createEffect(() =>
    this.actions.pipe(
      ofType(SubmitPtaTimeApprovals, SendPtaAttestReply),
      this.queueWrites(
        (write, ifSaved) =>
          this.settle(
            'attestApprovals' in write.payload
              ? ifSaved(this.approve(write.payload))
              : this.sendReply(write.payload.sendWorkmailDto),
            response => PtaAttestRequestSuccess({ write, response }),
            error => PtaAttestRequestFail({ write, error }),
          ),
        write => this.changedBy(write),
      ),
    ),
  );

  /**
   * The server counts employees that the client filters out, so a page may end up empty. Then the next one is loaded.
   */
  private teamRows({ teamName, startDate, endDate, authStatus }: PtaTeamTimesheetsQuery, first: number, max: number) {
    // The next index advances by what the server counted, not by the rows that are left, or the
    // same employees would be read again. Say the page size is 50 and a page from index 0 has a
    // `requestedCount` of 50, 50 employees and 12 timesheets. More may follow, and 12 is below 25,
    // so the page from index 50 is loaded too. `reduce` has no seed: the first page is the start,
    // rows add up, and `nextIndex` and `hasMore` come from the last page.
    const pageFrom = (index: number) =>
      this.api.getTeamTimesheets(teamName, startDate, endDate, index, max, authStatus).pipe(
        map(({ employeeTimesheets: { entities, requestedCount }, employeeLookups }) => ({
          timesheets: entities,
          employees: employeeLookups,
          nextIndex: index + requestedCount,
          hasMore: employeeLookups.length >= requestedCount,
        })),
      );
    // Loads more if there are too few rows to scroll, because only scrolling loads the next page.
    return pageFrom(first).pipe(
      expand(page => (page.hasMore && page.timesheets.length < this.pageSize / 2 ? pageFrom(page.nextIndex) : EMPTY)),
      reduce((before, page) => ({
        ...page,
        timesheets: [...before.timesheets, ...page.timesheets],
        employees: [...before.employees, ...page.employees],
      })),
    );
  }

  /** If the response was lost, the first try may already have added the entry. */
  private onceOnly(action: Write, send$: Observable<unknown>): Observable<unknown> {
    // Gives nothing for writes that have no entry to compare, and those are sent directly.
    const alikeIn = entriesLike(action);
    return alikeIn && 'day' in action.payload ? this.api.addOnce(action.payload, send$, alikeIn) : send$;
  }

  /**
   * The timesheet is taken from the store when this is called, not when the result is subscribed
   * to. Without an open timesheet the returned stream fails, so callers handle that like a failed
   * request instead of catching an exception.
   */
  private readCurrent<Answer>(read: (empName: string, from: string, to: string) => Observable<Answer>) {
    const { current } = this.employee();
    return current
      ? read(current.empName, current.startDate, current.endDate)
      : throwError(() => new Error('No timesheet is open.'));
  }

  /**
   * The approvals count as done only if each has an attestation with the same id, state and
   * comment. If one of two matches in id and state but has another comment, `isDone$` gives false.
   * A null or undefined response is replaced at the end, so the success action gets a value it can
   * show.
   */
  private approve({ attestApprovals, seen }: ReturnType<typeof SubmitPtaTimeApprovals>['payload']) {
    const { timeApprovals } = attestApprovals;
    const attestations$ = this.readCurrent((...week) => this.api.getTimeAttestations(...week));
    const isDone$ = attestations$.pipe(
      map(attestations =>
        timeApprovals.every(({ id, state, comment }) =>
          attestations.some(one => one.id === id && one.state.name === state && isSame(comment, one.comment)),
        ),
      ),
    );
    return this.ifSeen(seen, unlessDone(this.api.submitTimeApprovals(attestApprovals), isDone$)).pipe(
      map(response => response ?? formatValidationIssues(null)),
    );
  }

  /** Whose timesheets a write changes: those of the whole team, or of the employee on screen. */
  private changedBy(write: Action): string[] {
    // A team write is keyed by the employees in the rows loaded at this moment, any other write by
    // the employee whose timesheet is open.
    const { empName = '' } = this.employee().current ?? {};
    const isForTeam = write.type === AuthorizePtaTeam.type;
    return (isForTeam ? this.team().rows.value.map(row => row.empName) : [empName]).map(ptaTimesheetsOf);
  }

  /**
   * The name is missing from the title if the queried team isn't among the loaded teams.
   */
  private teamTitle(): string {
    const { query, teams } = this.team();
    const team = teams.value.find(({ name }) => name === query?.teamName);
    return titleLine(team?.locName, this.ranges.transform(query));
  }

  /**
   * Hands over the reply together with a matcher and a fresh read of the open week, which let an
   * earlier try be recognized in the timesheet.
   */
  private sendReply(reply: PtaSendWorkmailRequest) {
    const timesheet$ = this.readCurrent((...week) => this.api.getEmployeeTimesheets(...week));
    return this.replyTries.make(reply, this.api.sendAttestReply(reply), repliesLike(reply), timesheet$);
  }

  /**
   * A success of null means no toast, while a failure text is required for every write. There is
   * no default case on purpose of the type check: under strict null checks, a write type without a
   * case is a compile error.
   */
  private requestFor(action: Write): readonly [request: Observable<unknown>, success: string | null, failure: string] {
    switch (action.type) {
      case SavePtaClocks.type:
        return [this.changes.saveClocks(action.payload), ...SAVED];
      case SavePtaElapsedTimes.type:
        return [this.changes.saveElapsedTimes(action.payload), ...SAVED];
      case SavePtaDetail.type:
        return [this.changes.saveDetail(action.payload), ...SAVED];
      case DeletePtaEntry.type:
        return [this.changes.deleteEntry(action.payload), ...SAVED];
      case SetPtaAbsent.type:
        return [this.api.setWorkSummaryAbsentCode(action.payload.workSummaryId, action.payload.timecodeName), ...SAVED];
      case SetPtaPartialAbsent.type:
        return [this.api.setWorkSummaryAbsentLtaCode(action.payload.partialAbsentDto), ...SAVED];
      case UpdatePtaWorkSummaryComments.type:
        return [this.changes.saveComments(action.payload), ...SAVED];
      case SubmitPtaWeeklyTimesheet.type:
        return [
          this.ifSeen(action.payload.seen, this.api.submitWeeklyTimesheets(action.payload.ptaWeeklyTimesheetSubmitDto)),
          'pta.timesheets.submit_success',
          'pta.timesheets.submit_failed',
        ];
      case AuthorizePtaWorkSummaries.type: {
        const { empName, startDate, endDate, workSummaryIds, authorized, leavesOut } = action.payload;
        // Reads the period of the action, not of the screen, because another timesheet may be open
        // by the time the write is sent.
        const days$ = this.api.getEmployeeTimesheets(empName, startDate, endDate);
        const authorize$ = unlessDone(
          this.api.authorizeWorkSummaries(workSummaryIds, authorized),
          days$.pipe(map(areAuthorizedIn(action.payload))),
        );
        // Taking an authorization back isn't compared with the hours seen. For authorizing, the
        // payload itself carries the employee, the period and the minutes seen.
        const checked$ = authorized ? this.ifSeen(action.payload, authorize$, true) : authorize$;
        return [checked$, ...authorizationTexts(authorized, leavesOut)];
      }
      case AuthorizePtaTeam.type: {
        const { query, authorized, seen } = action.payload;
        const authorize$ = this.api.teamAuthorize(query.teamName, query.startDate, query.endDate, authorized);
        // `leavesOut` isn't passed, so a team never gets the text for a partial authorization.
        return [authorized ? this.ifTeamSeen(query, seen, authorize$) : authorize$, ...authorizationTexts(authorized)];
      }
    }
  }

  /** @param authorizes if true, days that somebody else has authorized meanwhile count as unchanged */
  private ifSeen<Answer>(seen: PtaSeenDays | undefined, decision$: Observable<Answer>, authorizes = false) {
    // Without a record of what the user saw there is nothing to compare, so the decision goes out
    // unchecked.
    if (!seen) return decision$;
    const { empName, startDate, endDate, minutes } = seen;
    const latest$ = this.api.getEmployeeTimesheets(empName, startDate, endDate).pipe(
      map(({ workSummaries }) => {
        // When authorizing, only days that are still open are compared; otherwise all of them are.
        const open = workSummaries.filter(({ authorized }) => !authorizes || !authorized);
        // When authorizing, the minutes seen come first and the open days overwrite them. Taking
        // plain numbers: the user saw a: 480 and b: 300, then somebody authorized b and a became
        // 450. The result is a: 450, b: 300, so only a differs. Otherwise nothing is filled in,
        // and a day that has vanished is missing from the result.
        const latest = { ...(authorizes && minutes), ...minutesById(open, ['minutes', 'rate']) };
        // Days that weren't among those seen are dropped, so a day added meanwhile doesn't count
        // as a change.
        return Object.fromEntries(Object.entries(latest).filter(([name]) => name in minutes));
      }),
    );
    return this.hours.sendIfSeen(ptaTimesheetId(seen), minutes, latest$, decision$);
  }

  /** The server takes only the whole team, so if somebody's hours have changed, nobody's are authorized. */
  private ifTeamSeen<Answer>(query: PtaTeamTimesheetsQuery, seen: SeenHours, decision$: Observable<Answer>) {
    // Asks from index 0 for as many rows as the server has already delivered, so employees on
    // later pages are compared too. Rows of employees that the user hasn't seen are filtered out.
    // If A was seen with 2400 minutes and B with 2280, and only B has open days, now at 2340, the
    // result is A: 2400 and B: 2340, and the check sees a change for B.
    const { teamName, startDate, endDate, authStatus } = query;
    const latest$ = this.api
      .getTeamTimesheets(teamName, startDate, endDate, 0, this.team().serverRows, authStatus)
      .pipe(
        map(({ employeeTimesheets }) => employeeTimesheets.entities.filter(({ empName }) => empName in seen)),
        map(rows => rows.filter(row => row.workSummaries.some(day => !day.authorized && canBeAuthorized(day)))),
        // Employees without anything left to authorize count as unchanged.
        map(open => ({ ...seen, ...minutesByName(open) })),
      );
    return this.hours.sendIfSeen(`${teamName} ${startDate}`, seen, latest$, decision$);
  }

  /** Also after a failure, because the change may have been saved anyway. */
  private reloadsAfter({ type }: Write): Action[] {
    // Runs when the answer arrives, so it reloads what is on screen then. `serverRows` as `max`
    // brings the team list back at its former length instead of just the first page.
    const [{ current }, { query, serverRows }] = [this.employee(), this.team()];
    return [
      ...(type === AuthorizePtaTeam.type && query ? [LoadPtaTeamTimesheets({ query, max: serverRows })] : []),
      // The manager may have opened a member of the team meanwhile.
      ...(current ? [LoadPtaEmployeeTimesheet(current)] : []),
    ];
  }
}
