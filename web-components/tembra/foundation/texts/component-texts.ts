/**
 * Values for the placeholders of a text; numbers are formatted for the language. `count` also chooses the plural form,
 * `context` a variant such as "abbr".
 */
export interface ComponentTextOptions {
  count?: number;
  context?: string;
  [placeholder: string]: unknown;
}

/** Finds the text for a key like "DATE_PICKER.DONE_LABEL.message"; empty when there is none. */
export type TranslateComponentText = (key: string, options?: ComponentTextOptions) => string;

/** One text with its variants: `message`, `message_one`, `message_abbr`, `a11y`, ... `description` is for translators. */
type ComponentText = Record<string, string>;

/** The texts of one language: component, then text. */
export type ComponentTextTable = Record<string, Record<string, ComponentText>>;

/** The file for a language that has none of its own. */
const DEFAULT_FILE = 'zuv.json';

/** The languages with a table. The first one of a language also serves its other regions and the bare language. */
const TABLE_LANGUAGES = [
  'cs-CZ',
  'da-DK',
  'de-DE',
  'en-US',
  'en-CA',
  'en-GB',
  'es-ES',
  'es-MX',
  'es-PR',
  'es-US',
  'fil-PH',
  'fr-FR',
  'fr-CA',
  'it-IT',
  'ja-JP',
  'ms-MY',
  'nl-NL',
  'pl-PL',
  'pt-BR',
  'sv-SE',
  'tl-PH',
  'za-CN',
  'zh-CN',
  'zh-HK',
];

/** The name of the table file for a language tag of the host: "fr", "fr_CA" and "FR-ca" are understood too. */
export function componentTextsFile(language?: string | null): string {
  const tag = (language ?? '').replaceAll('_', '-').toLowerCase();
  const [bare, ...rest] = tag.split('-');
  const traditionalChinese = bare === 'zh' && rest.some(part => ['hant', 'tw', 'mo'].includes(part));
  const match = traditionalChinese
    ? 'zh-HK'
    : (TABLE_LANGUAGES.find(known => known.toLowerCase() === tag) ??
      TABLE_LANGUAGES.find(known => known.split('-')[0] === bare));
  return match ? `zuv.${match}.json` : DEFAULT_FILE;
}

/** The translate function over one table. `language` decides which plural form a count takes. */
export function createComponentTranslator(table: ComponentTextTable, language?: string | null): TranslateComponentText {
  const tag = readTag(language);
  const plurals = new Intl.PluralRules(tag);
  const numbers = new Intl.NumberFormat(tag);
  return (key, options = {}) => {
    const [component, name, kind] = key.split('.');
    const entry = member(member(table, component), name);
    const text = entry && findVariant(entry, kind, plurals, options);
    return text ? fillPlaceholders(text, options, numbers) : '';
  };
}

/**
 * The text that an element shows: the one of the current language, else the English default.
 * `translate` is what the configuration store holds under `_t`; it is missing until the shell has loaded its texts.
 */
export function translateComponentText(
  translate: TranslateComponentText | null | undefined,
  key: string,
  englishDefault = '',
  options?: ComponentTextOptions,
): string {
  const text = translate?.(key, options);
  // A host's own translator may return the key itself if it doesn't know it.
  return text && text !== key ? text : englishDefault;
}

function findVariant(
  entry: ComponentText,
  kind: string,
  plurals: Intl.PluralRules,
  { count, context }: ComponentTextOptions,
): string | undefined {
  const bases = context ? [`${kind}_${context}`, kind] : [kind];
  const names = bases.flatMap(base =>
    count === undefined
      ? [base, `${base}_other`]
      : // Czech and Polish counts also fall into "few" and "many", for which the tables hold "other".
        [...(count === 0 ? [`${base}_zero`] : []), `${base}_${plurals.select(count)}`, `${base}_other`, base],
  );
  return names.map(name => member(entry, name)).find(text => !!text);
}

function fillPlaceholders(text: string, options: ComponentTextOptions, numbers: Intl.NumberFormat): string {
  return text.replace(/{{\s*(\w+)\s*}}/g, (_, name: string) => {
    const value = member(options, name) ?? '';
    return typeof value === 'number' ? numbers.format(value) : String(value);
  });
}

/** A language tag that `Intl` accepts. */
function readTag(language?: string | null): string {
  // "za" names the Simplified Chinese table.
  const tag = (language || 'en').replaceAll('_', '-').replace(/^za\b/i, 'zh');
  try {
    return Intl.getCanonicalLocales(tag)[0];
  } catch {
    return 'en';
  }
}

function member<T>(record: Record<string, T> | undefined, name: string): T | undefined {
  return record && Object.hasOwn(record, name) ? record[name] : undefined;
}
