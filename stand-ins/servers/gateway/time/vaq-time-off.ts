/*
 * Serves time off in vaq: policies, balances, requests, team absences, approvals and manual
 * changes of a balance. The records of timeOffOf are the shared state, and they hold hours;
 * hoursPerUnit converts between these and the unit of a plan at the edges. A new request passes a
 * chain of checks, is recorded by ask and then goes to the inbox through send. Requests already
 * pending when the area is created are sent there first. Manual changes go straight into the list
 * of changes, from which transactionsOf builds its entries together with accruals and granted
 * requests.
 */
import {
  approverOf,
  coidsOf,
  type Company,
  daysFrom,
  directReports,
  employeeAt,
  findPerson,
  isDay,
  isWorkday,
  type Person,
  today,
} from '@stand-ins/records';
import type * as Api from '@tovira/time/time-off/vaq/vaq-toa-api';
import { VaqToaPath } from '@tovira/time/time-off/vaq/vaq-toa-api';
import type { FastifyRequest } from 'fastify';
import type { Inbox } from '../../inbox';
import { badRequest, forbidden, notFound } from '../../problem';
import { dayFor } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { usesProduct } from './access';
import { listOf, nextId, pageOf } from './record-keeping';
import {
  isGranted,
  statusOf,
  sumOfHours,
  TIME_OFF_PLANS,
  timeOffOf,
  type TimeOffPlan,
  type TimeOffRequest,
  type TimeOffStatus,
} from './time-off';
import { sendForApproval } from './time-off-approval';
import { vaqCompanyId, vaqPersona, vaqEmployeeFor, vaqRefusal, vaqTeamsOf } from './vaq-common';

/**
 * Query values and path ids arrive as text or not at all, and the body may be missing, so handlers
 * check them before use. The id is present only on the route of a single transaction.
 */
interface Route<Body = unknown> {
  Params: { personaId: string; id?: string };
  Querystring: Record<string, string | undefined>;
  Body: Partial<Body> | undefined;
}

const MINIMUM_HOURS = 0.5;

const STATUSES: Record<TimeOffStatus, Api.VaqRequestStatus> = {
  pending: 'PENDINGAPPROVAL',
  'cancel-pending': 'PENDINGCANCELLATION',
  approved: 'APPROVED',
  denied: 'DENIED',
  cancelled: 'CANCELLED',
};

/**
 * The codes are the names of the amounts that balanceOf returns, so both must change together.
 */
const BALANCE_TYPES: Api.VaqBalanceType[] = [
  { code: 'current', description: 'page.admin.policy.balanceType.currentBalance' },
  { code: 'pending', description: 'page.admin.policy.balanceType.pending' },
  { code: 'taken', description: 'page.admin.policy.balanceType.taken' },
  { code: 'endOfYear', description: 'page.admin.policy.balanceType.endOfYear' },
];

/** Personal days are counted in days, the others in hours. */
const hoursPerUnit = (person: Person, planCode: string) => (planCode === 'PERS' ? timeOffOf(person).dailyHours : 1);
/**
 * Meant for plan codes from stored records, which must exist in TIME_OFF_PLANS. Ids from a request
 * go through planWithId, which refuses unknown ones.
 */
const planOf = (planCode: string) => TIME_OFF_PLANS.find(({ code }) => code === planCode)!;

/** Each company has its own policies. */
const policyIdOf = (person: Person, { id }: TimeOffPlan) => `${person.coid ?? 'home'}-${id}`;

function planWithId(policyId: unknown): TimeOffPlan {
  // Finds the plan by the end of the id that policyIdOf builds. The dash matters: without it, an
  // id ending in 13 would also match plan 3.
  const plan = TIME_OFF_PLANS.find(({ id }) => String(policyId).endsWith(`-${id}`));
  if (!plan) throw badRequest('There is no such policy.');
  return plan;
}

function policyOf(person: Person, plan: TimeOffPlan): Api.VaqPolicy {
  const { code, name } = plan;
  const unit = code === 'PERS' ? 'DAYS' : 'HOURS';
  // The values are in the unit of the plan, not always in hours. A request sends one back as its
  // increment, and the handler multiplies it by hoursPerUnit.
  const increments =
    unit === 'DAYS'
      ? [{ name: 'Half day', value: 0.5 }]
      : [1, 2, 4].map(value => ({ name: value === 1 ? '1 hour' : `${value} hours`, value }));
  return {
    id: policyIdOf(person, plan),
    name,
    accrualUnit: unit,
    displayUnit: unit,
    decimalPrecision: 2,
    // Bakers request sick leave, but have no balance of it.
    visibilityType: code === 'SICK' && person.department === 'Bakery' ? 'REQUEST_ONLY' : 'REQUEST_AND_BALANCE',
    config: {
      allowTimeBase: code === 'VAC',
      increments,
      hoursPerDay: timeOffOf(person).dailyHours,
      showEndOfYearBalance: code === 'VAC',
    },
  };
}

