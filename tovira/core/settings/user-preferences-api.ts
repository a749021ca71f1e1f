/**
 * What the apps and the mobile gateway agree on for the signed-in user's own preferences.
 * Plain data, shared with the server that answers it: no framework imports in this file.
 *
 * GET answers `UserPreferences`; PUT with a `LanguageChoice` answers them as they are now, and tokens that are issued
 * from then on carry the language.
 */
export const USER_PREFERENCES_PATH = '/api/v1/users/myself/preferences';

export interface LanguageChoice {
  /** The main product's code of a language: "en", "fr". */
  language: string;
}

export interface UserPreferences extends LanguageChoice {
  /** The languages that the company offers. */
  languages: string[];
}
