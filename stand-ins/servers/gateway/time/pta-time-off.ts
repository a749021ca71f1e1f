/*
 * Serves pta's time off: types, balances, requests, cancellations and decisions. The requests live
 * in the records from timeOffOf, and shown translates them for the app, adding from particulars
 * what only this product keeps about a day. A new request is checked by objectionTo, stored by ask
 * and then sent to the approver's inbox. Cancelling and deciding change single days, and the inbox
 * entry is settled once no day of the request is waiting any more. When the area is made, requests
 * that already wait are sent to the inbox as well.
 */
import {
  addMonths,
  approverOf,
  type Company,
  type Day,
  dayOf,
  fullName,
  isDay,
  isWorkday,
  type Person,
  timeProductOf,
  today,
} from '@stand-ins/records';
import { PTA_TIME_OFF_SOURCE } from '@tovira/communication/inbox/inbox-api';
import {
  type PtaApproveRequest,
  type PtaBalancesAnswer,
  type PtaCancelRequest,
  type PtaNewTimeOffDay,
  type PtaNewTimeOffRequest,
  type PtaRequestEntry,
  type PtaTimeOffAnswer,
  type PtaTimeOffDay,
  PtaTimeOffPath,
  type PtaTimeOffRequest,
  type PtaTimeOffStatus,
  type PtaTimeOffType,
} from '@tovira/time/time-off/pta/pta-time-off-api';
import type { Inbox } from '../../inbox';
import { badRequest, forbidden, notFound } from '../../problem';
import { cultureOf, inLanguageOf } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { type Caller, selfOrManaged, teamOf, userOf } from './access';
import { datedMessage, ptaEmployee, ptaPage, ptaPersonNamed } from './pta-common';
import {
  addSecondPlan,
  decide,
  isGranted,
  type RequestedDay,
  sumOfHours,
  TIME_OFF_PLANS,
  timeOffOf,
  type TimeOffRequest,
  type TimeOffStatus,
} from './time-off';
import { sendForApproval, settleInInbox } from './time-off-approval';

type Paging = { index?: string; max?: string };

/**
 * The type demands an entry for each status of the record. The waits function compares with these
 * values too, since it sees requests already translated.
 */
const STATUSES: Record<TimeOffStatus, PtaTimeOffStatus> = {
  pending: 'PENDING',
  'cancel-pending': 'CANCEL_PENDING',
  approved: 'APPROVED',
  denied: 'DENIED',
  cancelled: 'CANCELLED',
};

/**
 * Exceptions to the defaults in TYPES, by plan code. A plan without an entry here keeps the
 * defaults.
 */
const RULES: Record<string, Partial<PtaTimeOffType>> = {
  VAC: { payCurrent: true },
  SICK: {
    reasonRequired: true,
    reasons: Object.entries({ ILL: 'Illness', APPOINTMENT: 'Medical appointment', CARE: 'Care of a relative' }).map(
      ([name, locName]) => ({ name, desc: null, locName }),
    ),
  },
  PERS: { fullDay: true, commentRequired: true },
};
/**
 * The rules are spread last so that they override the defaults: PERS ends with fullDay true, VAC
 * with payCurrent true.
 */
const TYPES: PtaTimeOffType[] = TIME_OFF_PLANS.map(({ code, name }) => ({
  name: code,
  locName: name,
  fullDay: false,
  payCurrent: false,
  ...RULES[code],
}));

/** Data about a day that only this product has. */
const particulars = new WeakMap<RequestedDay, Partial<PtaTimeOffDay>>();

/**
 * For objections that the user should read, sent as an ordinary answer. Malformed requests throw
 * instead.
 */
const refusal = (text: string): PtaTimeOffAnswer => ({ messages: [{ error: true, text }] });
/**
 * Matches both 'pending' and 'cancel-pending', so a day whose cancellation is undecided counts as
 * waiting.
 */
const isWaiting = ({ status }: RequestedDay) => status.endsWith('pending');
/**
 * Reads four digits as a time of day: '0930' gives 9 * 60 + 30 = 570. Other input, such as '930'
 * or '2460', gives NaN, which the check of hours in objectionTo refuses.
 */
