import { InjectionToken, inject } from '@angular/core';
import { NEVER, of, startWith, type Observable } from 'rxjs';
import type { TokenEntry } from './auth-tokens';
import type { AppEnvironment } from './environment';
import { openPageSession, type PageSession } from './page-session';
import type { TmsTenant } from './tms-tenant';

/** The page's window, which tests can replace. */
export const pageWindow = new InjectionToken<Window>('pageWindow', { providedIn: 'root', factory: () => window });

/** The page's session storage. If the browser blocks it, values are lost when the page is closed. */
export const pageSession = new InjectionToken<PageSession>('pageSession', {
  providedIn: 'root',
  factory: () => openPageSession(inject(pageWindow)),
});

/** The app's built-in settings. Each app provides its own. */
export const environment = new InjectionToken<AppEnvironment>('environment');

/** Whether the app runs inside the native shell. */
export const runningInLumeno = new InjectionToken<boolean>('runningInLumeno', {
  providedIn: 'root',
  factory: () => false,
});

/**
 * Resolves once the shell's bridge is on the page. The first check comes after 200 ms, so an app can begin to wait before
 * Angular starts, and provide the promise.
 */
export const shellBridge = new InjectionToken<Promise<unknown>>('shellBridge');

/** This app's name on the shell's event bus. */
export const appSenderName = new InjectionToken<string>('appSenderName');

/** The current company. Emits at once: null if none is known. */
export const currentTenant$ = new InjectionToken<Observable<TmsTenant | null>>('currentTenant$', {
  providedIn: 'root',
  factory: () => NEVER.pipe(startWith(null)),
});

/** The address of the current company's mobile gateway. Emits at once: null if no company is known. */
export const apiBaseUrl$ = new InjectionToken<Observable<string | null>>('apiBaseUrl$');

/** The id of the current company. Emits at once: null if none is known. */
export const tenantId$ = new InjectionToken<Observable<string | null>>('tenantId$');

/** The signed-in user's locale code, or null until it is known. */
export const userLocaleCode$ = new InjectionToken<Observable<string | null>>('userLocaleCode$');

/** The address of the folder with the app's "assets". "." is the folder of the host page. */
export const assetBaseUrl$ = new InjectionToken<Observable<string>>('assetBaseUrl$');

/** Emits true once the app's first screen can be used. */
export const onAppIsReady$ = new InjectionToken<Observable<boolean>>('onAppIsReady$');
/** Another name for `onAppIsReady$`. @public */
export const APP_IS_READY$ = onAppIsReady$;

/** Whether a user is signed in. */
export const isLoggedIn$ = new InjectionToken<Observable<boolean>>('isLoggedIn$', {
  providedIn: 'root',
  factory: () => of(false),
});

/** Store paths ("feature.field") whose values are stored and restored at the next start. Provide lists with `multi`. */
export const persistedStatePaths = new InjectionToken<readonly (readonly string[])[]>('persistedStatePaths');

/**
 * The signed-in user's access token, without a value if no user is signed in. Subscribe again for each request, so that
 * an expired token is renewed first.
 */
export const accessToken$ = new InjectionToken<Observable<TokenEntry | null>>('accessToken$');

/** Whether users of the current company sign in with the PKCE flow, which needs no gateway before. Emits at once. */
export const isPkceAuthFlow$ = new InjectionToken<Observable<boolean>>('isPkceAuthFlow$', {
  providedIn: 'root',
  factory: () => of(false),
});
