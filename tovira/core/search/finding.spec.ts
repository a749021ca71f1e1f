import { splitAtWords } from '../../ui/highlight/highlight.component';
import { getMatchingKeyWord } from './matching-keyword';

test.each([
  ['an', 'Anna Hanan', '[An]na Hanan'],
  ['anna an', 'Anna Anders', '[Anna] [An]ders'],
  ['ö', 'Zoë Öberg', 'Zoë [Ö]berg'],
  ['(c', 'Plan (c) [x]', 'Plan [(c]) [x]'],
  ['.*', 'Any text', 'Any text'],
  ['', 'Any text', 'Any text'],
])('"%s" marks beginnings of words in "%s"', (query, text, marked) => {
  const parts = splitAtWords(text, query).map(part => (part.isFound ? `[${part.text}]` : part.text));
  expect(parts.join('')).toBe(marked);
});

test.each([
  ['pre', ['Personal preferences', 'Preferences'], 'Personal preferences'],
  ['touch', ['Sign-in (Touch ID)'], 'Sign-in (Touch ID)'],
  ['ouch', ['Touch ID'], undefined],
  ['(', ['Sign-in'], undefined],
])('"%s" is found at the beginning of a word in %j', (query, values, found) => {
  const keywords = values.map(value => ({ value }));
  expect(getMatchingKeyWord(query, keywords, key => key)).toBe(found);
});
