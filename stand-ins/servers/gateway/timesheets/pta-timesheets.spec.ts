/*
 * Checks the pta timesheet of one employee on last week's Sunday, from the saved entries and
 * clocks to the summary that the app gets. The tests write through the functions of pta-entries or
 * through WorkingTime and then build the summary again, which shows that both share the same
 * punches.
 */
import { addDays, COMPANIES, demoUser, instantOf, startOfWeek } from '@stand-ins/records';
import { workingTimeOf } from '../time/working-time';
import { addAbsence, saveClocks, saveElapsedTimes } from './pta-entries';
import { workDayOf } from './pta-work-days';

function lastSunday() {
  const { company, user } = demoUser(structuredClone([...COMPANIES]), 'lukasz.wisniewski');
  const day = workDayOf(company, user, addDays(startOfWeek(), -1));
  // A function, because the summary must be read anew after each change.
  return { day, user, summary: () => day.summaryFor(user) };
}

test('the timesheet contains the clock’s punches, and the next punch invalidates an authorization', () => {
  const { day, user, summary } = lastSunday();
  const punch = (kind: 'in' | 'out', time: string) => workingTimeOf(user).punch(kind, { at: instantOf(day.day, time) });
  punch('in', '05:00');
  expect(summary().exceptions).toEqual([{ error: true, text: 'A clock off is missing.' }]);
  punch('out', '06:30');
  day.authorizedFor = day.fingerprint;
  expect(summary()).toMatchObject({ wrkMins: 90, authorized: true, readOnly: true });

  // Moves the clock off from 06:30 to 07:00, so 90 minutes become 120. The day's fingerprint then
  // differs from the authorized one, which ends the authorization.
  saveClocks(
    day,
    summary().clocks!.clocks.map(clock => (clock.index ? { ...clock, time: `${day.day}T07:00:00Z` } : clock)),
  );
  expect(summary()).toMatchObject({ wrkMins: 120, authorized: false });
  expect(workingTimeOf(user).minutesOn(day.day)).toBe(120);
});

test('a single elapsed time changes the primary one; a second one is added', () => {
  const { day, user, summary } = lastSunday();
  const entry = (minutes: number) => ({ ovrId: null, ovrDate: day.day, minutes });
  saveElapsedTimes(day, user, [entry(10)]);
  saveElapsedTimes(day, user, [entry(20)]);
  // 10 creates the primary entry and 20 replaces it. Sending it along with 30 gives both an id, so
  // the 40 that follows finds no primary entry and is added.
  saveElapsedTimes(day, user, [...summary().elapsedTimes!, entry(30)]);
  saveElapsedTimes(day, user, [entry(40)]);
  expect(summary().elapsedTimes!.map(({ minutes }) => minutes)).toEqual([20, 30, 40]);
  expect(() => saveElapsedTimes(day, user, [{ ...entry(5), team: { name: 'TEAM_520022', locName: '' } }])).toThrow(
    'may not change',
  );
});

test.each([
  ['Asia/Tokyo', '+09:00'],
  ['Pacific/Honolulu', '-10:00'],
])('an absence sent from %s stands at the times that were picked there', (timeZone, offset) => {
  const { day, summary } = lastSunday();
  // 09:00 in Tokyo is midnight UTC and 09:00 in Honolulu is 19:00 UTC, yet both must appear as
  // 09:00 on the company's timesheet.
  const [startTime, endTime] = ['09:00', '11:30'].map(time => +new Date(`${day.day}T${time}${offset}`));
  addAbsence(day, { workSummaryId: day.id, timecodeName: 'SICK', startTime, endTime, comments: null }, timeZone);
  expect(summary().workDetails).toMatchObject([
    { startTime: `${day.day}T09:00:00Z`, endTime: `${day.day}T11:30:00Z`, minutes: 150 },
  ]);
});
