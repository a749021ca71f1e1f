/*
 * Turns calls of the timesheet screens into requests to the gateway and the server's answers into
 * the shapes that the store keeps. Reads send their period as plain days and pass the answer
 * through a normalizer, which fills gaps, attaches attestations and derives the total and the
 * status. Most writes go through one private method that reduces the answer to a boolean. Adding
 * an entry is the exception: it is handed to a helper for second tries, together with a way to
 * read the day again.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient, isNotFound, type GatewayPath } from '@frame/http';
import { SecondTries } from '@tovira/core/http/second-tries';
import { injectPageSize } from '@tovira/core/page-size';
import { isoDay, toDate, type DateValue } from '@tovira/ui/formats/local-days';
import { acceptedAnswer, formatValidationIssues, type ValidationAnswer } from '@tovira/ui/forms/validation-issues';
import { catchError, map, of, throwError, type Observable } from 'rxjs';
import { PtaPath, PtaService, ptaPath, type PtaNamedRecord, type PtaTeam, type PtaTransactionType } from '../pta-api';
import { getPtaPage } from '../pta-page';
import {
  getStatusLabel,
  ptaTimesheetId,
  workDayOf,
  type PtaCodeSummary,
  type PtaEmployeeTimesheet,
} from './pta-timesheet-status';
import {
  PtaTimesheetPath as Path,
  type PtaClockList,
  type PtaCodeMatrix,
  type PtaDetailRequest,
  type PtaElapsedTimeRequest,
  type PtaEntryReference,
  type PtaPartialAbsentRequest,
  type PtaSendWorkmailRequest,
  type PtaTeamWorkSummaries,
  type PtaTimeApprovals,
  type PtaTimeAttestation,
  type PtaWeeklyTimesheetSubmitRequest,
  type PtaWorkDate,
  type PtaWorkSummaries,
  type PtaWorkSummariesAnswer,
} from './pta-timesheets-api';
import type { PtaChangedDay } from './pta-timesheets.slice';
import { minutesWorked, totalsByCode } from './timesheet-totals';

/** "MM/DD/YYYY", as some of the server's endpoints want it. */
const monthDayYear = (date: DateValue) => isoDay(date).replace(/(.*)-(..)-(..)/, '$2/$3/$1');

/** The client of the product's timesheet service. Not with `moment`, which would load for the other products, too. */
@Injectable({ providedIn: 'root' })
export class PtaTimesheetsApiService {
  private readonly gateway = inject(GatewayClient);
  private readonly pageSize = injectPageSize();
  /**
   * One instance for the whole app, as the service is provided in root. All calls of `addOnce`
   * share it.
   */
  private readonly tries = new SecondTries<Pick<PtaWorkSummaries, 'workSummaries'>>();

  getTransactionTypes() {
    return this.gateway.getList<PtaTransactionType>(PtaPath.transactionTypes);
  }

  /**
   * `index` counts all of the server's records, including those that are filtered out here; `employeeLookups` has them
   * all.
   */
  getTeamTimesheets(
    teamName: string,
    from: DateValue,
    to: DateValue,
    index = 0,
    max = this.pageSize,
    authStatus: boolean | number | null = null,
    full: boolean | null = null,
    dropEmpty = true,
  ) {
    // The period is formatted here, so callers may pass any `DateValue`. `max` falls back to the
    // page size only if it is undefined.
    const query = { teamName, ...this.period(from, to), index, max, authStatus, full };
    // With `full`, or with `dropEmpty` off, all employees stay; otherwise those without work
    // summaries are dropped. If 50 records come back and 20 have no summaries, there are 30
    // entities but 50 `employeeLookups`. Continue from the lookups' count, since counting the
    // entities would request some records twice. `requestedCount` is the `max` that was asked for,
    // not the number received.
    return getPtaPage<PtaTeamWorkSummaries>(this.gateway, Path.teamWorkSummaries, query).pipe(
      map(({ entities }) => ({
        employeeTimesheets: {
          entities: entities
            .filter(({ timesheet }) => full || !dropEmpty || timesheet?.workSummaries?.length)
            .map(entity => this.normalizeTeamTimesheet(entity, this.period(from, to))),
          index,
          requestedCount: max,
        },
        employeeLookups: entities.map(({ employee }) => employee),
      })),
    );
  }

