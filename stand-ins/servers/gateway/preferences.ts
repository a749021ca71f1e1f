/*
 * Reads and changes the signed-in user's language; both routes answer with the same pair of chosen
 * language and possible languages, and a change is written straight into the user record that came
 * with the request.
 */
import {
  type LanguageChoice,
  USER_PREFERENCES_PATH,
  type UserPreferences,
} from '@tovira/core/settings/user-preferences-api';
import { pelloraToIsoCultureCodes } from '@frame/language/supported-languages';
import type { User } from '@stand-ins/records';
import type { MakeGatewayArea } from './area';
import { badRequest } from '../problem';

const LANGUAGES = Object.keys(pelloraToIsoCultureCodes);

/** The users' own preferences. */
export const preferencesArea: MakeGatewayArea = () => ({
  routes(gateway) {
    const preferencesOf = ({ language }: User): UserPreferences => ({ language, languages: LANGUAGES });

    gateway.get(USER_PREFERENCES_PATH, ({ user }) => preferencesOf(user));
    gateway.put<{ Body: LanguageChoice | undefined }>(USER_PREFERENCES_PATH, ({ user, body }) => {
      // A missing body is refused like an unknown language, before the record is touched.
      if (!body || !LANGUAGES.includes(body.language)) throw badRequest('No such language.');
      user.language = body.language as User['language'];
      return preferencesOf(user);
    });
  },
});
