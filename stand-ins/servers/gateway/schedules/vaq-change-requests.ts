/*
 * Takes a shift change request from the search for a co-worker to the new assignment. The posting
 * routes resolve team, people and shifts and hand them to `submit`, which stores the request in a
 * list shared by the routes here. From there, and after each approval, `passOn` either opens a
 * step for the manager or lets `carryOut` reassign the shifts. Obstacles are tested during the
 * search, on submission and again when carrying out, because shifts and absences can change in
 * between.
 */
import { addDays, type Day, daysFrom, employeeAt, type Person, startOfWeek } from '@stand-ins/records';
import {
  SCHEDULE_COMMENT_LIMIT,
  type VaqChangeRequestList,
  type VaqChangeRequestRecord,
  type VaqMatchPersona,
  type VaqRequestApproval,
  type VaqRequestDecision,
  type VaqScheduleChange,
  VaqScheduleChangeRequestStage as Stage,
  VaqScheduleChangeRequestStatus as Status,
  VaqSchedulePath as Path,
  type VaqShift,
} from '@tovira/time/vaq/schedule/vaq-schedule-api';
import { badRequest, forbidden, notFound, objection, type Refusal } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { listOf, nextId } from '../time/record-keeping';
import { timeOffOf } from '../time/time-off';
import { fullNameOf, vaqCompanyId, vaqPersona, vaqPersonOf } from '../time/vaq-common';
import { isAvailableOn } from './vaq-availability';
import { daysOf, leads, type Route, type ScheduleCaller, visibleTeam } from './vaq-schedule-access';
import { allShiftsOn, type Placed, type ScheduleTeam } from './vaq-schedule-teams';

/**
 * Covers both posting routes: swaps and fill-ins name the team by `scheduleTeamId`, give-aways by
 * the nested `scheduleTeam`.
 */
interface Sent {
  changes: VaqScheduleChange[];
  comment: string;
  scheduleTeamId: string;
  scheduleTeam: { id: string };
  shiftSwapType: string;
}

/**
 * Clients receive `record` and `steps`; the team and people are kept beside them so that rights
 * can be checked by identity. The last step is the current one, and a give-away has no receiver.
 */
interface ChangeRequest {
  team: ScheduleTeam;
  submitter: Person;
  receiver?: Person;
  record: VaqChangeRequestRecord;
  steps: VaqRequestApproval[];
}

/** A shift that is handed over to a co-worker, or becomes unassigned if there is none. */
interface Move {
  placed: Placed;
  to?: Person;
  /** The co-worker's shift in return. */
  inReturn?: Placed;
}

/**
 * For a swap of A's Monday shift with B's Tuesday shift, this yields Monday to B in return for
 * Tuesday, and Tuesday to A in return for Monday. With a single shift there is one move, to nobody
 * if there is no receiver.
 */
const movesOf = ([given, taken]: Placed[], submitter: Person, receiver?: Person): Move[] => [
  { placed: given, to: receiver, inReturn: taken },
  ...(taken ? [{ placed: taken, to: submitter, inReturn: given }] : []),
];

/** The reason why a shift can't be handed over at the moment, if any. */
function obstacleTo({ company, coId }: ScheduleTeam, { placed: { shift }, to, inReturn }: Move): Refusal | undefined {
  // Comes before the test for a new owner, so that it holds for give-aways too.
  if (shift.start <= new Date()) return objection('A shift that has begun cannot be changed.');
  if (!to) return undefined;
  const values = { name: fullNameOf(to), day: shift.day };
  if (timeOffOf(employeeAt(to, coId)).absenceOn(shift.day)) return objection('{name} has time off on {day}.', values);
  // Looks one day to either side because a shift can run past midnight, and across all teams of
  // the person. The shift given in return doesn't count, as it will be gone. Shifts that merely
  // touch don't clash: one may end at 13:00 and the other start then.
  const isBusy = allShiftsOn(company, to, daysFrom(addDays(shift.day, -1), addDays(shift.day, 1))).some(
    own => own.shift !== inReturn?.shift && own.shift.start < shift.end && shift.start < own.shift.end,
  );
  return isBusy ? objection('{name} already works at that time on {day}.', values) : undefined;
}

