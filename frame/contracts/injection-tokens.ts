import { InjectionToken, inject } from '@angular/core';
import { NEVER, of, startWith, type Observable } from 'rxjs';
import type { TokenEntry } from './auth-tokens';
import type { AppEnvironment } from './environment';
import { openPageSession, type PageSession } from './page-session';
import type { TmsTenant } from './tms-tenant';

/** The page's window; tests give one of their own. */
export const pageWindow = new InjectionToken<Window>('pageWindow', { providedIn: 'root', factory: () => window });

/** The page's session storage. Where the browser refuses it, what is kept ends with the page. */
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

/** The name under which this app speaks on the shell's event bus. */
export const appSenderName = new InjectionToken<string>('appSenderName');

/** Record of the current company: gives a value at once, null while no company is known. */
export const currentTenant$ = new InjectionToken<Observable<TmsTenant | null>>('currentTenant$', {
  providedIn: 'root',
  factory: () => NEVER.pipe(startWith(null)),
});

/** Mobile gateway address of the current company: gives a value at once, empty while no company is known. */
export const apiBaseUrl$ = new InjectionToken<Observable<string | null>>('apiBaseUrl$');

/** Id of the current company: gives a value at once, empty while no company is known. */
export const tenantId$ = new InjectionToken<Observable<string | null>>('tenantId$');

/** Locale code of the signed-in user; empty until it is known. */
export const userLocaleCode$ = new InjectionToken<Observable<string | null>>('userLocaleCode$');

/** Address of the folder that holds the app's "assets", "." for the folder of the host page; empty while unknown. */
export const assetBaseUrl$ = new InjectionToken<Observable<string>>('assetBaseUrl$');

/** Gives true once the app's first screen can be used. */
export const onAppIsReady$ = new InjectionToken<Observable<boolean>>('onAppIsReady$');
/** The same stream under the name that some screens know it by. */
export const APP_IS_READY$ = onAppIsReady$;

/** Whether a user is signed in. */
export const isLoggedIn$ = new InjectionToken<Observable<boolean>>('isLoggedIn$', {
  providedIn: 'root',
  factory: () => of(false),
});

/**
 * Store paths ("feature.field") that outlast the app. Provide lists with `multi`; the app's state persistence saves
 * what lies at these paths and restores it at the next start.
 */
export const persistedStatePaths = new InjectionToken<readonly (readonly string[])[]>('persistedStatePaths');

/**
 * The signed-in user's access token; without a value while nobody is signed in. Subscribe anew for each request: a token
 * that has run out is renewed first.
 */
export const accessToken$ = new InjectionToken<Observable<TokenEntry | null>>('accessToken$');

/** Whether the current company signs in with the PKCE flow that needs no gateway before sign-in; gives a value at once. */
export const isPkceAuthFlow$ = new InjectionToken<Observable<boolean>>('isPkceAuthFlow$', {
  providedIn: 'root',
  factory: () => of(false),
});
