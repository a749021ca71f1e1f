/*
 * Answers the pta app's timesheet requests: summaries, attestations and teams for reading, and the
 * changes that employees and managers make to work days. A request first resolves its person, team
 * or day through a helper that also checks what the caller may do there; only then does it read or
 * hand the change to pta-entries. The state lives in the work days, so a later summary shows the
 * change. Most refusals are thrown as problems, but attestations and replies to them can also
 * answer with error messages in a normal response.
 */
import { daysBetween, directReports, findPerson, isDay, type Person, startOfWeek } from '@stand-ins/records';
import { hasEntries } from '@tovira/time/pta/timesheets/pta-timesheet-status';
import * as Api from '@tovira/time/pta/timesheets/pta-timesheets-api';
import { badRequest, forbidden, notFound } from '../../problem';
import { inLanguageOf } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { type Caller, selfOrManaged, teamOf, userOf } from '../time/access';
import { datedMessage, ptaEmployee, ptaPage, ptaPersonNamed, ptaTeamLedBy } from '../time/pta-common';
import { timeOffOf } from '../time/time-off';
import { addAbsence, checkCode, entryWithId, saveClocks, saveDetail, saveElapsedTimes } from './pta-entries';
import { type WorkDay, workDayOf, workDaysOf, workDayWithId } from './pta-work-days';

const Path = Api.PtaTimesheetPath;

type Query = Partial<
  Record<
    'empName' | 'teamName' | 'from' | 'to' | 'authStatus' | 'full' | 'index' | 'max' | 'searchTerm' | 'timeZone',
    string
  >
>;

/**
 * The types of request bodies are not checked at run time, so a missing or malformed list must be
 * caught here.
 */
function listIn<T>(list: T[] | undefined): T[] {
  if (!Array.isArray(list)) throw badRequest('A list is missing.');
  return list;
}

/**
 * A missing or blank text becomes null. The length counts before the surrounding spaces are
 * removed.
 */
function textOf(text: unknown): string | null {
  if (text != null && (typeof text !== 'string' || text.length > Api.COMMENT_MAX_LENGTH))
    throw badRequest('The comment is too long.');
  return text?.trim() || null;
}

function daysOf({ company }: Caller, person: Person, { from, to }: Query): WorkDay[] {
  // Days are texts such as "2031-03-04", so comparing them as texts follows the calendar. July 1
  // to August 31 is 61 days and passes.
  if (!isDay(from) || !isDay(to) || to < from || daysBetween(from, to) > 62)
    throw badRequest('from and to must be days, at most two months apart.');
  return workDaysOf(company, person, from, to);
}

function employeeNamed(caller: Caller, empName: unknown): Person {
  userOf(caller, 'PTA');
  return selfOrManaged(caller, ptaPersonNamed(caller.company, empName));
}

function timesheetOf(caller: Caller, person: Person, query: Query): Api.PtaWorkSummaries {
  const workSummaries = daysOf(caller, person, query)
    .map(day => day.summaryFor(caller.user))
    .filter(day => query.full === 'true' || hasEntries(day))
    .filter(({ authorized }) => !query.authStatus || authorized === ['true', '1'].includes(query.authStatus));
  return { from: `${query.from}T00:00:00Z`, to: `${query.to}T00:00:00Z`, workSummaries };
}

const attestationsOf = (days: WorkDay[]) => days.flatMap(({ attestation }) => attestation ?? []);

/**
 * A team consists of the direct reports of one leader, who is the caller or someone on the
 * caller's staff. Leaders without reports on that staff have no team here.
 */
function managedTeams(caller: Caller) {
  const staff = teamOf(caller, 'PTA');
  return [caller.user, ...staff]
    .map(leader => ({
      team: ptaTeamLedBy(leader),
      members: directReports(caller.company, leader).filter(person => staff.includes(person)),
    }))
    .filter(({ members }) => members.length);
}