/**
 * Throws the first obstacle, beginning with the shift that the submitter gives.
 */
function refuseObstacles(team: ScheduleTeam, shifts: Placed[], submitter: Person, receiver?: Person): void {
  const [obstacle] = movesOf(shifts, submitter, receiver).flatMap(move => obstacleTo(team, move) ?? []);
  if (obstacle) throw obstacle;
}

/** The shifts on these days that a co-worker could give in return. */
function shiftsInReturn(team: ScheduleTeam, given: Placed, receiver: Person, days: Day[]): Placed[] {
  // Skips drafts and weeks without a schedule. A shift stays only if both directions work: the
  // receiver can take `given`, and its owner can take the other. `given` must therefore have an
  // owner.
  return days
    .filter(day => team.weekOf(day)?.status === 'POSTED')
    .flatMap(day => team.shiftsOn(receiver, day).map(shift => ({ shift, person: receiver })))
    .filter(taken => movesOf([given, taken], given.person!, receiver).every(move => !obstacleTo(team, move)));
}

const named = (team: ScheduleTeam, person: Person): VaqMatchPersona => ({
  id: vaqPersona(team.company, person, team.coId).id,
  preferredName: fullNameOf(person),
});

/** A shift as co-workers see it. */
const withoutNote = (team: ScheduleTeam, placed: Placed): VaqShift => ({ ...team.toVaqShift(placed), note: undefined });

function memberOf(team: ScheduleTeam, personaId: unknown): Person {
  const person = vaqPersonOf(team.company, personaId);
  if (!person || !team.members.includes(person)) throw badRequest('This co-worker is not in the team.');
  return person;
}

/**
 * A shift that no longer exists, is unassigned or belongs to someone else by now ends in the same
 * refusal.
 */
function shiftOf(team: ScheduleTeam, shiftId: unknown, owner: Person): Placed {
  const placed = team.find(shiftId);
  if (placed?.person !== owner) throw badRequest('The shift has been changed or deleted meanwhile.');
  return placed;
}

function addNote({ record }: ChangeRequest, author: Person, comment: unknown): void {
  if (typeof comment === 'string' && comment)
    (record.notes ??= []).push({ name: fullNameOf(author), date: new Date().toISOString(), content: comment });
}

/**
 * An empty comment is accepted, but the field must be there as a string.
 */
function checkComment(comment: unknown): void {
  if (typeof comment !== 'string' || comment.length > SCHEDULE_COMMENT_LIMIT)
    throw badRequest('The comment is missing or too long.');
}

function addStep({ record, steps }: ChangeRequest, stage: Stage, status: Status): void {
  // The previous step gets the outcome: when a new pending step opens, it was approved, otherwise
  // it takes the final status. Its time also sets the lower limit for the next one, since two
  // steps can be added within the same millisecond and must still differ.
  const last = steps.at(-1);
  if (last) last.status = status === Status.PENDING ? Status.APPROVED : status;
  Object.assign(record, { stage, status });
  // Steps are identified by their time.
  const timestamp = new Date(Math.max(Date.now(), last ? Date.parse(last.timestamp) + 1 : 0)).toISOString();
  steps.push({ id: String(nextId()), request: { id: record.id }, status, timestamp });
}

/** Assigns the shifts to their new owners. */
function carryOut(request: ChangeRequest): void {
  const { team, submitter, receiver, record } = request;
  // The order of `changes` matters: the first is the submitter's shift, the second, if any, the
  // receiver's.
  const shifts = record.changes.map(({ scheduleDayPart: { id, startTime, endTime } }, index) => {
    const placed = shiftOf(team, id, index ? receiver! : submitter);
    // Compares with the times recorded on submission, as a shift can keep its id while its hours
    // change.
    const isAsAgreed = placed.shift.start.toISOString() === startTime && placed.shift.end.toISOString() === endTime;
    if (!isAsAgreed) throw badRequest('The shift has been changed or deleted meanwhile.');
    return placed;
  });
  refuseObstacles(team, shifts, submitter, receiver);
  // Starts after all shifts have been found and checked, so a refusal moves none of them. Each is
  // removed from its old owner's list first, then the submitter's goes to the receiver, or to
  // nobody, and the receiver's to the submitter.
  shifts.forEach((placed, index) => {
    team.remove(placed);
    team.place({ shift: placed.shift, person: index ? submitter : receiver });
  });
  addStep(request, record.stage, Status.APPROVED);
}

