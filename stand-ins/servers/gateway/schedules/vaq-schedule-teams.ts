/*
 * Holds a company's schedule teams in memory, with their weeks and shifts, and checks shifts
 * against the compliance rules. `scheduleTeamsOf` builds the teams on first use and keeps them per
 * company. Shifts are reached through `shiftsOf`, which for members of regular teams returns the
 * working-time list itself, so placing or removing a shift there changes the timesheets as well. A
 * `Week` decides what shows: on days without one, `shiftsOn` and `find` yield nothing, even if
 * shifts exist.
 */
import {
  addDays,
  type Company,
  type Day,
  dayOf,
  daysBetween,
  daysFrom,
  directReports,
  employeeAt,
  instantOf,
  isUser,
  type Person,
  plannedShift,
  startOfWeek,
  timeProductOf,
  weekday,
} from '@stand-ins/records';
import type { VaqComplianceRule, VaqScheduleStatus, VaqShift } from '@tovira/time/vaq/schedule/vaq-schedule-api';
import { usesProduct } from '../time/access';
import { homeLabor, type Labor } from '../time/labor';
import { nextId } from '../time/record-keeping';
import { timeOffOf } from '../time/time-off';
import { vaqLaborMetricMap } from '../time/vaq-time-clock';
import { mealOf, minutesBetween, paidMinutesOf, type Shift, wallClock, workingTimeOf } from '../time/working-time';
import { workOtherDay } from './other-days';

/**
 * The constructor counts from 10 down to -1, which makes twelve posted weeks: ten past ones, the
 * current one and the next.
 */
const WEEKS_BACK = 10;

type TeamShift = Shift & { inCharge?: boolean };

/**
 * `person` tells `place` and `remove` whose list to change, so it must be the owner for whom the
 * operation is meant.
 */
export interface Placed {
  shift: TeamShift;
  /** Not set for an unassigned shift. */
  person?: Person;
}

export interface Week {
  id: string;
  monday: Day;
  status: VaqScheduleStatus;
  acknowledgedBy: Set<Person>;
  notes: Map<Day, string>;
}

/**
 * `brokenRules` reads the limits in `hours`; the rules without it have no threshold.
 */
export const RULES = {
  overlap: { id: 'rule-overlap', type: 'OVERLAP', errorType: 'ERROR' },
  longShift: { id: 'rule-long-shift', type: 'MAX_SHIFT_HOURS', errorType: 'ERROR', hours: 12 },
  rest: { id: 'rule-rest', type: 'MIN_REST_HOURS', errorType: 'WARNING', hours: 10 },
  longWeek: { id: 'rule-long-week', type: 'MAX_WEEK_HOURS', errorType: 'WARNING', hours: 48 },
  timeOff: { id: 'rule-time-off', type: 'TIME_OFF', errorType: 'WARNING' },
} satisfies Record<string, VaqComplianceRule>;

export function newShift(day: Day, start: Date, end: Date, labor: Labor): TeamShift {
  return { id: nextId(), day, start, end, meal: mealOf(start, end), labor };
}

/** A copy of a shift on another day, at the same local time. */
export function movedShift({ day, start, end, labor, inCharge }: TeamShift, to: Day): TeamShift {
  // Each end keeps its distance from the shift's day: Monday 22:00 to Tuesday 06:00, moved to
  // Wednesday, becomes Wednesday 22:00 to Thursday 06:00. Going through the wall clock keeps these
  // times even when the clocks change in between.
  const move = (time: Date) => instantOf(addDays(dayOf(time), daysBetween(day, to)), wallClock(time).slice(11, 16));
  // The copy gets its own id and labor object, so later edits don't reach the original. Its meal
  // is worked out anew, and a note is not carried over.
  return { ...newShift(to, move(start), move(end), { ...labor }), inCharge };
}

/** A schedule team. Its schedules are posted up to next week; its manager still has to create later ones. */
export class ScheduleTeam {
  readonly weeks = new Map<Day, Week>();
  /**
   * The key `undefined` holds the unassigned shifts, in regular teams too.
   */
  private readonly ownShifts = new Map<Person | undefined, TeamShift[]>();

  /** @param saturdayHours for a team that works only on Saturdays, in addition to its members' regular jobs */
  constructor(
    readonly company: Company,
    readonly id: string,
    readonly name: string,
    readonly coId: string,
    readonly manager: Person,
    readonly members: Person[],
    readonly saturdayHours?: [start: string, end: string],
  ) {
    for (let back = WEEKS_BACK; back >= -1; back--) {
      const week = this.addWeek(addDays(startOfWeek(), -7 * back), 'POSTED');
      // Past weeks count as acknowledged by everyone. For the current and next week, members with
      // an account still have to do it themselves.
      for (const person of members) if (back > 0 || !person.account) week.acknowledgedBy.add(person);
      if (saturdayHours) for (const placed of this.usualShifts(week.monday)) this.place(placed);
    }
  }

