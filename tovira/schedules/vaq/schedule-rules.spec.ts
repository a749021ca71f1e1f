/*
 * Checks the date, request and availability rules of the schedules without a store or a rendered
 * component. Most cases are tables that pair an input with its expected result. Time windows are
 * written as short texts such as 10:00-12:00*, which two small helpers turn into objects and back.
 */
import { VaqScheduleChangeRequestStatus as Status, type VaqAvailability, type VaqTimeWindow } from '@tovira/time/vaq';
import { isoDay } from '@tovira/ui/formats/local-days';
import { VaqAvailabilityHelper, clockTimeOf, lockDaysOf, timeWindowOf } from './availability/availability.helper';
import { selectAvailabilityList } from './availability/availability.selectors';
import { VaqScheduleDateHelper, dayInZone, sameDayInZone } from './core/schedule-dates';
import { allowedRequestTypes, latestRequestApprovals, toScheduleChangeRequestType } from './requests/change-requests';
import { CONFIG, later } from './testing/test-schedules';

// Weekdays count from 1 for Monday to 7 for Sunday. The week begins on the last such day up to the
// given date, so 3 starts on the Wednesday itself and 7 on the Sunday before. The time of day,
// 15:30, is kept at both ends.
test.each([
  [1, '2031-03-03', '2031-03-09'],
  [3, '2031-03-05', '2031-03-11'],
  [7, '2031-03-02', '2031-03-08'],
])('the week of a Wednesday that begins on weekday %i runs from %s to %s', (startDay, first, last) => {
  const at = (day: string) => Date.parse(`${day}T15:30`);
  expect(new VaqScheduleDateHelper().getWeekRange(startDay, at('2031-03-05'))).toEqual({
    start: at(first),
    end: at(last),
  });
});

// The zones lie at UTC+14 and UTC-11. On a device in UTC, noon on the 3rd is already 02:00 on the
// 4th in Kiritimati, so formatting the unconverted time there would give the wrong day.
test.each(['Pacific/Kiritimati', 'Pacific/Pago_Pago'])("the device's day is the same day in %s", zone => {
  expect(dayInZone(sameDayInZone(Date.parse('2031-03-03T12:00'), zone), zone)).toBe('2031-03-03');
});

test('of each request the newest step is kept, and older ones while they are pending', () => {
  const step = (id: string, request: string, status: Status, day: number) => ({
    id,
    request: { id: request },
    status,
    timestamp: `2031-03-0${day}T08:00Z`,
  });
  // Deliberately unsorted. Request A sorts to new, open, old: the first is its newest, the second
  // is kept as pending, and the third is dropped.
  const steps = [
    step('b', 'B', Status.DENIED, 9),
    step('old', 'A', Status.APPROVED, 1),
    step('new', 'A', Status.DENIED, 3),
    step('open', 'A', Status.PENDING, 2),
  ];
  expect(latestRequestApprovals(steps)?.map(({ id }) => id)).toEqual(['new', 'open', 'b']);
  expect(latestRequestApprovals([])).toBeUndefined();
});

test("the server's request types are mapped, and an unknown one is a fill-in", () => {
  expect(['UNASSIGNED_SHIFT', 'SHIFT_SWAP', 'OTHER', undefined].map(toScheduleChangeRequestType)).toEqual([
    'GIVE_TO_UNASSIGNED',
    'SWAP',
    'FILL_IN',
    'FILL_IN',
  ]);
});

// The first row shows that CONFIG allows everything, so each other row shows the effect of what it
// overrides.
test.each([
  [{}, true, ['GIVE_TO_UNASSIGNED', 'FILL_IN', 'SWAP']],
  [{}, false, ['GIVE_TO_UNASSIGNED']],
  [{ scheduleExists: false }, true, ['GIVE_TO_UNASSIGNED']],
  [{ shiftSwappingEnabled: false, employeeGiveawayShiftToUnassignedEnabled: false }, true, []],
])('a team with %o, posted %s, allows %o', (config, isPosted, types) => {
  expect(allowedRequestTypes({ ...CONFIG, ...config }, isPosted)).toEqual(types);
});

