/*
 * Cuts a shift from 22:00 to 06:00 at midnight with partOf and checks the days: the first part
 * keeps the day of the shift, the second gets the next one.
 */
import { COMPANIES, demoUser, instantOf } from '@stand-ins/records';
import { homeLabor } from '../time/labor';
import { partOf } from './pta-shift-swaps';

test('the rest of a night shift belongs to the day on which it begins', () => {
  const { user } = demoUser(COMPANIES, 'camille.roy');
  const [start, midnight, end] = [
    instantOf('2031-03-02', '22:00'),
    instantOf('2031-03-03', '00:00'),
    instantOf('2031-03-03', '06:00'),
  ];
  const shift = { id: 1, day: '2031-03-02', start, end, labor: homeLabor(user) };
  expect([...partOf(shift, start, midnight), ...partOf(shift, midnight, end)].map(({ day }) => day)).toEqual([
    '2031-03-02',
    '2031-03-03',
  ]);
});
