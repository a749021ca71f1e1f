/*
 * Bundles the auth state, its persistence and three values that other code can inject without
 * knowing AuthDataService. Their factories run when a value is first asked for.
 */
import { inject, makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { accessToken$, isLoggedIn$, userLocaleCode$ } from '@frame/contracts';
import { persist } from '@frame/state';
import { provideState } from '@ngrx/store';
import { LumenoStorageKey } from '@shell/common/storage-keys';
import { AuthDataService } from './auth-data.service';
import { authFeature, persistedAuthPaths } from './auth.reducer';

/** Signing in, staying signed in and signing out. Take it in once, after `provideFrame`. */
export function provideAuth(): EnvironmentProviders {
  // The result fits only an environment injector, such as that of the application or a route; a
  // component's providers do not accept it.
  return makeEnvironmentProviders([
    provideState(authFeature),
    persist({ ...persistedAuthPaths, keptByLumeno: { 'auth.tokens': LumenoStorageKey.TOV_AUTH_TOKENS } }),
    { provide: accessToken$, useFactory: () => inject(AuthDataService).getAccessToken() },
    { provide: isLoggedIn$, useFactory: () => inject(AuthDataService).getIsLoggedIn() },
    { provide: userLocaleCode$, useFactory: () => inject(AuthDataService).getUserLanguageTag() },
  ]);
}
