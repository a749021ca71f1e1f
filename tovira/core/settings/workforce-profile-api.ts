/**
 * What the settings and the workforce product's server agree on. Paths follow the company's workforce address directly.
 * Plain data, shared with the server that answers it: no framework imports in this file.
 */
export const WorkforceProfilePath = {
  user: '/get/UserInfo',
  /** The user's language, as `localePolicy`. */
  preferences: '/get/preferences/current_user',
  languages: '/userProfile/restcall/getAllUserLocale',
  /** PUT {`id`}: the user's language from now on, one of the ids of `languages`. */
  language: '/put/preferences/current_user/locale',
  preferencePages: '/employee/preferences/resources',
  toggles: '/get/release/toggles',
  /** A page of the user's own profile; "/" and the page's segment follow, such as "change-picture". */
  page: '/userProfile',
} as const;
