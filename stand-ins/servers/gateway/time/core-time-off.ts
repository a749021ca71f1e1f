/*
 * Serves the main product's time off, translating each person's time-off record into plans,
 * requests and accruals. These are rebuilt for each call, so nothing is stored here. When the area
 * is created, requests that already wait for approval are put into the inbox. A new request is
 * validated, divided over its working days, added to the person's record and then sent to the same
 * inbox.
 */
import { type Company, daysBetween, daysFrom, isWorkday, type Person, timeProductOf, today } from '@stand-ins/records';
import {
  CorePlanType,
  type CorePtoSummary,
  type CoreRequestStatus,
  type CoreTimeOffAccrual,
  type CoreTimeOffFailure,
  CoreTimeOffPath,
  type CoreTimeOffPlan,
  type CoreTimeOffQuery,
  type CoreTimeOffRequest,
  type CoreTimeOffRequestRecord,
  TIME_ZONE_HEADER,
  UNLIMITED_PLAN_CODE,
} from '@tovira/time/time-off/core/core-time-off-api';
import { badRequest } from '../../problem';
import { inLanguageOf } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { userOf } from './access';
import { pageOf } from './record-keeping';
import { statusOf, sumOfHours, TIME_OFF_PLANS, timeOffOf, type TimeOffStatus } from './time-off';
import { sendForApproval, sendWaitingForApproval } from './time-off-approval';

const MONEY_PLAN = { planCode: 'WELL', planName: 'Wellness Allowance', type: CorePlanType.Currency };
/**
 * Serves as the amount earned and available in the money plan, and as its single accrual on 1
 * January.
 */
const YEARLY_ALLOWANCE = 500;
const UNLIMITED_PLAN = { planCode: UNLIMITED_PLAN_CODE, planName: 'Unpaid Leave', isUnlimitedPto: true };

/**
 * A request whose cancellation awaits a decision is still approved, so it is reported as such and
 * isn't counted among the pending ones.
 */
const STATUSES: Record<TimeOffStatus, CoreRequestStatus> = {
  pending: 'Pending',
  'cancel-pending': 'Approved',
  approved: 'Approved',
  denied: 'Denied',
  cancelled: 'Cancelled',
};

function plansOf(company: Company, person: Person): CoreTimeOffPlan[] {
  const record = timeOffOf(person);
  const plan = (planCode: string, planName: string): CoreTimeOffPlan => ({
    planCode,
    planName,
    companyId: company.coid,
    companyName: company.name,
    type: CorePlanType.Hours,
    available: record.available(planCode),
    earned: record.earned(planCode),
    taken: record.taken(planCode),
    userCanView: true,
    isUnlimitedPto: false,
    includeWeekends: false,
    dailyHours: record.dailyHours,
  });
  // The order of the spreads matters: the constants come last to override the defaults of `plan`,
  // which would otherwise make the unlimited plan limited and count the allowance in hours.
  return [
    ...TIME_OFF_PLANS.map(({ code, name }) => plan(code, name)),
    { ...plan(UNLIMITED_PLAN.planCode, UNLIMITED_PLAN.planName), ...UNLIMITED_PLAN },
    {
      ...plan(MONEY_PLAN.planCode, MONEY_PLAN.planName),
      ...MONEY_PLAN,
      earned: YEARLY_ALLOWANCE,
      available: YEARLY_ALLOWANCE,
    },
  ];
}

/**
 * Requests are made in hours, so the money plan drops out. The unlimited plan keeps the hours type
 * and stays requestable.
 */
const requestablePlansOf = (company: Company, person: Person) =>
  plansOf(company, person).filter(({ type }) => type === CorePlanType.Hours);

/**
 * A code that isn't among the regular plans gets the name of the unlimited plan.
 */
const planNameOf = (planCode: string) =>
  TIME_OFF_PLANS.find(({ code }) => code === planCode)?.name ?? UNLIMITED_PLAN.planName;

function requestsOf(person: Person): CoreTimeOffRequestRecord[] {
  return timeOffOf(person).requests.map(request => ({
    id: request.id,
    planCode: request.planCode,
    planName: planNameOf(request.planCode),
    startDate: request.days[0].day,
    endDate: request.days.at(-1)!.day,
    hoursRequested: sumOfHours(request.days),
    status: STATUSES[statusOf(request)],
    notes: request.comment,
  }));
}

function accrualsOf(person: Person): CoreTimeOffAccrual[] {
  const hours = timeOffOf(person).changes.map(({ id, planCode, day, hours }) => ({
    id,
    planCode,
    planName: planNameOf(planCode),
    type: CorePlanType.Hours,
    date: day,
    amount: hours,
  }));
  const allowance = { ...MONEY_PLAN, id: 1, date: `${today().slice(0, 4)}-01-01`, amount: YEARLY_ALLOWANCE };
  // Newest first. The dates start with the year and have a fixed length, so comparing them as text
  // gives the order in time.
  return [...hours, allowance].sort((one, other) => other.date.localeCompare(one.date));
}

/**
 * The same instant can fall on different days: 0 is 1970-01-01 in UTC but 1969-12-31 in New York.
 * That is why the client's time zone is required. `Number.isFinite` also refuses a missing date or
 * a text.
 */
