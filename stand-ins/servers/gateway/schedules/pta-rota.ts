/*
 * Works out who works when for the pta schedules and puts it in the form that the pta API returns.
 * Shifts and time off are read from the records of the time modules; ptaEntriesOn combines them
 * for one day, and ptaScheduleOf joins the days of one person. The open shifts of a team are a
 * separate list for each manager. varyRota changes the shift records themselves, so what it does
 * shows in everything read afterwards.
 */
import {
  addDays,
  type Company,
  type Day,
  daysFrom,
  directReports,
  instantOf,
  isDay,
  type Person,
  startOfWeek,
  timeProductOf,
  today,
  weekday,
} from '@stand-ins/records';
import type { PtaNamedRecord } from '@tovira/time/pta/pta-api';
import type { PtaEmployeeSchedule, PtaScheduleShift } from '@tovira/time/pta/scheduling/pta-scheduling-api';
import { badRequest } from '../../problem';
import { usesProduct } from '../time/access';
import { homeLabor, laborChoice, laborChoices, type LaborKind } from '../time/labor';
import { ptaDateTime, ptaEmployee, ptaTeamLedBy } from '../time/pta-common';
import { nextId, recordOf } from '../time/record-keeping';
import { timeOffOf } from '../time/time-off';
import { type Shift, workingTimeOf } from '../time/working-time';
import { workOtherDay } from './other-days';

export interface Span {
  start: Date;
  end: Date;
}

/**
 * The ends don't count, so a shift until 12:00 and another from 12:00 don't overlap.
 */
export const overlap = (one: Span, other: Span) => one.start < other.end && other.start < one.end;
export const ptaDay = (day: Day) => `${day}T00:00:00Z`;
/**
 * A refusal is a normal answer with an error message, not an exception; an empty list of messages
 * means success.
 */
export const refused = (text: string) => ({ messages: [{ error: true, text }] });

export const managerOf = ({ people }: Company, person: Person) =>
  people.find(({ eeid }) => eeid === person.managerEeid);

/** Everybody with the same manager, including the person. */
export function crewOf(company: Company, person: Person): Person[] {
  const manager = managerOf(company, person);
  // Somebody without a manager forms a crew alone. People who don't use pta are left out in both
  // cases.
  return (manager ? directReports(company, manager) : [person]).filter(one => usesProduct(company, one, 'PTA'));
}

/** Parses the days in a query, in the format "YYYY-MM-DD" or "MM/DD/YYYY". */
export function daysOf(query: { startDate?: string; endDate?: string }): Day[] {
  // Turns "03/02/2031" into "2031-03-02"; other text passes unchanged and is judged by isDay.
  const [first, last] = [query.startDate, query.endDate].map(day =>
    day?.replace(/^(\d\d)\/(\d\d)\/(\d{4})$/, '$3-$1-$2'),
  );
  // Days can be compared as text because the year comes first. The last day may be the same as the
  // first or up to 62 days later: from 2031-03-01, the latest is 2031-05-02.
  if (!isDay(first) || !isDay(last) || last < first || last > addDays(first, 62)) {
    throw badRequest('startDate and endDate must be days, at most two months apart.');
  }
  return daysFrom(first, last);
}

/**
 * The details hold both code and name of each labor choice, while the fields beside them hold the
 * name alone. The filters of the substitute search compare with those plain names.
 */
export function ptaShift(company: Company, person: Person, shift: Shift): PtaEmployeeSchedule['schedules'][number] {
  const named = (kind: LaborKind): PtaNamedRecord | undefined => {
    const choice = laborChoice(company, kind, shift.labor[kind]);
    return choice && { name: choice.code, locName: choice.name };
  };
  // People without a manager count as the lead of their own team.
  const team = ptaTeamLedBy(managerOf(company, person) ?? person);
  const [job, dept, project, docket] = [named('job'), named('department'), named('project'), named('docket')];
  return {
    workDate: ptaDay(shift.day),
    startTime: ptaDateTime(shift.start),
    endTime: ptaDateTime(shift.end),
    details: [{ job, team, dept, project, docket, activity: named('timeCode') }],
    job: job?.locName,
    team: team.locName,
    department: dept?.locName,
    project: project?.locName,
    docket: docket?.locName,
  };
}