test('an availability is listed through its last day, and afterwards only on request', () => {
  // Yesterday, today and no end at all: only the first is over.
  const list = [later(isoDay(), -1), isoDay(), null].map(validTo => ({ validTo }) as VaqAvailability);
  expect(selectAvailabilityList.projector(list, false)).toEqual(list.slice(1));
  expect(selectAvailabilityList.projector(list, true)).toEqual(list);
});

test('lock days count only while the lock is on', () => {
  const config = { availabilityEnabled: true, lockAvailabilityBeforeDays: 14 };
  expect([true, false].map(lockAvailabilityEnabled => lockDaysOf({ ...config, lockAvailabilityEnabled }))).toEqual([
    14, 0,
  ]);
});

/** A star marks a preferred window. */
const windowsIn = (text: string) =>
  text
    .split(' ')
    .filter(Boolean)
    .map(window => timeWindowOf(window.slice(0, 5), window.slice(6, 11), window.endsWith('*')));
/**
 * The inverse of `windowsIn`, so that results can be compared in the notation of the tables.
 */
const textOf = (windows: VaqTimeWindow[]) =>
  windows
    .map(
      ({ startTime, endTime, preferred }) => `${clockTimeOf(startTime)}-${clockTimeOf(endTime)}${preferred ? '*' : ''}`,
    )
    .join(' ');

// A new window merges with plain ones that it overlaps or merely touches, as 11:00-13:00 does with
// 13:00-18:00. A preferred one cuts its hours out of a plain one, while a new plain one replaces a
// preferred one that it covers. The last row crosses midnight.
test.each([
  ['08:00-12:00', '14:00-16:00', '08:00-12:00 14:00-16:00'],
  ['08:00-12:00 13:00-18:00', '11:00-13:00', '08:00-18:00'],
  ['08:00-18:00', '10:00-12:00*', '08:00-10:00 10:00-12:00* 12:00-18:00'],
  ['10:00-12:00*', '08:00-18:00', '08:00-18:00'],
  ['22:00-06:00', '20:00-23:00', '20:00-06:00'],
])('the windows %s and a new one %s become %s', (before, added, after) => {
  // The new window has to be in the list as well as being passed on its own.
  const windows = windowsIn(`${before} ${added}`);
  const adjusted = new VaqAvailabilityHelper().adjustOverlappingAvailabilityPeriods(windows, windows.at(-1)!);
  expect(textOf(adjusted)).toBe(after);
});

// Of 18:00-06:00, the new 22:00-02:00* leaves 18:00-22:00 on day 7 and 02:00-06:00 for the next
// day. There the rest merges with plain windows but goes around a preferred one, so 03:00-05:00*
// survives.
test.each([
  ['', '02:00-06:00'],
  ['05:00-09:00', '02:00-09:00'],
  ['03:00-05:00* 12:00-14:00', '02:00-03:00 03:00-05:00* 05:00-06:00 12:00-14:00'],
])('hours after midnight that a new window cuts off move to the next day with %s, which becomes %s', (next, after) => {
  // Day 7 is followed by day 1 of the same week, which is why `after` is expected first in the
  // result.
  const days = [1, 2, 3, 4, 5, 6, 7].map(dayOfTheWeek => ({
    week: 0,
    dayOfTheWeek,
    details: windowsIn({ 7: '18:00-06:00', 1: next }[dayOfTheWeek] ?? ''),
  }));
  const [preferred] = windowsIn('22:00-02:00*');
  const week = new VaqAvailabilityHelper().addWindow(days, 7, preferred).map(({ details }) => textOf(details));
  expect(week).toEqual([after, '', '', '', '', '', '18:00-22:00 22:00-02:00*']);
});