/**
 * Sick leave has two codes for requests, so a request must name one. Each other plan has a single
 * code for requests, because its payout is marked as not requestable; there the code may be left
 * out.
 */
function timeCodesOf(person: Person, plan: TimeOffPlan): Api.VaqPolicyTimeCodes {
  const { code, name } = plan;
  const offer = (code: string, description: string, usedForRequest = true) => ({
    timeCode: { id: `toa-${code}`, code, description },
    usedForRequest,
  });
  const further = code === 'SICK' ? [offer('CARE', 'Family Care')] : [offer(`${code}-OUT`, `${name} Payout`, false)];
  return { policyId: policyIdOf(person, plan), timeCodes: [offer(code, name), ...further] };
}

function balanceOf(person: Person, plan: TimeOffPlan, asOfDate: string): Api.VaqPersonaBalance {
  const timeOff = timeOffOf(person);
  const year = Number(asOfDate.slice(0, 4));
  const days = timeOff.requests.filter(({ planCode }) => planCode === plan.code).flatMap(({ days }) => days);
  // Hours still to be earned in the months after the one asked about. For a day in October, 1.5
  // days a month and 8 hours a day, that is (12 - 10) * 1.5 * 8 = 24 hours.
  const toCome = (12 - Number(asOfDate.slice(5, 7))) * plan.monthlyDays * timeOff.dailyHours;
  const inUnit = (hours: number) => hours / hoursPerUnit(person, plan.code);
  return {
    policy: policyOf(person, plan),
    balanceTypes: BALANCE_TYPES,
    current: inUnit(timeOff.earned(plan.code, asOfDate > today() ? asOfDate : today()) - timeOff.taken(plan.code)),
    pending: inUnit(sumOfHours(days.filter(({ status }) => status === 'pending'))),
    taken: inUnit(sumOfHours(days.filter(day => isGranted(day) && day.day.startsWith(String(year))))),
    endOfYear: inUnit(timeOff.earned(plan.code, `${year}-12-31`) + toCome - timeOff.taken(plan.code, `${year}-12-31`)),
  };
}

/**
 * Needs at least one day, with the days in order, since the first and the last give the range. The
 * amount covers all days of the request: two personal days of 8 hours give 16 / 8 = 2.
 */
function shown(company: Company, person: Person, request: TimeOffRequest): Api.VaqRequest {
  const { id, planCode, days, comment, decisionComment } = request;
  return {
    id: String(id),
    persona: vaqPersona(company, person),
    policy: policyOf(person, planOf(planCode)),
    startDate: days[0].day,
    endDate: days.at(-1)!.day,
    status: STATUSES[statusOf(request)],
    amount: sumOfHours(days) / hoursPerUnit(person, planCode),
    comments: comment,
    decisionComments: decisionComment,
  };
}

function transactionsOf(person: Person): Api.VaqBalanceTransaction[] {
  const { changes, requests } = timeOffOf(person);
  const entry = (
    id: number,
    type: Api.VaqTransactionType,
    planCode: string,
    hours: number,
    effectiveDate: string,
    notes?: string,
  ) => ({
    // Only manual changes have one.
    id: type === 'MANUAL' ? String(id) : undefined,
    type,
    policy: policyOf(person, planOf(planCode)),
    value: hours / hoursPerUnit(person, planCode),
    effectiveDate,
    notes,
  });
  // A request becomes one negative entry for its granted days: two granted vacation days of 8
  // hours give -16, even if a third day was denied. The entry is dated by the first day of the
  // whole request.
  return [
    ...changes.map(({ id, kind, planCode, hours, day, note }) =>
      entry(id, kind === 'accrual' ? 'ACCRUAL' : 'MANUAL', planCode, hours, day, note),
    ),
    ...requests
      .filter(({ days }) => days.some(isGranted))
      .map(({ id, planCode, days, comment }) =>
        entry(id, 'TAKEN', planCode, -sumOfHours(days.filter(isGranted)), days[0].day, comment),
      ),
  ].sort(
    (one, other) => other.effectiveDate.localeCompare(one.effectiveDate) || Number(other.id ?? 0) - Number(one.id ?? 0),
  );
}

