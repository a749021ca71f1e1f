/*
 * Answers the timesheet requests of employees and their managers. Routes for one person pass
 * through ofPerson, which finds the person and hands on a changer; a handler then finds the
 * period, checks what is allowed and changes the stored state last. Whether the changer's user and
 * person are the same object decides between the employee's and the manager's rules. A VaqRefusal
 * thrown anywhere below a handler becomes a reply in withRefusals, and other errors pass through.
 * Creating the area also changes the given companies, by adding errors to some timesheets before a
 * route is called.
 */
import {
  addDays,
  type Day,
  dayOf,
  daysBetween,
  daysFrom,
  employeeAt,
  instantOf,
  isDay,
  type PayPeriod,
  type Person,
  today,
} from '@stand-ins/records';
import * as Api from '@tovira/time/vaq/timesheets/vaq-timesheets-api';
import type { VaqChoice } from '@tovira/time/vaq/vaq-api';
import type { FastifyReply, FastifyRequest } from 'fastify';
import { badRequest, forbidden, notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { teamOf, usesProduct } from '../time/access';
import { homeLabor, laborChoices } from '../time/labor';
import { nextId } from '../time/record-keeping';
import { vaqCompanyId, vaqPersona, vaqEmployeeFor, vaqRefusal, vaqTeamsOf } from '../time/vaq-common';
import { vaqLaborMetricMap } from '../time/vaq-time-clock';
import { mealOf, minutesBetween, wallClock, workingTimeOf } from '../time/working-time';
import * as Setup from './vaq-setup';
import * as Sheet from './vaq-timesheet';
import * as Change from './vaq-timesheet-changes';
import { VaqRefusal } from './vaq-timesheet-changes';

const Path = Api.VaqTimesheetPath;

interface Route<Body = unknown> {
  /**
   * One type serves all routes, so a parameter is typed as a string even in a handler whose path
   * doesn't have it.
   */
  Params: Record<'personaId' | 'date' | 'editId' | 'kind', string>;
  Querystring: Record<string, string | undefined>;
  Body: Body;
}

/**
 * Dates from paths, queries and bodies all pass through here before they are compared or used as
 * keys.
 */
function dayFrom(value: unknown): Day {
  if (!isDay(value)) throw badRequest('The date is missing.');
  return value;
}

/**
 * With a person, periods that ended before the hiring can't be found; without one, all seven are
 * open. A valid date outside them is a refusal and not a bad request.
 */
function periodOn(date: unknown, person?: Person): PayPeriod {
  const day = dayFrom(date);
  const period = Sheet.periodsOf(person).find(({ start, end }) => start <= day && day <= end);
  if (!period) throw new VaqRefusal('error.timesheet.noConfigGroup');
  return period;
}

/** Adds a route for a single person's timesheet. */
function ofPerson<Body>(answer: (changer: Change.Changer, request: FastifyRequest<Route<Body>>) => unknown) {
  return withRefusals<Body>(request => {
    const { company, user, params } = request as FastifyRequest<Route>;
    const coId = vaqCompanyId(request);
    // The fixed persona stands for the user's own employment in the requested company. Other ids
    // are looked up for this request.
    const person =
      params.personaId === Api.MY_PERSONA ? employeeAt(user, coId) : vaqEmployeeFor(request, params.personaId);
    // The user and the person can be different objects for the same employee, so they are matched
    // by eeid here. From then on, comparing the objects is enough to recognize someone's own
    // timesheet.
    return answer({ company, user: person.eeid === user.eeid ? person : user, person }, request);
  });
}

/**
 * The answer isn't awaited, so handlers have to be synchronous for their refusals to be caught
 * here.
 */
function withRefusals<Body>(answer: (request: FastifyRequest<Route<Body>>) => unknown) {
  return (request: FastifyRequest<Route<Body>>, reply: FastifyReply) => {
    try {
      // This holds for DELETE as well: without a body, even an empty object, the request is
      // rejected.
      if (request.method !== 'GET' && !request.body) throw badRequest('The body is missing.');
      // Handlers that only change something return undefined, which becomes an empty object.
      return answer(request) ?? {};
    } catch (error) {
      if (error instanceof VaqRefusal) return vaqRefusal(reply, error.message);
      throw error;
    }
  };
}

/**
 * Relies on ofPerson having replaced the user by the person for someone's own timesheet.
 */
function requireManager({ user, person }: Change.Changer): void {
  if (user === person) throw forbidden('This is for your manager to do.');
}

const issuesIn = ({ company, person }: Change.Changer, { start, end }: PayPeriod) =>
  daysFrom(start, end).flatMap(day => Sheet.issuesOn(company, person, day));

type Action = 'SUBMIT' | 'COPY' | 'APPROVE' | 'UNAPPROVE' | 'REJECT';

/**
 * Used to check a request before it changes anything. An approved period must first be reopened by
 * a manager, and nothing else is possible until then.
 */
function allowedActions({ user, person }: Change.Changer, period: PayPeriod): Action[] {
  const { status } = Sheet.stateOf(person, period.start);
  if (status === 'APPROVED') return user === person ? [] : ['UNAPPROVE'];
  // Copying needs an earlier period that is still kept, so the oldest one can't be a target.
  const copy = Sheet.periodsOf(person).some(({ end }) => end < period.start) ? ['COPY' as const] : [];
  // Employees can do nothing more once they have submitted, and can't submit a period that hasn't
  // begun. Filling a future period by copying is allowed.
  if (user === person)
    return status === 'SUBMITTED' ? [] : [...(period.start <= today() ? ['SUBMIT' as const] : []), ...copy];
  if (period.start > today()) return copy;
  // A manager may approve without a submission, but can reject only what was submitted.
  return status === 'SUBMITTED' ? ['APPROVE', 'REJECT', ...copy] : ['APPROVE', ...copy];
}

function requireAllowed(changer: Change.Changer, period: PayPeriod, action: Action): void {
  if (!allowedActions(changer, period).includes(action)) throw new VaqRefusal('error.timesheet.notAllowed');
  // Only errors block, such as a missing clock-out. Exceptions such as a late start don't. The
  // issues are worked out again from the punches at this moment.
  if (['SUBMIT', 'APPROVE'].includes(action) && issuesIn(changer, period).some(({ error }) => error))
    throw new VaqRefusal('error.timesheet.hasErrors');
}

/**
 * Changes the status without checking whether that is allowed, so callers run requireAllowed
 * first.
 */
function setStatus(person: Person, period: PayPeriod, status: Api.VaqTimesheetStatus, rejectionReason?: string): void {
  const state = Sheet.stateOf(person, period.start);
  const waiting = unprocessedIn(person, period);
  Object.assign(state, { status, rejectionReason });
  // Takes a new id as the limit: if punches 41 and 42 exist and the submission takes 43, a later
  // clock punch gets a higher id and has to wait. Open statuses have no limit, so everything
  // counts. If punches are already waiting, the old limit stays, because a new one would let them
  // count unnoticed.
  if (!waiting) state.processedUpTo = status === 'SUBMITTED' || status === 'APPROVED' ? nextId() : undefined;
}

/**
 * Goes by the day a punch belongs to and not by its time, so a clock-out after midnight counts for
 * the period in which the shift began.
 */
const unprocessedIn = (person: Person, { start, end }: PayPeriod) =>
  workingTimeOf(person).punches.some(
    punch => punch.day >= start && punch.day <= end && !Sheet.isProcessed(person, punch),
  );

function timesheetOf(changer: Change.Changer, period: PayPeriod, coId: string): Api.VaqTimesheetRecord {
  const { company, user, person } = changer;
  // An exported period that is no longer approved is reported with an outdated export.
  const { status, rejectionReason, wasExported } = Sheet.stateOf(person, period.start);
  // The latest period comes first, so the first entry tells whether there is a next one, and the
  // earlier periods are listed backwards in time.
  const periods = Sheet.periodsOf(person);
  return {
    persona: vaqPersona(company, person, coId),
    startDate: period.start,
    endDate: period.end,
    status,
    rejectionReason,
    days: Sheet.daysOf(company, user, person, period),
    earlierPeriods: periods
      .filter(({ end }) => end < period.start)
      .map(({ start, end }) => ({ startDate: start, endDate: end })),
    hasNextPeriod: periods[0].start > period.start,
    employmentStatusHistory: [
      { startDate: person.hiredOn, status: 'ACTIVE' },
      ...(person.terminatedOn ? [{ startDate: addDays(person.terminatedOn, 1), status: 'TERMINATED' }] : []),
    ],
    hasDaysOutsideEmployment: !Sheet.isEmployed(person, period.start) || !Sheet.isEmployed(person, period.end),
    hasUnprocessedPunches: unprocessedIn(person, period),
    payrollExportResult: wasExported && status !== 'APPROVED' ? 'vaq.ta.page.payrollExport.result.outdated' : undefined,
  };
}

function copy(changer: Change.Changer, from: PayPeriod, to: PayPeriod): void {
  const { edits } = Sheet.vaqRecordsOf(changer.person);
  // Moves a day by the distance between the two periods. From one period to the next that is 14
  // days, so a Tuesday stays a Tuesday.
  const later = (day: Day) => addDays(day, daysBetween(from.start, to.start));
  // Builds the time again from the clock time on the new date. Adding 14 times 24 hours would turn
  // 08:00 into 07:00 or 09:00 when daylight-saving time changes in between. The date comes from
  // the time itself and not from the entry's day, so travel after midnight stays after midnight.
  const sameTime = (text?: string) =>
    text && instantOf(later(dayOf(new Date(text))), wallClock(new Date(text)).slice(11)).toISOString();
  // Leaves out corrections, days outside the employment and entries already copied to the same
  // day, so copying twice adds nothing new. Generated holidays and absences aren't stored, so they
  // can't be copied either.
  const wanted = edits.filter(
    ({ id, day, ...values }) =>
      day >= from.start &&
      day <= from.end &&
      !Change.isCorrection(values) &&
      Sheet.isEmployed(changer.person, later(day)) &&
      !edits.some(edit => edit.copiedFrom === id && edit.day === later(day)),
  );
  // The source has to be an earlier period. Having nothing left to copy is refused too, so the
  // user learns that nothing happened.
  if (from.start >= to.start || !wanted.length) throw new VaqRefusal('error.timesheet.nothingToCopy');
  for (const edit of wanted) {
    // The copy must not carry the id of its source in the body. That id is passed separately.
    const body = { ...edit, id: undefined, startTime: sameTime(edit.startTime), endTime: sameTime(edit.endTime) };
    Change.saveEdit(changer, later(edit.day), body, edit.id);
  }
}

/**
 * Settles an issue in one of three ways: by adding the missing punch, by booking the time on a
 * code, or by just marking it as resolved. The checks come first, so a request that fails one of
 * them changes nothing.
 */
function resolve(
  changer: Change.Changer,
  { date, issue: resolved, resolutionType, punchTime, timeCode }: Api.VaqIssueResolution,
): void {
  const { company, person } = changer;
  requireManager(changer);
  Change.requireOpen(changer, dayFrom(date));
  // The issue is looked up among the current ones, by type and times. One that was already
  // resolved, or whose punches have changed, is no longer found. The duration used below is
  // therefore the calculated one and not the one sent.
  const issue = Sheet.issuesOn(company, person, date).find(
    ({ type, startTime, endTime }) =>
      type === resolved.type && startTime === resolved.startTime && endTime === resolved.endTime,
  );
  if (!issue) throw notFound('This issue is no longer there.');
  const resolution = Setup.RESOLUTION_TYPES.find(
    ({ code, issueTypes }) => code === resolutionType && issueTypes?.includes(issue.type),
  );
  if (!resolution) throw badRequest('The resolution does not fit the issue.');
  // Returns without marking the issue, because the added punch closes the gap and the issue no
  // longer arises.
  if (resolution.supplies === 'TIME')
    return Change.savePunch(changer, Setup.MISSING_PUNCHES[issue.type], Change.instantOfText(punchTime));
  if (resolution.supplies === 'TIME_CODE') {
    const setting = Setup.TIME_CODE_SETTINGS.find(setting => setting.timeCode.code === timeCode);
    if (!setting) throw badRequest('The time code is missing or unknown.');
    // For LATE_IN from 09:00 with 25 minutes, the entry runs from 09:00 to 09:25. The end follows
    // from the duration and not from the issue's own end, since for ABSENT the duration is the
    // paid minutes of the shift.
    const { startTime, duration = 0 } = issue;
    Change.saveEdit(changer, date, {
      timeEditType: setting.timeCodeEntryType === 'HOURLY' ? 'HOURLY_TIME_EDIT' : 'DURATION_EDIT',
      timeCode: setting.timeCode,
      duration,
      startTime,
      endTime: new Date(Date.parse(startTime!) + duration * 60_000).toISOString(),
      ...Setup.bookedLabor(vaqLaborMetricMap(company, homeLabor(person))),
    });
  }
  // An entry doesn't move the punches, so a late start would be reported again without this mark.
  // Resolutions that supply neither a time nor a code consist of this line alone.
  Sheet.vaqRecordsOf(person).resolvedIssues.add(Sheet.issueKey(date, issue));
}

function membersOf(request: FastifyRequest<Route>): Person[] {
  vaqCompanyId(request);
  teamOf(request, 'VAQ');
  const teams = vaqTeamsOf(request);
  // Without team ids the list is empty. A single id that isn't among the user's teams fails the
  // whole request.
  return (request.query['teamUuids']?.split(',').filter(Boolean) ?? []).flatMap(id => {
    const team = teams.find(team => team.id === id);
    if (!team) throw forbidden('This team is not yours.');
    return team.members;
  });
}

function teamTimesheet(request: FastifyRequest<Route>): Api.VaqTeamTimesheet {
  const { company, user, query } = request;
  const period = periodOn(query['date']);
  // A filter that is missing or empty lets everyone through.
  const fits = (wanted: string | undefined, { id }: { id: string }) => !wanted || wanted === id;
  // Filled while the rows are mapped below, so it must not be read before the rows are complete.
  const sums = new Map<string, Api.VaqWorkDetail>();
  // Keeps those who were employed for at least part of the period, even if they have left since.
  const rows = membersOf(request)
    .filter(person => person.hiredOn <= period.end && (person.terminatedOn ?? period.end) >= period.start)
    .filter(
      person =>
        fits(query['payGroupId'], Setup.groupsOf(person).payGroup) &&
        fits(query['configGroupId'], Setup.groupsOf(person).configGroup),
    )
    .sort((one, other) => one.lastName.localeCompare(other.lastName))
    .map((person): Api.VaqTeamRow => {
      const details = [...Sheet.detailsByDay(company, person, period).values()].flat();
      for (const { timeCode, payType, job, location, project, duration = 0 } of details) {
        // Adds up across people by time code, pay type and labor. If two people have 480 and 450
        // regular minutes on the same job, location and project, one line shows 930. Overtime has
        // another pay type and so gets its own line. A missing choice leaves its place in the key
        // empty.
        const key = [timeCode, payType, job, location, project].map(choice => choice?.id).join();
        sums.set(key, {
          timeCode,
          payType,
          job,
          location,
          project,
          duration: duration + (sums.get(key)?.duration ?? 0),
        });
      }
      const issues = issuesIn({ company, user, person }, period);
      // Errors block an approval and exceptions don't, so they are counted apart.
      const errorTotal = issues.filter(({ error }) => error).length;
      const { status } = Sheet.stateOf(person, period.start);
      return {
        persona: vaqPersona(company, person),
        status,
        totalMinutes: Sheet.minutesOf(details),
        errorTotal,
        exceptionTotal: issues.length - errorTotal,
      };
    });
  const details = [...sums.values()];
  // Relies on every detail having a pay type. The total above the buckets covers all details, so
  // it can exceed their sum if a pay type is in none of them.
  const bucket = (label: string, ...codes: string[]) => ({
    label,
    value: Sheet.minutesOf(details.filter(({ payType }) => codes.includes(payType!.code))),
  });
  // Puts each choice into a labor set in turn and reads it back under its metric code, so that the
  // choices have the same form as the labor in the details.
  const choices = (code: string, kind: 'job' | 'location' | 'project') =>
    laborChoices(company, kind).map(
      choice => vaqLaborMetricMap(company, { ...homeLabor(user), [kind]: choice.code })[code] as VaqChoice,
    );
  // Without a person, so the arrows for the previous and next period don't depend on when someone
  // was hired.
  const periods = Sheet.periodsOf();
  return {
    startDate: period.start,
    endDate: period.end,
    hasPreviousPeriod: periods.at(-1)!.start < period.start,
    hasNextPeriod: periods[0].start > period.start,
    bucketSummary: {
      buckets: [
        { label: 'vaq.ta.page.employee.timesheet.summary.total', value: Sheet.minutesOf(details) },
        bucket('vaq.ta.page.manager.team.bucket.regular', 'REG'),
        bucket('vaq.ta.page.manager.team.bucket.overtime', 'OT'),
        bucket('vaq.ta.page.manager.team.bucket.timeOff', 'HOL', 'PTO', 'UNP'),
      ],
      employeeTimesheetSummaryRows: rows,
    },
    details,
    laborMetricChoices: {
      JOB: choices('JOB', 'job'),
      LOCATION: choices('LOCATION', 'location'),
      PROJECT: choices('PROJECT', 'project'),
    },
  };
}

/** The vaq timesheets. */
export const vaqTimesheetsArea: MakeGatewayArea = ({ companies }) => {
  for (const company of companies) {
    const hourly = company.people.filter(person => person.payBasis === 'hourly' && usesProduct(company, person, 'VAQ'));
    // Everyone with an account, and of the other hourly employees those at positions 1, 10, 19 and
    // so on, so most of the team stays without added errors.
    for (const person of hourly.filter((person, index) => person.account || index % 9 === 1))
      Sheet.makeUpTimesheet(company, person);
  }

  return {
    routes(gateway) {
      const lists = {
        [Path.laborMetrics]: Setup.LABOR_METRICS,
        [Path.shifts]: Setup.SHIFTS,
        [Path.issueTypes]: Setup.ISSUE_TYPES,
        [Path.resolutionTypes]: Setup.RESOLUTION_TYPES,
        [Path.preferences]: {
          durationTimeFormatDisplayOption: 'HOURS_AND_MINUTES',
        } satisfies Api.VaqTaCompanyPreferences,
      };
      // These lists are the same for every company. The company is still determined first, and the
      // list is sent only if there is one.
      for (const [path, answer] of Object.entries(lists)) gateway.get(path, request => vaqCompanyId(request) && answer);

      // One employee

      gateway.get<Route>(
        Path.timesheet,
        ofPerson((changer, request) => {
          // The part of the persona id after the first hyphen is taken as the company: 7-12 gives
          // 12. An id without a hyphen falls back to the company of the request.
          const coId = request.params.personaId.split('-')[1] ?? vaqCompanyId(request);
          return timesheetOf(changer, periodOn(request.params.date, changer.person), coId);
        }),
      );

      // The period is looked up just for its refusal when the date is outside the kept periods.
      // The answer itself doesn't depend on the date.
      gateway.get<Route>(
        Path.configGroup,
        ofPerson(
          ({ company, person }, { params }) => periodOn(params.date, person) && Setup.configGroupOf(company, person),
        ),
      );

      gateway.get<Route>(
        Path.history,
        ofPerson(({ person }, { query }) => {
          const [start, end] = [dayFrom(query['startDate']), dayFrom(query['endDate'])];
          // Both days are included, and the order of the history is kept, the latest first.
          return Sheet.vaqRecordsOf(person).history.filter(({ date }) => date >= start && date <= end);
        }),
      );

      gateway.post(
        Path.edits,
        ofPerson<Api.VaqTimeEditBody>((changer, { params, body }) =>
          Change.saveEdit(changer, dayFrom(params.date), body),
        ),
      );
      gateway.delete(
        Path.edit,
        ofPerson((changer, { params }) => Change.deleteEdit(changer, dayFrom(params.date), params.editId)),
      );
      gateway.post(
        Path.resolutions,
        ofPerson<Api.VaqIssueResolution>((changer, { body }) => resolve(changer, body)),
      );

      gateway.post(
        Path.punches,
        ofPerson<Api.VaqPunchRequest>((changer, { body }) => {
          const old = body.id ? Change.findPunch(changer.person, body.id) : undefined;
          // Comes before the check of the type, so a deletion needs no type, time or labor.
          if (old && body.deleted) return Change.deletePunch(changer, old);
          const kind = Setup.PUNCH_KINDS[body.type];
          if (!kind) throw badRequest('The type of punch is missing or unknown.');
          // With an old punch this changes it, and without one it adds a new one.
          Change.savePunch(changer, kind, Change.instantOfText(body.timestamp), body.lmMap, old);
        }),
      );

      gateway.post(
        Path.notes,
        ofPerson<Api.VaqNewNote>(({ company, user, person }, { params, body }) => {
          const day = dayFrom(body.date);
          // Notes are less strict than other changes: an employee can still add one after
          // submitting, until the approval.
          if (Sheet.stateOf(person, day).status === 'APPROVED') throw new VaqRefusal('error.timesheet.locked');
          if (!body.text?.trim() || body.text.length > Api.VAQ_NOTE_LENGTH)
            throw badRequest('The note is empty or too long.');
          // Works out the possible targets and picks the one for the kind in the path. An entry or
          // punch has to belong to the given day. Generated holidays and absences can have notes
          // too, since editsOn includes them. Punch ids are numbers and are compared as text.
          const id = {
            day,
            edit: Sheet.editsOn(company, person, day).find(({ id }) => id === body.timesheetEditUuid)?.id,
            punch: workingTimeOf(person)
              .punchesOn(day)
              .map(({ id }) => String(id))
              .find(id => id === body.punchUuid),
          }[params.kind];
          if (!id) throw notFound('What the note belongs to is no longer there.');
          const { notes } = Sheet.vaqRecordsOf(person);
          const creator = {
            firstName: user.firstName,
            lastName: user.lastName,
            preferredFirstName: user.preferredName,
          };
          // Adds to the end, so the oldest note comes first. The map gets a new array, and one
          // read earlier doesn't change.
          notes.set(id, [
            ...(notes.get(id) ?? []),
            { text: body.text, creator, createdTimestamp: new Date().toISOString() },
          ]);
        }),
      );

      gateway.put(
        Path.scheduledShift,
        ofPerson<Api.VaqScheduledShift>((changer, { params, body }) => {
          const day = dayFrom(params.date);
          requireManager(changer);
          Change.requireOpen(changer, day);
          const [start, end] = [Change.instantOfText(body.startTime), Change.instantOfText(body.endTime)];
          const minutes = minutesBetween(start, end);
          // The start may be on the day before or after, but not further away, since the shift is
          // stored under the day in the path.
          const isNearDay = Math.abs(daysBetween(day, dayOf(start))) <= 1;
          // An end before or at the start is refused with the same message as a shift of more than
          // 16 hours.
          if (!isNearDay || minutes <= 0 || minutes > Sheet.LONGEST_SHIFT) throw new VaqRefusal('error.shift.tooLong');
          const times = { start, end, meal: mealOf(start, end) };
          const time = workingTimeOf(changer.person);
          const shift = time.shiftsOn(day).at(0);
          // An existing shift keeps its id and labor and gets new times and a new meal. Only the
          // first shift of the day is changed.
          if (shift) Object.assign(shift, times);
          else time.shifts.push({ id: nextId(), day, labor: homeLabor(changer.person), ...times });
        }),
      );

      gateway.post(
        Path.submit,
        ofPerson<{ days?: Api.VaqAggregateDay[] }>((changer, { params, body }) => {
          const period = periodOn(params.date, changer.person);
          requireAllowed(changer, period, 'SUBMIT');
          // The days have to be sent but aren't read: what gets submitted is what is stored.
          if (!body.days) throw badRequest('The days are missing.');
          setStatus(changer.person, period, 'SUBMITTED');
        }),
      );

      gateway.put(
        Path.status,
        ofPerson<Api.VaqStatusChange>((changer, { params, body: { status, reason } }) => {
          const period = periodOn(params.date, changer.person);
          requireManager(changer);
          // Each status is translated into the action that leads to it, so NOT_SUBMITTED is
          // possible only for an approved period. An unknown status gives no action and is
          // refused.
          requireAllowed(
            changer,
            period,
            ({ APPROVED: 'APPROVE', NOT_SUBMITTED: 'UNAPPROVE', REJECTED: 'REJECT' } as const)[status],
          );
          // Checked before the status changes, so a rejection without a reason leaves the
          // timesheet submitted.
          if (status === 'REJECTED' && !reason?.trim()) throw badRequest('The reason is missing.');
          setStatus(changer.person, period, status, reason);
        }),
      );

      gateway.post(
        Path.copy,
        ofPerson<{ fromDate?: string }>((changer, { params, body }) => {
          const period = periodOn(params.date, changer.person);
          // Only the target has to be open. The source may have any status, even an approved one.
          requireAllowed(changer, period, 'COPY');
          copy(changer, periodOn(body.fromDate, changer.person), period);
        }),
      );

      // The hours have changed since the timesheet was submitted.
      gateway.post(
        Path.processPunches,
        ofPerson(({ person }, { params }) => {
          const period = periodOn(params.date, person);
          const state = Sheet.stateOf(person, period.start);
          if (state.status === 'APPROVED') throw new VaqRefusal('error.timesheet.locked');
          // Removing the limit makes the waiting punches count. The status goes back with it, so
          // the changed hours have to be submitted again. If nothing is waiting, a submitted
          // timesheet stays submitted.
          if (unprocessedIn(person, period))
            Object.assign(state, { status: 'NOT_SUBMITTED', processedUpTo: undefined });
        }),
      );

      // The team

      gateway.get<Route>(Path.teams, (request): Api.VaqTaTeam[] => {
        vaqCompanyId(request);
        // Delegated teams are left out unless the query asks for them with exactly the text true.
        return vaqTeamsOf(request)
          .filter(team => !team.delegatedTeam || request.query['includeDelegateTeam'] === 'true')
          .map(({ id, name, delegatedTeam }) => ({ id, name, delegatedTeam, adminTeam: false }));
      });

      gateway.get<Route>(Path.payGroups, (request): Api.VaqPayGroupInfo => {
        // The date must be valid, but the groups don't depend on it.
        dayFrom(request.query['date']);
        // The map keeps one pair of groups for each pay basis, so a team with hourly and salaried
        // members gives two and not one per person.
        const groups = [
          ...new Map(membersOf(request).map(person => [person.payBasis, Setup.groupsOf(person)])).values(),
        ];
        return {
          payGroups: groups.map(({ payGroup }) => payGroup),
          configGroups: groups.map(({ configGroup }) => configGroup),
        };
      });

      gateway.get<Route>(Path.teamTimesheet, withRefusals(teamTimesheet));

      gateway.post(
        Path.teamApproval,
        withRefusals<{ startDate?: string; personaIds?: string[] }>(request => {
          const { company, user, body } = request;
          const period = periodOn(body.startDate);
          const people = (body.personaIds ?? []).map(id => vaqEmployeeFor(request, id));
          // Everyone is checked before anyone is approved, in two separate loops. If one timesheet
          // has an error, the whole request is refused and none of them changes.
          for (const person of people) requireAllowed({ company, user, person }, period, 'APPROVE');
          for (const person of people) setStatus(person, period, 'APPROVED');
        }),
      );
    },
  };
};
