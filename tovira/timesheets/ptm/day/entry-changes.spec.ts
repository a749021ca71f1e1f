/*
 * Tests how `changeEntry` puts a user's change onto an entry that may have changed since the form
 * opened. The first table expects both changes in the request, the single test covers a save whose
 * response was lost, and the last table covers two changes that can't be combined. The server is
 * simulated by plain observables: one gives the latest entry, and a `send` function returns the
 * request itself or fails.
 */
import type { PtmDayPart, PtmEntryRequest } from '@tovira/time/ptm';
import { LostChange } from '@frame/http/explained-error';
import { ChangedMeanwhileError } from '@frame/http/not-sent';
import { defer, firstValueFrom, of, throwError } from 'rxjs';
import { entry } from '../ptm-timesheets.testing';
import { changeEntry } from './entry-changes';

/**
 * Both are options for a group: the entry holds the whole object, the request only its id.
 */
const baker = { id: 1, code: 'B', description: 'Baker' };
const packer = { id: 2, code: 'P', description: 'Packer' };
/**
 * Only the characters 11 to 16 of such a text, such as "08:00", get into the request, so the
 * offset doesn't shift the times.
 */
const at = (time: string) => `2020-03-02T${time}:00+11:00`;

// After the title, the columns are the entry as the form opened, what the manager has changed
// since, what the user has entered, and what has to be sent.
test.each<[string, Partial<PtmDayPart>, Partial<PtmDayPart>, Partial<PtmEntryRequest>, Partial<PtmEntryRequest>]>([
  [
    'the end of an entry keeps the manager’s note',
    { timeIn: at('08:00'), timeOut: at('16:00'), duration: 8 },
    { notes: 'Came late' },
    { startTime: '08:00', endTime: '17:00' },
    { startTime: '08:00', endTime: '17:00', notes: 'Came late' },
  ],
  [
    'the note keeps the times that the manager has corrected',
    { timeIn: at('08:00'), timeOut: at('16:00'), duration: 8 },
    { timeIn: at('08:15'), duration: 7.75 },
    { startTime: '08:00', endTime: '16:00', notes: 'Came late' },
    { startTime: '08:15', endTime: '16:00', notes: 'Came late' },
  ],
  [
    'the job keeps the hours and the overtime that the manager has corrected',
    { duration: 8, dayOvertime0: 1, groups: { 3: baker, 4: baker } },
    { duration: 7, dayOvertime0: 2, groups: { 3: baker } },
    { duration: 8, overtime: [1, 0], groups: { 3: packer.id, 4: baker.id } },
    { duration: 7, overtime: [2, 0], groups: { 3: packer.id } },
  ],
  [
    'the note keeps the quantity that the manager has corrected, of which the server has calculated the amount',
    { quantityGoods: 20, amount: 50 },
    { quantityGoods: 10, amount: 25 },
    { quantityGoods: 20, notes: 'Checked' },
    { quantityGoods: 10, notes: 'Checked' },
  ],
  [
    'the note keeps the hours that the manager has corrected, also if they have more decimals than the form',
    { duration: 1 / 3, amount: 7 },
    { duration: 2 / 3, amount: 14 },
    { duration: 0.333333, notes: 'Checked' },
    { duration: 0.666667, notes: 'Checked' },
  ],
  [
    'times instead of a duration replace it',
    { duration: 8 },
    { notes: 'Checked' },
    { startTime: '08:00' },
    { startTime: '08:00', duration: undefined, notes: 'Checked' },
  ],
])('a change of %s', async (_what, shown, corrected, entered, sent) => {
  // Stays the same in each case, so `toMatchObject` below also checks that the ids and the date
  // get through the merge.
  const request = { empId: 1, date: '2020-03-02', id: 'e1', kind: 'DETAIL', payCodeId: 1 } as const;
  const opened = entry(shown);
  // The empty values come first, so that a case only has to name the fields that it is about.
  const change = { ...request, groups: {}, reasonCode: '', notes: '', ...entered };
  // With `of` as the sender, the observable emits the request that would have been sent.
  const changed$ = changeEntry(of({ ...opened, ...corrected }), opened, change, of, String);
  // The added `duration` makes sure that the key exists, because the last case expects it to be
  // undefined.
  expect({ duration: undefined, ...((await firstValueFrom(changed$)) as object) }).toMatchObject({
    ...request,
    ...sent,
  });
});

test('a change whose response was lost is found, although the server has calculated another duration', async () => {
  const opened = entry({ timeIn: at('08:00'), timeOut: at('16:00'), duration: 8 });
  // Reassigned by the sender below. `defer` reads it at each subscription, where a plain
  // `of(latest)` would keep the first entry.
  let latest = opened;
  const request = { empId: 1, date: '2020-03-02', id: 'e1', kind: 'DETAIL', payCodeId: 1, groups: {} } as const;
  const entered = { ...request, startTime: '08:00', endTime: '17:00', reasonCode: '', notes: '' };
  const changed$ = changeEntry(
    defer(() => of(latest)),
    opened,
    entered,
    () => {
      // The server has saved the change before the response fails. The duration of 9 was never
      // entered, but it doesn't count as a difference, because an entry with times is compared
      // without its duration.
      latest = { ...opened, timeOut: at('17:00'), duration: 9 };
      return throwError(() => new LostChange());
    },
    String,
  );
  // A result instead of an error means that the change was recognized in the latest entry.
  expect(await firstValueFrom(changed$)).toBeUndefined();
});

// Here both have changed fields that belong together. In the first case, combining the new start
// of 12:30 with the manager's end of 12:10 would give an entry that ends before it starts.
test.each<[string, Partial<PtmDayPart>, Partial<PtmDayPart>, Partial<PtmEntryRequest>]>([
  [
    'the end after the manager has corrected the start',
    { timeIn: at('11:58'), timeOut: at('15:58') },
    { timeOut: at('12:10') },
    { startTime: '12:30', endTime: '15:58' },
  ],
  [
    'the hours after the manager has made overtime of some',
    { duration: 8 },
    { duration: 6, dayOvertime0: 2 },
    { duration: 9, overtime: [0] },
  ],
  ['the note', {}, { notes: 'Came late' }, { notes: 'Bus was late' }],
])('a change of %s is sent only once the user has seen theirs', async (_what, shown, corrected, entered) => {
  const opened = entry(shown);
  const request = { empId: 1, date: '2020-03-02', id: 'e1', kind: 'DETAIL', payCodeId: 1, groups: {} } as const;
  const change = { ...request, reasonCode: '', notes: '', ...entered };
  // Each call starts a new attempt with the same opened entry and the same change.
  const send = () => firstValueFrom(changeEntry(of({ ...opened, ...corrected }), opened, change, of, () => 'theirs'));
  // The order matters: the first attempt is refused and tells the user about the other change, and
  // only the repeated one is sent, with the user's own values.
  await expect(send()).rejects.toBeInstanceOf(ChangedMeanwhileError);
  expect(await send()).toMatchObject(entered);
});
