import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { AuthActions, LoggerService, NavPopToLogin, apiBaseUrl$ } from '@frame/contracts';
import { NavigationDataService, navigatedToPage } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, catchError, concatMap, defer, filter, map, of, take, takeUntil, type Observable } from 'rxjs';
import { authFeature } from './auth.reducer';
import { callbackErrorToast } from './callback-error';
import { callbackLeaver } from './leave-callback';

/** Takes the identity server's answer, by whichever way it returns to the app. */
@Injectable()
export class OAuthCallbackEffects {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly logger = inject(LoggerService);
  private readonly navigation = inject(NavigationDataService);
  private readonly location = inject(Location);
  private readonly leaveCallback = callbackLeaver();
  private readonly gatewayUrl$ = inject(apiBaseUrl$).pipe(
    filter(Boolean),
    take(1),
    // From there the user starts anew.
    takeUntil(this.actions.pipe(ofType(NavPopToLogin))),
  );
  private readonly isReauthenticating = this.store.selectSignal(authFeature.selectIsReauthenticating);

  readonly navigatedToOauthCallbackPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('OauthCallbackPage'),
      concatMap(({ queryParams }) =>
        this.gatewayUrl$.pipe(
          map(gatewayUrl => {
            // A code counts once: going back to this page must not try it again.
            this.location.replaceState('/oauth-callback');
            const { code, iss, error, error_description: description } = queryParams;
            if (code && iss) {
              return AuthActions.AuthorizeByCode({ authorizationCode: code, issuerUri: iss, gatewayUrl });
            }
            this.logger.warn(`OAuthCallbackPage did not get passed an authorization code/issuer. Issuer: ${iss ?? ''}`);
            if (!('error' in queryParams)) {
              this.leaveCallback();
              return null;
            }
            this.navigation.setRootPage('LoginPage');
            return this.handleCallbackError(error, description);
          }),
          filter(action => action !== null),
          this.endOnError(),
        ),
      ),
    ),
  );

  readonly deepLinkOAuthCallback$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.OAuthCallbackReceived),
      concatMap(({ payload: { authorizationCode, issuerUri } }) =>
        this.gatewayUrl$.pipe(
          filter(() => this.isReauthenticating()),
          map(gatewayUrl =>
            authorizationCode && issuerUri
              ? AuthActions.AuthorizeByCode({ authorizationCode, issuerUri, gatewayUrl })
              : // The user has given up: he stays on his page, and what he wanted does not happen.
                AuthActions.ReauthenticationAttemptCompleted(),
          ),
          this.endOnError(),
        ),
      ),
    ),
  );

  readonly updateRootPage$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.OAuthCallbackReceived),
        filter(({ payload }) => !payload.error),
        concatMap(({ payload: { authorizationCode, issuerUri } }) =>
          defer(() => {
            if (this.isReauthenticating()) return EMPTY;
            if (!authorizationCode || !issuerUri) {
              this.logger.info(`OAuthCallback: Received invalid authorization code/issuer. Issuer: ${issuerUri ?? ''}`);
              this.navigation.setRootPage('LoginPage');
            } else {
              const queryParams = { code: authorizationCode, iss: issuerUri };
              this.navigation.setRootPage('OauthCallbackPage', { queryParams });
            }
            return EMPTY;
          }).pipe(this.endOnError()),
        ),
      ),
    { dispatch: false },
  );

  readonly handleDeeplinkErrors$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.OAuthCallbackReceived),
      concatMap(({ payload: { error, errorDescription } }) =>
        defer(() => {
          if (!error) return EMPTY;
          if (!this.isReauthenticating()) this.navigation.setRootPage('LoginPage');
          return of(this.handleCallbackError(error, errorDescription));
        }).pipe(this.endOnError()),
      ),
    ),
  );

  handleCallbackError(code: string | null, description?: string | null) {
    return callbackErrorToast(this.logger, code, description);
  }

  /** A return that fails ends there; the next one is heard again. */
  private endOnError<Result>() {
    return catchError<Result, Observable<never>>((error: unknown) => {
      const text = JSON.stringify(error instanceof Error ? error.message : error);
      this.logger.error(`OAuthCallback: Caught error in oauthCallback$ effect: ${text}`);
      return EMPTY;
    });
  }
}