function dayIn(timeZone: unknown, instant: unknown): string {
  if (typeof timeZone !== 'string') throw badRequest(`The header ${TIME_ZONE_HEADER} is missing.`);
  if (!Number.isFinite(instant)) throw badRequest('A date is missing.');
  // The Swedish locale writes dates as YYYY-MM-DD, the form in which days are compared here.
  return new Date(instant as number).toLocaleDateString('sv-SE', { timeZone });
}

/** Divides the hours equally between the days. The last day gets the rounding difference. */
function spread(hours: number, days: string[]) {
  // Rounding down to hundredths keeps the other days from using up more than the total. 10 hours
  // over 3 days give 3.33, 3.33 and 3.34. The list of days must not be empty, or this would divide
  // by zero.
  const share = Math.floor((hours / days.length) * 100) / 100;
  return days.map((day, index) => ({
    day,
    hours: index < days.length - 1 ? share : sumOfHours([{ hours: hours - share * index }]),
  }));
}

/** The main product's own time off. Managers decide its requests in their inbox. */
export const coreTimeOffArea: MakeGatewayArea = ({ companies, inbox }) => {
  for (const company of companies) {
    for (const person of company.people) {
      // Runs once, before any route is served, so managers find the existing requests in their
      // inbox from the start.
      if (timeProductOf(company, person) === 'CORE') sendWaitingForApproval(inbox, company, person);
    }
  }
  return {
    routes(gateway) {
      gateway.get(CoreTimeOffPath.summary, (request): CorePtoSummary => {
        const user = userOf(request, 'CORE');
        const pendingRequests = requestsOf(user).filter(({ status }) => status === 'Pending').length;
        return { pendingRequests, plans: plansOf(request.company, user) };
      });

      gateway.get(CoreTimeOffPath.requestablePlans, request =>
        requestablePlansOf(request.company, userOf(request, 'CORE')),
      );

      gateway.get<{ Querystring: CoreTimeOffQuery }>(CoreTimeOffPath.requests, request => {
        const { planCode, status, year = '', page, pageSize } = request.query;
        const rows = requestsOf(userOf(request, 'CORE'))
          .filter(row => row.planCode === (planCode ?? row.planCode) && row.status === (status ?? row.status))
          .filter(row => row.startDate.startsWith(year) || row.endDate.startsWith(year));
        return { items: pageOf(rows, page, pageSize).items };
      });

      gateway.get<{ Querystring: CoreTimeOffQuery }>(CoreTimeOffPath.accruals, request => {
        const { planCode, year = '', page, pageSize } = request.query;
        const rows = accrualsOf(userOf(request, 'CORE')).filter(
          row => row.planCode === (planCode ?? row.planCode) && row.date.startsWith(year),
        );
        return { items: pageOf(rows, page, pageSize).items };
      });

      gateway.post<{ Body: CoreTimeOffRequest | undefined }>(CoreTimeOffPath.requests, (request, reply) => {
        const { company, body, headers } = request;
        const user = userOf(request, 'CORE');
        // Answers with a message marked for display, for input that the user can correct. An
        // unknown plan or a missing date throws a bad request instead.
        const refuse = (message: string) =>
          reply.code(400).send({ shouldDisplay: true, message } satisfies CoreTimeOffFailure);
        // The company must match as well as the plan code. Without a body no plan code equals
        // undefined, so `body.companyId` isn't read.
        const plan = requestablePlansOf(company, user).find(
          ({ planCode, companyId }) => planCode === body?.planCode && companyId === body.companyId,
        );
        if (!body || !plan) throw badRequest('No such plan.');
        // Node.js stores header names in lower case, so the constant has to be converted before
        // the lookup.
        const [start, end] = [body.startDate, body.endDate].map(instant =>
          dayIn(headers[TIME_ZONE_HEADER.toLowerCase()], instant),
        );
        // Checked before the days are listed, so that a huge range isn't expanded day by day.
        if (daysBetween(start, end) > 366) return refuse('A request cannot be longer than a year.');

        // Non-working days are dropped first, so they take no share of the hours and can't clash
        // with another request.
        const days = daysFrom(start, end).filter(isWorkday);
        const clash = timeOffOf(user).firstClash(days);
        if (!days.length) return refuse('There is no working day between these dates.');
        // Written as a negation so that a missing value or NaN is refused too, which `<= 0` would
        // let through.
        if (!(body.hoursRequested > 0)) return refuse('Ask for more than 0 hours.');
        if (body.hoursRequested > days.length * 24) return refuse('These days do not have so many hours.');
        if (clash) return refuse(inLanguageOf(user, 'You have already asked for time off on {day}.', { day: clash }));

        // `ask` runs first, as an argument, and its result goes to the inbox. The refusals above
        // all return earlier, so a refused request reaches neither the record nor the manager.
        sendForApproval(
          inbox,
          company,
          user,
          timeOffOf(user).ask(plan.planCode, spread(body.hoursRequested, days), body.notes),
        );
        return reply.code(201).send();
      });
    },
  };
};