/** Time off for a whole day replaces the shifts on that day. */
export function isAway(person: Person, day: Day): boolean {
  // An absence with a start time covers a part of the day and leaves the shifts in place.
  const absence = timeOffOf(person).absenceOn(day);
  return !!absence && !absence.start;
}

export const workedShiftsOn = (person: Person, day: Day): Shift[] =>
  isAway(person, day) ? [] : workingTimeOf(person).shiftsOn(day);

/** @param tellsWhy false for co-workers, who can't see the reason for an absence */
export function ptaEntriesOn(company: Company, person: Person, day: Day, tellsWhy: boolean) {
  const shifts = workedShiftsOn(person, day).map(shift => ptaShift(company, person, shift));
  const absence = timeOffOf(person).absenceOn(day);
  if (!absence) return shifts;

  // Without the code the entry still shows that the person is off, but not why.
  const code = tellsWhy ? laborChoice(company, 'timeCode', absence.planCode) : undefined;
  const start = absence.start && instantOf(day, absence.start);
  // Time off for part of a day gets times: a start at 13:00 and 4 hours give 13:00 to 17:00. For a
  // whole day they are left out.
  const off: PtaScheduleShift = {
    workDate: ptaDay(day),
    ltaDetail: { timeCode: code && { name: code.code, locName: code.name } },
    ...(start && { startTime: ptaDateTime(start), endTime: ptaDateTime(new Date(+start + absence.hours * 3_600_000)) }),
  };
  return [...shifts, off];
}

export function ptaScheduleOf(company: Company, person: Person, days: Day[], tellsWhy: boolean): PtaEmployeeSchedule {
  const { name, fullname } = ptaEmployee(person);
  const schedules = days.flatMap(day => ptaEntriesOn(company, person, day, tellsWhy));
  return { empName: name, fullName: fullname, schedules };
}

/** The open shifts of a manager's team: on every weekend, and on an evening in the middle of the week. */
export const billboardOf = recordOf((manager): Shift[] => {
  // Weekdays count from 1 for Monday, so 6 and 7 are the weekend. A `to` that is earlier than
  // `from` as text means the next day, as in 22:00 to 04:00.
  const offers = [
    { on: 3, from: '18:00', to: '22:00', note: 'Finishing a rush order.' },
    { on: 6, from: '08:00', to: '12:00', note: 'Loading the trucks. Bring safety shoes.' },
    { on: 6, from: '13:00', to: '17:00' },
    { on: 7, from: '22:00', to: '04:00', note: 'Night watch at the drying kiln.' },
  ];
  // Starts tomorrow and ends with the sixth week, counting the current one.
  return daysFrom(addDays(today(), 1), addDays(startOfWeek(), 41)).flatMap(day =>
    offers
      .filter(({ on }) => on === weekday(day))
      .map(({ from, to, note }) => ({
        id: nextId(),
        day,
        start: instantOf(day, from),
        end: instantOf(to < from ? addDays(day, 1) : day, to),
        labor: homeLabor(manager),
        note,
      })),
  );
});

/** Adds a project and a docket to the shifts, and Saturday shifts for people who can't sign in. */
export function varyRota(company: Company): void {
  const [projects, dockets] = [laborChoices(company, 'project'), laborChoices(company, 'docket')];
  const people = company.people.filter(person => timeProductOf(company, person) === 'PTA');
  // Projects alternate between the first two, which therefore have to exist, and dockets go round
  // through all of them.
  people.forEach((person, index) => {
    for (const shift of workingTimeOf(person).shifts)
      shift.labor = { ...shift.labor, project: projects[index % 2].code, docket: dockets[index % dockets.length].code };
    // The usual weekday to move runs from 1 to 4. For index 5 it is 5 % 4 + 1 = 2, so Tuesday
    // shifts go to Saturday.
    if (!person.account) workOtherDay(person, (index % 4) + 1, 6);
  });
}