/** The inbox also handles the employee's request to cancel approved time off. */
function send(inbox: Inbox, company: Company, person: Person, request: TimeOffRequest): void {
  // The person may be a per-company copy from employeeAt, so the inbox gets the record looked up
  // in the company by employee id.
  sendForApproval(inbox, company, findPerson(company, person.eeid)!, request, {
    actionSource: 'VAQ',
    ...(statusOf(request) === 'pending' && {
      // Read when the inbox asks, not when the request is sent, so it sees a decision made in
      // between.
      canBeCancelled: () => request.days.some(({ status }) => status === 'approved'),
      // Turns the granted days to cancel-pending and sends the same request a second time. The
      // status must change before send: these handlers are attached only to a pending request, so
      // the cancellation itself goes out without them. The new submittedAt also moves it in
      // approvals sorted by that time.
      onCancellationRequest() {
        for (const day of request.days.filter(isGranted)) day.status = 'cancel-pending';
        request.submittedAt = new Date();
        send(inbox, company, person, request);
      },
    }),
  });
}

/**
 * vaqEmployeeFor accepts the user as well as their reports, so the user has to be ruled out
 * separately before any change of a balance.
 */
function managedPerson(request: FastifyRequest<Pick<Route, 'Params'>>): Person {
  const person = vaqEmployeeFor(request, request.params.personaId);
  if (person.eeid === request.user.eeid) throw forbidden('You cannot change your own balance.');
  return person;
}

function manualChangeOf(
  person: Person,
  { policyId, effectiveDate, recordType, value, notes }: Partial<Api.VaqManualChange> = {},
) {
  // The policy is checked first, so an empty body is reported as a missing policy.
  const planCode = planWithId(policyId).code;
  // The direction comes from the record type alone, which is why a negative value is refused
  // below. Subtracting half a personal day at 8 daily hours stores -1 * 0.5 * 8 = -4 hours; zero
  // is accepted.
  const sign = recordType && { ADDITION: 1, SUBTRACTION: -1 }[recordType];
  if (!isDay(effectiveDate) || !sign || typeof value !== 'number' || value < 0)
    throw badRequest('The change is incomplete.');
  return {
    planCode,
    day: effectiveDate,
    hours: sign * value * hoursPerUnit(person, planCode),
    note: notes || undefined,
  };
}

/**
 * Accruals are not found here, so they cannot be edited or deleted through the routes. The result
 * is the stored object itself, which both callers depend on.
 */
function adjustmentOf(person: Person, id: unknown) {
  const change = timeOffOf(person).changes.find(change => String(change.id) === id && change.kind === 'adjustment');
  if (!change) throw notFound('There is no such manual change.');
  return change;
}

/**
 * "09:30" becomes 9 + 30 / 60 = 9.5. Anything that is not text becomes NaN, which the check for
 * positive hours later refuses.
 */
const hoursOf = (time: unknown) =>
  typeof time === 'string' ? Number(time.slice(0, 2)) + Number(time.slice(3, 5)) / 60 : NaN;

