import { Injectable, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { SessionTiming } from '@session/auth/auth-constants';
import { authFeature } from '@session/auth/auth.slice';
import { EndSessionService } from '@session/auth/end-session.service';
import { LumenoTokensService } from '@session/auth/lumeno-tokens.service';
import { endOf, hasValue } from '@session/auth/token-entry';
import { TokenRenewalService } from '@session/auth/token-renewal.service';
import { AuthActions, LoggerService, LumenoStorageKey, apiBaseUrl$, pageWindow } from '@frame/contracts';
import { FeatureFlagsActions } from '@frame/feature-flags';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import type {} from '@shell/common/lumeno-common';
import { EventBusService, LumenoCommonHelperService } from '@shell/common/client';
import { FireEvents } from '@shell/common/constants';
import { b64EncodeAnyJSON } from '@shell/common/utilities';
import {
  EMPTY,
  asapScheduler,
  catchError,
  concatMap,
  distinctUntilChanged,
  exhaustMap,
  filter,
  fromEvent,
  lastValueFrom,
  map,
  merge,
  mergeMap,
  observeOn,
  of,
  switchMap,
  tap,
  timer,
  type Observable,
} from 'rxjs';
import { SENDER } from './sender';
import { settleAll } from './settle-all';
import { ToviraHandlerActions } from './tovira-handler.actions';

/** Keeps the main product's session alive, whichever product's page is open, and ends it on a timeout or a sign-out. */
@Injectable()
export class SessionEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly tokenRenewal = inject(TokenRenewalService);
  private readonly lumenoTokens = inject(LumenoTokensService);
  private readonly sessionEnd = inject(EndSessionService);
  private readonly eventBusService = inject(EventBusService);
  private readonly page = inject(pageWindow);

  private readonly state = this.store.selectSignal(authFeature.selectAuthState);
  private readonly gatewayUrl = toSignal(inject(apiBaseUrl$));
  /** Users who unlock the app by fingerprint need the refresh token to come back without a password. */
  private readonly canUnlockAgain = toSignal(
    inject(LumenoCommonHelperService).watchUserData<boolean>(LumenoStorageKey.LOCAL_AUTH_ENABLED),
  );

  // Tokens

  readonly followTokens$ = createEffect(() =>
    this.lumenoTokens.watch().pipe(
      filter(Boolean),
      map(stored => this.tokenRenewal.responseOf(stored)),
      map(response => AuthActions.AuthTokensFromLumeno({ response, currentTime: Date.now() })),
    ),
  );

  readonly accessTokenChanged$ = createEffect(() =>
    this.store.select(authFeature.selectAccessToken).pipe(
      distinctUntilChanged((a, b) => a.value === b.value),
      filter(hasValue),
      map(token => ToviraHandlerActions.accessTokenChanged({ token })),
    ),
  );

  readonly resume$ = createEffect(() =>
    this.eventBusService.fromMessage(FireEvents.ON_RESUME).pipe(map(() => ToviraHandlerActions.lumenoPlatformResume())),
  );

  readonly sessionAboutToExpire$ = createEffect(() =>
    this.actions.pipe(
      ofType(ToviraHandlerActions.accessTokenChanged),
      switchMap(({ token }) => {
        const expiresAt = token.expiresAt ?? endOf(token.value ?? '');
        if (expiresAt === null) return EMPTY;
        // Not before half of its lifetime, so that a short-lived token isn't renewed at once.
        const due = Math.max(expiresAt - SessionTiming.RENEWAL_MARGIN, (Date.now() + expiresAt) / 2);
        // Timers stop while the app is in the background, so check the time again when it comes back or goes online. If
        // the clock has been set back meanwhile, the token expires earlier than it seems.
        const clock = () => Date.now() - performance.now();
        const clockAtStart = clock();
        const isDue = () => Date.now() >= due || clock() < clockAtStart - SessionTiming.SECOND;
        const isBack$ = merge(
          this.actions.pipe(ofType(ToviraHandlerActions.lumenoPlatformResume)),
          fromEvent(this.page, 'online'),
        );
        return merge(timer(new Date(due)), isBack$.pipe(filter(isDue))).pipe(
          filter(() => this.state().isLoggedIn),
          map(() => ToviraHandlerActions.sessionAboutToExpire({ expiresAt })),
        );
      }),
    ),
  );

  readonly renewForPage$ = createEffect(() =>
    this.lumenoTokens.onRenewalWanted().pipe(
      filter(() => this.state().isLoggedIn),
      map(() => AuthActions.KeepSessionAlive()),
    ),
  );

  readonly fetchNewTokens$ = createEffect(() =>
    this.actions.pipe(
      // `KeepSessionAlive` comes from requests that find the token expired.
      ofType(AuthActions.KeepSessionAlive, ToviraHandlerActions.sessionAboutToExpire),
      exhaustMap(() => this.fetchNewTokens()),
      // Asynchronously: if the new token has expired as well, the next request must not start before this one is over.
      observeOn(asapScheduler),
    ),
  );

  /** The other web views use the tokens stored in the shell. */
  readonly storeNewTokens$ = createEffect(() =>
    this.actions.pipe(
      ofType(ToviraHandlerActions.fetchingNewAuthTokensSuccess),
      concatMap(async () => {
        const data = { key: this.lumenoTokens.key(), value: b64EncodeAnyJSON(this.state().tokens) };
        try {
          await this.page.LumenoCommon.DATA.setUserData(this.page, SENDER, data);
          return ToviraHandlerActions.storeNewAuthTokensSuccess();
        } catch {
          return ToviraHandlerActions.storeNewAuthTokensFailed();
        }
      }),
    ),
  );

  // End of the session

  /** Done here and not in the product app, which may not be open. */
  readonly sessionTimeout$ = createEffect(
    () =>
      this.eventBusService.fromMessage(FireEvents.ON_SESSION_TIMEOUT).pipe(
        filter(() => this.state().isLoggedIn),
        mergeMap(async () => {
          this.logger.info('ToviraHandler: the session has timed out.');
          // Delete the tokens before the shell opens the sign-in, which would go on with them.
          const ended = this.endSession();
          await this.page.LumenoCommon.APP_FLOW.signout(this.page, SENDER, { userInitiated: false });
          await this.page.LumenoCommon.NAV.goToAuthflow(this.page, SENDER);
          await ended;
        }),
      ),
    { dispatch: false },
  );

  readonly signOut$ = createEffect(
    () =>
      this.eventBusService.fromMessage(FireEvents.SIGNOUT).pipe(
        mergeMap(async () => {
          await this.endSession();
          await this.page.LumenoCommon.APP_FLOW.signoutResponse(this.page, SENDER);
        }),
      ),
    { dispatch: false },
  );

  /** Deletes the refresh token if a page was closed in the middle of its own sign-out. */
  readonly removeLeftToken$ = createEffect(
    () =>
      this.lumenoTokens.watch().pipe(
        filter(stored => hasValue(stored?.refreshToken) && !hasValue(stored?.accessToken)),
        filter(() => this.state().userLoggedOut && !this.canUnlockAgain()),
        tap(() => this.sessionEnd.clearTokensInLumeno(null)),
      ),
    { dispatch: false },
  );

  private fetchNewTokens(): Observable<Action> {
    const gatewayUrl = this.gatewayUrl();
    if (!gatewayUrl || !this.page.navigator.onLine) return EMPTY;
    return this.tokenRenewal.renewHere(gatewayUrl, this.state()).pipe(
      mergeMap(response => {
        if (!response) throw new Error('Did not receive authorization token.');
        return [
          AuthActions.RefreshAccessTokenSuccess({ response, currentTime: Date.now(), isLogin: false }),
          ToviraHandlerActions.fetchingNewAuthTokensSuccess({ response }),
        ];
      }),
      catchError((error: unknown) => {
        this.logger.warn('ToviraHandler: could not get new tokens', { error });
        return of(AuthActions.RefreshAccessTokenFailure(error), ToviraHandlerActions.fetchingNewAuthTokensFailed());
      }),
    );
  }

  /** Deletes the tokens in the shell at once, then ends the session at the servers. Never fails. */
  private async endSession(): Promise<void> {
    const { accessToken, refreshToken, idToken } = this.state().tokens;
    const keepRefreshToken = this.canUnlockAgain() === true;
    this.store.dispatch(AuthActions.Logout({ external: true }));
    this.store.dispatch(AuthActions.DiscardAuthTokens({ keepRefreshToken }));
    // Otherwise the next user would get this one's menu while theirs can't be loaded.
    this.store.dispatch(FeatureFlagsActions.ClearFeatureFlags());
    // The app has already done all of this.
    if (!hasValue(accessToken)) return;
    this.sessionEnd.clearTokensInLumeno(keepRefreshToken ? refreshToken : null);
    const requests: Observable<unknown>[] = [this.sessionEnd.revokeAccessToken(accessToken.value)];
    if (hasValue(idToken)) requests.push(this.sessionEnd.endIdentitySession(idToken.value));
    await settleAll(requests.map(request => lastValueFrom(request, { defaultValue: null }))).catch((errors: unknown) =>
      this.logger.warn('ToviraHandler: the servers could not end the session', { context: { errors } }),
    );
  }
}