  getEmployeeTimesheets(
    empName: string,
    from: DateValue,
    to: DateValue,
    authStatus: boolean | number | null = null,
    full: boolean | null = true,
  ) {
    // Used twice: for the query, and as the timesheet's period if the answer comes without one.
    const period = this.period(from, to);
    // An employee without entries may get no answer at all. `mayBeEmpty` goes with the normalizer,
    // which accepts undefined and still returns a timesheet, with no days in it.
    return this.gateway
      .get<PtaWorkSummariesAnswer>(Path.workSummaries, {
        query: { empName, ...period, authStatus, full },
        mayBeEmpty: true,
      })
      .pipe(map(answer => this.normalizeEmployeeTimesheet(answer, empName, null, period)));
  }

  /** Companies without attestations may not have this endpoint either. */
  getTimeAttestations(empName: string, from: DateValue, to: DateValue) {
    // Only "not found" becomes an empty list. Other errors are thrown again, so a failed request
    // isn't mistaken for an employee without attestations.
    return this.gateway
      .getList<PtaTimeAttestation>(Path.attestations, { query: { empName, ...this.period(from, to) } })
      .pipe(catchError((error: unknown) => (isNotFound(error) ? of([]) : throwError(() => error))));
  }

  /**
   * Accepts an answer with parts missing. The result has a period, a list of days, a total and a
   * status even if `answer` is undefined, so readers need no checks for these.
   */
  normalizeEmployeeTimesheet(
    answer: PtaWorkSummariesAnswer | undefined,
    empName: string,
    attestations?: PtaTimeAttestation[] | null,
    requested?: { from: string; to: string },
  ): PtaEmployeeTimesheet {
    // The default applies if neither the answer nor the request has a date: the day is then today.
    // Dates in milliseconds and as text both become plain days.
    const dayOf = (workDate: PtaWorkDate = isoDay()) => workDayOf({ workDate });
    const startDate = dayOf(answer?.from ?? requested?.from);
    const endDate = dayOf(answer?.to ?? requested?.to);
    // Attestations are matched by day and not by the raw value, because one side may be a text and
    // the other milliseconds. If several attestations fall on a day, the first one counts.
    const workSummaries = (answer?.workSummaries ?? []).map(summary => {
      const timeAttestation = attestations?.find(
        one => workDayOf({ workDate: one.startWorkDate }) === workDayOf(summary),
      );
      const { clocks } = summary;
      // A clock record without its list becomes null, so readers check one thing only.
      // `timeAttestation` is spread in only when one was found; a day without one doesn't get the
      // key set to undefined.
      return { ...summary, clocks: clocks?.clocks ? clocks : null, ...(timeAttestation && { timeAttestation }) };
    });
    // The id is built from the days computed above, so the answer's period takes precedence over
    // the requested one. The total and the label come from the normalized days, not from the raw
    // answer.
    return {
      id: ptaTimesheetId({ empName, startDate, endDate }),
      empName,
      startDate,
      endDate,
      workSummaries,
      totalMinsWorked: minutesWorked(workSummaries),
      statusLabel: getStatusLabel(workSummaries),
    };
  }

  /**
   * Unlike `getEmployeeTimesheets`, this has the attestations at hand, because a team record
   * brings them along with the timesheet.
   */
  normalizeTeamTimesheet(
    { employee, timesheet, timeAttestations }: PtaTeamWorkSummaries,
    requested?: { from: string; to: string },
  ): PtaEmployeeTimesheet {
    return this.normalizeEmployeeTimesheet(timesheet, employee.name, timeAttestations, requested);
  }

  getManagedTeams(
    date: DateValue,
    fieldName: string,
    index = 0,
    max = this.pageSize,
    searchTerm: string | null = null,
  ) {
    // This endpoint takes the date with the month first, unlike the period of the timesheet
    // queries. An empty search term is sent as null.
    return getPtaPage<PtaTeam>(this.gateway, Path.managedTeams, {
      fieldName,
      date: monthDayYear(date),
      index,
      max,
      searchTerm: searchTerm || null,
    });
  }

  getMainManagedTeams(date: DateValue = new Date(), index = 0, max = this.pageSize, searchTerm: string | null = null) {
    // The field name is fixed here, so that callers who want the main list of teams needn't know
    // it.
    return this.getManagedTeams(date, 'FIELD_TIMESHEET_TAB_MYTEAM_TEAMLOOKUP', index, max, searchTerm);
  }

  getCodeSummary(
    empName: string,
    from: DateValue,
    to: DateValue,
    teamName: string | null = null,
  ): Observable<PtaCodeSummary> {
    const query = { empName, ...this.period(from, to), teamName };
    // An empty answer reaches `totalsByCode` as it is. The id holds the period in milliseconds, so
    // it differs from `ptaTimesheetId` for the same employee and days; don't compare the two.
    return this.gateway
      .get<PtaCodeMatrix | null>(Path.codeSummary, { query, mayBeEmpty: true })
      .pipe(map(table => ({ id: [empName, +toDate(from), +toDate(to)].join('|'), ...totalsByCode(table) })));
  }

