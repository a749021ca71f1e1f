/*
 * Lets two co-workers exchange shifts or parts of them. A request has two sides, each with a
 * person and the time they give away; obstacleTo checks them, submit creates an inbox entry, and
 * carryOut changes the shifts of both once it is approved. Whose turn it is and how it ended are
 * read from the inbox entry, not stored in the swap. Shifts can change while a swap waits, so the
 * obstacles are checked at the request, at an approval and again when the swap is carried out.
 */
import {
  addDays,
  addWorkdays,
  approverOf,
  type Company,
  dayOf,
  daysFrom,
  fullName,
  hoursAgo,
  manages,
  type Person,
  startOfWeek,
  timeProductOf,
  today,
} from '@stand-ins/records';
import { PTA_SHIFT_SWAP_SOURCE } from '@tovira/communication/inbox/inbox-api';
import {
  type PtaFilterLookup,
  PtaSchedulePath,
  type PtaShiftSwap,
  type PtaShiftSwapDecision,
  type PtaShiftSwapRequest,
  type PtaShiftSwapScheduleQuery,
  type PtaShiftSwapStatus,
  PtaShiftSwapType,
  type PtaSubstituteSearch,
  type PtaSwapViolation,
  type PtaTimeSpan,
  type PtaWorkflowBranch,
  SWAP_NOTE_LENGTH,
} from '@tovira/time/pta/scheduling/pta-scheduling-api';
import type { Choice, Inbox, InboxEntry } from '../../inbox';
import { badRequest, forbidden, notFound, Refusal } from '../../problem';
import { dayFor, inLanguageOf } from '../../reader-language';
import type { MakeGatewayArea } from '../area';
import { userOf } from '../time/access';
import { PTA_LOOKUPS, ptaDateTime, ptaEmployee, ptaPage, ptaPersonNamed } from '../time/pta-common';
import { nextId } from '../time/record-keeping';
import { paidMinutesOf, type Shift, wallClock, workingTimeOf } from '../time/working-time';
import {
  crewOf,
  daysOf,
  isAway,
  overlap,
  ptaDay,
  ptaScheduleOf,
  ptaShift,
  refused,
  type Span,
  workedShiftsOn,
} from './pta-rota';

/** What one of the two gives away: a shift or a part of it. */
interface Side extends Span {
  person: Person;
  /**
   * For a requested swap this is the day on which the given time begins, so for the later part of
   * a night shift it can be the day after the shift's own.
   */
  day: string;
}
/**
 * The order matters: the code takes the requester from the first place and the substitute from the
 * second.
 */
type Sides = [requester: Side, substitute: Side];

interface Swap {
  id: number;
  company: Company;
  sides: Sides;
  comments?: string;
  entry: InboxEntry;
}

/**
 * ptaSwap takes these apart by position, so deny has to stay first.
 */
const CHOICES: [deny: Choice, approve: Choice] = [
  { code: 'DENY', name: 'Deny', outcome: 'denied' },
  { code: 'APPROVE', name: 'Approve', outcome: 'approved' },
];
/**
 * The keys are both the filter names in requests and the fields of a pta shift that they are
 * compared with; the values name the matching lists in PTA_LOOKUPS.
 */
const LOOKUPS = { team: 'teams', department: 'departments', project: 'projects', docket: 'dockets' } as const;
const FULL_WEEK_MINUTES = 40 * 60;

/**
 * The period has to lie within a single shift; one that runs across two adjoining shifts isn't
 * found. Shifts on a day that is taken off completely don't count.
 */
const shiftAround = (person: Person, { start, end }: Span) =>
  workingTimeOf(person).shifts.find(shift => shift.start <= start && end <= shift.end && !isAway(person, shift.day));

/**
 * The part of a shift within a period. It belongs to the day on which it begins, which for a night shift can be the
 * next one. The meal belongs to the part that contains it completely.
 */
export function partOf(shift: Shift, start: Date, end: Date): Shift[] {
  // An empty part gives no shift, as when somebody gives away a shift from its very start or up to
  // its very end.
  if (start >= end) return [];
  // A meal that is cut in two goes to neither part: with a cut at 12:15, a meal from 12:00 to
  // 12:30 is gone from both.
  const meal = shift.meal && start <= shift.meal.start && shift.meal.end <= end ? shift.meal : undefined;
  // One shift can become several, so each part gets its own id.
  return [{ ...shift, id: nextId(), day: dayOf(start), start, end, meal }];
}

