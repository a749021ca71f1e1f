/*
 * Checks that working time, time off and payroll agree for the demo people. Each test works on its
 * own copy of the companies and gets a person's records from workingTimeOf and timeOffOf. These
 * keep their state between calls, so a test must hold on to the same person object. The punches
 * and requests that the tests add lie in 2020 or 2099, far from the generated weeks, except for
 * one clock-in at the current time.
 */
import {
  addDays,
  COMPANIES,
  daysFrom,
  demoUser,
  employeeAt,
  employeesOf,
  instantOf,
  type Person,
  plannedShift,
  today,
} from '@stand-ins/records';
import { payrollsOf } from '../pay/payroll';
import { decide, sumOfHours, TIME_OFF_PLANS, timeOffOf } from './time-off';
import { workingTimeOf } from './working-time';

const user = () => demoUser(structuredClone([...COMPANIES]), 'mathis.tremblay').user;

test('punches and time off add up to the planned hours of each past day', () => {
  const person = user();
  // Stops two days back, because a shift that began yesterday evening may still be running and
  // then has no punches yet.
  for (const day of daysFrom(addDays(today(), -60), addDays(today(), -2))) {
    const hours = workingTimeOf(person).minutesOn(day) / 60 + (timeOffOf(person).absenceOn(day)?.hours ?? 0);
    expect(hours, day).toBe(plannedShift(person, day)?.hours ?? 0);
  }
  expect(workingTimeOf(person).isClockedIn).toBe(false);
});

test('a night shift belongs to the day on which it began, and a transfer lasts until its end', () => {
  const time = workingTimeOf(user());
  time.punch('in', { at: instantOf('2020-01-06', '22:00') });
  // No day is given, so the punch takes 2020-01-06 from the running 'in' punch, and the 'out'
  // takes it from this one. 22:00 to 01:00 makes 180 minutes, 01:00 to 06:00 makes 300.
  time.punch('transfer', { at: instantOf('2020-01-07', '01:00'), labor: { project: 'STOCKTAKING' } });
  expect(time.punch('out', { at: instantOf('2020-01-07', '06:00') }).labor.project).toBe('STOCKTAKING');
  expect(time.spansOn('2020-01-06').map(({ minutes }) => minutes)).toEqual([180, 300]);
  expect(time.punchesOn('2020-01-07')).toEqual([]);
});

test('a second job has its own hours, punches and time off, and the pay for them', () => {
  const { company, user } = demoUser(structuredClone([...COMPANIES]), 'owen.castellanos');
  const [driver, seller] = employeesOf(company, user);
  const lastDay = workingTimeOf(driver).recentPunches(14).at(0)!.day;
  const startsOn = (person: Person) =>
    workingTimeOf(person)
      .shiftsOn(lastDay)
      .map(({ start }) => start.getHours());
  expect([startsOn(driver), startsOn(seller)]).toEqual([[5], [14]]);
  workingTimeOf(seller).punch('in');
  expect([driver, seller].map(person => workingTimeOf(person).isClockedIn)).toEqual([false, true]);
  timeOffOf(seller).ask('VAC', [{ day: '2099-01-05', hours: 2 }]);
  expect(timeOffOf(driver).firstClash(['2099-01-05'])).toBeUndefined();
  for (const { person, coid, statements } of payrollsOf(company, user)) {
    const [{ beginPayPeriod, endPayPeriod, details }] = statements;
    // A day without an absence becomes an empty list, which flatMap drops.
    const off = daysFrom(beginPayPeriod, endPayPeriod).flatMap(
      day => timeOffOf(employeeAt(person, coid)).absenceOn(day) ?? [],
    );
    expect(details.earnings.find(({ code }) => code === 'PTO')?.hours ?? 0).toBe(sumOfHours(off));
  }
});

test('an approval reduces the balance, and an approved cancellation restores it', () => {
  const record = timeOffOf(user());
  const before = record.available('VAC');
  const { days } = record.ask('VAC', [{ day: '2099-01-05', hours: 4 }]);
  expect(record.available('VAC')).toBe(before);
  decide(days, true);
  // The four hours stay deducted while the cancellation is pending. The second decide then accepts
  // the cancellation, which gives them back.
  days[0].status = 'cancel-pending';
  expect(record.available('VAC')).toBe(before - 4);
  decide(days, true);
  expect(record.available('VAC')).toBe(before);
});

test('nobody starts with a negative balance', () => {
  const people = structuredClone([...COMPANIES]).flatMap(({ people }) => people);
  const overdrawn = people.filter(person => TIME_OFF_PLANS.some(({ code }) => timeOffOf(person).available(code) < 0));
  expect(overdrawn.map(({ eeid }) => eeid)).toEqual([]);
});
