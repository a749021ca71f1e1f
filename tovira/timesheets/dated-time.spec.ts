/*
 * Checks which date a time gets when it was entered without one. The first table corrects
 * clock-outs on Monday's page, and the second adds new work on Sunday's page. The first column of
 * each row completes the test's title, and an empty expected date means that the user has to
 * choose.
 */
import { nextDateOf, punchDateOf } from './dated-time.component';

/**
 * Three days in a row, so that each result can fall on the page's day or on a neighbour.
 */
const [SUNDAY, MONDAY, TUESDAY] = ['2031-03-02', '2031-03-03', '2031-03-04'];
const early = `${TUESDAY}T`;

/** Times of Monday, unless they have a date. */
const at = (time: string) => (time.includes('T') ? time : `${MONDAY}T${time}`);

// The columns are the title, clock-ins, stored clock-out, new time and expected date. For the
// night shift moved to 09:00, the first clock-in at 08:00 allows Monday, 21 hours from the stored
// Tuesday 06:00. The last one at 22:00 allows Tuesday, only 3 hours away, so Tuesday wins. An
// empty time gives no valid distance, and the stored date stays.
test.each<[string, string[], string, string, string]>([
  ['whose lunch was moved, the clock-in first', ['07:00', '10:00'], '11:00', '09:30', MONDAY],
  ['whose lunch was moved, the clock-out first', ['07:00', '11:30'], '11:00', '09:30', MONDAY],
  ['moved before the clock-in that is corrected next', ['07:00', '11:30'], '15:30', '11:15', MONDAY],
  ['moved past midnight', ['08:00'], '14:24', '00:10', TUESDAY],
  ['moved past midnight after lunch', ['08:00', '12:30'], '14:24', '00:10', TUESDAY],
  ['pressed the next morning', ['07:00'], `${early}06:45`, '15:27', MONDAY],
  ['pressed the next morning, after lunch', ['07:00', '11:30'], `${early}06:45`, '15:27', MONDAY],
  ['pressed a day later, with the same time', ['07:00'], `${early}08:00`, '08:00', TUESDAY],
  ['of a night shift, later', ['08:00', '22:00'], `${early}06:00`, '09:00', TUESDAY],
  ['of a night shift, before midnight', ['08:00', '22:00'], `${early}06:00`, '23:30', MONDAY],
  ['whose break at night was moved, the clock-in first', ['22:00', `${early}01:00`], `${early}02:00`, '00:30', TUESDAY],
  ['whose break was moved before midnight', ['22:00', '23:45'], `${early}02:00`, '23:30', MONDAY],
  ['while its time is being typed', ['22:00'], `${early}06:00`, '', TUESDAY],
  ['without a clock-in before it', ['11:30'], '11:00', '10:45', MONDAY],
])('the date of a corrected clock-out %s', (_, clockIns, stored, time, date) => {
  expect(punchDateOf(MONDAY, { time, isClockOut: true, clockIns: clockIns.map(at), stored: at(stored) })).toBe(date);
});

// Exactly two hours still counts as going on: 02:00 to 04:00 stays on Monday. For 01:30 after
// 02:00, the next fitting time is Tuesday, 23.5 hours later, so the date is left empty.
test.each([
  ['goes on right after it', `${MONDAY}T02:00`, '02:00', MONDAY],
  ['goes on two hours after it', `${MONDAY}T02:00`, '04:00', MONDAY],
  ['may be on either day, if it began before that', `${MONDAY}T02:00`, '01:30', ''],
  ['may be on either day, if it began later', `${MONDAY}T02:00`, '09:00', ''],
  ['goes on after midnight', `${MONDAY}T00:00`, '00:15', MONDAY],
  ['may be on either day, if the last ended at midnight', `${MONDAY}T00:00`, '09:00', ''],
  ['goes on over midnight', `${SUNDAY}T23:50`, '00:15', MONDAY],
  ['is on the day, if the last ended in the evening', `${SUNDAY}T23:00`, '09:00', SUNDAY],
  ['is on the day, if it is the first', undefined, '09:00', SUNDAY],
])('new work on Sunday after the last %s', (_, lastEnd, time, date) => {
  expect(nextDateOf(SUNDAY, lastEnd, time)).toBe(date);
});