const minutesOf = (time: unknown) =>
  /^([01]\d|2[0-3])[0-5]\d$/.test(String(time)) ? Math.floor(Number(time) / 100) * 60 + (Number(time) % 100) : NaN;
/**
 * The inverse of minutesOf, as a number: 570 gives 930. Hours wrap at midnight, so 1590 minutes
 * give 230.
 */
const clockNumber = (minutes: number) => (Math.floor(minutes / 60) % 24) * 100 + (minutes % 60);

function typeNamed(name: unknown): PtaTimeOffType {
  const type = TYPES.find(type => type.name === name);
  if (!type) throw notFound('No such type of time off.');
  return type;
}

/** What will have been earned by this day, less the approved time off until `lastAbsence`: by default, all of it. */
function balanceOn(person: Person, planCode: string, day: Day, lastAbsence?: Day): number {
  const record = timeOffOf(person);
  let months = 0;
  // Counts the firsts of the month after the current month, up to the day. In March, 20 May gives
  // 2, for 1 April and 1 May; a day in the current month or earlier gives 0. The limit of 120 ends
  // the loop for a date in the far future.
  while (months < 120 && addMonths(`${today().slice(0, 7)}-01`, months + 1) <= day) months++;
  const { monthlyDays } = TIME_OFF_PLANS.find(({ code }) => code === planCode)!;
  // All terms are hours: monthly days are multiplied by the person's daily hours. With 2 months,
  // 1.5 days a month and 8 hours a day, 24 hours are added to what is already earned.
  return record.earned(planCode) + months * monthlyDays * record.dailyHours - record.taken(planCode, lastAbsence);
}

const inHours = (reader: Person, hours: number) =>
  hours.toLocaleString(cultureOf(reader), { minimumFractionDigits: 2, maximumFractionDigits: 2 });

/**
 * Leaves out requests for plans that pta has no type for, since typeNamed would throw for them and
 * make the whole list fail.
 */
const requestsOf = (person: Person) =>
  timeOffOf(person).requests.filter(({ planCode }) => TYPES.some(({ name }) => name === planCode));

function shown({ company, user }: Caller, person: Person, request: TimeOffRequest): PtaTimeOffRequest {
  const approver = approverOf(company, person);
  const days = request.days.map((day): PtaTimeOffDay => {
    // A day without a start is taken to begin when the person's work does.
    const from = minutesOf((day.start ?? person.startsAt).replace(':', ''));
    const { name, locName } = typeNamed(day.planCode ?? request.planCode);
    const isDecided = day.status === 'approved' || day.status === 'denied';
    // Times are sent only for a day that has a start or is shorter than the person's full day. A
    // start of 22:30 with 4 hours gives 2230 to 230. The particulars come last, so a comment and
    // approver noted by the decision route replace those derived from the records.
    return {
      id: day.id,
      date: day.day,
      status: STATUSES[day.status],
      type: { name, locName },
      empComment: request.comment,
      ...((day.start || day.hours < timeOffOf(person).dailyHours) && {
        from: clockNumber(from),
        to: clockNumber(from + Math.round(day.hours * 60)),
      }),
      ...(isDecided &&
        approver && {
          conclusionEmployeeApprover: { fullname: fullName(approver) },
          conclusionComment: request.decisionComment,
        }),
      ...particulars.get(day),
    };
  });
  return {
    id: request.id,
    ...(person !== user && { employee: ptaEmployee(person) }),
    submitDate: dayOf(request.submittedAt),
    days,
  };
}

/**
 * Ids are looked up across the whole company, and access is settled by selfOrManaged for the
 * person found. Handlers that change a request add their own, stricter check of who the caller is.
 */
function requestOf(caller: Caller, id: string) {
  userOf(caller, 'PTA');
  for (const person of caller.company.people) {
    const request = requestsOf(person).find(request => request.id === Number(id));
    if (request) return { person: selfOrManaged(caller, person), request };
  }
  throw notFound('No such request.');
}

/**
 * All ids must belong to the request, or nothing is returned. An id given twice also fails,
 * because the days found are then fewer than the ids.
 */
function daysOf(request: TimeOffRequest, ids: number[]): RequestedDay[] {
  const days = request.days.filter(({ id }) => ids.includes(id));
  if (days.length !== ids.length) throw badRequest('A day does not belong to this request.');
  return days;
}

