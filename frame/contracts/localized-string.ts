export type TranslationParams = Record<string, unknown>;

/** A text given as it stands or by its translation key. A non-empty `value` wins over the key. */
export interface LocalizedString {
  value?: string;
  translationKey?: string;
  interpolateParams?: TranslationParams;
}
