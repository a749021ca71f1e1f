/*
 * Registers what signing in needs: two store slices, the part of the state that is kept, the
 * streams that other code injects, and the effects. Tokens such as accessToken$ and isLoggedIn$
 * are tied to this folder's state here, so their users needn't know the store slice behind them.
 * The three reauthentication tokens hold the type strings of actions, not the action creators.
 */
import { inject, makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { AuthActions, accessToken$, isLoggedIn$, pageWindow, userLocaleCode$ } from '@frame/contracts';
import { persist } from '@frame/state';
import {
  REAUTHENTICATION_ATTEMPT_COMPLETED,
  REAUTHENTICATION_BROWSER_SIGNIN,
  ToastEffects,
  USER_INITIATE_REAUTHENTICATION,
} from '@frame/ui';
import { provideEffects } from '@ngrx/effects';
import { Store, provideState } from '@ngrx/store';
import { LumenoStorageKey } from '@shell/common/storage-keys';
import { filter, map } from 'rxjs';
import { AuthBrowserFlowEffects } from './auth-browser-flow.effects';
import { AuthDataService } from './auth-data.service';
import { AuthEffects } from './auth.effects';
import { authFeature, persistedAuthPaths } from './auth.slice';
import { AuthNCallbackEffects } from './authn-callback.effects';
import { FreshAccessToken } from './fresh-access-token';
import { OAuthCallbackEffects } from './oauth-callback.effects';
import { OpenIdConfigEffects } from './open-id-config.effects';
import { openIdConfigFeature } from './open-id-config.slice';
import { SignOutEffects } from './sign-out.effects';
import { TokenEffects } from './token.effects';
import { UnlockEffects } from './unlock.effects';

/**
 * Signing in, staying signed in and signing out. Provide it once, after `provideFrame`, `provideNavigation` and the
 * company's providers. The app's routes need `signInCallbackRoutes`, its start `takeSignInReturn`.
 */
export function provideAuth(): EnvironmentProviders {
  // The result can go into the providers of the app or of a route, but Angular doesn't accept it
  // in a component. The tokens are kept under the key that LumenoTokensService uses for a company
  // without the AuthN service; changing one alone would part the two.
  return makeEnvironmentProviders([
    provideState(authFeature),
    provideState(openIdConfigFeature),
    persist({ ...persistedAuthPaths, keptByLumeno: { 'auth.tokens': LumenoStorageKey.TOV_AUTH_TOKENS } }),
    { provide: accessToken$, useFactory: () => inject(FreshAccessToken).token$ },
    {
      provide: isLoggedIn$,
      // Holds back null, which would otherwise read as signed out. If the store gives null and
      // then true, a subscriber receives just true, and one that needs a first value waits for it.
      useFactory: () =>
        inject(Store)
          .select(authFeature.selectKnownIsLoggedIn)
          .pipe(filter(isLoggedIn => isLoggedIn !== null)),
    },
    {
      // Before a user has signed in, use the browser's language.
      provide: userLocaleCode$,
      // Both inject calls have to run in the factory itself, as they would fail inside the map
      // callback. The browser's language is read at each emission: a null tag with a browser set
      // to "de-DE" gives "de-DE".
      useFactory: () => {
        const { navigator } = inject(pageWindow);
        return inject(AuthDataService)
          .getUserLanguageTag()
          .pipe(map(languageTag => languageTag ?? navigator.language));
      },
    },

    { provide: USER_INITIATE_REAUTHENTICATION, useValue: AuthActions.UserInitiateReauthentication.type },
    { provide: REAUTHENTICATION_BROWSER_SIGNIN, useValue: AuthActions.ReauthenticationBrowserSignIn.type },
    { provide: REAUTHENTICATION_ATTEMPT_COMPLETED, useValue: AuthActions.ReauthenticationAttemptCompleted.type },

    provideEffects(
      TokenEffects,
      SignOutEffects,
      AuthEffects,
      UnlockEffects,
      AuthBrowserFlowEffects,
      OAuthCallbackEffects,
      AuthNCallbackEffects,
      OpenIdConfigEffects,
      ToastEffects,
    ),
  ]);
}