/** The shifts of the person who gives away `given` and gets `taken`. */
function shiftsAfter(given: Side, taken: Side): { kept: Shift[]; gained: Shift } {
  // Requires that both sides lie within a shift, which obstacleTo tests first. Whoever works 08:00
  // to 16:00 and gives away 12:00 to 16:00 keeps 08:00 to 12:00. The gained part keeps the labor
  // of the other person's shift.
  const own = shiftAround(given.person, given)!;
  return {
    kept: workingTimeOf(given.person).shifts.flatMap(shift =>
      shift === own ? [...partOf(own, own.start, given.start), ...partOf(own, given.end, own.end)] : [shift],
    ),
    gained: partOf(shiftAround(taken.person, taken)!, taken.start, taken.end)[0],
  };
}

/**
 * The same swap seen from each person: what they give comes first, what they get second.
 */
const bothWays = ([one, other]: Sides): Sides[] => [
  [one, other],
  [other, one],
];

/** Translates a text, and fills in the person's name and the day. */
function sentence(reader: Person, text: string, person: Person, day = today()): string {
  return inLanguageOf(reader, text, { name: fullName(person), day: dayFor(reader, day) });
}

/** The reason why the swap isn't possible at the moment, if any. */
function obstacleTo(sides: Sides, reader: Person): string | undefined {
  // Has to come first, because shiftsAfter below relies on finding the shifts of both sides.
  if (sides.some(side => !shiftAround(side.person, side)))
    return inLanguageOf(reader, 'The times do not lie within a scheduled shift.');
  if (sides.some(({ start }) => start <= new Date()))
    return inLanguageOf(reader, 'A shift that has begun cannot be swapped.');
  for (const [given, taken] of bothWays(sides)) {
    // From here on, each person is checked against the time they would get.
    if (isAway(given.person, taken.day))
      return sentence(reader, '{name} has time off on {day}.', given.person, taken.day);
    // Compares with the shifts that remain after giving, so two people can swap overlapping times
    // on the same day.
    if (shiftsAfter(given, taken).kept.some(shift => overlap(shift, taken)))
      return sentence(reader, '{name} already works at that time on {day}.', given.person, taken.day);
  }
  return undefined;
}

function violationsOf(sides: Sides, reader: Person): PtaSwapViolation[] {
  // An obstacle gives a single error. Otherwise there is one result for each person, and a warning
  // doesn't prevent the swap.
  const obstacle = obstacleTo(sides, reader);
  if (obstacle) return [{ severity: 'ERROR', violationMessage: obstacle }];
  return bothWays(sides).map(([given, taken]) => {
    const { kept, gained } = shiftsAfter(given, taken);
    // Counts the week of the gained shift, with the given time already taken out. With 36 hours
    // kept and 8 gained, 2640 minutes exceed 2400 and give a warning; exactly 2400 don't.
    const week = [...kept, gained].filter(({ day }) => startOfWeek(day) === startOfWeek(taken.day));
    const minutes = week.reduce((sum, shift) => sum + paidMinutesOf(shift), 0);
    const message = (text: string) => sentence(reader, text, given.person);
    return minutes > FULL_WEEK_MINUTES
      ? { severity: 'WARNING', violationMessage: message('{name} would work more than 40 hours that week.') }
      : { severity: 'APPROVED', violationMessage: message('{name} stays within 40 hours that week.') };
  });
}

function carryOut(sides: Sides, decidedBy: Person): void {
  // Checked again because the shifts may have changed since the request.
  const obstacle = obstacleTo(sides, decidedBy);
  if (obstacle) throw new Refusal(409, { type: '/error.conflict', title: obstacle });
  // Both results are worked out before either list changes. Otherwise the second person's gain
  // would be looked up in shifts that the first no longer has.
  const results = bothWays(sides).map(([given, taken]) => ({ person: given.person, ...shiftsAfter(given, taken) }));
  // Replaces the contents and keeps the array, so other holders of it see the new shifts as well.
  for (const { person, kept, gained } of results) workingTimeOf(person).shifts.splice(0, Infinity, ...kept, gained);
}

