/*
 * Checks which table a locale code leads to, what unknown keys return, and that the tables match.
 * The language is shared by the whole page, so each test chooses its own first.
 */
import { Locale } from './locale';
import { getLanguages, getLocaleData } from './locale-data';

describe('Locale', () => {
  // `es_PR` has no table and falls back to `en_us`. So does `constructor`, a name that every plain
  // object inherits.
  test.each([
    ['fr_CA', 'fr_ca'],
    ['en_US', 'en_us'],
    ['es_PR', 'en_us'],
    ['constructor', 'en_us'],
  ])('%s has the table of %s', (language, code) => {
    const locale = Locale.getInstance(language);
    expect(locale.key('lumeno.navbar.help')).toBe('Help');
    expect(locale.key('lumeno.language.code')).toBe(code);
  });

  test('all users of the instance get the language that was chosen last', () => {
    const first = Locale.getInstance('fr_FR');
    // The second call switches the language of the same object, so `first` now answers in Dutch.
    expect(Locale.getInstance('nl_NL')).toBe(first);
    expect(first.key('lumeno.language.code')).toBe('nl_nl');
  });

  test('returns KEY NOT FOUND for an unknown key', () => {
    expect(Locale.getInstance('de_DE').keys(['lumeno.navbar.signout', 'lumeno.navbar.nothing', 'toString'])).toEqual({
      'lumeno.navbar.signout': 'Sign out',
      'lumeno.navbar.nothing': 'KEY NOT FOUND',
      toString: 'KEY NOT FOUND',
    });
  });

  // Adding a key means adding it to every table at the same place, and raising the number here.
  test('all 19 tables have the same 163 keys in the same order', () => {
    const keys = Object.keys(getLocaleData('en_us'));
    expect(keys).toHaveLength(163);
    expect(Object.keys(getLanguages())).toHaveLength(19);
    for (const texts of Object.values(getLanguages())) expect(Object.keys(texts)).toEqual(keys);
  });
});
