/**
 * The workforce product's endpoints for the user's profile. Paths are appended to the company's workforce URL. Plain
 * data, shared with the stand-in server: no framework imports in this file.
 */
export const WorkforceProfilePath = {
  user: '/get/UserInfo',
  /** The user's language, as `localePolicy`. */
  preferences: '/get/preferences/current_user',
  languages: '/userProfile/restcall/getAllUserLocale',
  /** PUT {`id`} changes the user's language to one of the ids in `languages`. */
  language: '/put/preferences/current_user/locale',
  preferencePages: '/employee/preferences/resources',
  toggles: '/get/release/toggles',
  /** Prefix of the user's profile pages; "/" and the page's segment follow, such as "change-picture". */
  page: '/userProfile',
} as const;
