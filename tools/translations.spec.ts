import { globSync, readdirSync, readFileSync } from 'node:fs';
import { supportedLanguages } from '../frame/language/supported-languages';

const root = new URL('../', import.meta.url);
const folder = 'frame/language/translations/';
const read = (path: string): Record<string, string> => JSON.parse(readFileSync(new URL(path, root), 'utf8'));

const english: Record<string, string> = Object.assign(
  {},
  ...globSync('{frame,auth-flow,tovira}/**/texts.en.json', { cwd: root }).map(read),
);

/** What a translation must take over: "{n}", "{{count}}" and line breaks. */
const placeholders = (text = '') => (text.match(/{+\s*\w*\s*}+|<br\/?>/g) ?? []).sort();

test('every supported language has a file', () => {
  expect(readdirSync(new URL(folder, root)).sort()).toEqual(
    Object.keys(supportedLanguages)
      .map(code => `${code}.json`)
      .sort(),
  );
});

test.each(Object.keys(supportedLanguages))('%s translates English texts and keeps their placeholders', code => {
  const wrong = Object.entries(read(`${folder}${code}.json`)).filter(
    ([key, text]) =>
      !Object.hasOwn(english, key) || !text.trim() || `${placeholders(text)}` !== `${placeholders(english[key])}`,
  );
  expect(wrong).toEqual([]);
});

test.each([
  ['da', 'da-DK'],
  ['de', 'de-DE'],
  ['es-MX', 'es'],
  ['es-PR', 'es'],
  ['es-US', 'es'],
  ['fil', 'fil-PH'],
  ['fr', 'fr-FR'],
  ['it', 'it-IT'],
  ['ms', 'ms-MY'],
  ['nl', 'nl-NL'],
  ['pt', 'pt-BR'],
  ['sv', 'sv-SE'],
  ['tl', 'fil-PH'],
  ['tl-PH', 'fil-PH'],
])('%s has the texts of %s', (copy, original) => {
  expect(read(`${folder}${copy}.json`)).toEqual(read(`${folder}${original}.json`));
});
