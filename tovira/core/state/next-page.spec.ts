/*
 * Checks that `hasMore` decides if the server sends it, and that otherwise new rows or a reloaded
 * first page lead on.
 */
import { pageAfter } from './next-page';

// Rows 1 and 2 are known, so [2, 3] on page 2 leads to 3.
test.each([
  ['the server has more', { page: 1, rows: [1, 2], hasMore: true }, 2],
  ['the server has no more', { page: 2, rows: [3, 4], hasMore: false }, null],
  ['it doesn’t say, after new rows', { page: 2, rows: [2, 3] }, 3],
  ['it doesn’t say, after known rows', { page: 2, rows: [1, 2] }, null],
  ['it doesn’t say, after no rows', { page: 2, rows: [] }, null],
  ['it doesn’t say, after loading the first page again', { page: 1, rows: [1, 2] }, 2],
])('the next page if %s', (_situation, loaded, expected) => {
  expect(pageAfter(loaded, [1, 2], row => row)).toBe(expected);
});
