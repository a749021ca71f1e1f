/** The Angular locale whose date and number formats a language uses. */
export type FormatDataName =
  | 'da'
  | 'de'
  | 'en'
  | 'en-CA'
  | 'en-GB'
  | 'es'
  | 'es-MX'
  | 'es-PR'
  | 'es-US'
  | 'fil'
  | 'fr'
  | 'fr-CA'
  | 'it'
  | 'ms'
  | 'nl'
  | 'pt'
  | 'sv';

/** All supported language codes. Each has a translation file with its name. */
export const supportedLanguages = {
  'da-DK': 'da',
  da: 'da',
  'de-DE': 'de',
  de: 'de',
  'en-CA': 'en-CA',
  'en-GB': 'en-GB',
  'en-US': 'en',
  en: 'en',
  'es-MX': 'es-MX',
  'es-PR': 'es-PR',
  'es-US': 'es-US',
  es: 'es',
  'fil-PH': 'fil',
  fil: 'fil',
  'fr-CA': 'fr-CA',
  'fr-FR': 'fr',
  fr: 'fr',
  'it-IT': 'it',
  it: 'it',
  'ms-MY': 'ms',
  ms: 'ms',
  'nl-NL': 'nl',
  nl: 'nl',
  'pt-BR': 'pt',
  pt: 'pt',
  'sv-SE': 'sv',
  sv: 'sv',
  // Uses English formats, not Filipino ones.
  'tl-PH': 'en',
  tl: 'en',
} as const satisfies Record<string, FormatDataName>;

export type SupportedLanguage = keyof typeof supportedLanguages;

export const DEFAULT_LANGUAGE: SupportedLanguage = 'en-US';

export const isSupportedLanguage = (code: string): code is SupportedLanguage => Object.hasOwn(supportedLanguages, code);

/** The main product's own language codes, which aren't ISO codes, and the supported codes for them. */
export const pelloraLanguageAliases: Readonly<Record<string, SupportedLanguage>> = {
  uk: 'en-GB',
  ca: 'en-CA',
  ff: 'fr',
  fl: 'fil',
};

/** The cultures for the main product's language codes, in which "fr" is Canadian French and "ff" that of France. */
export const pelloraToIsoCultureCodes: Readonly<Record<string, string>> = {
  en: 'en-US',
  uk: 'en-GB',
  ca: 'en-CA',
  fr: 'fr-CA',
  es: 'es-PR',
  pt: 'pt-BR',
  de: 'de-DE',
  nl: 'nl-NL',
  ff: 'fr-FR',
  it: 'it-IT',
  ms: 'ms-MY',
  fl: 'fil-PH',
  da: 'da-DK',
  sv: 'sv-SE',
};
