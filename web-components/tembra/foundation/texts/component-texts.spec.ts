/*
 * Checks how a key and its options lead to one text of a small Czech table, when the English
 * default steps in, and which table file a host language reads. A single translator built from the
 * table serves the lookups, and in the fallback test it plays the translator that lacks the key.
 */
import { componentTextsFile, createComponentTranslator, translateComponentText } from './component-texts';

const table = {
  CALENDAR: {
    WEEK_NUMBER: { message: 'Číslo týdne', message_abbr: 'Týd.' },
    NEXT_MONTH_ARIA_LABEL: { message: 'Další měsíc, {{monthYear}}' },
  },
  CAROUSEL: { PAGINATION_LABEL: { message_one: '{{count}} snímek', message_other: 'Snímky: {{count}}' } },
  DROPZONE: {
    BROWSE_FILES: {
      message: 'vyberte soubory',
      a11y_zero: 'Žádné soubory',
      a11y_one: '{{count}} soubor',
      a11y_other: 'Soubory: {{count}}',
    },
  },
  FILE_SIZE_UNITS: { MB_UNIT: { message_abbr: 'MB', message_one: 'megabajt', message_other: 'megabajtů' } },
  UPLOAD: { DELETE: { message: 'Odstranit', a11y: 'Odstranit {{file}}' } },
};

describe('component texts', () => {
  const translate = createComponentTranslator(table, 'cs-CZ');

  test.each([
    ['CALENDAR.WEEK_NUMBER.message', {}, 'Číslo týdne'],
    ['CALENDAR.WEEK_NUMBER.message', { context: 'abbr' }, 'Týd.'],
    ['CAROUSEL.PAGINATION_LABEL.message', { count: 1 }, '1 snímek'],
    ['CAROUSEL.PAGINATION_LABEL.message', { count: 3 }, 'Snímky: 3'],
    ['CAROUSEL.PAGINATION_LABEL.message', { count: 1.5 }, 'Snímky: 1,5'],
    ['DROPZONE.BROWSE_FILES.a11y', { count: 0 }, 'Žádné soubory'],
    ['DROPZONE.BROWSE_FILES.a11y', { count: 5 }, 'Soubory: 5'],
    ['FILE_SIZE_UNITS.MB_UNIT.message', { count: 1, context: 'abbr' }, 'MB'],
    ['FILE_SIZE_UNITS.MB_UNIT.message', { count: 1.5 }, 'megabajtů'],
    ['UPLOAD.DELETE.a11y', { file: '<b>$& plat.pdf' }, 'Odstranit <b>$& plat.pdf'],
    ['CALENDAR.NEXT_MONTH_ARIA_LABEL.message', { monthYear: 'duben 2024' }, 'Další měsíc, duben 2024'],
  ])('%s with %o gives "%s"', (key, options, text) => {
    // Czech puts 3 into "few" and 1.5 into "many"; the table has neither, so both end at `_other`.
    // With count 1 and context "abbr", `message_abbr` is reached before `message_one` is tried.
    // The `$&` survives because placeholders are filled by a function, not by a replacement
    // pattern.
    expect(translateComponentText(translate, key, 'English', options)).toBe(text);
  });

  test('falls back to English without a translator, without a text, and when the translator returns the key', () => {
    const key = 'SKIP_TO_MAIN.TEXT.message';
    for (const translator of [undefined, translate, (asked: string) => asked]) {
      expect(translateComponentText(translator, key, 'Skip to main content')).toBe('Skip to main content');
      expect(translateComponentText(translator, key)).toBe('');
    }
  });

  test.each([
    ['fr', 'zuv.fr-FR.json'],
    ['fr_CA', 'zuv.fr-CA.json'],
    ['en', 'zuv.en-US.json'],
    ['es-AR', 'zuv.es-ES.json'],
    ['zh-Hant-TW', 'zuv.zh-HK.json'],
    ['ko-KR', 'zuv.json'],
    [undefined, 'zuv.json'],
  ])('the host language %s reads %s', (language, file) => {
    // `es-AR` takes the first Spanish entry, so the order of TABLE_LANGUAGES matters. `zh-Hant-TW`
    // is sent to `zh-HK` before that search, which would give `zh-CN`.
    expect(componentTextsFile(language)).toBe(file);
  });
});
