/*
 * Calculates the zones anew and compares them with the stored file, without writing it.
 */
import zones from '../frame/time-zones/zones.json';
import { recentZones } from './time-zones.mts';

test('the time zones are those of the installed package; "npm run write:time-zones" writes them', () => {
  expect(zones).toEqual(recentZones());
});
