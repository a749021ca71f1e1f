/*
 * Checks the time card and the timesheet totals through their real functions, on a copy of the
 * demo data for each test. Entries are saved, changed and removed by way of the card, which stores
 * them as punches, and the hours are then read back from its lines or from the timesheet.
 */
import { COMPANIES, daysFrom, demoUser, instantOf } from '@stand-ins/records';
import { homeLabor } from '../time/labor';
import { workingTimeOf } from '../time/working-time';
import { timeCardOf } from './ptm-time-card';
import { timesheetOf } from './ptm-timesheet-records';

/** A Monday before all made-up data. */
const DAY = '2020-01-20';

/**
 * The clone keeps punches added in one test out of the next. Entries without a span, such as
 * holidays, are filtered out, and `old` is a position in the lines as they are at that moment.
 */
function setup() {
  const { company, user } = demoUser(structuredClone([...COMPANIES]), 'mathis.tremblay');
  const card = timeCardOf(user);
  const lines = () => card.linesAround(DAY).filter(({ span }) => span);
  return {
    card,
    lines,
    time: workingTimeOf(user),
    hours: () => lines().map(({ regular }) => regular),
    save: (start: string, end?: string, old?: number, day = DAY) =>
      card.savePunched(day, start, end, homeLabor(user), old === undefined ? undefined : lines()[old]),
    timesheet: () => timesheetOf(company, user, DAY, true),
  };
}

// The day splits into 2, 1.5 and 3 hours. Deleting the middle entry turns the transfer into a
// punch out and the meal's end into a punch in.
test.each([
  [0, [1.5, 3]],
  [1, [2, 3]],
  [2, [2, 1.5]],
])('deleting entry %i of a day with a transfer and a meal leaves the others as they are', (index, left) => {
  const { card, time, lines, hours } = setup();
  const punches = { in: '08:00', transfer: '10:00', 'meal-start': '11:30', 'meal-end': '12:00', out: '15:00' };
  for (const [kind, at] of Object.entries(punches)) time.punch(kind as 'in', { at: instantOf(DAY, at) });
  expect(hours()).toEqual([2, 1.5, 3]);
  card.remove(lines()[index]);
  expect(hours()).toEqual(left);
});

test('entries may touch but not overlap, one may end after midnight, and a changed one keeps its id', () => {
  const { save, hours } = setup();
  const id = save('12:00', '16:00');
  save('08:00', '12:00');
  save('22:00', '02:30');
  expect(() => save('15:00', '17:00')).toThrow('overlap');
  expect(save('12:00', '22:00', 1)).toBe(id);
  expect(hours()).toEqual([4, 10, 4.5]);
});

test('the week’s hours beyond 40 are overtime, and the totals are the sum of the days', () => {
  const { save, timesheet } = setup();
  // The period may already contain hours, such as a paid holiday, so only the increase counts:
  // five days of 9 hours are 45, or 40 and 5.
  const before = timesheet().totalRegHours!;
  for (const day of daysFrom(DAY, '2020-01-24')) save('08:00', '17:00', undefined, day);
  const { days, totalRegHours, totalOvertime1 } = timesheet();
  expect([totalRegHours! - before, totalOvertime1]).toEqual([40, 5]);
  expect(days!.reduce((sum, day) => sum + day.totalDayRegHours!, 0)).toBe(totalRegHours);
});

test('three entries of 20 minutes are one hour', () => {
  const { save, timesheet } = setup();
  for (const hour of ['08', '10', '12']) save(`${hour}:00`, `${hour}:20`);
  expect(timesheet().days![0]).toMatchObject({ totalDayRegHours: 1, entries: Array(3).fill({ dayRegHours: 0.33 }) });
});
