/*
 * Builds and keeps one record per employee and day, and turns it into the work summary that a
 * given user sees. Clocked time is read from the employee's shared punches on every access, while
 * entered time, replies, answers and authorizations live only on the record itself. The getters
 * build on each other: punches and entries feed workDetails, that feeds booked, and attestation
 * and summaryFor draw on the result. Approvals are compared by fingerprint when read, so nothing
 * has to reset them after a change. Records must come from workDayOf or the functions based on it,
 * because building one can alter the shared punches.
 */
import {
  addDays,
  addWorkdays,
  type Company,
  dailyHoursOn,
  type Day,
  daysBetween,
  daysFrom,
  findPerson,
  holidayOn,
  hourlyPay,
  instantOf,
  payPeriodOf,
  type Person,
  startOfWeek,
  today,
  type User,
  weekday,
} from '@stand-ins/records';
import {
  PTA_CODE_FIELDS,
  type PtaAttestationState,
  type PtaClockEntry,
  type PtaCodeField,
  type PtaCodeNames,
  type PtaCodes,
  type PtaDetail,
  type PtaTimeAttestation,
  type PtaWorkSummary,
} from '@tovira/time/pta/timesheets/pta-timesheets-api';
import type { PtaTransferType } from '@tovira/time/time-clock/pta/pta-time-clock-api';
import { notFound } from '../../problem';
import { homeLabor, type Labor } from '../time/labor';
import { PTA_LOOKUPS, PTA_TRANSACTION_TYPES, ptaDateTime, ptaTeamLedBy } from '../time/pta-common';
import { LABOR_KINDS, ptaClock } from '../time/pta-time-clock';
import { nextId, recordOf } from '../time/record-keeping';
import { timeOffOf } from '../time/time-off';
import { minutesBetween, paidMinutesOf, workingTimeOf } from '../time/working-time';

/** A day's id consists of the employee's id and five digits for the day. */
const DAYS_PER_EMPLOYEE = 100_000;
/**
 * Day zero of the numbering, used both to build an id and to read it back. Changing it would make
 * existing ids point to other days.
 */
const FIRST_DAY = '2000-01-01';
/** How long a clock can stay open before it counts as forgotten, in minutes. */
const LONGEST_SHIFT = 16 * 60;
/**
 * An absence code that isn't listed here counts as worked, so its minutes would go into wrkMins
 * and the day would ask for an attestation.
 */
const NOT_WORKED = ['HOL', 'VAC', 'SICK', 'PERS'];

/** A work detail, premium or elapsed time. */
export interface Entry {
  /** Null for the primary elapsed time. */
  id: number | null;
  /**
   * Missing for time that was entered only as a duration; such entries sort after all timed ones.
   */
  start?: Date;
  end?: Date;
  /**
   * Paid minutes, which can be fewer than the time from start to end when there is an unpaid
   * break.
   */
  minutes: number;
  /**
   * When missing, detailOf uses the employee's hourly pay.
   */
  rate?: number;
  codes: PtaCodeNames;
  comments?: string | null;
  /**
   * Set for entries derived from punches or absences. They are rebuilt on each read, so detailOf
   * leaves out their id.
   */
  calculated?: boolean;
}

/**
 * Says in which lookup list the name in each code field is found. Premiums are the exception:
 * summaryFor looks up their timecode in premiumCodes.
 */
export const CODE_LISTS: Record<PtaCodeField, keyof typeof PTA_LOOKUPS> = {
  timecode: 'timecodes',
  hourType: 'hourTypes',
  job: 'jobs',
  project: 'projects',
  team: 'teams',
  department: 'departments',
  docket: 'dockets',
};

/**
 * An entry without a timecode counts as worked.
 */
const isWorked = ({ codes }: Entry) => !NOT_WORKED.includes(codes.timecode ?? '');
const sumOf = (entries: Entry[]) => entries.reduce((sum, { minutes }) => sum + minutes, 0);

/**
 * Weak keys let the lists of a company go once nothing else refers to it.
 */
const listsOf = new WeakMap<Company, Record<string, ReturnType<typeof PTA_LOOKUPS.jobs>>>();

/**
 * Finds a record by name and builds the list again only when the name isn't in the kept one, so
 * that records added later are found. A null name gives null without building anything.
 */
function named(company: Company, list: keyof typeof PTA_LOOKUPS, name: string | null) {
  if (!listsOf.has(company)) listsOf.set(company, {});
  const lists = listsOf.get(company)!;
  const find = () => lists[list]?.find(record => record.name === name);
  if (name && !find()) lists[list] = PTA_LOOKUPS[list](company);
  return find() ?? null;
}

