/*
 * Replays edits of the start and end times on one shift from 22:00 to 06:00, then checks the
 * resulting span or the error on the edited field.
 */
import { shiftOn } from '../testing';
import { END_TIME_NOT_LATER, ShiftPart } from './shift-part';

type Change = ['start' | 'end', string];

// On this night, North America skips the hour after two o'clock.
function afterChanges(changes: Change[]) {
  const part = new ShiftPart();
  part.resetTimes(shiftOn('2031-03-08', '22:00', '06:00', '2031-03-09'));
  for (const [field, time] of changes) part.timeChange(time, field === 'start');
  return part;
}

// In the last case the end at 02:00 is refused at first, as the start is at 03:00. Moving the
// start to 01:00 clears that error as well.
test.each<[Change[], string, string]>([
  [[], '08T22:00', '09T06:00'],
  [[['start', '02:30']], '09T02:30', '09T06:00'],
  [[['end', '23:00']], '08T22:00', '08T23:00'],
  [
    [
      ['start', '01:00'],
      ['start', '23:00'],
    ],
    '08T23:00',
    '09T06:00',
  ],
  [
    [
      ['start', '03:00'],
      ['end', '02:00'],
      ['start', '01:00'],
    ],
    '09T01:00',
    '09T02:00',
  ],
])('in a night shift %j offers %s to %s', (changes, start, end) => {
  const part = afterChanges(changes);
  expect(part.hasError()).toBe(false);
  expect(part.toTimeSpan()).toEqual({ startTime: `2031-03-${start}`, endTime: `2031-03-${end}` });
});

// 12:00 lies outside the shift on both dates. 06:00 as a start and 22:00 as an end lie within it,
// but would leave a part of no length.
test.each<[Change, string]>([
  [['start', '12:00'], 'pta.schedule.shift_start_time_error'],
  [['start', ''], 'pta.schedule.shift_start_time_error'],
  [['end', '06:01'], 'pta.schedule.shift_end_time_error'],
  [['start', '06:00'], END_TIME_NOT_LATER],
  [['end', '22:00'], END_TIME_NOT_LATER],
])('%j is refused', (change, error) => {
  expect(afterChanges([change])[change[0]].error()).toBe(error);
});