/** The co-worker decides first, then the manager. Co-workers who can't sign in accept automatically. */
function submit(inbox: Inbox, company: Company, sides: Sides, comments?: string, submittedAt?: Date): Swap {
  const [{ person: by }, { person: substitute }] = sides;
  const id = nextId();
  // The order is that of the decisions. Without an account a person is skipped, and the set below
  // leaves a single step if the substitute is also the approver.
  const approvers = [substitute, approverOf(company, by)].filter((person): person is Person => !!person?.account);
  const readable = ({ day, start, end }: Side) =>
    `${day}, ${wallClock(start).slice(11, 16)} – ${wallClock(end).slice(11, 16)}`;
  const entry = inbox.submit({
    company,
    by,
    approvers: [...new Set(approvers)],
    source: PTA_SHIFT_SWAP_SOURCE,
    description: 'Shift swap request',
    businessObjectId: String(id),
    comments,
    submittedAt,
    choices: CHOICES,
    changeGroups: [
      { name: 'Shifts', changes: sides.map(side => ({ name: fullName(side.person), newValue: readable(side) })) },
    ],
    // A denial leaves the shifts untouched.
    onDecision: ({ outcome, by: decidedBy }) => outcome === 'approved' && carryOut(sides, decidedBy),
  });
  return { id, company, sides, comments, entry };
}

/** Each employee who can sign in has asked a colleague to swap shifts on the same day, about three weeks from now. */
function madeUpSwaps(inbox: Inbox, company: Company): Swap[] {
  const employees = company.people.filter(
    person => person.account?.role === 'employee' && timeProductOf(company, person) === 'PTA',
  );
  const days = daysFrom(addWorkdays(today(), 15), addWorkdays(today(), 25));
  return employees.flatMap((person, index) => {
    // The comparison with index > 0 gives the first employee a colleague without an account, whose
    // step is skipped, and the others a colleague who can sign in and decide.
    const other = crewOf(company, person).find(one => one !== person && !!one.account === index > 0);
    // Each employee starts three days later in the list than the one before: index 2 skips the
    // first six days.
    const candidates = days
      .slice(index * 3)
      .map(day =>
        [person, other].flatMap(one =>
          one ? workedShiftsOn(one, day).map(({ start, end }) => ({ person: one, day, start, end })) : [],
        ),
      );
    // Takes the first day that has exactly two shifts between them; without such a day, no swap is
    // made up.
    const sides = candidates.find((found): found is Sides => found.length === 2);
    return sides ? [submit(inbox, company, sides, 'I have an appointment that day.', hoursAgo(20 + index))] : [];
  });
}

function statusOf({ entry, sides }: Swap, violations: PtaSwapViolation[]): PtaShiftSwapStatus {
  if (entry.outcome) return entry.outcome === 'approved' ? 'ACCEPTED' : 'REJECTED';
  // While the substitute still has to decide, the swap counts as pending even with warnings. They
  // turn it into an exception once the next approver is up.
  const isManagersTurn = entry.waitingFor[0] !== sides[1].person;
  return isManagersTurn && violations.some(({ severity }) => severity !== 'APPROVED') ? 'EXCEPTION' : 'PENDING';
}

function ptaSwap(swap: Swap, user: Person): PtaShiftSwap {
  const { id, entry, comments, sides } = swap;
  const [mine, other] = sides;
  const times = ({ start, end }: Side) => ({ startTime: ptaDateTime(start), endTime: ptaDateTime(end) });
  // Left out after the decision: once the shifts have changed hands, the given times would no
  // longer be found and would be reported as an error.
  const violations = entry.outcome ? [] : violationsOf(sides, user);
  const [deny, approve] = CHOICES;
  const branchOf = ({ code, name }: Choice): PtaWorkflowBranch => [code, inLanguageOf(user, name)];
  const replies = entry.activity.flatMap(reply => (reply.comments ? `${fullName(reply.by)}: ${reply.comments}` : []));
  // The two affectedDate fields differ in form: myShift has a timestamp such as
  // "1970-01-02T00:00:00Z", otherShift the milliseconds as text, here "86400000". The workflowNode
  // is present just for the person whose turn it is, with a nodeId that counts the approvers from
  // 1.
  return {
    busObjId: id,
    type: PtaShiftSwapType.REQUEST,
    status: statusOf(swap, violations),
    requester: ptaEmployee(mine.person),
    substitute: ptaEmployee(other.person),
    myShift: { ...times(mine), affectedDate: ptaDay(mine.day) },
    otherShift: { ...times(other), affectedDate: String(Date.parse(ptaDay(other.day))) },
    comments: [comments, ...replies].filter(Boolean).join('\n'),
    violations,
    ...(entry.waitingFor[0] === user && {
      workflowNode: {
        nodeId: entry.approvers.indexOf(user) + 1,
        branches: [branchOf(deny), branchOf(approve)],
      },
    }),
  };
}

