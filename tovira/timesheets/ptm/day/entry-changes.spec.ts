import type { PtmDayPart, PtmEntryRequest } from '@tovira/time/ptm';
import { LostChange } from '@frame/http/explained-error';
import { defer, firstValueFrom, of, throwError } from 'rxjs';
import { entry } from '../ptm-timesheets.testing';
import { changeEntry } from './entry-changes';

const baker = { id: 1, code: 'B', description: 'Baker' };
const packer = { id: 2, code: 'P', description: 'Packer' };
const at = (time: string) => `2020-03-02T${time}:00+11:00`;

test.each<[string, Partial<PtmDayPart>, Partial<PtmDayPart>, Partial<PtmEntryRequest>, Partial<PtmEntryRequest>]>([
  [
    'the end of an entry keeps the manager’s note and start',
    { timeIn: at('08:00'), timeOut: at('16:00') },
    { timeIn: at('08:15'), notes: 'Came late' },
    { startTime: '08:00', endTime: '17:00' },
    { startTime: '08:15', endTime: '17:00', notes: 'Came late' },
  ],
  [
    'the job keeps the hours and the overtime that the manager has corrected',
    { duration: 8, dayOvertime0: 1, groups: { 3: baker, 4: baker } },
    { duration: 7, dayOvertime0: 2, groups: { 3: baker } },
    { duration: 8, overtime: [1, 0], groups: { 3: packer.id, 4: baker.id } },
    { duration: 7, overtime: [2, 0], groups: { 3: packer.id } },
  ],
  [
    'one level of overtime keeps the other',
    { duration: 8, dayOvertime0: 1 },
    { dayOvertime0: 2 },
    { duration: 8, overtime: [1, 3] },
    { duration: 8, overtime: [2, 3] },
  ],
  [
    'times instead of a duration replace it',
    { duration: 8 },
    { notes: 'Checked' },
    { startTime: '08:00' },
    { startTime: '08:00', duration: undefined, notes: 'Checked' },
  ],
])('a change of %s', async (_what, shown, corrected, entered, sent) => {
  const request = { empId: 1, date: '2020-03-02', id: 'e1', kind: 'DETAIL', payCodeId: 1 } as const;
  const opened = entry(shown);
  const change = { ...request, groups: {}, reasonCode: '', notes: '', ...entered };
  const changed$ = changeEntry(of({ ...opened, ...corrected }), opened, change, of);
  expect({ duration: undefined, ...((await firstValueFrom(changed$)) as object) }).toMatchObject({
    ...request,
    ...sent,
  });
});

test('a change whose response was lost is found, although the server has calculated another duration', async () => {
  const opened = entry({ timeIn: at('08:00'), timeOut: at('16:00'), duration: 8 });
  let latest = opened;
  const request = { empId: 1, date: '2020-03-02', id: 'e1', kind: 'DETAIL', payCodeId: 1, groups: {} } as const;
  const entered = { ...request, startTime: '08:00', endTime: '17:00', reasonCode: '', notes: '' };
  const changed$ = changeEntry(
    defer(() => of(latest)),
    opened,
    entered,
    () => {
      latest = { ...opened, timeOut: at('17:00'), duration: 9 };
      return throwError(() => new LostChange());
    },
  );
  expect(await firstValueFrom(changed$)).toBeUndefined();
});