  /** Regular teams use the same shifts as the timesheets. */
  shiftsOf(person: Person | undefined): TeamShift[] {
    // This is the live list, which `place` and `remove` alter.
    if (person && !this.saturdayHours) return workingTimeOf(employeeAt(person, this.coId)).shifts;
    if (!this.ownShifts.has(person)) this.ownShifts.set(person, []);
    return this.ownShifts.get(person)!;
  }

  /** Empty in a week without a schedule, even if the person has regular hours. */
  shiftsOn(person: Person | undefined, day: Day): TeamShift[] {
    if (!this.weekOf(day)) return [];
    return this.shiftsOf(person)
      .filter(shift => shift.day === day)
      .sort((one, other) => +one.start - +other.start);
  }

  placedOn(day: Day): Placed[] {
    return [...this.members, undefined].flatMap(person => this.shiftsOn(person, day).map(shift => ({ shift, person })));
  }

  weekOf(day: Day): Week | undefined {
    return this.weeks.get(startOfWeek(day));
  }

  /**
   * Expects the id as a string, the form in which `toVaqShift` sends it. Unassigned shifts are
   * searched last.
   */
  find(shiftId: unknown): Placed | undefined {
    for (const person of [...this.members, undefined]) {
      const shift = this.shiftsOf(person).find(({ id }) => String(id) === shiftId);
      if (shift && this.weekOf(shift.day)) return { shift, person };
    }
    return undefined;
  }

  place({ shift, person }: Placed): void {
    this.shiftsOf(person).push(shift);
  }

  /**
   * Finds the shift by identity, so pass the very object from the list, as `find` and `placedOn`
   * return it.
   */
  remove({ shift, person }: Placed): void {
    const shifts = this.shiftsOf(person);
    shifts.splice(shifts.indexOf(shift), 1);
  }

  /** Creates a draft with only these shifts, which replace the members' regular hours. */
  create(monday: Day, shifts: Placed[]): Week {
    // The week has to exist before the loop: without it, `placedOn` would return nothing and the
    // regular hours would remain beside the new shifts.
    const week = this.addWeek(monday, 'DRAFT');
    for (const day of daysFrom(monday, addDays(monday, 6)))
      for (const placed of this.placedOn(day)) this.remove(placed);
    for (const placed of shifts) this.place(placed);
    return week;
  }

  usualShifts(monday: Day): Placed[] {
    const hours = this.saturdayHours;
    return daysFrom(monday, addDays(monday, 6)).flatMap(day =>
      this.members.flatMap(person => {
        const employee = employeeAt(person, this.coId);
        const onSaturday = hours && weekday(day) === 6 ? { start: hours[0], end: hours[1] } : undefined;
        // A team with `saturdayHours` plans nothing on other days; regular teams follow each
        // person's planned hours.
        const planned = hours ? onSaturday : plannedShift(employee, day);
        if (!planned || person.isNewHire) return [];
        // An end earlier than the start belongs to the next day: 22:00 to 06:00 ends on the
        // following morning.
        const end = instantOf(planned.end < planned.start ? addDays(day, 1) : day, planned.end);
        const labor = { ...homeLabor(employee), ...(hours && { location: 'DOWNTOWN_STORE' }) };
        return [{ person, shift: newShift(day, instantOf(day, planned.start), end, labor) }];
      }),
    );
  }

  /** The number of shifts that the team needs on an ISO weekday. */
  required(dayOfTheWeek: number): number {
    // New hires don't count. Six others give 4.8, rounded up to 5 shifts, from Monday to Friday
    // and none at the weekend; a Saturday team of six needs all 6 on Saturday.
    const staff = this.members.filter(({ isNewHire }) => !isNewHire).length;
    if (this.saturdayHours) return dayOfTheWeek === 6 ? staff : 0;
    return dayOfTheWeek <= 5 ? Math.ceil(staff * 0.8) : 0;
  }

  toVaqShift({ shift, person }: Placed, broken: VaqComplianceRule[] = []): VaqShift {
    // An explicit `inCharge` wins, even if false; otherwise the team's manager is in charge of
    // their own shifts.
    return {
      id: String(shift.id),
      startTime: shift.start.toISOString(),
      endTime: shift.end.toISOString(),
      inCharge: shift.inCharge ?? person === this.manager,
      lmMap: vaqLaborMetricMap(this.company, shift.labor) as VaqShift['lmMap'],
      lastPersonaScheduleDay: { id: `${person?.eeid ?? 'open'}_${shift.day}` },
      note: shift.note ?? undefined,
      scheduleTeam: { id: this.id },
      complianceViolations: broken.map(rule => ({ id: `${shift.id}_${rule.id}` })),
    };
  }