function membersOf(caller: Caller, teamName: unknown): Person[] {
  // Searches only the caller's own teams, so another manager's team gets the same answer as one
  // that doesn't exist.
  const managed = managedTeams(caller).find(({ team }) => team.name === teamName);
  if (!managed) throw notFound('You manage no such team.');
  return managed.members.toSorted((one, other) => one.lastName.localeCompare(other.lastName));
}

/**
 * The day must be looked up first, as the id alone doesn't tell whose it is. selfOrManaged is then
 * called for its check, and its result isn't needed.
 */
function visibleDay(caller: Caller, id: unknown): WorkDay {
  userOf(caller, 'PTA');
  const day = workDayWithId(caller.company, id);
  selfOrManaged(caller, day.person);
  return day;
}

/**
 * The common entry point for changes to a day. With dailyOnly, it also refuses days of timesheets
 * that are kept by the week.
 */
function editableDay(caller: Caller, id: unknown, { dailyOnly = false } = {}): WorkDay {
  const day = visibleDay(caller, id);
  if (day.isReadOnlyFor(caller.user)) throw forbidden('This day is locked.');
  if (dailyOnly && !day.isDaily) throw badRequest('This timesheet is kept by the week.');
  return day;
}

function managedDay(caller: Caller, id: unknown): WorkDay {
  const day = visibleDay(caller, id);
  // Managers can see their own days through visibleDay, but authorizing them or replying to their
  // attestations is up to someone else.
  if (day.person === caller.user) throw forbidden('This is for your manager.');
  return day;
}

const canBeAuthorized = (day: WorkDay) => !day.isLocked && !day.exceptions.length;

function authorize(days: WorkDay[], authorized: unknown): void {
  if (typeof authorized !== 'boolean') throw badRequest('authorized must be true or false.');
  // Stores the fingerprint of the day as it is now instead of a mere flag. When the day changes
  // later, the two no longer match and the authorization lapses by itself.
  for (const day of days) day.authorizedFor = authorized ? day.fingerprint : undefined;
}

/**
 * Returns the reason why an answer can't be accepted, or undefined if it can. A pending or shown
 * attestation can be approved or rejected, and a rejected one can be resolved. From any other
 * state, or without an attestation, no answer is allowed.
 */
function objectionTo(
  day: WorkDay,
  { state, comment }: Api.PtaTimeApprovals['timeApprovals'][number],
): string | undefined {
  const now = day.attestation?.state.name ?? '';
  const allowed = now === 'REJECT' ? ['RESOLVED'] : ['PENDING', 'SHOWN'].includes(now) ? ['APPROVE', 'REJECT'] : [];
  if (!allowed.includes(state)) return 'This day has been answered already.';
  // Time with exceptions can't be approved, and the first of them is given as the reason.
  // Rejecting it remains possible.
  if (state === 'APPROVE' && day.exceptions.length) return day.exceptions[0].text;
  if (state === 'REJECT' && (!comment?.trim() || comment.length > Api.PTA_REJECT_COMMENT_MAX_LENGTH))
    return 'A rejection needs a comment of at most 75 characters.';
  return undefined;
}