  /** One page of a lookup list; `path` is one of `PtaLookupPath`. */
  getLookupData(
    fieldName: string,
    path: string,
    empName: string | null | undefined,
    date: DateValue,
    empId: number | null | undefined,
    wrksId: number | null | undefined,
    index: number,
    max: number,
    searchTerm: string | null = null,
  ) {
    // The same day goes out twice in different forms: `date` with the year first and `workDate`
    // with the month first. `max` has no default here, so the caller decides on the page size.
    return getPtaPage<PtaNamedRecord>(this.gateway, ptaPath(PtaService.TIMESHEET, path), {
      empName,
      date: isoDay(date),
      workDate: monthDayYear(date),
      empId,
      wrksId,
      fieldName,
      index,
      max,
      searchTerm: searchTerm || null,
    });
  }

  teamAuthorize(teamName: string, from: DateValue, to: DateValue, authorized: boolean) {
    // Names the team and not its days, so the request itself doesn't say which work summaries the
    // user saw.
    return this.post(Path.authorizeTeam, { teamName, ...this.period(from, to), authorized });
  }

  authorizeWorkSummaries(workSummaryIds: number[], authorized: boolean) {
    return this.post(Path.authorize, { workSummaryIds, authorized });
  }

  /** Adds an entry to a day, but not twice if a response is lost. `alikeIn` finds matching entries. */
  addOnce(
    input: PtaChangedDay,
    add$: Observable<unknown>,
    alikeIn: (timesheet: Pick<PtaWorkSummaries, 'workSummaries'>) => { id: unknown }[],
  ): Observable<unknown> {
    // The last argument reads just the one day, as it is both start and end. `alikeIn` has to
    // recognise the new entry in such a timesheet, where days without clocks have `clocks` null.
    return this.tries.make(input, add$, alikeIn, this.getEmployeeTimesheets(input.empName, input.day, input.day));
  }

  submitWeeklyTimesheets(request: PtaWeeklyTimesheetSubmitRequest) {
    return this.post(Path.weeklyTimesheet, request);
  }

  updateWorkSummaryComments(workSummaryId: number, comments: string) {
    return this.post(Path.comments, { workSummaryId, comments });
  }

  /** Null removes the absence. */
  setWorkSummaryAbsentCode(workSummaryId: number, timecodeName: string | null) {
    return this.post(Path.absent, { workSummaryId, timecodeName });
  }

  /** The times are instants. The server needs the device's time zone to know which times of day the user picked. */
  setWorkSummaryAbsentLtaCode(request: PtaPartialAbsentRequest) {
    // The zone is read at each call, so a device that has moved to another zone sends the current
    // one. It goes into the query, beside the unchanged body.
    const { timeZone } = new Intl.DateTimeFormat().resolvedOptions();
    return this.post(Path.partialAbsent, request, { timeZone });
  }

  /** Replaces all clocks of the day. */
  saveClocks(clocks: PtaClockList) {
    return this.post(Path.clocks, clocks);
  }

  saveElapsedTimes(request: PtaElapsedTimeRequest) {
    return this.post(Path.elapsedTimes, request);
  }

  saveDetail(request: PtaDetailRequest) {
    return this.post(Path.details, request);
  }

  deleteEntry(entry: PtaEntryReference) {
    return this.post(Path.deleteEntry, entry);
  }

  submitTimeApprovals(approvals: PtaTimeApprovals) {
    // Doesn't use `post`, because the caller needs the accepted answer itself and not just a
    // boolean.
    return this.gateway.post<ValidationAnswer>(Path.attestations, approvals).pipe(map(acceptedAnswer));
  }

  sendAttestReply(reply: PtaSendWorkmailRequest) {
    // Returns the formatted validation messages, so a caller has to look into the result to learn
    // how the reply was received.
    return this.gateway.post<ValidationAnswer>(Path.workmail, reply).pipe(map(formatValidationIssues));
  }

  private period(from: DateValue, to: DateValue) {
    return { from: isoDay(from), to: isoDay(to) };
  }

  /**
   * The shared way of the writes that only report whether they were accepted. An answer may be
   * null, and whatever `acceptedAnswer` makes of it is reduced to true or false. `query` stays
   * undefined for all callers but `setWorkSummaryAbsentLtaCode`.
   */
  private post(path: GatewayPath, body: object, query?: Record<string, string>): Observable<boolean> {
    return this.gateway
      .post<ValidationAnswer | null>(path, body, { query, headers: { 'Content-Type': 'application/json' } })
      .pipe(map(answer => !!acceptedAnswer(answer)));
  }
}