/**
 * An employee's work day. Its clocks are the shared punches. Approvals and authorizations apply only to the
 * hours at that time: each stores the day's `fingerprint` and becomes invalid when that changes, for example because of
 * a new punch.
 */
export class WorkDay {
  readonly entries = { WorkDetails: [] as Entry[], Premiums: [] as Entry[], ElapsedDetails: [] as Entry[] };
  readonly replies: { replyDate: string; message: string }[] = [];
  comments: string | null = null;
  absentCode: string | null = null;
  authorizedFor?: string;
  private attested?: { state: PtaAttestationState; comment: string | null; at: Date; fingerprint: string };

  constructor(
    readonly company: Company,
    readonly person: Person,
    readonly day: Day,
  ) {
    // Older days start out approved and authorized with the fingerprint of this moment. A later
    // punch or entry therefore still voids both.
    if (day < addDays(startOfWeek(), -7) || this.isLocked) {
      this.attest('APPROVE', null, instantOf(addDays(day, 1), '07:00'));
      this.authorizedFor = this.fingerprint;
    } else if (!person.account && day === addWorkdays(today(), -3)) {
      this.makeUpTrouble();
    }
    if (person.account?.role === 'employee' && this.isDaily && day === addDays(startOfWeek(), -2)) this.makeUpNight();
  }

  get id(): number {
    // For employee 12, the day 30 days after FIRST_DAY gives 12 * 100,000 + 30 = 1,200,030.
    // workDayWithId reverses this.
    return Number(this.person.eeid) * DAYS_PER_EMPLOYEE + daysBetween(FIRST_DAY, this.day);
  }

  /** Everything before the last pay period is closed. */
  get isLocked(): boolean {
    return this.day < addDays(payPeriodOf().start, -14);
  }

  get isDaily(): boolean {
    return this.person.payBasis === 'hourly';
  }

  get isAuthorized(): boolean {
    return this.authorizedFor === this.fingerprint;
  }

  /**
   * Not for use in the constructor: the day isn't in keptDays until that returns, so it would be
   * built again without end.
   */
  get week(): WorkDay[] {
    return workDaysOf(this.company, this.person, startOfWeek(this.day), addDays(startOfWeek(this.day), 6));
  }

  /**
   * Whatever is listed here voids an approval when it changes. Comments and replies are left out,
   * so they can be edited without a new approval. The punches are sorted first, so their order in
   * the shared list has no effect.
   */
  get fingerprint(): string {
    return JSON.stringify([this.punches.map(({ at, labor }) => [at, labor]), this.entries, this.absentCode]);
  }

  get punches() {
    // The filter makes a new array, so sorting doesn't reorder the shared punches. Punches with
    // the same time keep a fixed order by id.
    return workingTimeOf(this.person)
      .punches.filter(({ day }) => day === this.day)
      .sort((one, other) => +one.at - +other.at || one.id - other.id);
  }

  get homeCodes(): PtaCodeNames {
    return this.codesOf(homeLabor(this.person));
  }

  /** Time from the clocks, entered time, and absences that fill the rest of the shift. */
  get workDetails(): Entry[] {
    // A span without an end has no final duration yet, so it is left out until the employee clocks
    // off.
    const clocked = workingTimeOf(this.person)
      .spansOn(this.day)
      .filter(({ to }) => to)
      .map(({ from, to, minutes }) => ({
        id: from.id,
        start: from.at,
        end: to!.at,
        minutes,
        codes: this.codesOf(from.labor),
        calculated: true,
      }));
    const timed = [...clocked, ...this.entries.WorkDetails].sort(
      (one, other) => +(one.start ?? 8e15) - +(other.start ?? 8e15),
    );
    const timeOff = timeOffOf(this.person).absenceOn(this.day);
    const isHoliday = holidayOn(this.day) && weekday(this.day) <= 5 && this.day >= this.person.hiredOn;
    // Time off takes precedence over an absence code set on the day, and both over a holiday. The
    // minutes below are chosen in the same order, so the two must stay in step.
    const timecode = timeOff?.planCode ?? this.absentCode ?? (isHoliday ? 'HOL' : null);
    const minutes = timeOff
      ? timeOff.hours * 60
      : this.absentCode
        ? this.minutesLeft(timed)
        : dailyHoursOn(this.person, this.day) * 60;
    // A shift that is already covered leaves zero or negative minutes, and then no absence is
    // added. With 480 planned, 300 clocked and 60 elapsed minutes, an absence code would get 120.
    if (!timecode || minutes <= 0) return timed;
    return [
      ...timed,
      { id: 1, minutes: Math.round(minutes), codes: { ...this.homeCodes, timecode }, calculated: true },
    ];
  }

