/*
 * Serves ptm time off to employees, who see balances and ask for days, and to managers, who see
 * and decide their team's requests. When the area is created, it first adjusts the made-up
 * requests of ptm employees and puts the waiting ones into the inbox. Requests live in the shared
 * time off records, and the functions here only convert them to ptm's shape. A new request is
 * checked, saved as pending and sent for approval; a decision changes its days and settles its
 * inbox entry.
 */
import {
  addWorkdays,
  type Company,
  daysBetween,
  daysFrom,
  directReports,
  findPerson,
  fullName,
  isDay,
  isWorkday,
  type Person,
  timeProductOf,
  today,
  weekday,
} from '@stand-ins/records';
import {
  type PtmBalance,
  type PtmDecision,
  type PtmNewTimeOffRequest,
  type PtmPolicyRule,
  type PtmRequestKind,
  type PtmRequestStatus,
  type PtmTeamRequest,
  type PtmTeamRequestCounts,
  type PtmTeamRequestDetail,
  PtmTimeOffPath,
  type PtmTimeOffRequest,
  type PtmTimeOffSummary,
  type PtmWorkDay,
  REQUEST_TYPES,
} from '@tovira/time/time-off/ptm/ptm-time-off-api';
import { badRequest, notFound, Refusal, objection } from '../../problem';
import { inLanguageOf } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { type Caller, selfOrManaged, teamOf, userOf } from './access';
import { ptmAnswer, ptmEmpId, ptmPerson } from './ptm-common';
import { pageOf } from './record-keeping';
import {
  addSecondPlan,
  statusOf,
  sumOfHours,
  TIME_OFF_PLANS,
  timeOffOf,
  type TimeOffRequest,
  type TimeOffStatus,
} from './time-off';
import { decideOnPage, sendForApproval, sendWaitingForApproval } from './time-off-approval';

const LONGEST_REQUEST = 31;

/**
 * "Modified" is missing here because it is no status of its own: shown derives it from a pending
 * request with isModified.
 */
const STATUSES: Record<TimeOffStatus, PtmRequestStatus> = {
  pending: 'Pending',
  'cancel-pending': 'Cancellation pending',
  approved: 'Approved',
  denied: 'Denied',
  cancelled: 'Cancelled',
};

/** For salaried employees, time off is measured in days, for others in hours. */
const policyOf = (person: Person): PtmPolicyRule => ({
  showPtoInDays: person.payBasis === 'salaried',
  ptoBalanceWorkDayHours: timeOffOf(person).dailyHours,
  scheduleRequestHours: timeOffOf(person).dailyHours,
});

/**
 * Pending requests don't reduce these hours; approved ones do, even for future days. Someone with
 * 40 weekly hours earns 1.25 × 8 = 10 hours of vacation a month, and two approved days take 16.
 */
const balancesOf = (person: Person): PtmBalance[] =>
  TIME_OFF_PLANS.map(({ id, code, name }) => ({
    empId: ptmEmpId(person),
    payCodeId: id,
    payCodeDescription: name,
    hours: timeOffOf(person).available(code),
  }));

/** Without requests for plans that exist only in another product. */
const requestsOf = (person: Person) =>
  timeOffOf(person).requests.filter(({ planCode }) => TIME_OFF_PLANS.some(({ code }) => code === planCode));

/**
 * The plans of the request and of its days must be in TIME_OFF_PLANS, or planOf returns undefined
 * and reading its name throws. Callers therefore pass requests from requestsOf. A day without its
 * own planCode takes that of the request.
 */