/**
 * The time defaults to that of the request itself. A later cancellation passes its own time.
 */
function send(
  inbox: Inbox,
  company: Company,
  person: Person,
  request: TimeOffRequest,
  submittedAt = request.submittedAt,
): void {
  sendForApproval(inbox, company, person, request, {
    submittedAt,
    source: PTA_TIME_OFF_SOURCE,
    payload: { employeeLookup: ptaEmployee(person) },
  });
}

/**
 * Returns the first objection as text, or undefined if the request may be stored. It changes
 * nothing, so it has to run before ask.
 */
function objectionTo(
  person: Person,
  type: PtaTimeOffType,
  days: PtaNewTimeOffDay[],
  hours: number,
): string | undefined {
  const record = timeOffOf(person);
  // Must come first, because the next line takes the first day apart and would throw on an empty
  // list.
  if (!days.length) return 'You are not scheduled to work on these days.';
  // The first day speaks for the whole request: its reason, comment and options are the ones
  // checked.
  const [{ fullDay, reason, empComment, payInAdv }] = days;
  const say = (text: string, values = {}) =>
    inLanguageOf(person, text, { type: inLanguageOf(person, type.locName), ...values });
  if (!fullDay && type.fullDay) return say('{type} is taken in whole days.');
  // Written as a negation so that NaN, from a missing or malformed time, is refused along with 0
  // and more than a full day.
  if (!(hours > 0 && hours <= record.dailyHours))
    return say('Part of a day is at most {hours} hours.', { hours: record.dailyHours });
  if (type.reasonRequired && !type.reasons?.some(({ name }) => name === reason?.name)) return 'Give a reason.';
  if (type.commentRequired && !empComment) return 'Write a comment.';
  if (payInAdv && !type.payCurrent) return say('{type} cannot be paid in advance.');
  const clash = record.firstClash(days.map(({ date }) => date));
  if (clash) return datedMessage(person, clash, 'You have already asked for time off on this day.');
  // Each day costs the same hours, so three half days of 4 hours need 12. The balance is that of
  // the last day in the list, which counts what will be earned by then.
  const isCovered = sumOfHours(days.map(() => ({ hours }))) <= balanceOn(person, type.name, days.at(-1)!.date);
  return isCovered ? undefined : 'Your balance does not cover this request.';
}

const waits = ({ value }: PtaRequestEntry) =>
  value.days.some(({ status }) => status === STATUSES.pending || status === STATUSES['cancel-pending']);

/**
 * The team's list has a heading for each month, so a month's requests stay together. Months with pending requests come
 * first, and so do the pending requests of a month.
 */
function byMonth(entries: PtaRequestEntry[]): PtaRequestEntry[] {
  // Relies on a request having at least one day; the first one decides under which month it
  // appears.
  const dateOf = ({ value }: PtaRequestEntry) => value.days[0].date;
  const monthOf = (entry: PtaRequestEntry) => dateOf(entry).slice(0, 7);
  const pendingMonths = new Set(entries.filter(waits).map(monthOf));
  const isUrgent = (entry: PtaRequestEntry) => +pendingMonths.has(monthOf(entry));
  // Compares urgency of the month, then the month, then whether the request waits, then its date,
  // with later ones first. If only March has a pending request, the order is March, May, April.
  // Urgency belongs to the month and not to the request, otherwise a month would be split in two.
  return entries.toSorted(
    (one, other) =>
      isUrgent(other) - isUrgent(one) ||
      monthOf(other).localeCompare(monthOf(one)) ||
      +waits(other) - +waits(one) ||
      dateOf(other).localeCompare(dateOf(one)),
  );
}

