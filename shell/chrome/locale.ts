import { getLocaleData, type ShellTexts } from './locale-data';
import translatedLabels from './translated-labels.json';

/** By language, or by locale where a region differs. */
const LABELS: Readonly<Record<string, ShellTexts>> = translatedLabels;

export const DEFAULT_LOCALE = 'en_US';

/** The page's texts in the user's language. There is one `Locale` per page: `Locale.getInstance(DEFAULT_LOCALE)`. */
export class Locale {
  static readonly NOT_FOUND = 'KEY NOT FOUND';

  /** Set by the last call of `getInstance`, for all later lookups on the page. */
  static langCode = '';
  private static instance?: Locale;

  private constructor() {}

  /** Also switches the whole page to this language. */
  static getInstance(languageCode: string): Locale {
    Locale.langCode = languageCode.toLowerCase();
    return (Locale.instance ??= new Locale());
  }

  /** What the drawer or the footer shows to users. The tables behind `key` are English in every language. */
  label(key: string): string {
    const [language = ''] = Locale.langCode.split('_');
    const labels = { ...LABELS['en'], ...LABELS[language], ...LABELS[Locale.langCode] };
    return labels[key] ?? this.key(key);
  }

  key(key: string): string {
    const texts = this.loadAllKeys();
    return (Object.hasOwn(texts, key) && texts[key]) || Locale.NOT_FOUND;
  }

  /** Several texts by their keys. @public */
  keys(keys: readonly string[]): Record<string, string> {
    return Object.fromEntries(keys.map(key => [key, this.key(key)]));
  }

  loadAllKeys(): ShellTexts {
    return getLocaleData(Locale.langCode);
  }
}

/** Sets the page's `lang`, by which screen readers choose their pronunciation. */
export function nameLanguage({ ownerDocument }: Element, locale: string): void {
  ownerDocument.documentElement.lang = locale.replace('_', '-');
}