/** The pta timesheets. */
export const ptaTimesheetsArea: MakeGatewayArea = () => ({
  routes(gateway) {
    const get = (path: string, answer: (caller: Caller, query: Query) => unknown) =>
      gateway.get<{ Querystring: Query }>(path, request => answer(request, request.query));
    // A missing body becomes an empty object, so the handlers can destructure it and their own
    // checks report what is missing. A handler that returns nothing answers with an empty object.
    const post = <Body>(path: string, write: (caller: Caller, body: Body, query: Query) => object | void) =>
      gateway.post<{ Querystring: Query }>(
        path,
        request => write(request, (request.body ?? {}) as Body, request.query) ?? {},
      );

    get(Path.workSummaries, (caller, query) => timesheetOf(caller, employeeNamed(caller, query.empName), query));

    get(Path.attestations, (caller, query) =>
      attestationsOf(daysOf(caller, employeeNamed(caller, query.empName), query)),
    );

    get(Path.managedTeams, (caller, query) => {
      // Without a search term this is the empty text, which every name includes.
      const searched = query.searchTerm?.toLowerCase() ?? '';
      const teams = managedTeams(caller).map(({ team }) => team);
      return ptaPage(
        teams.filter(({ locName }) => locName.toLowerCase().includes(searched)),
        query,
      );
    });

    get(Path.teamWorkSummaries, (caller, query) => ({
      entities: ptaPage(membersOf(caller, query.teamName), query).entities.map((person): Api.PtaTeamWorkSummaries => ({
        employee: ptaEmployee(person),
        timesheet: timesheetOf(caller, person, query),
        timeAttestations: attestationsOf(daysOf(caller, person, query)),
      })),
    }));

    get(Path.codeSummary, (caller, query): Api.PtaCodeMatrix => {
      const cells = daysOf(caller, employeeNamed(caller, query.empName), query).flatMap(day =>
        day.booked.map(entry => {
          const { timecode, hourType } = day.namedCodes(entry);
          // Cells are keyed by the names in the reader's language, so codes that are displayed
          // alike share a row or column.
          const [row, col] = [timecode!, hourType!].map(({ locName }) => inLanguageOf(caller.user, locName));
          return { row, col, minutes: entry.minutes };
        }),
      );
      const [rows, cols] = [[...new Set(cells.map(({ row }) => row))], [...new Set(cells.map(({ col }) => col))]];
      // Adds up the cells with the same row and column: entries of 300 and 120 minutes give 420. A
      // combination without minutes becomes null, not 0.
      const minutesIn = (row: string, col: string) =>
        cells.reduce((sum, cell) => sum + (cell.row === row && cell.col === col ? cell.minutes : 0), 0) || null;
      return { cols, rows, matrix: rows.map(row => ({ row: cols.map(col => minutesIn(row, col)) })) };
    });

    post<Api.PtaClockList>(Path.clocks, (caller, body) =>
      saveClocks(editableDay(caller, body.workSummaryId), listIn(body.clocks)),
    );

    post<Api.PtaElapsedTimeRequest>(Path.elapsedTimes, (caller, { empId, worksDate, elapsedtimes }) => {
      // This request names an employee and a date instead of a work summary. The day's id is
      // looked up from them and passed to editableDay, so that the same lock applies as for other
      // changes.
      const [person, day] = [
        selfOrManaged(caller, findPerson(caller.company, String(empId))),
        String(worksDate).slice(0, 10),
      ];
      if (!isDay(day)) throw badRequest('worksDate must be a day.');
      saveElapsedTimes(
        editableDay(caller, workDayOf(caller.company, person, day).id),
        caller.user,
        listIn(elapsedtimes),
      );
    });

    post<Api.PtaDetailRequest>(Path.details, (caller, body) =>
      saveDetail(editableDay(caller, body.workSummaryId, { dailyOnly: true }), caller.user, body),
    );

    post<Api.PtaEntryReference>(Path.deleteEntry, (caller, { workSummaryId, entryType, id }) => {
      const day = editableDay(caller, workSummaryId);
      // Must come before the next line: it refuses an unknown type or id, so the list that is
      // filtered there exists.
      const entry = entryWithId(day, entryType, id);
      day.entries[entryType] = day.entries[entryType].filter(other => other !== entry);
    });

    post<{ workSummaryId: number; comments: string }>(Path.comments, (caller, body) => {
      editableDay(caller, body.workSummaryId).comments = textOf(body.comments);
    });

    post<{ workSummaryId: number; timecodeName: string | null }>(
      Path.absent,
      (caller, { workSummaryId, timecodeName }) => {
        const day = editableDay(caller, workSummaryId);
        // Applies even if the code is null, so a day of approved time off can't be changed here in
        // either direction.
        if (timeOffOf(day.person).absenceOn(day.day))
          throw badRequest('This day is approved time off. Cancel that first.');
        day.absentCode = timecodeName === null ? null : checkCode(day, 'absenceCodes', timecodeName);
      },
    );

    post<Api.PtaPartialAbsentRequest>(Path.partialAbsent, (caller, body, { timeZone }) =>
      addAbsence(
        editableDay(caller, body.workSummaryId, { dailyOnly: true }),
        {
          ...body,
          comments: textOf(body.comments),
        },
        timeZone,
      ),
    );

    post<Api.PtaWeeklyTimesheetSubmitRequest>(
      Path.weeklyTimesheet,
      (caller, { empName, weekStartsFrom, workSummaryIds, comment }) => {
        const person = employeeNamed(caller, empName);
        if (person !== caller.user) throw forbidden('Employees submit their own timesheets.');
        // A day equals the start of its week only if it is a Monday.
        if (!isDay(weekStartsFrom) || weekStartsFrom !== startOfWeek(weekStartsFrom))
          throw badRequest('A week starts on a Monday.');
        const { week, isLocked } = workDayOf(caller.company, person, weekStartsFrom);
        if (isLocked) throw forbidden('This week is locked.');
        // Each id must belong to a day of this week that isn't kept daily. One wrong id refuses
        // the whole request.
        if (listIn(workSummaryIds).some(id => !week.some(day => day.id === id && !day.isDaily)))
          throw badRequest('Only weekly work summaries of that week can be submitted.');
        textOf(comment);
      },
    );

    post<{ workSummaryIds: number[]; authorized: boolean }>(
      Path.authorize,
      (caller, { workSummaryIds, authorized }) => {
        const days = listIn(workSummaryIds).map(id => managedDay(caller, id));
        // Checked for the whole list before any day changes, so the request takes effect
        // completely or not at all.
        if (!days.every(canBeAuthorized)) throw badRequest('A day that is locked or has errors cannot be authorized.');
        authorize(days, authorized);
      },
    );

    post<Query & { authorized: boolean }>(Path.authorizeTeam, (caller, body) => {
      const days = membersOf(caller, body.teamName).flatMap(person => daysOf(caller, person, body));
      authorize(
        days.filter(day => canBeAuthorized(day) && (!body.authorized || day.booked.length)),
        body.authorized,
      );
    });

    post<Api.PtaTimeApprovals>(Path.attestations, (caller, { timeApprovals }) => {
      // Finds the days and checks their owner before the first answer is recorded. One foreign day
      // therefore refuses the request as a whole.
      const answers = listIn(timeApprovals).map(approval => ({ approval, day: visibleDay(caller, approval.id) }));
      if (answers.some(({ day }) => day.person !== caller.user)) throw forbidden('Employees attest their own time.');
      // From here on, each day stands for itself: an objection becomes a dated message, and the
      // other days are still answered.
      const messages = answers.flatMap(({ approval, day }) => {
        const objection = objectionTo(day, approval);
        if (!objection) day.attest(approval.state, textOf(approval.comment));
        return objection ? { error: true, text: datedMessage(caller.user, day.day, objection) } : [];
      });
      return { messages };
    });

    post<Api.PtaSendWorkmailRequest>(Path.workmail, (caller, body) => {
      const [day, message] = [managedDay(caller, body.attestationId), textOf(body.message)];
      if (!message) throw badRequest('A reply needs a message.');
      // The employee may have resolved the rejection in the meantime. That is reported as a
      // message in the response, and the reply isn't stored.
      if (day.attestation?.state.name !== 'REJECT')
        return { messages: [{ error: true, text: 'This day is no longer rejected.' }] };
      day.replies.push({ replyDate: new Date().toISOString(), message });
      return { messages: [] };
    });
  },
});
