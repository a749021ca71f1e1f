import { Locale } from './locale';
import { getLanguages, getLocaleData } from './locale-data';

describe('Locale', () => {
  test.each([
    ['fr_CA', 'Help(fr_ca)', 'fr_ca'],
    ['da_DK', 'Help(de_de)', 'da_dk'],
    ['zh_CN', 'Help(zh_hk)', 'zh_cn'],
    ['en_US', 'Help', 'en_us'],
    ['es_PR', 'Help', 'en_us'],
    ['constructor', 'Help', 'en_us'],
  ])('%s has the Help label "%s" and the table of %s', (language, help, code) => {
    const locale = Locale.getInstance(language);
    expect(locale.key('lumeno.navbar.help')).toBe(help);
    expect(locale.key('lumeno.language.code')).toBe(code);
  });

  test('the last language chosen holds for every holder of the page’s one instance', () => {
    const first = Locale.getInstance('fr_FR');
    expect(Locale.getInstance('nl_NL')).toBe(first);
    expect(first.key('lumeno.language.code')).toBe('nl_nl');
  });

  test('a key that no table holds is answered with KEY NOT FOUND, the others with their texts', () => {
    expect(Locale.getInstance('de_DE').keys(['lumeno.navbar.signout', 'lumeno.navbar.nothing', 'toString'])).toEqual({
      'lumeno.navbar.signout': 'Sign out',
      'lumeno.navbar.nothing': 'KEY NOT FOUND',
      toString: 'KEY NOT FOUND',
    });
  });

  test('the 19 tables hold the same 163 keys in one order', () => {
    const keys = Object.keys(getLocaleData('en_us'));
    expect(keys).toHaveLength(163);
    expect(Object.keys(getLanguages())).toHaveLength(19);
    for (const texts of Object.values(getLanguages())) expect(Object.keys(texts)).toEqual(keys);
  });
});
