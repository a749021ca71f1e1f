import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { AuthActions, LoggerService, NavPopToLogin } from '@frame/contracts';
import { NavigationDataService, navigatedToPage } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { EMPTY, catchError, concatMap, defer, filter, map, take, takeUntil, type Observable } from 'rxjs';
import { authFeature } from './auth.reducer';
import { callbackErrorToast } from './callback-error';
import { callbackLeaver } from './leave-callback';
import { OpenIdConfigService } from './open-id-config.service';

/** The same for companies that sign in at the AuthN service: their answer comes with a state and names no issuer. */
@Injectable()
export class AuthNCallbackEffects {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly logger = inject(LoggerService);
  private readonly navigation = inject(NavigationDataService);
  private readonly location = inject(Location);
  private readonly leaveCallback = callbackLeaver();
  private readonly authNUrl$ = inject(OpenIdConfigService).currentTenantIdentityUrl$.pipe(
    filter(Boolean),
    take(1),
    takeUntil(this.actions.pipe(ofType(NavPopToLogin))),
  );
  private readonly isReauthenticating = this.store.selectSignal(authFeature.selectIsReauthenticating);

  readonly navigatedToAuthNCallbackPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('AuthNCallbackPage'),
      concatMap(({ queryParams }) =>
        this.authNUrl$.pipe(
          map(authNUrl => {
            this.location.replaceState('/authn-callback');
            const { code, state, error, error_description: description } = queryParams;
            if (code && state) {
              return AuthActions.AuthorizeByAuthNCode({ authorizationCode: code, state, authNUrl });
            }
            this.logger.warn('AuthNCallbackPage did not get passed an authorization code.');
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

  readonly deepLinkAuthNCallback$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.AuthNCallbackReceived),
      concatMap(({ payload: { authorizationCode, state } }) =>
        this.authNUrl$.pipe(
          filter(() => this.isReauthenticating()),
          map(authNUrl =>
            authorizationCode && state
              ? AuthActions.AuthorizeByAuthNCode({ authorizationCode, state, authNUrl })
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
        ofType(AuthActions.AuthNCallbackReceived),
        concatMap(({ payload: { authorizationCode, state } }) =>
          defer(() => {
            if (this.isReauthenticating()) return EMPTY;
            if (!authorizationCode || !state) {
              this.logger.info('AuthNCallback: Received invalid authorization code.');
              this.navigation.setRootPage('LoginPage');
            } else {
              this.navigation.setRootPage('AuthNCallbackPage', { queryParams: { code: authorizationCode, state } });
            }
            return EMPTY;
          }).pipe(this.endOnError()),
        ),
      ),
    { dispatch: false },
  );

  handleCallbackError(code: string | null, description?: string | null) {
    return callbackErrorToast(this.logger, code, description);
  }

  private endOnError<Result>() {
    return catchError<Result, Observable<never>>((error: unknown) => {
      const text = JSON.stringify(error instanceof Error ? error.message : error);
      this.logger.error(`AuthNCallback: Caught error in authNCallback$ effect: ${text}`);
      return EMPTY;
    });
  }
}