function shown(person: Person, request: TimeOffRequest): PtmTimeOffRequest {
  const planOf = (planCode: string) => TIME_OFF_PLANS.find(({ code }) => code === planCode)!;
  const { id, name } = planOf(request.planCode);
  // With 8 daily hours, a request for 8 and 4 hours has 12 total hours and 1.5 total days.
  const totalHours = sumOfHours(request.days);
  // The days can differ in status, and statusOf picks one by weight: a single pending day makes
  // the whole request pending, and approved outweighs denied.
  const status = statusOf(request);
  return {
    id: request.id,
    requestType: { payCodeId: id, description: name },
    fromDate: request.days[0].day,
    toDate: request.days.at(-1)!.day,
    totalHours,
    totalDays: totalHours / timeOffOf(person).dailyHours,
    requestStatus: status === 'pending' && request.isModified ? 'Modified' : STATUSES[status],
    comment: request.comment,
    managerComment: request.decisionComment,
    requestDetails: request.days.map(({ day, hours, planCode = request.planCode }) => ({
      date: day,
      requestedHours: hours,
      requestType: { description: planOf(planCode).name },
    })),
  };
}

/**
 * Sorts requests into the manager's four lists. Whatever no longer waits for a decision is
 * history, whether approved, denied or cancelled.
 */
function kindOf(request: TimeOffRequest): PtmRequestKind {
  const status = statusOf(request);
  if (status === 'pending') return request.isModified ? REQUEST_TYPES.MODIFIED_PENDING : REQUEST_TYPES.NEW;
  return status === 'cancel-pending' ? REQUEST_TYPES.CANCEL_PENDING : REQUEST_TYPES.HISTORY;
}

function shownToManager(company: Company, person: Person, request: TimeOffRequest): PtmTeamRequest {
  const employeeInfo = {
    empId: ptmEmpId(person),
    employeeName: fullName(person),
    eeid: person.eeid,
    coid: company.coid,
  };
  // The policy is the employee's, not the manager's, because the choice of days or hours and the
  // length of a day depend on who is away.
  return { ...shown(person, request), kind: kindOf(request), employeeInfo, policyRule: policyOf(person) };
}

const teamRequestsOf = (caller: Caller) =>
  teamOf(caller, 'PTM').flatMap(person => requestsOf(person).map(request => ({ person, request })));

function teamRequest(caller: Caller, id: unknown) {
  // Searches only the caller's team, so a request of anybody else is answered like one that
  // doesn't exist. Number accepts ids from the path, which are strings, as well as from a body.
  const found = teamRequestsOf(caller).find(({ request }) => request.id === Number(id));
  if (!found) throw notFound('No such request in your team.');
  return found;
}

function alertsOf(
  reader: Person,
  company: Company,
  person: Person,
  request: TimeOffRequest,
): PtmTeamRequestDetail['alerts'] {
  // Alerts help with a decision on new time off, so cancellations and decided requests have none.
  if (statusOf(request) !== 'pending') return [];
  // Colleagues are the other direct reports of the employee's own manager, who need not be the
  // reader.
  const manager = findPerson(company, person.managerEeid);
  const colleagues = (manager ? directReports(company, manager) : []).filter(other => other !== person);
  const alerts = colleagues.flatMap(colleague => {
    // firstClash returns one day at most, so each colleague causes a single alert, for the
    // earliest day that overlaps.
    const day = timeOffOf(colleague).firstClash(request.days.map(({ day }) => day));
    return day
      ? [
          {
            title: 'Overlapping time off',
            description: inLanguageOf(reader, '{name} has also asked for {day}.', { name: fullName(colleague), day }),
          },
        ]
      : [];
  });
  // The hours asked for are still pending and not yet taken from the balance, so they can be
  // compared directly. With 16 hours left, a request for 24 raises the alert and one for 16
  // doesn't.
  if (timeOffOf(person).available(request.planCode) < sumOfHours(request.days)) {
    alerts.push({ title: 'Negative balance', description: 'The balance does not cover this request.' });
  }
  return alerts;
}

/**
 * Creates one request of each kind for a manager: employees who can't sign in have changed one and want to cancel
 * another.
 */
