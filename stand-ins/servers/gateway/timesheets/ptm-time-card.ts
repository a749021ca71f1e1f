import {
  addDays,
  dailyHoursOn,
  type Day,
  dayOf,
  daysFrom,
  holidayOn,
  instantOf,
  payPeriodOf,
  type Person,
  today,
  weekday,
} from '@stand-ins/records';
import {
  type PtmAttestationAnswer,
  type PtmEntryKind,
  type PtmPayCode,
  PtmTimesheetStatus,
} from '@tovira/time/ptm/timesheets/ptm-timesheets-api';
import { badRequest } from '../../problem';
import { homeLabor, type Labor } from '../time/labor';
import { nextId, recordOf } from '../time/record-keeping';
import { timeOffOf } from '../time/time-off';
import { type Punch, wallClock, type WorkedSpan, workingTimeOf } from '../time/working-time';

const MINUTE = 60_000;
const HOURS = { isCalculated: false, allowCalcHours: false, isHours: true };
const MONEY = { ...HOURS, isHours: false };

/**
 * By time code. Entries with an `isOffered` code can be entered manually; the others come from the calendar and time
 * off.
 */
export const PAY_CODES: Record<string, PtmPayCode & { isOffered?: true }> = {
  WRK: { id: 1, description: 'WORK', ...HOURS, isCalculated: true, isOffered: true },
  TRN: { id: 2, description: 'TRAINING', ...HOURS, allowCalcHours: true, isOffered: true },
  MTG: { id: 3, description: 'MEETING', ...HOURS, isOffered: true },
  TRV: { id: 4, description: 'TRAVEL', ...HOURS, isOffered: true },
  HOL: { id: 5, description: 'HOLIDAY', ...HOURS },
  VAC: { id: 6, description: 'VACATION', ...HOURS },
  SICK: { id: 7, description: 'SICK LEAVE', ...HOURS },
  PERS: { id: 8, description: 'PERSONAL DAY', ...HOURS },
  PCS: { id: 20, description: 'PIECEWORK', ...MONEY, isQuantity: true, isOffered: true },
  TOOL: { id: 21, description: 'TOOL ALLOWANCE', ...MONEY, isOffered: true },
};

/** Entries without times. */
interface EnteredLine {
  id: string;
  day: Day;
  kind: PtmEntryKind;
  labor: Labor;
  duration?: number;
  overtime?: number[];
  amount?: number;
  quantity?: number;
}

/** A timesheet entry from any source. */
export interface Line extends EnteredLine {
  span?: WorkedSpan;
  /** In hours, not rounded, so that totals are exact. */
  regular: number;
  overtime: number[];
}

interface PeriodState {
  statusId: number;
  answer?: PtmAttestationAnswer;
  isChangedSinceAnswer?: boolean;
}

export const hundredths = (value: number) => Math.round(value * 100) / 100;
const timeOfDay = (at: Date) => wallClock(at).slice(11, 16);
const wholeMinute = (at: Date) => Math.floor(+at / MINUTE) * MINUTE;

/** An employee's timesheets in ptm. Entries with times are the clock's punches. */
export class TimeCard {
  readonly entered: EnteredLine[] = [];
  /** By entry id. */
  readonly remarks = new Map<string, { reasonCode?: string; notes?: string }>();
  private readonly states = new Map<Day, PeriodState>();
  /** By its first punch: the id of an entry whose punches have been replaced. */
  private readonly keptIds = new WeakMap<Punch, string>();
  private readonly time;

  constructor(private readonly person: Person) {
    this.time = workingTimeOf(person);
  }

  get mustAttest(): boolean {
    return this.person.payBasis === 'hourly';
  }

  /**
   * Older periods are approved. The last one is waiting for approval, or to be submitted by employees who can sign in.
   */
  stateOn(day: Day): PeriodState {
    const { start } = payPeriodOf(day);
    if (!this.states.has(start)) {
      const last = addDays(payPeriodOf().start, -14);
      const isLate = !!this.person.account || Number(this.person.eeid) % 5 === 0;
      const isOpen = start > last || (start === last && isLate) || this.person.isNewHire;
      const statusId = start === last ? PtmTimesheetStatus.SUBMITTED : PtmTimesheetStatus.APPROVED;
      this.states.set(start, isOpen ? { statusId: PtmTimesheetStatus.OPEN } : { statusId, answer: { agree: true } });
    }
    return this.states.get(start)!;
  }