/** Time off in vaq. Requests are decided in the inbox. */
export const vaqTimeOffArea: MakeGatewayArea = ({ inbox, companies }) => {
  for (const company of companies) {
    for (const person of company.people) {
      const approver = approverOf(company, person);
      // Both sides need VAQ: the employee whose request it is and the approver who decides it.
      if (!approver || !usesProduct(company, person, 'VAQ') || !usesProduct(company, approver, 'VAQ')) continue;
      // Time off is kept per company, so somebody with two companies is visited once for each.
      for (const employee of coidsOf(company, person).map(coid => employeeAt(person, coid)))
        for (const request of timeOffOf(employee).requests)
          if (statusOf(request) === 'pending') send(inbox, company, employee, request);
    }
  }

  return {
    routes(gateway) {
      gateway.get(VaqToaPath.displayPreferences, (request): Api.VaqDisplayPreferences => {
        vaqCompanyId(request);
        return { displayPreferences: { durationDisplayOption: 'HOURS_AND_MINUTES' } };
      });

      gateway.get<Route>(VaqToaPath.policies, request => {
        const person = vaqEmployeeFor(request, request.params.personaId);
        return TIME_OFF_PLANS.map(plan => policyOf(person, plan));
      });

      gateway.get<Route>(VaqToaPath.balances, request => {
        const person = vaqEmployeeFor(request, request.params.personaId);
        const { asOfDate, policyId } = request.query;
        if (!isDay(asOfDate)) throw badRequest('The date is missing.');
        // Without a policy id, the balances of all plans are returned.
        return (policyId ? [planWithId(policyId)] : TIME_OFF_PLANS).map(plan => balanceOf(person, plan, asOfDate));
      });

      for (const path of [VaqToaPath.myTimeCodes, VaqToaPath.employeeTimeCodes]) {
        gateway.get<Route>(path, request => {
          // Employees are named by a persona in the query; the user's own codes use the company in
          // the header. Both branches check that header.
          const person =
            path === VaqToaPath.employeeTimeCodes
              ? vaqEmployeeFor(request, request.query.personaId)
              : employeeAt(request.user, vaqCompanyId(request));
          // The dates must be valid, but the codes do not depend on them.
          if (!isDay(request.query.startDate) || !isDay(request.query.endDate))
            throw badRequest('The dates are missing.');
          return TIME_OFF_PLANS.map(plan => timeCodesOf(person, plan));
        });
      }

      gateway.get<Route>(VaqToaPath.requests, request => {
        const person = vaqEmployeeFor(request, request.params.personaId);
        return pageOf(timeOffOf(person).requests, request.query.page, request.query.per_page).items.map(item =>
          shown(request.company, person, item),
        );
      });

      gateway.post<Route<Api.VaqTimeOffRequest>>(VaqToaPath.requests, (request, reply) => {
        const person = vaqEmployeeFor(request, request.params.personaId);
        const timeOff = timeOffOf(person);
        const { policy, startDate, endDate, type, partial, timeCodeId, comments } = request.body ?? {};
        const plan = planWithId(policy?.id);
        // Whole days must come without a partial, and any other type must come with one. The
        // comparison is true in exactly the two wrong cases.
        if (!isDay(startDate) || !isDay(endDate) || (type === 'DAYS') === !!partial)
          throw badRequest('The request is incomplete.');

        const codes = timeCodesOf(person, plan).timeCodes.filter(({ usedForRequest }) => usedForRequest);
        // Without a code, the request passes only if there is no choice to make. A payout code is
        // refused, since it was filtered out above.
        const isCodeRight = timeCodeId ? codes.some(({ timeCode }) => timeCode.id === timeCodeId) : codes.length < 2;
        if (!isCodeRight) return vaqRefusal(reply, 'error.timeOffRequest.timeCodeRequired');

        const unit = hoursPerUnit(person, plan.code);
        const times = partial && 'startTime' in partial ? partial : undefined;
        let hours = timeOff.dailyHours;
        // Either an increment in the plan's unit or two clock times. Adding 24 before the
        // remainder lets a shift cross midnight: 22:00 to 02:00 gives (2 - 22 + 24) % 24 = 4
        // hours.
        if (partial)
          hours =
            'increment' in partial
              ? partial.increment * unit
              : (hoursOf(partial.endTime) - hoursOf(partial.startTime) + 24) % 24;
        // Written as a negation so that NaN from unreadable times is refused too; hours <= 0 would
        // let it through. Equal times give 0 and end here as well.
        if (!(hours > 0)) return vaqRefusal(reply, 'error.timeOffRequest.endBeforeStart');
        if (hours < MINIMUM_HOURS)
          return vaqRefusal(reply, 'error.timeOffRequest.belowMinimum', { minimum: MINIMUM_HOURS });
        if (hours > timeOff.dailyHours)
          return vaqRefusal(reply, 'error.timeOffRequest.aboveMaximum', { maximum: timeOff.dailyHours });

        // Weekends and other days off inside the range cost nothing. The hours chosen above apply
        // to each remaining day.
        const days = daysFrom(startDate, endDate).filter(day => isWorkday(day));
        if (!days.length) return vaqRefusal(reply, 'error.timeOffRequest.noWorkdays');
        const clash = timeOff.firstClash(days);
        if (clash) return vaqRefusal(reply, 'error.timeOffRequest.overlap', { date: dayFor(request.user, clash) });
        // Both amounts become plan units and pass through sumOfHours, so they are compared and
        // shown on the same terms. Half a personal day on three workdays is 4 * 3 / 8 = 1.5 days.
        const [requested, available] = [hours * days.length, timeOff.available(plan.code)].map(amount =>
          sumOfHours([{ hours: amount / unit }]),
        );
        if (requested > available)
          return vaqRefusal(reply, 'error.timeOffRequest.insufficientBalance', { requested, available });

        // Recording comes after all refusals, so a refused request leaves nothing behind. It must
        // then be sent, because the loop at the start only covers requests that existed before.
        const asked = timeOff.ask(
          plan.code,
          days.map(day => ({ day, hours, start: times?.startTime })),
          comments,
        );
        send(inbox, request.company, person, asked);
        return shown(request.company, person, asked);
      });

      gateway.get<Route>(VaqToaPath.teamTimeOff, (request): Api.VaqTeamTimeOff[] => {
        const { company, query } = request;
        const person = vaqEmployeeFor(request, request.params.personaId);
        const { startDate: from, endDate: until } = query;
        if (!isDay(from) || !isDay(until)) throw badRequest('The dates are missing.');
        const manager = findPerson(company, person.managerEeid);
        // Colleagues under the same manager, then the person's own reports. Without a manager,
        // only the reports remain.
        const team = [...(manager ? directReports(company, manager) : []), ...directReports(company, person)];
        const absences = team
          .filter(member => member.eeid !== person.eeid)
          .flatMap(member =>
            timeOffOf(member)
              .requests.filter(({ days }) => days.some(day => isGranted(day) && day.day >= from && day.day <= until))
              .map(item => shown(company, member, item)),
          )
          .sort((one, other) => one.startDate.localeCompare(other.startDate));
        // Colleagues see who is away and when; the policy, status and comments are dropped.
        return pageOf(absences, query.page, query.per_page).items.map(({ persona, startDate, endDate }) => ({
          persona,
          startDate,
          endDate,
        }));
      });

      gateway.get<Route>(VaqToaPath.approvals, (request): Api.VaqApprovalsPage => {
        const { page, per_page, sort } = request.query;
        const teamIds = listOf(request.query.teamIds);
        const teams = vaqTeamsOf(request);
        // One unknown team id refuses the whole request instead of being ignored.
        if (teamIds.some(wanted => !teams.some(({ id }) => id === wanted))) throw forbidden('This team is not yours.');
        const members = teams.flatMap(({ id, members }) => (!teamIds.length || teamIds.includes(id) ? members : []));
        // Both keys are ISO text, so one text comparison sorts by time in either case. The first
        // day of the request is the default.
        const orderOf = ({ days, submittedAt }: TimeOffRequest) =>
          sort === 'submittedAt' ? submittedAt.toISOString() : days[0].day;
        const waiting = members
          .flatMap(person =>
            timeOffOf(person)
              .requests.filter(item => statusOf(item).endsWith('pending'))
              .map(item => ({ person, item })),
          )
          .sort((one, other) => orderOf(one.item).localeCompare(orderOf(other.item)));
        return {
          requests: pageOf(waiting, page, per_page).items.map(({ person, item }) =>
            shown(request.company, person, item),
          ),
          pendingCount: waiting.length,
        };
      });

      gateway.get<Route>(VaqToaPath.transactions, request => {
        const { page, per_page, policyIds, transactionTypes, year = '' } = request.query;
        // A filter that is missing or empty lets everything pass. The year works the same way,
        // because every text starts with the empty one.
        const allows = (wanted: string | undefined, value: string) => !wanted || listOf(wanted).includes(value);
        const matching = transactionsOf(vaqEmployeeFor(request, request.params.personaId)).filter(
          ({ policy, type, effectiveDate }) =>
            allows(policyIds, policy.id) && allows(transactionTypes, type) && effectiveDate.startsWith(year),
        );
        return pageOf(matching, page, per_page).items;
      });

      gateway.post<Route<Api.VaqManualChange>>(VaqToaPath.transactions, (request, reply) => {
        const person = managedPerson(request);
        // The body is checked before push runs, so a bad change is never stored. The kind
        // "adjustment" is what lets the other two routes find it later.
        timeOffOf(person).changes.push({ id: nextId(), kind: 'adjustment', ...manualChangeOf(person, request.body) });
        return reply.code(204).send();
      });

      gateway.put<Route<Api.VaqManualChange>>(VaqToaPath.transaction, (request, reply) => {
        const person = managedPerson(request);
        // An unknown id is reported before a bad body. The id and kind stay, and the other fields
        // are overwritten; a change without notes clears the old note.
        Object.assign(adjustmentOf(person, request.params.id), manualChangeOf(person, request.body));
        return reply.code(204).send();
      });

      gateway.delete<Route>(VaqToaPath.transaction, (request, reply) => {
        const person = managedPerson(request);
        const { changes } = timeOffOf(person);
        // adjustmentOf throws for an unknown id. Otherwise indexOf would give -1, and splice would
        // remove the last change instead.
        changes.splice(changes.indexOf(adjustmentOf(person, request.params.id)), 1);
        return reply.code(204).send();
      });
    },
  };
};
