/*
 * Runs `isSame` on pairs of a sent and a listed value: plain texts, days, times and ids first,
 * then records and lists, which it compares part by part.
 */
import { isSame } from './is-same';

// In the time zone row, both texts are 08:30:12 in UTC once the 345 ms are rounded down, so their
// whole seconds are equal.
test.each([
  ['a text without its last blank', 'Ida ', 'Ida', true],
  ['another text', 'Ida', 'Ina', false],
  ['a day as an instant', '2026-01-02', '2026-01-02T00:00:00Z', true],
  ['another day', '2026-01-02', '2026-01-03T00:00:00Z', false],
  ['a time without milliseconds, in another time zone', '2026-01-02T08:30:12.345Z', '2026-01-02T10:30:12+02:00', true],
  ['another time', '2026-01-02T08:30:00Z', '2026-01-02T08:45:00Z', false],
  ['an id as a number', '402', 402, true],
  [
    'what the list lacks',
    { name: 'Ida', bank: 'Bracken', share: { type: 'Rest', value: 0 } },
    { name: 'Ida', share: { type: 'Rest' } },
    true,
  ],
  ['an empty text for null', { parentId: null }, { parentId: '' }, true],
  ['what the server adds', { name: 'Ida' }, { id: 7, name: 'Ida' }, true],
  ['a switch that is off', { isPrivate: false }, { isPrivate: true }, false],
  ['an inner record that differs', { share: { value: 10 } }, { share: { value: 15 } }, false],
  ['a shorter list', { days: ['2026-01-02', '2026-01-03'] }, { days: ['2026-01-02'] }, false],
])('a new record may be the listed one: %s', (_rule, sent, listed, expected) => {
  // The order matters: only the fields of `sent` are compared, so an `id` that only `listed` has
  // is ignored.
  expect(isSame(sent, listed)).toBe(expected);
});
