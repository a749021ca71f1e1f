import { pelloraToIsoCultureCodes } from '@frame/language/supported-languages';
import { type Day, dayInWords, type Person } from '@stand-ins/records';
import { FRENCH_TEXTS } from './french-texts';

type Reader = Pick<Person, 'language'>;

/** For dates and numbers. The person's language code itself is no language tag: "uk" is British English. */
export const cultureOf = ({ language }: Reader): string => pelloraToIsoCultureCodes[language] ?? language;

const readsFrench = (reader: Reader) => cultureOf(reader).startsWith('fr');

/** What replaces a text's "{name}"s. A day is written in words. */
export type TextValues = Record<string, string | number>;

const valueFor = (reader: Reader, value: string | number) =>
  /^\d{4}-\d\d-\d\d$/.test(String(value)) ? dayFor(reader, String(value)) : String(value);

/** The products' servers translate their own texts into the user's language. Texts written by people stay unchanged. */
export function inLanguageOf(reader: Reader, text: string, values: TextValues = {}): string {
  const translated = readsFrench(reader) && Object.hasOwn(FRENCH_TEXTS, text) ? FRENCH_TEXTS[text]! : text;
  return translated.replace(/\{(\w+)\}/g, (placeholder, name: string) =>
    name in values ? valueFor(reader, values[name]!) : placeholder,
  );
}

/** Whether the reader's language writes "4:30 PM". */
export const usesAmPm = (reader: Reader): boolean =>
  new Intl.DateTimeFormat(cultureOf(reader), { timeStyle: 'short' }).resolvedOptions().hour12 === true;

/** "March 2, 2026" in the reader's language. */
export const dayFor = (reader: Reader, day: Day): string => dayInWords(day, cultureOf(reader));

/** The properties that contain the servers' own texts. Codes and ids are in others. */
const OWN_TEXTS = [
  ...['locName', 'balTypeName', 'holiday', 'name', 'description', 'label', 'text', 'title', 'message'],
  ...['relationshipDescription', 'cellPhoneDescription', 'reasonDescription', 'typeDescription'],
  ...['benefitType', 'coverageOption', 'employeeDescription', 'goalDescription', 'eeFormula', 'formName'],
  ...['shortTitle', 'parentTitle', 'task', 'taskDetails', 'planName', 'payCode', 'payCodeDescription', 'groupName'],
  ...['attestationText', 'payGroupDescription', 'success_message', 'quantityCaption', 'overtime'],
  // Of the made-up meetings, notes and feedback.
  ...['notes', 'content', 'unstructured'],
];

function translate<Value>(reader: Reader, value: Value, isOwnText: (property: string) => boolean): Value {
  if (!readsFrench(reader)) return value;
  const translated = (part: unknown) => (typeof part === 'string' ? inLanguageOf(reader, part) : part);
  return JSON.parse(JSON.stringify(value), (property, part: unknown) => {
    if (!isOwnText(property)) return part;
    return Array.isArray(part) ? part.map(translated) : translated(part);
  }) as Value;
}

/** A response as this reader gets it. */
export const answerFor = <Answer>(reader: Reader, answer: Answer): Answer =>
  translate(reader, answer, property => OWN_TEXTS.includes(property));

/** The same for something in which every text is shown, such as a document. */
export const documentFor = <Content>(reader: Reader, content: Content): Content =>
  translate(reader, content, () => true);

/** In the order of their names in the reader's language. */
export function sortedFor<Entry>(reader: Reader, entries: readonly Entry[], nameOf: (entry: Entry) => string): Entry[] {
  const { compare } = new Intl.Collator(cultureOf(reader));
  return [...entries].sort((a, b) => compare(inLanguageOf(reader, nameOf(a)), inLanguageOf(reader, nameOf(b))));
}
