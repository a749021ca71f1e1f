/*
 * Checks the way from ARPAbet to suggestions with a small dictionary, and the rule for separators.
 */
import {
  NamePronunciationConstants,
  getPhonemeGroupOfArpabet,
  getPhoneticSyllables,
  getPronunciationSuggestions,
} from './phonetics';

const dictionary = { zoe: 'Z OW1 IY0', ann: 'AE1 N', marie: 'M ER0 IY1', 'marie(1)': 'M AA0 R IY1 # name' };

test('phonemes are grouped into syllables and respelled', () => {
  const word = getPhonemeGroupOfArpabet(2, 'marie', 'M AA0 R IY1');
  expect(word).toMatchObject({
    word: 'MARIE(2)',
    syllables: [
      ['M', 'AA'],
      ['R', 'IY'],
    ],
  });
  // Only the stressed vowel is in capitals at this stage. The whole syllable follows when the
  // suggestions are made, which gives "mah-REE".
  expect(getPhoneticSyllables(word)).toEqual(['m', 'ah', '-', 'r', 'EE']);
});

// The first spelling of each variant comes before the alternatives, so "mur-EE" is last.
// "Constructor" must not be found as an inherited property of the dictionary object.
test.each([
  ['Zoë', ['ZOH-ee']],
  ['Ann-Marie', ['AN mer-EE', 'AN mah-REE', 'AN mur-EE']],
  ['Ann Constructor', []],
  ['', []],
])('the suggestions for "%s"', (name, suggestions) => {
  expect(getPronunciationSuggestions(name, dictionary)).toEqual(suggestions);
});

test.each([
  ['ZOH-ee', true],
  ['ZOH- ee', false],
  ['ZOH--ee', false],
])('"%s" has single separators: %s', (text, passes) => {
  expect(NamePronunciationConstants.noDoubleSpaceOrHyphenRegEx.test(text)).toBe(passes);
});
