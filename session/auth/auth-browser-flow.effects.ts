import { DOCUMENT, Injectable, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import {
  APP_RETURN_ADDRESSES,
  AuthActions,
  LoggerService,
  NavPopToLogin,
  TenantActions,
  currentTenant$,
  isLoggedIn$,
  pageWindow,
  runningInLumeno,
  type TokenResponse,
} from '@frame/contracts';
import { navigatedToPage } from '@frame/navigation';
import { StateSyncService } from '@frame/state';
import { AppLoadingService } from '@frame/ui';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import type { PhoneWindow } from '@plugins/phone-plugins';
import {
  EMPTY,
  Subject,
  catchError,
  concat,
  concatMap,
  defer,
  delay,
  filter,
  firstValueFrom,
  from,
  fromEvent,
  map,
  of,
  switchMap,
  take,
  takeUntil,
  tap,
  type Observable,
} from 'rxjs';
import { AuthErrorKind, SignInProblem } from './auth-constants';
import { authFeature } from './auth.slice';
import { AuthorizationRequestService } from './authorization-request.service';
import { preloadCallbackPages } from './callback.routes';
import { callbackLeaver } from './leave-callback';
import { OidcService } from './oidc.service';
import { openIdConfigFeature } from './open-id-config.slice';
import { ReauthenticationWindow, identityBrowserOf } from './reauthentication-window.service';
import { SignInAttemptService, type SignInAttempt } from './sign-in-attempt.service';
import { claimsOf } from './token-entry';

/** How long the answer may take after the identity browser has closed, in milliseconds. */
const RETURN_DELAY = 1000;

/** Signs the user in at the company's identity server, and exchanges the returned code for the user's tokens. */
@Injectable()
export class AuthBrowserFlowEffects {
  private readonly actions = inject(Actions);
  private readonly oidcService = inject(OidcService);
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly appLoading = inject(AppLoadingService);
  private readonly authorizationRequest = inject(AuthorizationRequestService);
  private readonly attempts = inject(SignInAttemptService);
  private readonly currentTenant$ = inject(currentTenant$);
  private readonly tenant = toSignal(this.currentTenant$);
  private readonly isLoggedIn$ = inject(isLoggedIn$);
  private readonly leaveCallback = callbackLeaver();
  private readonly stateSync = inject(StateSyncService);
  private readonly runningInLumeno = inject(runningInLumeno);
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private readonly document = inject(DOCUMENT);
  private readonly reauthenticationWindow = inject(ReauthenticationWindow);

  private readonly browserClosed = new Subject<void>();
  private readonly isLoggedIn = this.store.selectSignal(authFeature.selectIsLoggedIn);
  private readonly isReauthenticating = this.store.selectSignal(authFeature.selectIsReauthenticating);
  private readonly subject = this.store.selectSignal(authFeature.selectAccessTokenSubject);
  private readonly heldIssuer = this.store.selectSignal(openIdConfigFeature.selectIssuer);

  readonly initiateBrowserSignIn$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.InitiateBrowserSignIn, AuthActions.ReauthenticationBrowserSignIn),
      tap(() => preloadCallbackPages(this.document)),
      switchMap(() =>
        from(this.authorizationRequest.start()).pipe(map(AuthActions.PkceTokensGenerated), this.failureOf('start')),
      ),
    ),
  );

  readonly authGeneratedPkceTokens$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.PkceTokensGenerated),
      switchMap(({ payload }) =>
        from(this.authorizationRequest.addressOf(payload)).pipe(
          map(address => AuthActions.OpenIdentityBrowser({ address })),
          this.failureOf('authorize'),
        ),
      ),
    ),
  );

  readonly initiateBrowserSignInWeb$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.OpenIdentityBrowser),
        filter(() => !this.isOnPhone()),
        concatMap(async ({ payload }) => {
          if (this.isReauthenticating()) {
            this.reauthenticationWindow
              .ask(payload.address)
              .subscribe(returned => (returned ? void this.takeReturn(returned) : this.browserClosed.next()));
          } else {
            // The page is loaded again when the user comes back, and must find the company in the storage.
            await this.stateSync.storeChanges();
            this.page.location.assign(payload.address);
          }
        }),
      ),
    { dispatch: false },
  );

  readonly initiateBrowserSignInNative$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.OpenIdentityBrowser),
        filter(() => this.isOnPhone()),
        tap(({ payload: { address } }) => {
          const { browsertab, ASWebAuthSession } = this.page.cordova!.plugins;
          const { appScheme } = this.authorizationRequest;
          const returned = (returnAddress: string) => void this.takeReturn(returnAddress);
          const closed = (reason: unknown) => {
            this.logger.info('AuthBrowserFlowEffects: the identity browser gave no answer', { context: reason });
            this.browserClosed.next();
          };
          if (browsertab) browsertab.openUrl(address, () => undefined, closed);
          else ASWebAuthSession!.start(appScheme, address, returned, closed);
        }),
      ),
    { dispatch: false },
  );

  readonly userClosedIdentityBrowserOnAndroid$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.OpenIdentityBrowser),
      filter(() => Boolean(this.page.cordova?.plugins.browsertab)),
      // The app is in the foreground again: either the answer is about to arrive, or the user has given up.
      switchMap(() =>
        fromEvent(this.document, 'resume').pipe(
          take(1),
          delay(RETURN_DELAY),
          takeUntil(this.actions.pipe(ofType(AuthActions.OAuthCallbackReceived, AuthActions.AuthNCallbackReceived))),
        ),
      ),
      map(() => AuthActions.IdentityBrowserClosed()),
    ),
  );

  readonly userClosedIdentityBrowserOnIos$ = createEffect(() =>
    this.browserClosed.pipe(map(() => AuthActions.IdentityBrowserClosed())),
  );

  readonly browserAuthByCode$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.AuthorizeByCode),
      concatMap(({ payload }) =>
        this.finishSignIn('browserAuthByCode$', attempt => {
          const issuer = attempt.issuer ?? this.heldIssuer();
          if (attempt.state !== null) throw new Error('The sign-in under way is one at the AuthN service.');
          if (issuer && withoutSlash(issuer) !== withoutSlash(payload.issuerUri)) {
            throw new Error('The code comes from another identity server than expected.');
          }
          return this.oidcService.authByCode(payload, attempt);
        }),
      ),
    ),
  );

  readonly browserAuthNByCode$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.AuthorizeByAuthNCode),
      concatMap(({ payload }) =>
        this.finishSignIn('browserAuthNByCode$', attempt => {
          if (attempt.state !== payload.state) throw new Error('The code belongs to another sign-in.');
          return this.oidcService.authByAuthNCode(payload, attempt);
        }),
      ),
    ),
  );

  /** If the browser's storage was cleared meanwhile, the code can't be exchanged. */
  readonly returnedWithoutCompany$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage(['OauthCallbackPage', 'AuthNCallbackPage']),
      filter(() => !this.runningInLumeno && !this.tenant()),
      map(() => NavPopToLogin()),
    ),
  );

  readonly browserLoginSuccess$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.LoginSuccess),
        tap(() =>
          this.page.cordova?.plugins.browsertab?.close(
            () => undefined,
            () => undefined, // It was closed already.
          ),
        ),
      ),
    { dispatch: false },
  );

  readonly browserLoginContainerInit$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.BrowserLoginContainerInit),
      map(() => AuthActions.PreAuthCheck()),
    ),
  );

  constructor() {
    // Always, because the phone's plug-ins may load after the app has started. A browser never calls this function.
    // There is only one on a page, so pass other addresses on to the previous one.
    const next = this.page.handleOpenURL;
    this.page.handleOpenURL = address => {
      if (!APP_RETURN_ADDRESSES.test(address)) next?.(address);
      // Any web page or app can open such an address, so it must not interrupt a signed-in user.
      else if (!this.isLoggedIn() || this.isReauthenticating()) void this.takeReturn(address);
    };
  }

  /** Reads the address with which the identity server returns to the app. */
  handleASWebAuthenticationSuccess(address: string, isAuthN: boolean): void {
    const query = address.split('?')[1];
    if (query === undefined) {
      const message = 'Missing Authorization Code!';
      this.logger.error('AuthBrowserFlowEffects handleASWebAuthenticationSuccess()', { error: message });
      this.store.dispatch(AuthActions.BrowserSignInFailure({ message }));
      return;
    }
    const returned = new URLSearchParams(query.replace(/#.*$/, ''));
    const authorizationCode = returned.get('code');
    this.store.dispatch(
      isAuthN
        ? AuthActions.AuthNCallbackReceived({ authorizationCode, state: returned.get('state') })
        : AuthActions.OAuthCallbackReceived({
            authorizationCode,
            issuerUri: returned.get('iss'),
            error: returned.get('error'),
            errorDescription: returned.get('error_description'),
          }),
    );
  }

  private async takeReturn(address: string): Promise<void> {
    const tenant = await firstValueFrom(this.currentTenant$.pipe(filter(Boolean)));
    this.handleASWebAuthenticationSuccess(address, tenant.authN === true);
  }

  /** On a phone, the identity server opens in a browser of its own. Elsewhere, the page itself goes there. */
  private isOnPhone(): boolean {
    return Boolean(identityBrowserOf(this.page));
  }

  /** Finishes the sign-in that this app has started, with tokens or an error. */
  private finishSignIn(
    name: string,
    exchange: (attempt: SignInAttempt) => Observable<TokenResponse | null>,
  ): Observable<
    ReturnType<typeof AuthActions.AuthTokensIssued | typeof AuthActions.LoginSuccess | typeof AuthActions.LoginFailure>
  > {
    const tokens$ = from(this.attemptOfCode()).pipe(
      switchMap(attempt => (attempt ? exchange(attempt).pipe(map(response => ({ attempt, response }))) : EMPTY)),
    );
    // Otherwise the callback page is open, which shows the progress itself.
    const watched$ = this.isReauthenticating()
      ? this.appLoading.watchObservable(tokens$, `AuthBrowserFlowEffects.${name}`)
      : tokens$;
    return watched$.pipe(
      switchMap(({ attempt, response }) => {
        if (!response) throw new Error('Did not receive authorization token.');
        if (this.isReauthenticating() && response.subject !== this.subject()) {
          throw new SignInError(SignInProblem.AnotherUser);
        }
        if (attempt.isPasswordDue && !hasEnteredPassword(response, attempt)) {
          throw new SignInError(SignInProblem.PasswordSkipped);
        }
        return concat(
          of(AuthActions.AuthTokensIssued({ response, currentTime: Date.now() })),
          // Wait until the tokens are encrypted and stored, so that a reload of the next page finds them.
          defer(() => this.stateSync.storeChanges()).pipe(map(() => AuthActions.LoginSuccess())),
        );
      }),
      catchError((error: unknown) => {
        this.logger.warn(`AuthBrowserFlowEffects: ${name} could not sign the user in`, { error });
        const message = error instanceof SignInError ? error.message : failureKind(error);
        return of(AuthActions.LoginFailure(message ? { message } : undefined));
      }),
      takeUntil(this.actions.pipe(ofType(TenantActions.ClearTenant))),
    );
  }

  /** The sign-in that the returned code belongs to. Null if the code is to be ignored. */
  private async attemptOfCode(): Promise<SignInAttempt | null> {
    const attempt = await this.attempts.finish();
    if (!attempt) {
      const isExpected = this.isReauthenticating() || !(await firstValueFrom(this.isLoggedIn$));
      if (isExpected) throw new Error('This app has not started a sign-in.');
      // The code may come from a link that somebody has sent to the user.
      this.leaveCallback();
      return null;
    }
    // The company may have been changed in another tab. Its servers must not get the code.
    if (attempt.tenantId !== this.tenant()?.id) throw new Error('The sign-in was for another company.');
    return attempt;
  }

  private failureOf<Result>(step: string) {
    return catchError<Result, Observable<ReturnType<typeof AuthActions.BrowserSignInFailure>>>((error: unknown) => {
      this.logger.error(`AuthBrowserFlowEffects: could not ${step} the sign-in`, { error });
      return of(AuthActions.BrowserSignInFailure({ message: error instanceof Error ? error.message : String(error) }));
    });
  }
}

/** A failure with a message of its own for the user. */
class SignInError extends Error {
  constructor(problem: SignInProblem) {
    super(problem);
  }
}

/** Servers round their times to seconds. */
const ROUNDING = 2;

/** Whether the user has entered their password for this sign-in. If not, the server has used an earlier session. */
function hasEnteredPassword({ idToken }: TokenResponse, { startedAt }: SignInAttempt): boolean {
  const { iat, auth_time } = claimsOf(idToken?.value) ?? {};
  // Both are the server's times: the phone's clock may be wrong. False if one is missing.
  return Number(iat) - Number(auth_time) <= Math.max(0, Date.now() - startedAt) / 1000 + ROUNDING;
}

const withoutSlash = (address: string) => address.replace(/\/+$/, '');

/** The kind of failure in a server's response, if there is one. */
export function failureKind(error: unknown): AuthErrorKind | undefined {
  const body = (error as { error?: unknown } | null)?.error;
  const named = typeof body === 'object' && body ? Object.values(body) : [];
  return Object.values(AuthErrorKind).find(kind => named.includes(kind));
}