  /**
   * Totals for the period that contains this day. For hourly employees, more than 40 punched hours a week are overtime.
   */
  linesAround(anyDay: Day): Line[] {
    const { start, end } = payPeriodOf(anyDay);
    const weeklyLimit = this.person.payBasis === 'hourly' ? 40 * 60 : Infinity;
    let worked = 0;
    return daysFrom(start, end).flatMap(day => {
      if (weekday(day) === 1) worked = 0;
      const punched = this.time.spansOn(day).map((span): Line => {
        const regular = Math.min(span.minutes, Math.max(0, weeklyLimit - worked));
        worked += span.minutes;
        const hours = { regular: regular / 60, overtime: [(span.minutes - regular) / 60] };
        return { id: this.idOf(span.from), day, kind: 'DETAIL', labor: span.from.labor, span, ...hours };
      });
      const others = [...this.absencesOn(day), ...this.entered.filter(line => line.day === day)];
      return [
        ...punched,
        ...others.map(line => ({ ...line, regular: line.duration ?? 0, overtime: line.overtime ?? [] })),
      ];
    });
  }

  /** Not possible while the employee is still at work. */
  isMissingPunch({ span }: Line): boolean {
    if (!span || span.to) return false;
    return span.from !== this.time.lastPunch || Date.now() - +span.from.at > 16 * 60 * MINUTE;
  }

  /** Returns the entry's id. If a punch keeps its time, it still counts as made at the clock. */
  savePunched(day: Day, startTime: string, endTime: string | undefined, labor: Labor, old?: Line): string {
    const span = old?.span;
    if (span && timeOfDay(span.from.at) === startTime && (span.to && timeOfDay(span.to.at)) === endTime) {
      span.from.labor = labor;
      return old.id;
    }
    // The second half of a night shift begins after midnight.
    const isAfterMidnight = span && dayOf(span.from.at) > day && startTime < '12:00';
    const startDay = isAfterMidnight ? addDays(day, 1) : day;
    const start = instantOf(startDay, startTime);
    const end = endTime ? instantOf(endTime < startTime ? addDays(startDay, 1) : startDay, endTime) : undefined;
    if (endTime === startTime) throw badRequest('The end time is the same as the start time.');

    const others = daysFrom(addDays(day, -1), addDays(day, 1))
      .flatMap(near => this.time.spansOn(near))
      .filter(({ from }) => from !== span?.from);
    const overlaps = ({ from, to }: WorkedSpan) =>
      +start < (to ? wholeMinute(to.at) : +from.at + 1) && (end ? +end : +start + 1) > wholeMinute(from.at);
    if (others.some(overlaps)) throw badRequest('These times overlap another entry.');

    if (old) this.remove(old);
    // If one entry ends when the next one starts, the punch out must come before the punch in.
    for (const { from, to } of others) {
      if (to && wholeMinute(to.at) === +start) start.setTime(+to.at + 1);
      if (end && +from.at === +end) from.at = new Date(+end + 1);
    }
    const first: Punch = { id: nextId(), kind: 'in', at: start, day, labor, source: 'manual' };
    this.time.punches.push(first);
    if (end) this.time.punches.push({ ...first, id: nextId(), kind: 'out', at: end });
    if (old) this.keptIds.set(first, old.id);
    return this.idOf(first);
  }

  saveEntered(line: Omit<EnteredLine, 'id'>, old?: Line): string {
    if (old) this.remove(old);
    const id = old?.id ?? `entered-${nextId()}`;
    this.entered.push({ ...line, id });
    return id;
  }

  remove({ id, span }: Line): void {
    this.remarks.delete(id);
    if (span) this.removePunches(span);
    else
      this.entered.splice(
        this.entered.findIndex(line => line.id === id),
        1,
      );
  }

  private idOf(first: Punch): string {
    return this.keptIds.get(first) ?? `punched-${first.id}`;
  }

  /** A transfer or a meal is also the start or end of the adjacent entry, whose time must not change. */
  private removePunches({ from, to }: WorkedSpan): void {
    const ofDay = this.time.punchesOn(from.day);
    const [first, last] = [ofDay.indexOf(from), ofDay.indexOf(to ?? from)];
    const [before, after] = [ofDay[first - 1], ofDay[last + 1]] as (Punch | undefined)[];
    const gone = new Set(ofDay.slice(first, last + 1));
    if (from.kind === 'meal-end' && before) before.kind = 'out';
    if (to?.kind === 'meal-start' && after?.kind === 'meal-end') after.kind = 'in';
    for (const [punch, kind] of [
      [from, 'out'],
      [to, 'in'],
    ] as const) {
      if (punch?.kind !== 'transfer') continue;
      punch.kind = kind;
      gone.delete(punch);
    }
    for (const punch of gone) this.time.punches.splice(this.time.punches.indexOf(punch), 1);
  }

  private absencesOn(day: Day): EnteredLine[] {
    const { person } = this;
    const absence = timeOffOf(person).absenceOn(day);
    const isPaidHoliday = holidayOn(day) && weekday(day) <= 5 && day > person.hiredOn && day <= today();
    if (!absence && !isPaidHoliday) return [];
    const labor = { ...homeLabor(person), timeCode: absence?.planCode ?? 'HOL' };
    return [{ id: `absent-${day}`, day, kind: 'DETAIL', labor, duration: absence?.hours ?? dailyHoursOn(person, day) }];
  }
}

export const timeCardOf = recordOf(person => new TimeCard(person));
