import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { supportedLanguages } from '../frame/language/supported-languages.ts';

type Texts = Record<string, string>;

const root = join(import.meta.dirname, '..');

/**
 * One file for each language ("fr.json"), and for each region a file with only the texts that differ ("fr-CA.json").
 */
export const TRANSLATIONS = join(root, 'frame/language/translations');

const SAME_LANGUAGE: Texts = { tl: 'fil' };

function read(name: string): Texts {
  const file = join(TRANSLATIONS, `${name}.json`);
  return existsSync(file) ? (JSON.parse(readFileSync(file, 'utf8')) as Texts) : {};
}

/** In France, it is "Supprimer ?", in Canada "Supprimer?". */
const withoutSpaceBeforeMarks = (texts: Texts): Texts =>
  Object.fromEntries(Object.entries(texts).map(([key, text]) => [key, text.replace(/\s(?=[?!;])/g, '')]));

export function textsOf(code: string): Texts {
  const [language] = code.split('-');
  const texts = { ...read(SAME_LANGUAGE[language] ?? language), ...read(code) };
  return code === 'fr-CA' ? withoutSpaceBeforeMarks(texts) : texts;
}

/** The apps load one complete file for each supported language code. "angular.json" adds these files to the build. */
export function writeTranslations(folder = join(root, 'dist/translations')): void {
  mkdirSync(folder, { recursive: true });
  for (const code of Object.keys(supportedLanguages)) {
    writeFileSync(join(folder, `${code}.json`), JSON.stringify(textsOf(code)));
  }
}
