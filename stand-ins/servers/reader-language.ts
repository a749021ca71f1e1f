import { pelloraToIsoCultureCodes } from '@frame/language/supported-languages';
import { type Day, dayInWords, type Person } from '@stand-ins/records';
import { FRENCH_TEXTS } from './french-texts';

type Reader = Pick<Person, 'language'>;

/** For dates and numbers. The person's language code itself is no language tag: "uk" is British English. */
export const cultureOf = ({ language }: Reader): string => pelloraToIsoCultureCodes[language] ?? language;

const readsFrench = (reader: Reader) => cultureOf(reader).startsWith('fr');

/**
 * The products' servers translate their own texts into the user's language. Texts written by people stay unchanged.
 *
 * @param values Replace the text's "{name}"s.
 */
export function inLanguageOf(reader: Reader, text: string, values: Record<string, string | number> = {}): string {
  const translated = readsFrench(reader) && Object.hasOwn(FRENCH_TEXTS, text) ? FRENCH_TEXTS[text]! : text;
  return translated.replace(/\{(\w+)\}/g, (placeholder, name: string) => String(values[name] ?? placeholder));
}

/** Whether the reader's language writes "4:30 PM". */
export const usesAmPm = (reader: Reader): boolean =>
  new Intl.DateTimeFormat(cultureOf(reader), { timeStyle: 'short' }).resolvedOptions().hour12 === true;

/** "March 2, 2026" in the reader's language. */
export const dayFor = (reader: Reader, day: Day): string => dayInWords(day, cultureOf(reader));

/** Translates all texts in these properties, anywhere in a response. */
export const namedInLanguageOf = <Answer>(reader: Reader, answer: Answer, ...named: string[]): Answer =>
  readsFrench(reader)
    ? (JSON.parse(JSON.stringify(answer), (property, value: unknown) =>
        named.includes(property) && typeof value === 'string' ? inLanguageOf(reader, value) : value,
      ) as Answer)
    : answer;
