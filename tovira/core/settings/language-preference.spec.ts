/*
 * Checks that a save whose outcome can't be determined leaves the language unknown instead of
 * guessed, and that the app settles on the stored one when the server answers again.
 */
import { AuthActions } from '@frame/contracts';
import { refusal, startApp } from '@tovira/testing';
import { lastValueFrom } from 'rxjs';
import { LanguagePreferenceService } from './language-preference.service';
import { USER_PREFERENCES_PATH } from './user-preferences-api';

test('after a lost response, any language can be chosen until the server’s is known and shown', async () => {
  const app = await startApp();
  const languages = app.get(LanguagePreferenceService);
  app.store.dispatch(AuthActions.UpdateLanguagePreference('en'));
  // The GET fails as well, so nothing reveals which language the server holds.
  app.server.on('PUT', USER_PREFERENCES_PATH, refusal(504)).on('GET', USER_PREFERENCES_PATH, refusal(504));
  await expect(lastValueFrom(languages.choose('fr'))).rejects.toMatchObject({ status: 504 });
  expect(languages.currentCode()).toBeNull();

  app.server.on('GET', USER_PREFERENCES_PATH, { language: 'fr', languages: ['en', 'fr'] });
  await expect
    .poll(() => {
      // Sent anew on each poll, as a single event could fire before a retry is waiting for it.
      window.dispatchEvent(new Event('online'));
      // The app shows the language once the tokens with it have come.
      app.store.dispatch(AuthActions.RefreshAccessTokenFailure({}));
      return languages.currentCode();
    })
    .toBe('fr');
});
