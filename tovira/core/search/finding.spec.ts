/*
 * Checks keyword matching with plain values: the first match wins, a word may follow a bracket,
 * the middle of a word doesn't count, and accents are ignored.
 */
import { getMatchingKeyWord } from './matching-keyword';

test.each([
  ['pre', ['Personal preferences', 'Preferences'], 'Personal preferences'],
  ['touch', ['Sign-in (Touch ID)'], 'Sign-in (Touch ID)'],
  ['ouch', ['Touch ID'], undefined],
  ['(', ['Sign-in'], undefined],
  ['conge', ['Mes congés'], 'Mes congés'],
])('"%s" is found at the beginning of a word in %j', (query, values, found) => {
  const keywords = values.map(value => ({ value }));
  expect(getMatchingKeyWord(query, keywords, key => key)).toBe(found);
});