function addSecondThoughts(person: Person): void {
  const record = timeOffOf(person);
  // The first day must be after today, which passes over past absences and a sick day made up for
  // today. Employees without a made-up history have no such request and are skipped.
  const coming = record.requests.find(request => statusOf(request) === 'approved' && request.days[0].day > today());
  if (!coming) return;
  // The requests getter returns a new array but the same request objects, so this changes the
  // stored days.
  for (const day of coming.days) day.status = 'cancel-pending';
  // The made-up requests start at most 46 workdays ahead, so day 48 doesn't clash with them, and
  // it stays below the 50 after which testers have free days.
  record.ask(
    'PERS',
    [{ day: addWorkdays(today(), 48), hours: record.dailyHours / 2 }],
    'Moved to the morning',
  ).isModified = true;
}

/** Time off in ptm, for employees and for their managers. */
export const ptmTimeOffArea: MakeGatewayArea = ({ companies, inbox }) => {
  for (const company of companies) {
    for (const person of company.people.filter(person => timeProductOf(company, person) === 'PTM')) {
      addSecondPlan(person);
      if (!person.account) addSecondThoughts(person);
      // Must come last: it sends only requests that are waiting by now, and decides at that moment
      // whether each is a cancellation. Sent earlier, the approved request that addSecondThoughts
      // turns into a cancellation would be left out.
      sendWaitingForApproval(inbox, company, person);
    }
  }
  return {
    routes(gateway) {
      gateway.get(PtmTimeOffPath.summary, request => {
        const user = userOf(request, 'PTM');
        return ptmAnswer<PtmTimeOffSummary>({ policyRule: policyOf(user), balances: balancesOf(user) });
      });

      gateway.get<{ Querystring: { startDate?: string; endDate?: string } }>(PtmTimeOffPath.workDays, request => {
        const { dailyHours } = timeOffOf(userOf(request, 'PTM'));
        const { startDate, endDate } = request.query;
        // Days are strings with the year first, so < compares them by date once isDay has accepted
        // both.
        if (!isDay(startDate) || !isDay(endDate) || endDate < startDate)
          throw badRequest('The end date cannot be before the start date.');
        // Both ends count: March 1 to March 31 are 30 days apart but cover 31, which is still
        // allowed.
        if (daysBetween(startDate, endDate) >= LONGEST_REQUEST)
          throw badRequest(`A request can cover at most ${LONGEST_REQUEST} days.`);
        // A day from Monday to Friday that isn't a workday is read-only with 0 hours, but not
        // marked as a weekend.
        return ptmAnswer<PtmWorkDay[]>(
          daysFrom(startDate, endDate).map(date => ({
            date,
            isWeekend: weekday(date) > 5,
            isReadonly: !isWorkday(date),
            hours: isWorkday(date) ? dailyHours : 0,
          })),
        );
      });

      gateway.get<{ Querystring: { page?: string; pageSize?: string } }>(PtmTimeOffPath.requests, request => {
        const user = userOf(request, 'PTM');
        const { page, pageSize } = request.query;
        // Page 2 with a page size of 10 gives items 11 to 20; without parameters, it's the first
        // 30.
        return ptmAnswer({ items: pageOf(requestsOf(user), page, pageSize).items.map(own => shown(user, own)) });
      });

      gateway.get<{ Params: { id: string } }>(PtmTimeOffPath.request, request => {
        const user = userOf(request, 'PTM');
        const own = requestsOf(user).find(({ id }) => id === Number(request.params.id));
        if (!own) throw notFound('No such request.');
        return ptmAnswer(shown(user, own));
      });

      gateway.post<{ Body: Partial<PtmNewTimeOffRequest> | undefined }>(PtmTimeOffPath.requests, (request, reply) => {
        const user = userOf(request, 'PTM');
        const record = timeOffOf(user);
        const { payCodeId, days = [], comment } = request.body ?? {};
        const plan = TIME_OFF_PLANS.find(({ id }) => id === payCodeId);
        if (!plan) throw badRequest('No such plan.');
        // The length is checked separately because every is true for an empty list.
        if (!days.length || !days.every(({ date, hours }) => isDay(date) && isWorkday(date) && hours > 0))
          throw badRequest('Ask for at least one working day.');
        if (days.some(({ hours }) => hours > record.dailyHours))
          throw objection('You can take at most {hours} hours a day.', { hours: record.dailyHours });
        // Only approved and pending days clash, so a day that was denied or cancelled can be asked
        // for again.
        const clash = record.firstClash(days.map(({ date }) => date));
        if (clash) throw objection('You have already asked for time off on {day}.', { day: clash });

        // ask saves without checking, so it has to follow all the refusals above. sendForApproval
        // then remembers the inbox entry, which decideOnPage needs later.
        sendForApproval(
          inbox,
          request.company,
          user,
          record.ask(
            plan.code,
            days.map(({ date, hours }) => ({ day: date, hours })),
            comment,
          ),
        );
        return reply.code(201).send();
      });

      gateway.get(PtmTimeOffPath.teamCounts, request => {
        const kinds = teamRequestsOf(request).map(found => kindOf(found.request));
        const count = (kind: PtmRequestKind) => kinds.filter(other => other === kind).length;
        return ptmAnswer<PtmTeamRequestCounts>({
          new: count(REQUEST_TYPES.NEW),
          modifiedPending: count(REQUEST_TYPES.MODIFIED_PENDING),
          cancelPending: count(REQUEST_TYPES.CANCEL_PENDING),
          history: count(REQUEST_TYPES.HISTORY),
        });
      });

      gateway.get<{ Querystring: Record<string, string | undefined> }>(PtmTimeOffPath.teamRequests, request => {
        const { type, name = '', page, pageSize } = request.query;
        // History shows the latest first day at the top; open requests start with the earliest,
        // which is the most urgent.
        const order = type === REQUEST_TYPES.HISTORY ? -1 : 1;
        // Filters and sorts before the page is cut, so pages are filled with matching rows only.
        // An empty name matches everyone.
        const rows = teamRequestsOf(request)
          .map(found => shownToManager(request.company, found.person, found.request))
          .filter(
            ({ kind, employeeInfo }) =>
              kind === type && employeeInfo.employeeName.toLowerCase().includes(name.toLowerCase()),
          )
          .sort((one, other) => order * one.fromDate.localeCompare(other.fromDate));
        return ptmAnswer({ items: pageOf(rows, page, pageSize).items });
      });

      gateway.get<{ Params: { id: string } }>(PtmTimeOffPath.teamRequest, caller => {
        const { person, request } = teamRequest(caller, caller.params.id);
        return ptmAnswer<PtmTeamRequestDetail>({
          ...shownToManager(caller.company, person, request),
          alerts: alertsOf(caller.user, caller.company, person, request),
        });
      });

      gateway.get<{ Querystring: { empId?: string } }>(PtmTimeOffPath.teamBalances, request => {
        userOf(request, 'PTM');
        return ptmAnswer(balancesOf(selfOrManaged(request, ptmPerson(request.company, request.query.empId))));
      });

      for (const path of [PtmTimeOffPath.approve, PtmTimeOffPath.deny]) {
        gateway.post<{ Body: Partial<PtmDecision> | undefined }>(path, (caller, reply) => {
          // Looks up all requests before any is decided: one id outside the team refuses the whole
          // call and leaves the others unchanged.
          const requests = (caller.body?.requestIds ?? []).map(id => teamRequest(caller, id).request);
          if (!requests.length) throw badRequest('Choose at least one request.');
          // The same holds if one was already decided, perhaps in the inbox while this page was
          // open.
          if (requests.some(request => kindOf(request) === REQUEST_TYPES.HISTORY)) {
            throw new Refusal(409, { type: '/error.conflict', title: 'A request has been decided in the meantime.' });
          }
          // For a cancellation, approving sets the days to cancelled, and denying sets them back
          // to approved.
          for (const request of requests) decideOnPage(request, path === PtmTimeOffPath.approve, caller.user);
          return reply.code(204).send();
        });
      }
    },
  };
};