  /** All entries with a duration, which premiums don't have. */
  get booked(): Entry[] {
    return [...this.workDetails, ...this.entries.ElapsedDetails];
  }

  get exceptions(): { error: boolean; text: string }[] {
    const errors: string[] = [];
    // Start of the stretch that is still open. On, on, off gives one error at the second on; a
    // transfer without a clock on gives one error and then opens a stretch itself.
    let since: Date | undefined;
    for (const punch of this.punches) {
      const { name } = ptaClock(punch).type;
      if (name === 'ON' && since) errors.push('A clock off is missing.');
      if (name !== 'ON' && !since) errors.push('A clock on is missing.');
      since = name === 'OFF' ? undefined : punch.at;
    }
    // An open stretch is only a notice for the first 960 minutes, and an error from then on.
    const isAtWork = since && minutesBetween(since, new Date()) < LONGEST_SHIFT;
    if (since && !isAtWork) errors.push('A clock off is missing.');
    return [
      ...errors.map(text => ({ error: true, text })),
      ...(isAtWork ? [{ error: false, text: 'The last clock on has no clock off yet.' }] : []),
    ];
  }

  /** The employee must answer the questions for each day on which they have worked. */
  get attestation(): PtaTimeAttestation | undefined {
    const { attested } = this;
    // A rejection stands even if the day changes afterwards. An approval holds only while the
    // fingerprint matches, and otherwise shows as pending without its comment.
    const holds = attested && (attested.state === 'REJECT' || attested.fingerprint === this.fingerprint);
    // A rejected day is reported even if it has no worked time left.
    if (attested?.state !== 'REJECT' && (this.day > today() || !this.booked.some(isWorked))) return undefined;
    return {
      id: this.id,
      startWorkDate: `${this.day}T00:00:00Z`,
      state: { name: holds ? attested.state : 'PENDING' },
      comment: holds ? attested.comment : null,
      lastUpdated: (attested?.at ?? instantOf(this.day, '00:00')).toISOString(),
    };
  }

  attest(state: PtaAttestationState, comment: string | null, at = new Date()): void {
    this.attested = { state, comment, at, fingerprint: this.fingerprint };
  }

  /** The part of the day's shifts that the entries don't cover. */
  minutesLeft(entries: Entry[]): number {
    // The result is negative if more was booked than planned. Elapsed time is subtracted here, so
    // callers must not pass it in. Reading workDetails here would recurse, since that getter calls
    // this method.
    const planned = workingTimeOf(this.person)
      .shiftsOn(this.day)
      .reduce((sum, shift) => sum + paidMinutesOf(shift), 0);
    return planned - sumOf([...entries, ...this.entries.ElapsedDetails]);
  }

  /** After a day is authorized, only a manager can change it. */
  isReadOnlyFor(user: User): boolean {
    // A locked day is closed to managers too. The employee is recognized by object identity, so
    // both must be the same record.
    return this.isLocked || (user === this.person && this.isAuthorized);
  }

  summaryFor(user: User): PtaWorkSummary {
    const { id, exceptions } = this;
    const workDate = `${this.day}T00:00:00Z`;
    const clocks = this.punches.map((punch, index): PtaClockEntry => {
      const { type, time } = ptaClock(punch);
      const { position, labor } = punch;
      const data = labor[LABOR_KINDS[type.name as PtaTransferType]] ?? null;
      return {
        type: PTA_TRANSACTION_TYPES.find(({ name }) => name === type.name)!,
        time,
        index,
        data,
        location: position ? `${position.latitude},${position.longitude}` : null,
        extData: null,
      };
    });
    // Only worked entries count in wrkMins: 210 clocked and 120 sick minutes give 210. Exceptions
    // are left out when there are none, and a premium's timecode must follow the spread to replace
    // the one from the ordinary list.
    return {
      id,
      empId: Number(this.person.eeid),
      workDate,
      wrkMins: sumOf(this.booked.filter(isWorked)),
      daily: this.isDaily,
      readOnly: this.isReadOnlyFor(user),
      ...(exceptions.length && { exceptions }),
      authorized: this.isAuthorized,
      comments: this.comments,
      absentTimeCode: named(
        this.company,
        'absenceCodes',
        timeOffOf(this.person).absenceOn(this.day)?.planCode ?? this.absentCode,
      ),
      attestMessage: this.replies,
      clocks: clocks.length ? { workSummaryId: id, clocks } : null,
      elapsedTimes: this.entries.ElapsedDetails.map(entry => ({
        ovrId: entry.id,
        ovrDate: workDate,
        minutes: entry.minutes,
        ...this.namedCodes(entry),
      })),
      workDetails: this.workDetails.map(entry => this.detailOf(entry)),
      premiums: this.entries.Premiums.map(entry => ({
        ...this.detailOf(entry),
        timecode: named(this.company, 'premiumCodes', entry.codes.timecode),
      })),
    };
  }