  /**
   * `monday` must be the start of a week, since `weekOf` looks weeks up by that day. A week
   * already stored for it is replaced.
   */
  private addWeek(monday: Day, status: VaqScheduleStatus): Week {
    const week = { id: `${this.id}_${monday}`, monday, status, acknowledgedBy: new Set<Person>(), notes: new Map() };
    this.weeks.set(monday, week);
    return week;
  }
}

function makeTeams(company: Company): ScheduleTeam[] {
  const leads = (person: Person) =>
    isUser(person) && person.account.role !== 'employee' && usesProduct(company, person, 'VAQ');
  return company.people.filter(leads).flatMap(manager => {
    // Reports who lead a team themselves are left out, and a manager without other staff gets no
    // team.
    const staff = directReports(company, manager).filter(
      person => usesProduct(company, person, 'VAQ') && !leads(person),
    );
    if (!staff.length) return [];
    const teams = [
      new ScheduleTeam(company, `team-${manager.eeid}`, manager.department, company.coid, manager, [...staff, manager]),
    ];
    if (manager.department === 'Bakery') {
      const sellers = staff.filter(({ jobTitle }) => /Baker|Quality/.test(jobTitle));
      teams.push(
        new ScheduleTeam(company, 'team-saturday-shop', 'Saturday Shop', company.coid, manager, sellers, [
          '09:00',
          '13:00',
        ]),
      );
    }
    // Each additional job becomes a team of one under that job's company id, so that its shifts
    // come from that employment.
    for (const person of staff) {
      for (const { coid, department } of person.otherJobs ?? []) {
        teams.push(new ScheduleTeam(company, `team-${coid}-${person.eeid}`, department, coid, manager, [person]));
      }
    }
    return teams;
  });
}

/** People who can't sign in also work on Sundays. Some work in the shop on Saturdays. */
function varyRota(company: Company): void {
  const people = company.people.filter(person => !person.account && timeProductOf(company, person) === 'VAQ');
  // The weekday runs through 1 to 5 and starts over with the sixth person, which spreads the
  // change over the week.
  people.forEach((person, index) => workOtherDay(person, (index % 5) + 1, 7));
}

const teamsByCompany = new WeakMap<Company, ScheduleTeam[]>();

export function scheduleTeamsOf(company: Company): ScheduleTeam[] {
  // The check also makes sure that `varyRota` changes people's days just once per company.
  if (!teamsByCompany.has(company)) {
    varyRota(company);
    teamsByCompany.set(company, makeTeams(company));
  }
  return teamsByCompany.get(company)!;
}

/** A person's shifts in all their teams. */
export function allShiftsOn(company: Company, person: Person, days: Day[]): { team: ScheduleTeam; shift: TeamShift }[] {
  return scheduleTeamsOf(company)
    .filter(({ members }) => members.includes(person))
    .flatMap(team => days.flatMap(day => team.shiftsOn(person, day)).map(shift => ({ team, shift })))
    .sort((one, other) => +one.shift.start - +other.shift.start);
}

export function brokenRules({ company, coId }: ScheduleTeam, { shift, person }: Placed): VaqComplianceRule[] {
  // Exactly 12 hours are still allowed, and the meal counts towards them.
  const isLong = minutesBetween(shift.start, shift.end) > RULES.longShift.hours * 60;
  if (!person) return isLong ? [RULES.longShift] : [];
  const monday = startOfWeek(shift.day);
  // Reaches from the Sunday before to the Monday after, so that conflicts across the edges of the
  // week are found.
  const near = allShiftsOn(company, person, daysFrom(addDays(monday, -1), addDays(monday, 7))).map(
    ({ shift }) => shift,
  );
  const others = near.filter(other => other !== shift);
  // Adds up the week only as far as this shift, so the warning falls on the shifts that exceed the
  // limit. With five shifts of 10 paid hours, the first four reach 40 and only the fifth, at 50,
  // breaks the 48.
  const untilThis = near.filter(({ day, start }) => day >= monday && start <= shift.start);
  // Rest is judged on the later shift: one that ends at 22:00 and the next at 06:00 leave 8 hours,
  // less than 10, so the second gets the warning. Two shifts on the same day are exempt. Rules
  // that hold yield a falsy value, which the filter drops.
  return [
    others.some(({ start, end }) => start < shift.end && end > shift.start) && RULES.overlap,
    isLong && RULES.longShift,
    others.some(
      ({ day, end }) =>
        day !== shift.day && end <= shift.start && minutesBetween(end, shift.start) < RULES.rest.hours * 60,
    ) && RULES.rest,
    untilThis.reduce((sum, worked) => sum + paidMinutesOf(worked), 0) > RULES.longWeek.hours * 60 && RULES.longWeek,
    !!timeOffOf(employeeAt(person, coId)).absenceOn(shift.day) && RULES.timeOff,
  ].filter(rule => !!rule);
}
