/*
 * Checks the month names that `setDateLanguage` leads to.
 */
import { moment, setDateLanguage } from './date-library';

test.each([
  ['fr-FR', 'janvier'],
  ['pt_BR', 'janeiro'],
  ['za-CN', '一月'],
  ['en-US', 'January'],
  [undefined, 'January'],
  ['tlh', 'January'],
])('the date library speaks %s', async (language, january) => {
  // Starts from German, so that the English cases prove a switch.
  await setDateLanguage('de-DE');
  await setDateLanguage(language);
  expect(moment([2024, 0, 1]).format('MMMM')).toBe(january);
});
