/*
 * Checks that worked minutes and issues are derived anew from the stored punches whenever they are
 * read. Each test takes a fresh clone of the companies, empties one person's punches and shifts,
 * changes punches and then compares the minutes and issues of that day.
 */
import { addDays, COMPANIES, instantOf, payPeriodOf, today } from '@stand-ins/records';
import { workingTimeOf } from '../time/working-time';
import { detailsByDay, issuesOn, minutesOf, stateOf } from './vaq-timesheet';
import { deletePunch, savePunch } from './vaq-timesheet-changes';

function setup() {
  const companies = structuredClone([...COMPANIES]);
  const company = companies.find(({ people }) => people.some(({ account }) => account?.userName === 'zoe.marchetti'))!;
  const person = company.people.find(({ account }) => account?.userName === 'zoe.marchetti')!;
  const period = payPeriodOf(addDays(today(), -14));
  // A Friday, because daylight-saving time doesn't change in that night.
  const day = addDays(period.start, 4);
  const time = workingTimeOf(person);
  // Without a shift, issuesOn can't report lateness, an early end or an absence, so the tests see
  // punch errors alone.
  time.punches.length = time.shifts.length = 0;
  // A period that has ended starts as submitted or approved, and then savePunch would be refused.
  stateOf(person, day).status = 'NOT_SUBMITTED';
  const worked = (on = day) =>
    detailsByDay(company, person, period)
      .get(on)!
      .filter(({ timeCode }) => timeCode?.code === 'WRK');
  return {
    changer: { company, user: person, person },
    day,
    time,
    worked,
    issues: () => issuesOn(company, person, day).map(({ type }) => type),
  };
}

test('a night shift counts on the day on which it began, in whatever order its punches are added', () => {
  const { changer, day, time, worked, issues } = setup();
  savePunch(changer, 'out', instantOf(addDays(day, 1), '06:00'));
  savePunch(changer, 'in', instantOf(day, '22:00'));
  expect([minutesOf(worked()), minutesOf(worked(addDays(day, 1))), issues()]).toEqual([480, 0, []]);
  // Index 1 is the clock-out. The clock-in left over is older than the longest shift, so it counts
  // as forgotten.
  deletePunch(changer, time.punchesOn(day)[1]);
  expect([minutesOf(worked()), issues()]).toEqual([0, ['MISSING_OUT']]);
});

test('a punch from the clock counts, but after the submission only once it is processed', () => {
  const { changer, day, time, worked } = setup();
  const { id } = time.punch('in', { at: instantOf(day, '08:00') });
  time.punch('out', { at: instantOf(day, '09:00') });
  expect(minutesOf(worked())).toBe(60);
  // The limit is the clock-in's id, so the clock-out is left out and no pair remains.
  Object.assign(stateOf(changer.person, day), { status: 'SUBMITTED', processedUpTo: id });
  expect(minutesOf(worked())).toBe(0);
  expect(() => savePunch(changer, 'in', instantOf(day, '12:00'))).toThrow('error.timesheet.locked');
});