/** Time off in pta. Requests are decided and cancelled day by day. */
export const ptaTimeOffArea: MakeGatewayArea = ({ companies, inbox }) => {
  for (const company of companies) {
    for (const person of company.people) {
      // Without an approver there is no inbox to send to.
      if (timeProductOf(company, person) !== 'PTA' || !approverOf(company, person)) continue;
      addSecondPlan(person);
      for (const request of requestsOf(person)) if (request.days.some(isWaiting)) send(inbox, company, person, request);
    }
  }
  return {
    routes(gateway) {
      // The reasons are set to undefined and so vanish from the JSON; the app gets them from the
      // next route, type by type.
      gateway.get(
        PtaTimeOffPath.types,
        request => userOf(request, 'PTA') && TYPES.map(type => ({ ...type, reasons: undefined })),
      );

      gateway.get<{ Params: { typeName: string } }>(
        PtaTimeOffPath.reasons,
        request => userOf(request, 'PTA') && (typeNamed(request.params.typeName).reasons ?? []),
      );

      gateway.get<{ Params: { typeName: string }; Querystring: { start?: string } }>(
        PtaTimeOffPath.typeBalance,
        request => {
          const user = userOf(request, 'PTA');
          // balanceOn compares days as text, so anything that is not a proper date has to be
          // stopped before it.
          if (!isDay(request.query.start)) throw badRequest('start must be a date.');
          return {
            empbalValue: inHours(user, balanceOn(user, typeNamed(request.params.typeName).name, request.query.start)),
            balTypeName: 'hours',
          };
        },
      );

      gateway.get<{ Querystring: Paging & { empName?: string } }>(
        PtaTimeOffPath.balances,
        (request): PtaBalancesAnswer => {
          // Without empName the balances are the user's own. The numbers are formatted for the
          // reader, not for the person they belong to.
          const [user, { empName }] = [userOf(request, 'PTA'), request.query];
          const person = empName ? selfOrManaged(request, ptaPersonNamed(request.company, empName)) : user;
          // Passed twice below: once as the day up to which time is earned, once as the last
          // absence to deduct, so that next year's time off does not lower this year's balance.
          const yearEnd = `${today().slice(0, 4)}-12-31`;
          const balances = TYPES.map(({ name, locName }) => ({
            name,
            locName,
            empbalValue: inHours(user, balanceOn(person, name, today())),
            yearEndValue: inHours(user, balanceOn(person, name, yearEnd, yearEnd)),
            balTypeName: 'hours',
          }));
          return { ...ptaPage(balances, request.query), canViewYearEnd: true };
        },
      );

      const entriesOf = (caller: Caller, person: Person): PtaRequestEntry[] =>
        requestsOf(person).map(request => ({ id: request.id, value: shown(caller, person, request) }));

      gateway.get<{ Querystring: Paging }>(PtaTimeOffPath.requests, request =>
        ptaPage(entriesOf(request, userOf(request, 'PTA')), request.query),
      );

      // The whole team's requests are sorted before the page is cut; sorting each page alone would
      // scatter a month over several pages.
      gateway.get<{ Querystring: Paging }>(PtaTimeOffPath.teamRequests, request =>
        ptaPage(byMonth(teamOf(request, 'PTA').flatMap(person => entriesOf(request, person))), request.query),
      );

      gateway.get<{ Params: { id: string } }>(PtaTimeOffPath.request, caller => {
        const { person, request } = requestOf(caller, caller.params.id);
        return { timeOffRequestDto: shown(caller, person, request) };
      });

      gateway.post<{ Body: Partial<PtaNewTimeOffRequest> | undefined }>(
        PtaTimeOffPath.requests,
        (caller): PtaTimeOffAnswer => {
          const user = userOf(caller, 'PTA');
          const asked = caller.body?.days ?? [];
          if (
            caller.body?.type !== 'REQUEST' ||
            !asked.length ||
            !asked.every(({ date, status }) => isDay(date) && status === 'UNSUBMITTED')
          )
            throw badRequest('A request needs days.');
          // Times and options are read from the first day and applied to all days of the request.
          const [{ fullDay, from, to, reason, payInAdv, empComment }] = asked;
          const type = typeNamed(asked[0].type?.name);
          // Days off are dropped without a message: a request from Friday to Monday stores two
          // days where the weekend is free. If none remain, objectionTo refuses.
          const days = asked.filter(({ date }) => isWorkday(date));
          // Adding a day before the remainder lets a part of a day cross midnight: 2200 to 0600 is
          // (360 - 1320 + 1440) / 60 = 8 hours. Equal times give 0, which objectionTo refuses.
          const hours = fullDay
            ? timeOffOf(user).dailyHours
            : ((minutesOf(to) - minutesOf(from) + 24 * 60) % (24 * 60)) / 60;
          const objection = objectionTo(user, type, days, hours);
          if (objection) return refusal(objection);

          // Puts a colon before the last two digits, '0930' to '09:30', the form that shown reads
          // back. A full day has no start.
          const start = fullDay ? undefined : from?.replace(/..$/, ':$&');
          const request = timeOffOf(user).ask(
            type.name,
            days.map(({ date }) => ({ day: date, hours, start })),
            empComment,
          );
          // The keys are the day objects of the new request, which shown later uses to find these
          // details.
          for (const day of request.days) particulars.set(day, { reason, payInAdv });
          send(inbox, caller.company, user, request);
          return { messages: [] };
        },
      );

      gateway.post<{ Params: { id: string }; Body: Partial<PtaCancelRequest> | undefined }>(
        PtaTimeOffPath.cancellation,
        (caller): PtaTimeOffAnswer => {
          const { person, request } = requestOf(caller, caller.params.id);
          // A manager can open the request of a team member but must not cancel it in their name.
          if (person !== caller.user) throw forbidden('Only the employee can cancel a request.');
          const days = daysOf(request, caller.body?.todIdsToCancel ?? []);
          if (!days.length) throw badRequest('Choose at least one day.');
          // All chosen days are checked before any is changed, so a refusal leaves the request as
          // it was.
          if (days.some(({ status }) => status !== 'pending' && status !== 'approved'))
            return refusal('A day has been decided in the meantime.');
          if (days.some(({ day }) => day < today())) return refusal('Days that have passed cannot be cancelled.');

          // Pending days are cancelled at once; cancelling approved days needs the manager's approval.
          const wasWaiting = request.days.some(isWaiting);
          // The assignment goes through the old status, so wasWaiting has to be read before this
          // loop; afterwards a 'cancel-pending' day would make every such request look as if it
          // had been waiting.
          for (const day of days) day.status = day.status === 'pending' ? 'cancelled' : 'cancel-pending';
          // With nothing left to decide, the inbox entry is closed. If an approved request now
          // waits for the first time, it is sent again with the current time. One that was waiting
          // already is not sent twice.
          if (!request.days.some(isWaiting)) settleInInbox(request, 'cancelled', person);
          else if (!wasWaiting) send(inbox, caller.company, person, request, new Date());
          return { messages: [] };
        },
      );

      gateway.post<{ Params: { id: string }; Body: Partial<PtaApproveRequest> | undefined }>(
        PtaTimeOffPath.decision,
        (caller): PtaTimeOffAnswer => {
          const { person, request } = requestOf(caller, caller.params.id);
          // Seeing a request is not enough to decide it: the person must be in the caller's team.
          if (!teamOf(caller, 'PTA').includes(person)) throw forbidden('This employee is not in your team.');
          const { todIdsToApprove = [], todIdsToDeny = [], comments } = caller.body ?? {};
          // Both lists are checked together, so an id that is in both counts twice and is rejected
          // by daysOf.
          const days = daysOf(request, [...todIdsToApprove, ...todIdsToDeny]);
          if (!days.length) throw badRequest('Choose at least one day.');
          if (!days.every(isWaiting)) return refusal('A day has been decided in the meantime.');

          // Read before the loop, because decide is about to change the status of the days.
          const isCancellation = days[0].status === 'cancel-pending';
          for (const day of days) {
            decide([day], todIdsToApprove.includes(day.id));
            // Keeps what was noted when the request was made, such as the reason, and adds the
            // comment and the person who decided.
            particulars.set(day, {
              ...particulars.get(day),
              conclusionComment: comments,
              conclusionEmployeeApprover: { fullname: fullName(caller.user) },
            });
          }
          // The days of a new request can be decided one after the other.
          const isApproved = isCancellation ? todIdsToApprove.length : request.days.some(isGranted);
          // The inbox entry stays open while any day waits. With three pending days, deciding one
          // leaves it alone; the last decision settles it, as approved if any day of a new request
          // is granted.
          if (!request.days.some(isWaiting)) settleInInbox(request, isApproved ? 'approved' : 'denied', caller.user);
          return { messages: [] };
        },
      );
    },
  };
};
