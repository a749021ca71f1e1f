import { Injectable, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import {
  AuthActions,
  LoggerService,
  SenderName,
  TenantActions,
  apiBaseUrl$,
  appSenderName,
  runningInLumeno,
  type TokenResponse,
} from '@frame/contracts';
import { StateSyncService } from '@frame/state';
import { AppLoadingService } from '@frame/ui';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import {
  EMPTY,
  asapScheduler,
  catchError,
  defer,
  exhaustMap,
  filter,
  finalize,
  map,
  observeOn,
  of,
  switchMap,
  takeUntil,
  tap,
  type Observable,
} from 'rxjs';
import { authFeature } from './auth.slice';
import { LumenoTokensService } from './lumeno-tokens.service';
import { SessionOfPageService } from './session-of-page.service';
import { hasValue, isExpired } from './token-entry';
import { TokenRenewalService } from './token-renewal.service';

/** The session's tokens: decides at the start whether they still make a session, stores and renews them. */
@Injectable()
export class TokenEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly appLoading = inject(AppLoadingService);
  private readonly lumenoTokens = inject(LumenoTokensService);
  private readonly tokenRenewal = inject(TokenRenewalService);
  private readonly sessionOfPage = inject(SessionOfPageService);
  private readonly stateSync = inject(StateSyncService);
  private readonly runningInLumeno = inject(runningInLumeno);

  /**
   * Inside the shell, the sign-in app has decided that the session goes on, and the shell ends it when the user is idle.
   * So if the product app is loaded again with expired tokens, such as after another product's page, its first request
   * renews them. Only a refused renewal signs the user out.
   */
  private readonly continuesSession = this.runningInLumeno && inject(appSenderName) !== SenderName.ZUV_AUTH_FLOW;
  private readonly gatewayUrl = toSignal(inject(apiBaseUrl$));
  private readonly state = this.store.selectSignal(authFeature.selectAuthState);
  /** Whether a user is waiting for the current refresh to unlock the app. */
  private isLoginWaiting = false;

  readonly appStateRestored$ = createEffect(() =>
    this.stateSync.stateRestored$.pipe(map(() => AuthActions.RestoreAuthState())),
  );

  readonly restoreAuthState$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RestoreAuthState),
      switchMap(() => this.fetchMissingTokens()),
      map(({ accessToken, idToken, refreshToken }) => {
        if (!hasValue(accessToken)) return AuthActions.AuthStateRestored({ isLoggedIn: false });
        if (this.continuesSession && hasValue(refreshToken)) return AuthActions.AuthStateRestored({ isLoggedIn: true });
        if (isExpired(accessToken)) {
          this.logger.info('restoreAuthState$: accessToken was not valid or has expired.');
        } else if (!hasValue(idToken)) {
          // It may have expired: a server needn't renew it together with the access token.
          this.logger.info('restoreAuthState$: there is no idToken.');
        } else {
          return AuthActions.AuthStateRestored({ isLoggedIn: true });
        }
        return AuthActions.Logout({ restoreAuthComplete: true });
      }),
    ),
  );

  readonly authLogoutCompletesStateRestore$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.Logout),
      filter(({ payload }) => payload?.restoreAuthComplete === true),
      map(() => AuthActions.AuthStateRestored({ isLoggedIn: false })),
    ),
  );

  readonly restoreAuthStateComplete$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.AuthStateRestored),
      filter(({ payload }) => !payload.isLoggedIn),
      map(() => AuthActions.NoSessionAfterRestore()),
    ),
  );

  readonly updateAuthTokenFromLumeno$ = createEffect(() =>
    defer(() => (this.runningInLumeno ? this.lumenoTokens.watch() : EMPTY)).pipe(
      filter(Boolean),
      map(stored => this.tokenRenewal.responseOf(stored)),
      filter(response => {
        const isOurs = this.sessionOfPage.includes(response);
        if (!isOurs) this.sessionOfPage.startAnew();
        return isOurs;
      }),
      map(response => AuthActions.AuthTokensFromLumeno({ response, currentTime: Date.now() })),
    ),
  );

  /** The other web views and the next refresh read the tokens from the shell. */
  readonly storeTokensInLumeno$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.AuthTokensIssued, AuthActions.RefreshAccessTokenSuccess),
        filter(() => this.runningInLumeno),
        tap(() => this.lumenoTokens.write(this.state().tokens)),
      ),
    { dispatch: false },
  );

  /** Without the usual delay: a page that is reloaded now must not start with tokens that no longer count. */
  readonly storeTokensOnDevice$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.AuthTokensIssued, AuthActions.RefreshAccessTokenSuccess, AuthActions.DiscardAuthTokens),
        filter(() => !this.runningInLumeno),
        tap(() => void this.stateSync.storeChanges()),
      ),
    { dispatch: false },
  );

  readonly keepSessionAlive$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.KeepSessionAlive),
      map(() => AuthActions.RefreshAccessToken()),
    ),
  );

  readonly refreshAccessToken$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.RefreshAccessToken),
      tap(({ payload }) => (this.isLoginWaiting ||= payload?.isLogin === true)),
      // A refresh token can be used only once, so requests that come meanwhile share the result of this one.
      exhaustMap(() => this.refresh().pipe(finalize(() => (this.isLoginWaiting = false)))),
      // Asynchronously: if the new token has expired as well, the next refresh must not start before this one is over.
      observeOn(asapScheduler),
    ),
  );

  /** The app doesn't restore the tokens of AuthN users by itself: the shell keeps them under another key. */
  private fetchMissingTokens() {
    const { tokens } = this.state();
    if (!this.runningInLumeno || hasValue(tokens.accessToken)) return of(tokens);
    return this.lumenoTokens.readAuthN().pipe(
      tap(stored => {
        if (!stored) return;
        // First into the store: requests are sent as soon as the user is signed in.
        const response = this.tokenRenewal.responseOf(stored);
        this.store.dispatch(AuthActions.AuthTokensFromLumeno({ response, currentTime: Date.now() }));
      }),
      map(stored => stored ?? tokens),
    );
  }

  private refresh(): Observable<Action> {
    const gatewayUrl = this.gatewayUrl();
    if (!gatewayUrl) return EMPTY;
    const answer = this.tokenRenewal.renew(gatewayUrl, this.state()).pipe(
      map((response): TokenResponse => {
        if (!response) throw new Error('Did not receive authorization token.');
        return response;
      }),
    );
    const isWaitedFor = this.isLoginWaiting;
    return (isWaitedFor ? this.appLoading.watchObservable(answer, 'AuthEffects.refreshAccessToken$') : answer).pipe(
      map(response =>
        AuthActions.RefreshAccessTokenSuccess({
          response,
          currentTime: Date.now(),
          isLogin: this.isLoginWaiting,
        }),
      ),
      catchError((error: unknown) => {
        this.logger.warn('Error in auth by refresh-token', { error });
        return of(AuthActions.RefreshAccessTokenFailure(error));
      }),
      takeUntil(this.actions.pipe(ofType(TenantActions.ClearTenant))),
    );
  }
}