function sideOf(person: Person, times: PtaTimeSpan | undefined): Side {
  // Accepts times to the minute without a zone, which Date reads as local time of the server.
  const [start, end] = [times?.startTime, times?.endTime].map(time =>
    /^\d{4}-\d\d-\d\dT\d\d:\d\d$/.test(time ?? '') ? new Date(time!) : undefined,
  );
  // The negated comparison also catches impossible dates: "2031-13-01T08:00" fits the pattern, but
  // gives an invalid Date, for which start < end is false.
  if (!start || !end || !(start < end)) throw badRequest('A shift needs a start and a later end.');
  return { person, start, end, day: dayOf(start) };
}

/** The pta shift swaps, from the search for a co-worker to the decision. */
export const ptaShiftSwapsArea: MakeGatewayArea = ({ companies, inbox }) => {
  const swaps = companies.flatMap(company => madeUpSwaps(inbox, company));

  function swapFor(company: Company, user: Person, id: unknown): Swap {
    // The id can arrive as text from the path or as a number from a body, and it has to belong to
    // the user's own company.
    const swap = swaps.find(one => one.company === company && one.id === Number(id));
    if (!swap) throw notFound('No such shift swap.');
    if (!swap.entry.statusFor(user)) throw forbidden('This shift swap is not yours to see.');
    return swap;
  }

  return {
    routes(gateway) {
      gateway.get<{ Querystring: Partial<PtaFilterLookup> }>(PtaSchedulePath.lookup, request => {
        userOf(request, 'PTA');
        const { filterType, searchTokens = '' } = request.query;
        // hasOwn keeps inherited names such as "toString" from passing as filters.
        if (!filterType || !Object.hasOwn(LOOKUPS, filterType)) throw badRequest('No such filter.');
        // The words can stand in any order and match parts of a name: "kiln dry" finds "Drying
        // kiln".
        const words = searchTokens.toLowerCase().split(/\s+/);
        const entities = PTA_LOOKUPS[LOOKUPS[filterType]](request.company)
          .filter(({ locName }) => words.every(word => locName.toLowerCase().includes(word)))
          .map(record => ({ ...record, locDesc: record.locDesc ?? `Code ${record.name}` }));
        return { entities };
      });

      gateway.get<{ Querystring: Partial<Record<keyof PtaSubstituteSearch | 'index' | 'max', string>> }>(
        PtaSchedulePath.substitutes,
        request => {
          const [{ company, query }, user] = [request, userOf(request, 'PTA')];
          const offered = workingTimeOf(user).shifts.find(({ start }) => ptaDateTime(start) === query.startTime);
          if (!offered) throw notFound('No such shift.');
          // For a shift on 2031-03-15 this runs from 2031-03-01 to 2031-04-04.
          const around = daysFrom(addDays(offered.day, -14), addDays(offered.day, 20));
          // One and the same shift has to match all filters that are set. Even without filters, a
          // person needs at least one shift in the period to be found.
          const worksOnFilters = (person: Person) =>
            around
              .flatMap(day => workedShiftsOn(person, day))
              .map(shift => ptaShift(company, person, shift))
              .some(shift =>
                (Object.keys(LOOKUPS) as (keyof typeof LOOKUPS)[]).every(
                  name => !query[name] || shift[name] === query[name],
                ),
              );
          const found = crewOf(company, user)
            .filter(person => person !== user && worksOnFilters(person))
            // People who have been with the company for longer are qualified for the job, too.
            .filter(
              person =>
                query.jobQualified !== 'true' || person.jobTitle === user.jobTitle || person.hiredOn <= user.hiredOn,
            )
            .filter(person => query.notScheduled !== 'true' || !workingTimeOf(person).shiftsOn(offered.day).length)
            .map(ptaEmployee)
            .map(({ name, id, fullname }) => ({ empName: name, empId: id, fullName: fullname }));
          return ptaPage(found, query);
        },
      );

      gateway.get<{ Querystring: PtaShiftSwapScheduleQuery }>(PtaSchedulePath.employeeSchedule, request => {
        const [{ company, query }, user] = [request, userOf(request, 'PTA')];
        const person = ptaPersonNamed(company, query.empName);
        if (!person) throw notFound('No such employee.');
        // The user and those who manage the person also see the reasons for absences; co-workers
        // see the schedule without them.
        const knowsAll = person === user || manages(company, user, person);
        if (!knowsAll && !crewOf(company, user).includes(person)) throw forbidden('This is no co-worker of yours.');
        return [ptaScheduleOf(company, person, daysOf(query), knowsAll)];
      });

      gateway.post<{ Body: Partial<PtaShiftSwapRequest> | undefined }>(PtaSchedulePath.swaps, request => {
        const [{ company, body = {} }, user] = [request, userOf(request, 'PTA')];
        if (body.type !== PtaShiftSwapType.REQUEST || !body.clientDate)
          throw badRequest('type and clientDate are needed.');
        if ((body.comments?.length ?? 0) > SWAP_NOTE_LENGTH) throw badRequest('The note is too long.');
        // Searches the crew alone, so an id from elsewhere in the company is treated like an
        // unknown one.
        const substitute = crewOf(company, user).find(
          one => one !== user && ptaEmployee(one).id === body.substitute?.id,
        );
        if (!substitute) throw forbidden('This is no co-worker of yours.');

        const sides: Sides = [sideOf(user, body.myShift), sideOf(substitute, body.otherShift)];
        const obstacle = obstacleTo(sides, user);
        if (obstacle) return refused(obstacle);
        // Undecided swaps reserve the time of both people, whoever asked. Another part of the same
        // shift can still be offered: 12:00 to 16:00 beside 08:00 to 12:00.
        const offered = swaps.filter(({ entry }) => !entry.outcome).flatMap(swap => swap.sides);
        if (sides.some(side => offered.some(other => other.person === side.person && overlap(other, side)))) {
          return refused('A swap of this shift is already waiting for a decision.');
        }
        swaps.push(submit(inbox, company, sides, body.comments));
        return { messages: [] };
      });

      gateway.get<{ Params: { busObjId: string } }>(PtaSchedulePath.swap, request => {
        const user = userOf(request, 'PTA');
        return ptaSwap(swapFor(request.company, user, request.params.busObjId), user);
      });

      gateway.post<{ Body: Partial<PtaShiftSwapDecision> | undefined }>(PtaSchedulePath.decision, request => {
        const [{ company, body = {} }, user] = [request, userOf(request, 'PTA')];
        const swap = swapFor(company, user, body.busobjId);
        const choice = CHOICES.find(({ code }) => code === body.branch);
        // The decision has to repeat both start times to the minute, which ties it to the shifts
        // that were shown.
        const [mine, other] = swap.sides.map(({ start }) => wallClock(start).slice(0, 16));
        if (!choice || body.startTime !== mine || body.substituteStartTime !== other) {
          throw badRequest('The decision does not fit the swap.');
        }
        // Users whose turn it isn't have no node, so undefined never equals the number on the
        // right. A missing nodeId becomes 0, which fits no node because they start at 1.
        if (ptaSwap(swap, user).workflowNode?.nodeId !== (body.nodeId ?? 0)) {
          return refused('This swap is no longer waiting for you.');
        }
        // Only an approval is held up by an obstacle; a swap that has become impossible can still
        // be denied. Checking here gives a readable answer before carryOut would throw.
        const obstacle = choice.outcome === 'approved' && obstacleTo(swap.sides, user);
        if (obstacle) return refused(obstacle);
        swap.entry.act(user, choice.code, body.comments ?? undefined);
        return { messages: [] };
      });
    },
  };
};
