/*
 * Lets pta users clock on, clock off and transfer, and shows managers the clocks and coming shifts
 * of their team. Both areas work on the record from workingTimeOf, and ptaClock turns its punches
 * into the product's transactions. A posted clock is checked for its type, permission, location
 * and fit with the current state, in this order, before anything is recorded. The kind of a
 * transfer is kept beside the record, in transferTypes, for ptaClock to read later. The manager's
 * routes start from staffOf, which leaves out people who have left.
 */
import { type Person, today, type User, hasLeft } from '@stand-ins/records';
import {
  type PtaAttendanceSummary,
  type PtaComingShift,
  type PtaLastClock,
  PtaMyStaffPath,
  type PtaStaffStatus,
} from '@tovira/time/my-staff/pta-my-staff-api';
import { clockStatuses } from '@tovira/time/pta/clock-statuses';
import { PtaFormName } from '@tovira/time/pta/pta-api';
import {
  FIELD_NAMES,
  type PtaClockRequest,
  type PtaClockState,
  type PtaClockTransaction,
  PtaTimeClockPath,
  type PtaTransferType,
} from '@tovira/time/time-clock/pta/pta-time-clock-api';
import { badRequest, forbidden, notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { type Caller, teamOf, userOf } from './access';
import { laborChoice, type LaborKind } from './labor';
import { PTA_TRANSACTION_TYPES, ptaDateTime, ptaEmployee, ptaPage } from './pta-common';
import { PTA_FORM_ELEMENTS } from './pta-form-elements';
import { timeOffOf } from './time-off';
import { COMPANY_ZONE, type Punch, workingTimeOf } from './working-time';

/** How long a punch is pending, in ms. */
const PROCESSING_TIME = 60_000;
const COMING_SHIFTS = 3;

/**
 * Each key must also be a name in PTA_TRANSACTION_TYPES, because ptaClock looks up a transfer's
 * type there and relies on finding it.
 */
export const LABOR_KINDS: Record<PtaTransferType, LaborKind> = {
  JOB: 'job',
  DEPARTMENT: 'department',
  DOCKET: 'docket',
  PROJECT: 'project',
  TIMECODE: 'timeCode',
};

/** The fields that a transfer has changed. The shared record contains only the result. */
export const transferTypes = new WeakMap<Punch, string>();

/**
 * Holds for a single account. The status route announces the rule and the clock route applies it,
 * both through this function.
 */
const isLocationEnforced = ({ account }: User) => account.userName === 'camille.roy';
/**
 * A refusal is an ordinary answer with an error message for the user, whereas a malformed request
 * throws.
 */
const refusal = (text: string) => ({ messages: [{ error: true, text }] });

/** The product has no meals: a meal consists of clocking off and clocking on again. */
export function ptaClock(punch: Punch): PtaClockTransaction {
  // 'in' and kinds that end in '-end' become ON, other kinds OFF. A transfer without an entry in
  // transferTypes, such as one not posted through this area, is shown as JOB.
  const { kind, at } = punch;
  const name =
    kind === 'transfer' ? (transferTypes.get(punch) ?? 'JOB') : kind === 'in' || kind.endsWith('-end') ? 'ON' : 'OFF';
  return { time: ptaDateTime(at), type: PTA_TRANSACTION_TYPES.find(type => type.name === name)! };
}

function clocksOf(caller: Caller, pending: boolean) {
  // Only the age counts: a punch made 59 seconds ago is pending, one made 60 seconds ago is not.
  // The two clock routes pass opposite flags and so divide the recent punches between them.
  const isPending = ({ at }: Punch) => Date.now() - at.getTime() < PROCESSING_TIME;
  return workingTimeOf(userOf(caller, 'PTA'))
    .recentPunches()
    .filter(punch => isPending(punch) === pending)
    .map(ptaClock);
}

export const ptaTimeClockArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get(PtaTimeClockPath.status, (request): Partial<PtaClockState> => {
      const user = userOf(request, 'PTA');
      // Without a last punch the status is undefined, and so missing from the JSON, while the time
      // is an explicit null.
      const { isClockedIn, lastPunch } = workingTimeOf(user);
      return {
        // Whoever has never clocked has none.
        status: lastPunch && (isClockedIn ? 'ON' : 'OFF'),
        time: lastPunch ? ptaDateTime(lastPunch.at) : null,
        timeZone: COMPANY_ZONE,
        isLocationEnforced: isLocationEnforced(user),
      };
    });

    gateway.get(PtaTimeClockPath.clocks, request => clocksOf(request, false));
    gateway.get(PtaTimeClockPath.pendingClocks, request => clocksOf(request, true));

    gateway.post<{ Body: Partial<PtaClockRequest> | undefined }>(PtaTimeClockPath.clocks, request => {
      const user = userOf(request, 'PTA');
      const record = workingTimeOf(user);
      // The body may be absent, so the checks below start from an empty object and end in a bad
      // request, not a crash.
      const body = request.body ?? {};
      const status = clockStatuses.find(({ type }) => type === body.type?.name);
      if (!status || !body.timeZone) throw badRequest('A clock needs a type and a time zone.');
      // Uses the table that also tells the app what to show, so a kind of clock that is hidden
      // from the user is refused here as well.
      if (PTA_FORM_ELEMENTS[PtaFormName.HOME_CLOCKS](user)[status.permission] !== 'ACT')
        throw forbidden('You may not send this kind of clock.');
      const [latitude, longitude] = body.location?.split(',').map(Number) ?? [];
      // '45.5,-73.6' gives a position. If either number is missing or unreadable the sum is NaN,
      // so half a position counts as none.
      const position = Number.isFinite(latitude + longitude) ? { latitude, longitude } : undefined;
      if (!position && isLocationEnforced(user)) return refusal('Your clock needs a location.');
      // Equality covers both mistakes: clocking on while on (true and true), and clocking off or
      // transferring while off (false and false).
      if (record.isClockedIn === (status.type === 'ON'))
        return refusal(record.isClockedIn ? 'You are already clocked on.' : 'You are not clocked on.');

      if (status.type === 'ON' || status.type === 'OFF') {
        record.punch(status.type === 'ON' ? 'in' : 'out', { position });
      } else {
        // The cast holds because ON and OFF were dealt with above. FIELD_NAMES tells which field
        // of the body carries the code for this type.
        const type = status.type as PtaTransferType;
        const choice = laborChoice(request.company, LABOR_KINDS[type], body[FIELD_NAMES[type]]);
        // Without this check a transfer could record a code that is not in the company's list.
        if (!choice) throw badRequest('There is nothing of this name to transfer to.');
        // The key is the punch object that record.punch returns. ptaClock finds the type only if
        // it is later given that same object, not a copy.
        transferTypes.set(record.punch('transfer', { position, labor: { [LABOR_KINDS[type]]: choice.code } }), type);
      }
      return { messages: [] };
    });
  },
});

