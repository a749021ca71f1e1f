/*
 * Checks pay days, date arithmetic and planned shifts against fixed days, so the results don't
 * depend on the current date.
 */
import { addMonths, addWorkdays, COMPANIES, demoUser, nextPayDay, paidPeriods, plannedShift } from '.';

// The last row lies before the first known pay period, so the period count has to round down below
// zero.
test.each([
  ['2025-01-16', '2025-01-03', '2025-01-17'],
  ['2025-01-17', '2025-01-17', '2025-01-31'],
  ['2023-12-31', '2023-12-22', '2024-01-05'],
])('on %s the last pay day was %s and the next is %s', (day, last, next) => {
  expect(paidPeriods('2023-01-01', day)[0]?.payDay).toBe(last);
  expect(nextPayDay(day)).toBe(next);
});

test('adding months and workdays works at the ends of months and weeks', () => {
  expect(addMonths('2024-01-31', 1)).toBe('2024-02-29');
  // Thursday the 25th is a holiday, so Friday counts as one and Monday as two.
  expect(addWorkdays('2025-12-24', 2)).toBe('2025-12-29');
  expect(addWorkdays('2025-12-29', -2)).toBe('2025-12-24');
});

test('a shift consists of the paid hours and a meal, on workdays while the person is employed', () => {
  const { user } = demoUser(COMPANIES, 'zoe.marchetti');
  expect(plannedShift(user, '2025-12-24')).toMatchObject({ start: '06:00', end: '14:30', hours: 8 });
  for (const day of ['2025-12-25', '2025-12-27', '2020-01-07']) expect(plannedShift(user, day)).toBeUndefined();
});
