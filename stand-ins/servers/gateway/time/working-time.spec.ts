import { addDays, COMPANIES, daysFrom, demoUser, instantOf, plannedShift, today } from '@stand-ins/records';
import { decide, TIME_OFF_PLANS, timeOffOf } from './time-off';
import { workingTimeOf } from './working-time';

const user = () => demoUser(structuredClone([...COMPANIES]), 'mathis.tremblay').user;

test('punches and time off add up to the planned hours of each past day', () => {
  const person = user();
  for (const day of daysFrom(addDays(today(), -60), addDays(today(), -2))) {
    const hours = workingTimeOf(person).minutesOn(day) / 60 + (timeOffOf(person).absenceOn(day)?.hours ?? 0);
    expect(hours, day).toBe(plannedShift(person, day)?.hours ?? 0);
  }
  expect(workingTimeOf(person).isClockedIn).toBe(false);
});

test('a night shift belongs to the day on which it began, and a transfer lasts until its end', () => {
  const time = workingTimeOf(user());
  time.punch('in', { at: instantOf('2020-01-06', '22:00') });
  time.punch('transfer', { at: instantOf('2020-01-07', '01:00'), labor: { project: 'STOCKTAKING' } });
  expect(time.punch('out', { at: instantOf('2020-01-07', '06:00') }).labor.project).toBe('STOCKTAKING');
  expect(time.spansOn('2020-01-06').map(({ minutes }) => minutes)).toEqual([180, 300]);
  expect(time.punchesOn('2020-01-07')).toEqual([]);
});

test('an approval reduces the balance, and an approved cancellation restores it', () => {
  const record = timeOffOf(user());
  const before = record.available('VAC');
  const { days } = record.ask('VAC', [{ day: '2099-01-05', hours: 4 }]);
  expect(record.available('VAC')).toBe(before);
  decide(days, true);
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