/**
 * The statuses overlap: somebody with a shift today counts as Scheduled and also as either AtWork
 * or NotClocked. NotClocked includes people who have no shift today.
 */
const HAS_STATUS: Record<PtaStaffStatus, (person: Person) => boolean> = {
  NotClocked: person => !workingTimeOf(person).isClockedIn,
  AtWork: person => workingTimeOf(person).isClockedIn,
  Scheduled: person => workingTimeOf(person).shiftsOn(today()).length > 0 && !timeOffOf(person).absenceOn(today()),
};

const staffOf = (caller: Caller) => teamOf(caller, 'PTA').filter(person => !hasLeft(person));

/**
 * Searches only the caller's staff, so a person outside the team gives the same answer as a name
 * that does not exist.
 */
function staffMember(caller: Caller, empName: string): Person {
  const person = staffOf(caller).find(person => ptaEmployee(person).name === empName);
  if (!person) throw notFound('No such employee in your team.');
  return person;
}

/** Everybody on the switchboard has an extension. */
const workPhoneOf = ({ phone, eeid }: Person) => phone && `${phone} ext. ${eeid.slice(-2)}`;

/** The manager's view of the clocks. */
export const ptaMyStaffArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get(PtaMyStaffPath.summary, (request): PtaAttendanceSummary => {
      const count = (status: PtaStaffStatus) => staffOf(request).filter(HAS_STATUS[status]).length;
      return {
        absent: count('NotClocked'),
        present: count('AtWork'),
        scheduled: count('Scheduled'),
      };
    });

    gateway.get<{ Querystring: { status: PtaStaffStatus; index?: string; max?: string } }>(
      PtaMyStaffPath.employees,
      request => {
        const { status } = request.query;
        // Own keys only, so that an inherited name such as 'toString' is not used as a filter.
        if (!Object.hasOwn(HAS_STATUS, status)) throw badRequest('No such status.');
        const employees = staffOf(request)
          .filter(HAS_STATUS[status])
          .map(person => ({ ...ptaEmployee(person), workPhone: workPhoneOf(person), primaryEmail: person.email }));
        return ptaPage(employees, request.query);
      },
    );

    gateway.get<{ Params: { empName: string } }>(PtaMyStaffPath.lastClock, (request): PtaLastClock => {
      const { lastPunch } = workingTimeOf(staffMember(request, request.params.empName));
      // ptaClock needs a punch, so a person who has never clocked is answered here.
      if (!lastPunch) return { lastClock: null };
      const { time, type } = ptaClock(lastPunch);
      return { lastClock: { time, type: { locName: type.locName } } };
    });

    gateway.get<{ Params: { empName: string } }>(PtaMyStaffPath.schedules, request => {
      const person = staffMember(request, request.params.empName);
      // Compares the end, so a shift that is under way still counts as coming; shifts on days of
      // absence are dropped. The filter makes a new array, so the sort does not reorder the
      // person's own shifts.
      const entities = workingTimeOf(person)
        .shifts.filter(({ day, end }) => end > new Date() && !timeOffOf(person).absenceOn(day))
        .sort((one, other) => +one.start - +other.start)
        .slice(0, COMING_SHIFTS)
        .map(({ day, start, end, note }): PtaComingShift => ({
          workDate: `${day}T00:00:00Z`,
          startTime: ptaDateTime(start),
          endTime: ptaDateTime(end),
          shiftLabel: note ?? 'null',
        }));
      return { entities };
    });
  },
});
