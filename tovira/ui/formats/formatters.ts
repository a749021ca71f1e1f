/** Creating a formatter takes much longer than using it, and pipes run in every change detection of their page. */
function cached<Options, Formatter>(create: (language: string, options: Options) => Formatter, context = () => '') {
  const formatters = new Map<string, Formatter>();
  return (language: string, options: Options): Formatter => {
    const key = language + JSON.stringify(options) + context();
    const formatter = formatters.get(key) ?? create(language, options);
    formatters.set(key, formatter);
    return formatter;
  };
}

/** Identifies the device's time zone. A formatter keeps the one in which it was created, but users travel. */
const offsetsOfDevice = () => [0, 6].map(month => new Date(2025, month).getTimezoneOffset()).join();

export const dateFormatter = cached(
  (language, options: Intl.DateTimeFormatOptions) => new Intl.DateTimeFormat(language, options),
  offsetsOfDevice,
);
export const numberFormatter = cached(
  (language, options: Intl.NumberFormatOptions) => new Intl.NumberFormat(language, options),
);
export const pluralRules = cached(
  (language, options: Intl.PluralRulesOptions) => new Intl.PluralRules(language, options),
);

/**
 * Keeps each number of an amount on one line with its unit: "24 h 5 min" can only break before "5 min". English texts stay
 * as they are: most have no space before the unit.
 */
export const withUnits = (text: string, language = 'en'): string =>
  language.startsWith('en') ? text : text.replace(/(\d) /g, '$1\u00a0');
