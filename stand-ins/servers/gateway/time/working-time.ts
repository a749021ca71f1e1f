import {
  addDays,
  type Day,
  dayOf,
  daysFrom,
  instantOf,
  type Person,
  plannedShift,
  startOfWeek,
  today,
} from '@stand-ins/records';
import { homeLabor, type Labor } from './labor';
import { nextId, recordOf } from './record-keeping';
import { timeOffOf } from './time-off';

/** The companies are in this machine's time zone, like their calendar. Devices may be anywhere else. */
export const COMPANY_ZONE = Intl.DateTimeFormat().resolvedOptions().timeZone;

const MINUTE = 60_000;
const WEEKS_BACK = 10;
const WEEKS_AHEAD = 6;

export type PunchKind = 'in' | 'out' | 'meal-start' | 'meal-end' | 'break-start' | 'break-end' | 'transfer';

export interface Punch {
  id: number;
  kind: PunchKind;
  at: Date;
  /** The day to which the punch belongs on the timesheet. A night shift belongs to the day on which it began. */
  day: Day;
  /** The labor codes for the time after this punch. */
  labor: Labor;
  source: 'terminal' | 'mobile' | 'manual';
  position?: { latitude: number; longitude: number };
}

export interface Shift {
  id: number;
  day: Day;
  start: Date;
  end: Date;
  /** Unpaid. */
  meal?: { start: Date; end: Date };
  labor: Labor;
  note?: string;
}

/** Paid time between two punches. `to` isn't set if it is still running, or if the last punch is missing. */
export interface WorkedSpan {
  from: Punch;
  to?: Punch;
  minutes: number;
}

export const minutesBetween = (from: Date, to: Date) => Math.round((to.getTime() - from.getTime()) / MINUTE);
const later = (time: Date, minutes: number) => new Date(time.getTime() + minutes * MINUTE);

/** A shift of more than six hours includes an unpaid meal, which begins four hours after its start. */
export const mealOf = (start: Date, end: Date): Shift['meal'] =>
  minutesBetween(start, end) > 6 * 60 ? { start: later(start, 4 * 60), end: later(start, 4.5 * 60) } : undefined;

export function paidMinutesOf({ start, end, meal }: Shift): number {
  return minutesBetween(start, end) - (meal ? minutesBetween(meal.start, meal.end) : 0);
}

/** The company's local time at an instant: "2031-03-05T08:00:00". */
export function wallClock(time: Date): string {
  return later(time, -time.getTimezoneOffset()).toISOString().slice(0, 19);
}

/** The same with its offset: "2031-03-05T08:00:00-06:00". */
export function withOffset(time: Date): string {
  const ahead = -time.getTimezoneOffset();
  return wallClock(time) + (ahead < 0 ? '-' : '+') + new Date(Math.abs(ahead) * MINUTE).toISOString().slice(11, 16);
}

/** An employee's shifts and punches, shared by the clocks, timesheets and schedules of all products. */
export class WorkingTime {
  /** Schedules modify this list in place. */
  readonly shifts: Shift[] = [];
  /** Timesheets modify this list in place, so the methods below don't rely on its order. */
  readonly punches: Punch[] = [];

  constructor(private readonly person: Person) {
    if (person.isNewHire) return;
    const monday = startOfWeek();
    for (const day of daysFrom(addDays(monday, -7 * WEEKS_BACK), addDays(monday, 7 * WEEKS_AHEAD + 6))) this.plan(day);
    for (const shift of this.shifts) this.work(shift);
  }

  shiftsOn(day: Day): Shift[] {
    return this.shifts.filter(shift => shift.day === day).sort((one, other) => +one.start - +other.start);
  }

  /** In the order of time. */
  punchesOn(day: Day): Punch[] {
    return this.inOrder().filter(punch => punch.day === day);
  }

  /** The newest first. */
  recentPunches(days = 7): Punch[] {
    const since = addDays(today(), -days);
    return this.inOrder()
      .filter(({ day, at }) => day >= since && at <= new Date())
      .reverse();
  }

  get lastPunch(): Punch | undefined {
    return this.lastBefore(new Date());
  }

  /** Also true during a meal or a break. */
  get isClockedIn(): boolean {
    return !!this.lastPunch && this.lastPunch.kind !== 'out';
  }

  /**
   * Adds a punch, by default at the current time, in whole seconds: pta and ptm don't return more. `labor` contains only
   * the changes.
   */
  punch(
    kind: PunchKind,
    given: Partial<Omit<Punch, 'id' | 'kind' | 'labor'>> & { labor?: Partial<Labor> } = {},
  ): Punch {
    const { at = new Date(new Date().setMilliseconds(0)), source = 'mobile' } = given;
    const before = this.lastBefore(at);
    const running = kind !== 'in' && before && before.kind !== 'out' ? before : undefined;
    const labor = { ...(running?.labor ?? homeLabor(this.person)), ...given.labor };
    const punch: Punch = {
      ...given,
      id: nextId(),
      kind,
      at,
      source,
      labor,
      day: given.day ?? running?.day ?? dayOf(at),
    };
    this.punches.push(punch);
    return punch;
  }

  /** Excludes meals, but includes breaks, which are paid. */
  spansOn(day: Day): WorkedSpan[] {
    const punches = this.punchesOn(day).filter(({ kind }) => !kind.startsWith('break'));
    return punches.flatMap((from, index) => {
      if (from.kind === 'out' || from.kind === 'meal-start') return [];
      const next = punches.at(index + 1);
      const to = next?.kind === 'in' ? undefined : next;
      return [{ from, to, minutes: to ? minutesBetween(from.at, to.at) : 0 }];
    });
  }

  minutesOn(day: Day): number {
    return this.spansOn(day).reduce((sum, { minutes }) => sum + minutes, 0);
  }

  private inOrder(): Punch[] {
    return this.punches.toSorted((one, other) => +one.at - +other.at || one.id - other.id);
  }

  private lastBefore(time: Date): Punch | undefined {
    return this.inOrder().findLast(({ at }) => at <= time);
  }

  private plan(day: Day): void {
    const planned = plannedShift(this.person, day);
    if (!planned) return;
    const at = (time: string) => instantOf(time < planned.start ? addDays(day, 1) : day, time);
    const meal = planned.meal && { start: at(planned.meal.start), end: at(planned.meal.end) };
    this.shifts.push({
      id: nextId(),
      day,
      start: at(planned.start),
      end: at(planned.end),
      meal,
      labor: homeLabor(this.person),
    });
  }

  /** People who can sign in haven't clocked in today, whatever the time, so that testers can do it. */
  private work({ day, start, end, meal, labor }: Shift): void {
    const now = new Date();
    if (timeOffOf(this.person).absenceOn(day) || (this.person.account && (day >= today() || end > now))) return;
    // They leave as early as they arrive, so that the punches add up to the paid hours.
    const early = (Number(this.person.eeid) + start.getDate() * 3) % 7;
    const times: [PunchKind, Date | undefined][] = [
      ['in', start],
      ['meal-start', meal?.start],
      ['meal-end', meal?.end],
      ['out', end],
    ];
    for (const [kind, time] of times) {
      const at = time && later(time, -early);
      if (at && at <= now) this.punches.push({ id: nextId(), kind, at, day, labor: { ...labor }, source: 'terminal' });
    }
  }
}

export const workingTimeOf = recordOf(person => new WorkingTime(person));
