/*
 * Checks the translation files against the English texts, which are merged from the folders of the
 * apps. Some tests read a file as it is, others use `textsOf`, which lays a region's file over
 * that of its language. Wrong entries are collected before the assertion, so that one failure
 * shows them together.
 */
import { globSync, readdirSync, readFileSync } from 'node:fs';
import { supportedLanguages } from '../frame/language/supported-languages';
import { textsOf } from './translations.mts';

const root = new URL('../', import.meta.url);
const folder = 'frame/language/translations/';
const read = (path: string): Record<string, string> => JSON.parse(readFileSync(new URL(path, root), 'utf8'));

/**
 * If two files have the same key, the later one in the list wins.
 */
const english: Record<string, string> = Object.assign(
  {},
  ...globSync('{frame,session,auth-flow,tovira}/**/texts.en.json', { cwd: root }).map(read),
);

/** What a translation must keep: "{n}", "{{count}}" and line breaks. */
const placeholders = (text = '') => (text.match(/{+\s*\w*\s*}+|<br\/?>/g) ?? []).sort();

const sources = readdirSync(new URL(folder, root)).map(file => file.replace('.json', ''));

test.each(sources)('%s is a supported language, translates English texts and keeps their placeholders', code => {
  expect(supportedLanguages).toHaveProperty([code]);
  // The placeholders are compared in sorted order, so a translation may move them, but not drop,
  // rename or repeat one: "{a} of {b}" and "{b}: {a}" both give "{a},{b}".
  const wrong = Object.entries(read(`${folder}${code}.json`)).filter(
    ([key, text]) =>
      !Object.hasOwn(english, key) || !text.trim() || `${placeholders(text)}` !== `${placeholders(english[key])}`,
  );
  expect(wrong).toEqual([]);
});

test('every language has every text', () => {
  const lacking = sources
    .filter(code => !code.includes('-') && code !== 'en')
    .flatMap(code => {
      const texts = read(`${folder}${code}.json`);
      const lines = Object.entries(english)
        .filter(([key]) => !Object.hasOwn(texts, key))
        .map(([key, text]) => `  ${JSON.stringify(key)}: ${JSON.stringify(text)},`);
      // The lines have the form of JSON entries, so they can be pasted into the file and
      // translated there.
      return lines.length ? [`${folder}${code}.json lacks, still in English here:`, ...lines] : [];
    });
  if (lacking.length) expect.fail(lacking.join('\n'));
});

test('every language has the labels of the drawer and the footer', () => {
  const labels = JSON.parse(readFileSync(new URL('shell/chrome/translated-labels.json', root), 'utf8'));
  const keys = Object.keys(labels.fr);
  const lacking = sources
    .filter(code => !code.includes('-') && code !== 'en')
    .flatMap(code => keys.filter(key => !labels[code]?.[key]).map(key => `${code}: ${key}`));
  expect(lacking).toEqual([]);
});

test.each(sources.filter(code => code.includes('-')))('%s holds only what differs from its language', code => {
  // English lies below the language, so a regional text is also superfluous if it equals the
  // English one that its language lacks.
  const general = { ...english, ...textsOf(code.split('-')[0]) };
  expect(Object.entries(read(`${folder}${code}.json`)).filter(([key, text]) => general[key] === text)).toEqual([]);
});

test.each([
  ['de-DE', 'de'],
  ['fr-CA', 'fr'],
  ['tl-PH', 'fil'],
])('%s gets the texts of %s', (code, language) => {
  // Only the keys are compared, because a region may word a text differently. "tl-PH" also shows
  // that "tl" is read from "fil.json".
  expect(Object.keys(textsOf(code))).toEqual(Object.keys(read(`${folder}${language}.json`)));
});

test('in French, lines can’t break before a colon, a question mark and the like', () => {
  expect(Object.entries(textsOf('fr')).filter(([, text]) => /« | [:;!?»]/.test(text))).toEqual([]);
});

test('in Canadian French, there is no space before a question mark', () => {
  // `\s` matches a no-break space, too, which is what the test above leaves possible here.
  expect(textsOf('fr')['pta.schedule.claim_title']).toMatch(/\s\?$/);
  expect(textsOf('fr-CA')['pta.schedule.claim_title']).toMatch(/\w\?$/);
});