  /**
   * A code that is null or not in its list becomes null, so each field is present in the answer.
   */
  namedCodes({ codes }: Entry): PtaCodes {
    return Object.fromEntries(
      PTA_CODE_FIELDS.map(field => [field, named(this.company, CODE_LISTS[field], codes[field])]),
    );
  }

  private detailOf(entry: Entry): PtaDetail {
    const { id, start, end, minutes, rate = hourlyPay(this.person), comments, calculated } = entry;
    const [startTime, endTime] = [start, end].map(time => (time ? ptaDateTime(time) : null));
    return {
      ...(!calculated && { id }),
      startTime,
      endTime,
      minutes,
      rate,
      comments,
      ...this.namedCodes(entry),
    };
  }

  private codesOf({ timeCode, job, department, project, docket }: Labor): PtaCodeNames {
    // The team isn't part of the labor: it is the one led by the employee's manager, or null if no
    // manager is found.
    const manager = findPerson(this.company, this.person.managerEeid);
    const team = manager ? ptaTeamLedBy(manager).name : null;
    return {
      timecode: timeCode,
      hourType: 'REG',
      job,
      department,
      project: project ?? null,
      docket: docket ?? null,
      team,
    };
  }

  /** Adds a night shift with an unpaid break. The employee fell ill, and the rest of the shift has no times. */
  private makeUpNight(): void {
    const { homeCodes: codes, day } = this;
    // The shift ends on the next calendar day but belongs to this one. Its 240 minutes less 30 for
    // the break give 210.
    const [start, end] = [instantOf(day, '22:00'), instantOf(addDays(day, 1), '02:00')];
    this.entries.WorkDetails.push(
      { id: nextId(), start, end, minutes: minutesBetween(start, end) - 30, codes },
      { id: nextId(), minutes: 120, codes: { ...codes, timecode: 'SICK' } },
    );
  }

  /** Adds a problem for managers to resolve. */
  private makeUpTrouble(): void {
    const last = this.punches.at(-1);
    // The punch must be removed from the shared array, because the getter returns a filtered copy.
    // Employee 18 loses the last punch and 15 gets a rejection; 36 fits both tests, and the first
    // one wins.
    const { punches } = workingTimeOf(this.person);
    if (last && Number(this.person.eeid) % 9 === 0) punches.splice(punches.indexOf(last), 1);
    else if (last && Number(this.person.eeid) % 7 === 1)
      this.attest(
        'REJECT',
        'I stayed half an hour longer to finish an order.',
        instantOf(addDays(this.day, 1), '07:10'),
      );
  }
}

const keptDays = recordOf(() => new Map<Day, WorkDay>());

/**
 * Building a day twice would lose its entries and answers, and could remove a second punch in
 * makeUpTrouble.
 */
export function workDayOf(company: Company, person: Person, day: Day): WorkDay {
  const days = keptDays(person);
  if (!days.has(day)) days.set(day, new WorkDay(company, person, day));
  return days.get(day)!;
}

/**
 * Includes both ends, and builds the days that haven't been asked for yet.
 */
export const workDaysOf = (company: Company, person: Person, from: Day, to: Day) =>
  daysFrom(from, to).map(day => workDayOf(company, person, day));

export function workDayWithId(company: Company, id: unknown): WorkDay {
  // The id is of unknown type, so anything but an integer ends as not found. For 1,200,030 the
  // quotient is employee 12 and the remainder 30 is the number of days after FIRST_DAY.
  const person = Number.isInteger(id)
    ? findPerson(company, String(Math.floor(Number(id) / DAYS_PER_EMPLOYEE)))
    : undefined;
  if (!person) throw notFound('No such work summary.');
  return workDayOf(company, person, addDays(FIRST_DAY, Number(id) % DAYS_PER_EMPLOYEE));
}
