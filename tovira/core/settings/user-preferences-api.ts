/**
 * The mobile gateway's endpoint for the signed-in user's preferences. Plain data, shared with the stand-in server: no
 * framework imports in this file.
 *
 * GET returns the `UserPreferences`. PUT with a `LanguageChoice` returns the updated preferences, and tokens issued
 * from then on contain the new language.
 */
export const USER_PREFERENCES_PATH = '/api/v1/users/myself/preferences';

export interface LanguageChoice {
  /** The main product's language code: "en", "fr". */
  language: string;
}

export interface UserPreferences extends LanguageChoice {
  /** The languages that the company offers. */
  languages: string[];
}
