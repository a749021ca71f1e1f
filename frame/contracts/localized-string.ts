export type TranslationParams = Record<string, unknown>;

/** A text or its translation key. A non-empty `value` is preferred to the key. */
export interface LocalizedString {
  value?: string;
  translationKey?: string;
  interpolateParams?: TranslationParams;
}