/**
 * In a regular team the first call opens the manager's step and the call after the manager's
 * approval carries the request out. Teams with `saturdayHours` need no manager, so the first call
 * does it.
 */
function passOn(request: ChangeRequest): void {
  const needsManager = !request.team.saturdayHours && request.record.stage !== Stage.MANAGER;
  if (needsManager) addStep(request, Stage.MANAGER, Status.PENDING);
  else carryOut(request);
}

/**
 * Swaps, fill-ins and give-aways. Co-workers who can't sign in accept at once, so that testers can complete every
 * request.
 */
export const vaqChangeRequestsArea: MakeGatewayArea = () => {
  const requests: ChangeRequest[] = [];
  /** The shift for which each user last searched for co-workers. */
  const sought = new WeakMap<Person, Placed>();

  function submit(
    caller: ScheduleCaller,
    team: ScheduleTeam,
    type: string,
    shifts: Placed[],
    receiver: Person | undefined,
    comment: unknown,
  ) {
    checkComment(comment);
    for (const { shift } of shifts) {
      // Without a receiver, a shift in a draft can be given away as well.
      if (receiver && team.weekOf(shift.day)?.status !== 'POSTED') throw badRequest('This schedule is not posted yet.');
      // A shift blocks new requests on either side of a pending one, whether it was offered or
      // asked for in return.
      const isAsked = requests.some(
        ({ record }) =>
          record.status === Status.PENDING &&
          record.changes.some(({ scheduleDayPart }) => scheduleDayPart.id === String(shift.id)),
      );
      if (isAsked) throw badRequest('There is a pending request for this shift already.');
    }
    refuseObstacles(team, shifts, caller.user, receiver);
    const record: VaqChangeRequestRecord = {
      id: String(nextId()),
      type,
      status: Status.PENDING,
      stage: Stage.SUBMITTER,
      scheduleTeam: { id: team.id, name: team.name },
      submitter: named(team, caller.user),
      receiver: receiver && named(team, receiver),
      changes: shifts.map(placed => ({ scheduleDayPart: withoutNote(team, placed) })),
    };
    const request: ChangeRequest = { team, submitter: caller.user, receiver, record, steps: [] };
    requests.push(request);
    addNote(request, caller.user, comment);
    if (receiver) addStep(request, Stage.RECEIVER, Status.PENDING);
    // A receiver with an account has to answer first. Otherwise the request moves on at once: the
    // step just opened for a receiver without an account is closed as approved, and a give-away
    // goes straight to the next stage.
    if (!receiver?.account) passOn(request);
    return { id: record.id };
  }

  return {
    routes(gateway) {
      gateway.get<Route>(Path.matches, request => {
        const { user, query } = request;
        const team = visibleTeam(request, query['scheduleTeamId']);
        const given = shiftOf(team, listOf(query['scheduleDayPartIds'])[0], user);
        sought.set(user, given);
        const monday = startOfWeek(given.shift.day);
        const week = daysFrom(monday, addDays(monday, 6));
        // For a swap, the co-worker must have at least one shift to give back in the same
        // Monday-to-Sunday week. For a fill-in, being free is enough.
        const canTake = (person: Person) =>
          query['matchSwap'] === 'true'
            ? shiftsInReturn(team, given, person, week).length > 0
            : !obstacleTo(team, { placed: given, to: person });
        // The availability and job filters apply only when the query says `true`, and availability
        // is tested just for the day of the given shift.
        return team.members
          .filter(person => person !== user && canTake(person))
          .filter(person => query['matchAvailability'] !== 'true' || isAvailableOn(person, given.shift.day))
          .filter(person => query['matchJob'] !== 'true' || person.jobTitle === user.jobTitle)
          .map(person => named(team, person));
      });

      gateway.get<Route>(Path.shiftsToSwap, request => {
        const { user, params, query } = request;
        const team = visibleTeam(request, params['teamId']);
        const person = memberOf(team, query['personaId']);
        // This request doesn't name the shift to give, so the search for matches has to come
        // first. A later search replaces the remembered shift.
        const given = sought.get(user);
        if (!given) throw badRequest('There is no shift to swap yet.');
        return shiftsInReturn(team, given, person, daysOf(query)).map(placed => withoutNote(team, placed));
      });

      gateway.get(Path.changeRequests, (request): VaqChangeRequestList => {
        vaqCompanyId(request);
        // Users see requests they sent or received, plus those of teams they lead.
        const concerning = requests.filter(
          ({ team, submitter, receiver }) =>
            team.company === request.company && ([submitter, receiver].includes(request.user) || leads(request, team)),
        );
        return {
          requests: concerning.map(({ record }) => record),
          approvals: concerning.flatMap(({ steps }) => steps),
        };
      });

      gateway.post<Route<Sent>>(Path.changeRequests, request => {
        const { changes: [given, taken] = [], scheduleTeamId, shiftSwapType, comment } = request.body ?? {};
        const team = visibleTeam(request, scheduleTeamId);
        if (!given || shiftSwapType !== 'SELECT_EMPLOYEES') throw badRequest('The request is incomplete.');
        const receiver = memberOf(team, given.toId);
        if (memberOf(team, given.fromId) !== request.user || receiver === request.user)
          throw forbidden('You can only hand over your own shifts.');
        // The second change must mirror the first, with the same two people in opposite roles.
        if (taken && (taken.fromId !== given.toId || taken.toId !== given.fromId))
          throw badRequest('A swap is between two employees.');
        const shifts = [
          shiftOf(team, given.scheduleDayPartId, request.user),
          ...(taken ? [shiftOf(team, taken.scheduleDayPartId, receiver)] : []),
        ];
        return submit(request, team, taken ? 'SHIFT_SWAP' : 'FILL_IN', shifts, receiver, comment);
      });

      gateway.post<Route<Sent>>(Path.giveaways, request => {
        const { changes: [given] = [], scheduleTeam, comment } = request.body ?? {};
        const team = visibleTeam(request, scheduleTeam?.id);
        // Only an explicit `null` means that nobody takes the shift; a missing change or `toId` is
        // refused.
        if (given?.toId !== null) throw badRequest('The request is incomplete.');
        return submit(
          request,
          team,
          'UNASSIGNED_SHIFT',
          [shiftOf(team, given.scheduleDayPartId, request.user)],
          undefined,
          comment,
        );
      });

      gateway.post<Route<VaqRequestDecision>>(Path.decisions, request => {
        vaqCompanyId(request);
        const { approvalId, action, comment } = request.body ?? {};
        const found = requests.find(
          ({ team, record }) => team.company === request.company && record.id === request.params['requestId'],
        );
        if (!found) throw notFound('No such request.');
        const { record, steps, team, submitter, receiver } = found;
        // While the manager's stage is open, anyone who leads the team may decide; before that,
        // only the receiver.
        const isTheirTurn = record.stage === Stage.MANAGER ? leads(request, team) : request.user === receiver;
        // The id must be that of the latest step, so a decision made on an outdated view is
        // refused instead of being applied to the next stage.
        if (record.status !== Status.PENDING || steps.at(-1)?.id !== approvalId)
          throw badRequest('This request has been decided meanwhile.');
        // Submitters can cancel at any pending stage, but can't approve or deny unless it is also
        // their turn.
        if (action === 'CANCEL' ? request.user !== submitter : !isTheirTurn)
          throw forbidden('This is not yours to decide.');
        checkComment(comment);
        if (action === 'APPROVE') passOn(found);
        else if (action === 'DENY' || action === 'CANCEL')
          addStep(found, record.stage, action === 'DENY' ? Status.DENIED : Status.CANCELLED);
        else throw badRequest('The action is unknown.');
        // Comes last, so a decision that is refused while being carried out leaves no note.
        addNote(found, request.user, comment);
        return {};
      });
    },
  };
};
